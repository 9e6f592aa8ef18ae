#pragma once

#include <optional>
#include <vector>

#include "game/core/services/provider.h"
#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/online/requests/retry_timer.h"
#include "game/player/model/data_owner.h"
#include "services/backend/messages.h"

// Keeps the chapters of achievements, with the player's progress merged into them.
class AchievementsProvider : public QM::Provider<AchievementsProvider> {
public:
    static void Describe(engine::TypeBuilder<AchievementsProvider>& type);
    static constexpr const char* c_achievementUpdatedMessage = "achievementUpdated";

    const std::vector<AchievementTier>& AchievementTiers() const { return m_achievementTiers; }
    const ::PlayerAchievementData* PlayerAchievementData() const;  // none before the first answer
    // Both arguments may be what this provider holds.
    void SetUpdatedAchievements(std::vector<AchievementTier> achievementTiers,
                                ::PlayerAchievementData playerAchievementData);

    int GetClaimableRewardsCount() const;                                // a complete chapter counts once
    bool MarkAchievementAsClaimed(int tierIndex, int achievementIndex);  // false: there is none
    void RequestAchievements();
    void Dev_ToggleCompleteAll(bool completeAll);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    void OnAchievementsResponseReceived(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void BackEndServerMessageListener(const services::ScriptMessage& message);
    void OnAchievementUpdateMessage(const struct AchievementUpdate& update);

    DataOwner m_owner;
    std::vector<AchievementTier> m_achievementTiers;
    std::optional<::PlayerAchievementData> m_playerAchievementData;
    RetryTimer m_retry;
};
