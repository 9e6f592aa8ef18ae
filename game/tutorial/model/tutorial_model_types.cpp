#include "game/tutorial/model/tutorial_model_types.h"

#include "engine/types/type_info.h"
#include "game/tutorial/model/data/tutorial_set.h"

void RegisterTutorialModelTypes() {
    engine::TypeRegistry::Add<TutorialSetData>();
}
