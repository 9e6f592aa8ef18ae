#include "game/meta/quests/model/achievements/achievements_provider.h"

void AchievementsProvider::Describe(engine::TypeBuilder<AchievementsProvider>& type) {
    type.Class<Provider>("AchievementsProvider");
}

const ::PlayerAchievementData* AchievementsProvider::PlayerAchievementData() const {
    return m_playerAchievementData ? &*m_playerAchievementData : nullptr;
}

void AchievementsProvider::SetUpdatedAchievements(std::vector<AchievementTier> achievementTiers,
                                                  ::PlayerAchievementData playerAchievementData) {
    m_achievementTiers = std::move(achievementTiers);
    m_playerAchievementData = std::move(playerAchievementData);
}

int AchievementsProvider::GetClaimableRewardsCount() const {
    return 0;
}
bool AchievementsProvider::MarkAchievementAsClaimed(int /*tierIndex*/, int /*achievementIndex*/) {
    return false;
}
void AchievementsProvider::Dev_ToggleCompleteAll(bool /*completeAll*/) {}

bool AchievementsProvider::ShouldRun() const {
    return false;
}
void AchievementsProvider::BeginPerformOperation() {}
void AchievementsProvider::EndPerformOperation() {}
