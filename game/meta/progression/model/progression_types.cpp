#include "game/meta/progression/model/progression_types.h"

#include "engine/content/content_checks.h"
#include "game/meta/progression/model/seasons/arenas_check.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/track/claims.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/progression/model/victory/claims.h"

void RegisterProgressionTypes() {
    engine::TypeRegistry::Add<SeasonsProvider>();
    engine::TypeRegistry::Add<RovorodRewardsProgressProvider>();
    engine::TypeRegistry::Add<TrackRealmRewardClaimProvider>();
    engine::TypeRegistry::Add<TrackLeagueRewardClaimProvider>();
    engine::TypeRegistry::Add<VictoryRewardsClaimAttachedRewardProvider>();
    engine::ContentChecks::Add(CheckArenas);
}
