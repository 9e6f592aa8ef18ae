#include "game/meta/quests/model/achievements/achievement_claims.h"

void AchievementClaimProvider::Describe(engine::TypeBuilder<AchievementClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("AchievementClaimProvider");
}

bool AchievementClaimProvider::StartClaim(int /*tierIndex*/, int /*achievementIndex*/,
                                          std::function<void(bool success)> /*callback*/) {
    return false;
}

bool AchievementClaimProvider::HandleHomescreenTrackedResponseResolution(const AchievementClaim& /*claim*/) {
    return false;
}
