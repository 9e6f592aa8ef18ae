#include "game/meta/chests/model/chests_model_types.h"

#include "engine/types/type_info.h"
#include "game/meta/chests/model/claims/gacha_definitions_provider.h"
#include "game/meta/chests/model/claims/gacha_manager.h"

void RegisterChestsModelTypes() {
    engine::TypeRegistry::Add<GachaDefinitionsProvider, GachaManager>();
}
