#include "game/player/ui/levels/card_upgrade.h"

#include <utility>

#include "engine/time/routine.h"
#include "game/core/services/tutorial_progress.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_longestFlight = 5;  // real seconds

struct XpFlight {
    void OnFirstArrived() { CallOnce(onFirstArrived); }
    void OnAllArrived() {
        OnFirstArrived();
        CallOnce(onAllArrived);
    }

    std::function<void()> onFirstArrived, onAllArrived;
};

engine::Routine LandAtTheLatest(std::shared_ptr<XpFlight> flight) {
    co_await engine::RealSeconds{c_longestFlight};
    flight->OnAllArrived();
}

}  // namespace

std::shared_ptr<CardUpgrade> CardUpgrade::Read(const services::BackendAnswer& answer, PlayerData& player) {
    std::optional<UpgradedUnit> upgraded = ScriptDataOf<UpgradedUnit>(answer);
    if (!upgraded || !upgraded->unitData || !upgraded->currencies) return nullptr;
    return std::make_shared<CardUpgrade>(std::move(*upgraded), player);
}

CardUpgrade::CardUpgrade(UpgradedUnit answer, PlayerData& player)
    : m_answer(std::move(answer)),
      m_player(player.weak_from_this()),
      m_timesBalancesWereRead(player.TimesBalancesWereRead()) {
    if (LevelUp()) LevelUp()->OweTo(player);
}

PlayerData* CardUpgrade::Recipient() const {
    if (!PlayerManager::IsCurrent(m_player)) return nullptr;
    PlayerData& player = PlayerManager::Player();
    return player.TimesBalancesWereRead() == m_timesBalancesWereRead ? &player : nullptr;
}

void CardUpgrade::GiveCard() {
    if (PlayerData* const player = Recipient()) player->UpdateInventoryItem(m_answer.unitData);
}

void CardUpgrade::GiveXP() {
    if (!std::exchange(m_hasGivenXP, true) && Recipient()) Recipient()->GainXP(m_answer.xpGained);
}

void CardUpgrade::GiveBalancesAndLevel() {
    if (std::exchange(m_hasGivenBalances, true) || !Recipient()) return;
    if (!LevelUp()) return Recipient()->UpdateCurrencies(*m_answer.currencies);
    Recipient()->SetPlayerLevel(LevelUp()->newLevel);
    Recipient()->UpdateCurrencies(*m_answer.currencies - LevelUp()->currencyReward);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

void CardUpgrade::GiveTheRest() {
    GiveXP();
    GiveBalancesAndLevel();
    if (!LevelUp()) return;
    LevelUp()->AwardCurrencyIfNotYetAwarded();
    LevelUp()->SendAttributionAnalyticsIfNotYetSent();
}

void CardUpgrade::ConveyXP(std::function<void()> onFirstArrived, std::function<void()> onAllArrived) {
    const auto flight = std::make_shared<XpFlight>(XpFlight{std::move(onFirstArrived), std::move(onAllArrived)});
    MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find();
    const bool flies =
        timelines && TutorialProgress::Get().IsLastSetComplete() &&
        timelines->TriggerTimeline(
            MetaAnimTimelineManager::c_playerGainXpFromUnitID, [flight] { flight->OnFirstArrived(); },
            [flight] { flight->OnAllArrived(); }) == MetaAnimTimelineManager::TriggerTimelineResult::Success;
    if (!flies) return flight->OnAllArrived();
    engine::Routines::Start(LandAtTheLatest(flight));
}
