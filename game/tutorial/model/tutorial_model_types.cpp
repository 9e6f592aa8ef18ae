/*
 * Adds the tutorial's data types and its time slower to the engine's type registry in one call.
 */
#include "game/tutorial/model/tutorial_model_types.h"

#include "engine/types/type_info.h"
#include "game/tutorial/model/data/tutorial_set.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/model/time_slower.h"

void RegisterTutorialModelTypes() {
    engine::TypeRegistry::Add<TutorialSetData, TutorialData, TutorialTimeSlower>();
}
