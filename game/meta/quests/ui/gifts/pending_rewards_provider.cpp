#include "game/meta/quests/ui/gifts/pending_rewards_provider.h"

#include "game/core/messages/application_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/frontend/home/home_screen.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"

void PendingRewardsProvider::Describe(engine::TypeBuilder<PendingRewardsProvider>& type) {
    type.Class<Provider>("PendingRewardsProvider");
}

void PendingRewardsProvider::OnCreated() {
    Provider::OnCreated();
    m_listening.To(Messages::OnReloadGame, this, &PendingRewardsProvider::OnReloadGame);
}

bool PendingRewardsProvider::ShouldRun() const {
    if (!ScreenManager::IsInstanceCreated() || !FetchGate::Get().IsOpen()) return false;
    const TutorialProgress& lessons = TutorialProgress::Get();
    if (!lessons.IsLastSetComplete() || lessons.IsSavePending()) return false;  // the server gives a learner nothing
    return ServerTime::IsServerTimeValid() && HomeScreen::IsAtRest();
}

void PendingRewardsProvider::BeginPerformOperation() {
    if (m_asked.HasChanged()) RequestRewards();
    if (m_toTell) return Tell(*std::exchange(m_toTell, {}));
    if (m_pendingGachaPayloads.empty()) return;
    const CometScreenPayload comet = std::move(m_pendingGachaPayloads.front());
    m_pendingGachaPayloads.pop_front();
    CometScreenPayload::ShowWithScreenManager(comet, StackInteraction::PushOnto);
}

void PendingRewardsProvider::RequestRewards() {
    GSRequestTracker::Send(ConsumePendingRewardsRequest(c_rewardEntryType, {}, false),
                           ForAsker(WhileAlive(this, &PendingRewardsProvider::OnCSCustomRewardRequestComplete)));
}

void PendingRewardsProvider::OnCSCustomRewardRequestComplete(const PlayerDataPtr& asker,
                                                             const services::BackendAnswer& answer) {
    if (!asker) return;
    const auto gifts = answer.HasErrors() ? std::nullopt : ScriptDataOf<ConsumedRewards>(answer);
    if (!gifts) return PlayerInventoryProvider::FetchAgain();  // they may have been given all the same
    Texts texts;
    for (const ConsumedRewards::ConsumeResult& gift : gifts->results) Take(gift, texts);
    if (texts.rewards.empty()) return;
    if (texts.messages.empty()) texts.messages = QM::Text::Get("STR_CS_ISSUED_REWARD") + "\n";
    if (!ShouldRun()) {
        m_toTell = std::move(texts);
    } else {
        Tell(std::move(texts));
    }
}

void PendingRewardsProvider::Tell(Texts texts) {
    UIDialogManager::Instance()->EnqueueInfoDialog(true, QM::Text::Get("STR_CS_REWARD_RECEIVED"),
                                                   texts.messages + texts.rewards, QM::Text::Get("STR_CONTINUE"));
}

void PendingRewardsProvider::Take(const ConsumedRewards::ConsumeResult& gift, Texts& texts) {
    if (!gift.customMessage.empty()) {
        const bool isId = gift.customMessage.starts_with("STR_");
        texts.messages += (isId ? QM::Text::Get(gift.customMessage) : gift.customMessage) + "\n";
    }
    for (const RewardItem& reward : gift.rewardItems) {
        const std::string line = Describe(reward);
        if (!line.empty()) texts.rewards += "\n" + line;
        QueueComet(reward);
    }
    RewardHelper::ProcessRewardItems(gift.rewardItems, false);
}

std::string PendingRewardsProvider::Describe(const RewardItem& reward) {
    switch (reward.GetRewardType()) {
        case RewardItem::RewardType::Nothing:
            return {};
        case RewardItem::RewardType::Flag:
            return reward.IsVip() ? QM::Text::Get("STR_COMPENSATION_VIP_PASS") : std::string();
        case RewardItem::RewardType::GachaImmediate:
            return QM::Text::GetFormatted("STR_COMPENSATION_GENERIC",
                                          CometDefinition::Get(reward.InstantGachaBoxId()).LocalizedName());
        default:
            return QM::Text::GetFormatted("STR_COMPENSATION_GENERIC", reward.ToString());
    }
}

void PendingRewardsProvider::QueueComet(const RewardItem& reward) {
    if (!reward.GachaAwarded()) return;
    const GachaDefinition* const comet = GachaManager::GetDefinitionByType(reward.InstantGachaBoxId());
    const GachaVisualType look = comet ? GachaVisualTypeParser::TryParseGachaVisualTypeString(
                                             comet->GetVisualDisplayId(), GachaVisualType::Unknown)
                                       : GachaVisualType::Unknown;
    if (look == GachaVisualType::Unknown) return PlayerInventoryProvider::FetchAgain();  // it can't be shown
    m_pendingGachaPayloads.emplace_back(reward.InstantGachaBoxId(), look, *reward.GachaAwarded(), std::string(), false);
    m_pendingGachaPayloads.back().ToldBefore.emplace();
}
