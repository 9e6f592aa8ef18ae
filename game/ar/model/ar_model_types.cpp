#include "game/ar/model/ar_model_types.h"

#include "engine/types/type_info.h"
#include "game/ar/model/ar_local_multiplayer_manager.h"
#include "game/ar/model/ar_mode_fade_to_black.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/ar_touch_controls.h"
#include "game/ar/model/bone_controller.h"
#include "game/ar/model/world_map_manager.h"

void RegisterARModelTypes() {
    engine::TypeRegistry::Add<ARModeManager, ARModeSceneSettings, ARShadowSettings, ARModeFadeToBlack>();
    engine::TypeRegistry::Add<ARLocalMultiplayerManager, WorldMapManager>();
    engine::TypeRegistry::Add<ARTouchControls, BoneController>();
}
