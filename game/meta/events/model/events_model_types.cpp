/*
 * Adds the event data store, the provider that talks to the server and the ladder claim provider
 * to the engine's type registry.
 */
#include "game/meta/events/model/events_model_types.h"

#include "engine/types/type_info.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/ladder/battle_ladder_claims.h"

void RegisterEventsModelTypes() {
    engine::TypeRegistry::Add<TimedEventsDataStore, TimedEventsProvider, BattleLadderClaimProvider>();
}
