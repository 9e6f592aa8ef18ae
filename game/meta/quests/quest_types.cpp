/*
 * Adds the provider that claims match rewards to the type registry.
 */
#include "game/meta/quests/quest_types.h"

#include "game/meta/quests/match_rewards.h"

void RegisterQuestTypes() {
    engine::TypeRegistry::Add<MatchRewardsClaimProvider>();
}
