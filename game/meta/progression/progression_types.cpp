#include "game/meta/progression/progression_types.h"

#include "game/meta/progression/seasons_provider.h"
#include "game/meta/progression/track_claims.h"
#include "game/meta/progression/track_rewards.h"

void RegisterProgressionTypes() {
    engine::TypeRegistry::Add<SeasonsProvider>();
    engine::TypeRegistry::Add<RovorodRewardsProgressProvider>();
    engine::TypeRegistry::Add<TrackRealmRewardClaimProvider>();
    engine::TypeRegistry::Add<TrackLeagueRewardClaimProvider>();
}
