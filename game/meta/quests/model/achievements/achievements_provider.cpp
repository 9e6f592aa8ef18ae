#include "game/meta/quests/model/achievements/achievements_provider.h"

#include "game/meta/quests/model/badge.h"
#include "game/meta/quests/model/messages.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/for_asker.h"

// What a push tells has changed.
struct AchievementUpdate {
    void Fields(RecordFields& field) {
        field("updatedAchievements", updatedAchievements)("updatedTiers", updatedTiers);
    }

    std::vector<AchievementPlayerData> updatedAchievements;
    std::vector<TierPlayerData> updatedTiers;
};

namespace {

struct Player_GetAchievementsRequest : BaseRequest {
    Player_GetAchievementsRequest() : BaseRequest("Player_GetAchievements") {}
};
struct DEV_AchievementsToggleCompleteRequest : BaseRequest {
    explicit DEV_AchievementsToggleCompleteRequest(bool complete) : BaseRequest("DEV_AchievementsToggleComplete") {
        SetEventAttribute("toggleComplete", complete);
    }
};

struct ReceivedAchievements {
    void Fields(RecordFields& field) {
        field("achievementTiers", achievementTiers)("playerAchievementData", playerAchievementData);
    }

    std::optional<std::vector<AchievementTier>> achievementTiers;
    std::optional<PlayerAchievementData> playerAchievementData;
};

// Shows each rise that the player hasn't seen, in an open chapter.
void Merge(const AchievementTier& tier, Quest& achievement, AchievementPlayerData& progress) {
    if (!tier.locked && progress.isNew && achievement.IsOngoing()) {
        Messaging::Dispatch(Messages::OnShowAchievementProgress, achievement, progress.currentScore);
        progress.isNew = false;
    }
    achievement.currentScore = progress.currentScore;
    achievement.claimed = progress.claimed;
}

}  // namespace

void AchievementsProvider::Describe(engine::TypeBuilder<AchievementsProvider>& type) {
    type.Class<Provider>("AchievementsProvider");
}

const ::PlayerAchievementData* AchievementsProvider::PlayerAchievementData() const {
    return m_playerAchievementData ? &*m_playerAchievementData : nullptr;
}

void AchievementsProvider::SetUpdatedAchievements(std::vector<AchievementTier> achievementTiers,
                                                  ::PlayerAchievementData playerAchievementData) {
    for (AchievementTier& tier : achievementTiers) {
        const auto known = playerAchievementData.achievementTierProgress.find(tier.tierId);
        if (known != playerAchievementData.achievementTierProgress.end()) {
            tier.locked = known->second.locked;
            tier.complete = known->second.complete;
            tier.claimed = known->second.claimed;
        }
        for (Quest& achievement : tier.achievements) {
            const auto progress = playerAchievementData.achievementProgress.find(achievement.questId);
            if (progress != playerAchievementData.achievementProgress.end()) Merge(tier, achievement, progress->second);
        }
    }
    m_achievementTiers = std::move(achievementTiers);
    m_playerAchievementData = std::move(playerAchievementData);
    Messaging::Dispatch(Messages::OnAchievementsReceived, m_achievementTiers);
    RefreshQuestsBadge();
}

int AchievementsProvider::GetClaimableRewardsCount() const {
    int count = 0;
    for (const AchievementTier& tier : m_achievementTiers) {
        if (tier.locked) continue;
        count += tier.complete ? !tier.claimed
                               : static_cast<int>(std::ranges::count_if(tier.achievements, &Quest::IsReadyToClaim));
    }
    return count;
}

bool AchievementsProvider::MarkAchievementAsClaimed(int tierIndex, int achievementIndex) {
    if (tierIndex < 0 || tierIndex >= std::ssize(m_achievementTiers)) return false;
    std::vector<Quest>& achievements = m_achievementTiers[static_cast<std::size_t>(tierIndex)].achievements;
    if (achievementIndex < 0 || achievementIndex >= std::ssize(achievements)) return false;
    achievements[static_cast<std::size_t>(achievementIndex)].claimed = true;
    return true;
}

// --- The backend

// The reload after a swap of accounts begins a new player, whom no answer is for that was asked for earlier.
bool AchievementsProvider::ShouldRun() const {
    return FetchGate::Get().IsOpen();
}

void AchievementsProvider::BeginPerformOperation() {
    if (m_owner.HasChanged()) {
        m_achievementTiers.clear();
        m_playerAchievementData.reset();
    }
    RequestAchievements();
    ServerMessageProvider::AddServerMessageListener({this, &AchievementsProvider::BackEndServerMessageListener});
}

void AchievementsProvider::PerformOperation() {
    if (m_retry.TakeIfDue()) RequestAchievements();
}

void AchievementsProvider::EndPerformOperation() {
    m_retry.Reset();
    ServerMessageProvider::RemoveServerMessageListener({this, &AchievementsProvider::BackEndServerMessageListener});
}

void AchievementsProvider::RequestAchievements() {
    GSRequestTracker::Send(Player_GetAchievementsRequest(),
                           ForAsker(WhileAlive(this, &AchievementsProvider::OnAchievementsResponseReceived)), true);
}

void AchievementsProvider::Dev_ToggleCompleteAll(bool completeAll) {
    GSRequestTracker::Send(DEV_AchievementsToggleCompleteRequest(completeAll),
                           ForAsker(WhileAlive(this, &AchievementsProvider::OnAchievementsResponseReceived)));
}

void AchievementsProvider::OnAchievementsResponseReceived(const PlayerDataPtr& asker,
                                                          const services::BackendAnswer& answer) {
    if (!asker) return;
    const auto received = ScriptDataOf<ReceivedAchievements>(answer);
    if (!received) return m_retry.OnFailure();
    m_retry.Reset();
    if (received->achievementTiers && received->playerAchievementData) {
        SetUpdatedAchievements(*received->achievementTiers, *received->playerAchievementData);
    }
}

void AchievementsProvider::BackEndServerMessageListener(const services::ScriptMessage& message) {
    if (message.ExtCode() != c_achievementUpdatedMessage || !m_playerAchievementData)
        return;  // the answer will hold it
    if (const auto update = TryReadRecord<AchievementUpdate>(message.Data())) OnAchievementUpdateMessage(*update);
}

void AchievementsProvider::OnAchievementUpdateMessage(const AchievementUpdate& update) {
    ::PlayerAchievementData data = *m_playerAchievementData;
    for (const AchievementPlayerData& changed : update.updatedAchievements) {
        const auto known = data.achievementProgress.find(changed.questId);
        if (known == data.achievementProgress.end()) continue;
        known->second = changed;
        known->second.isNew = true;
    }
    for (const TierPlayerData& changed : update.updatedTiers) {
        const auto known = data.achievementTierProgress.find(changed.tierId);
        if (known != data.achievementTierProgress.end()) known->second = changed;
    }
    SetUpdatedAchievements(m_achievementTiers, std::move(data));
}
