/*
 * Makes the augmented-reality types known to the engine's type registry, in one call per group of
 * related types. Each of the four listed types whose code is here (ARTouchControls, ARBoneMapper,
 * ARHumanBodyTracker, BoneController) describes its own name and fields in a static Describe. A
 * new type has to join one of these lists to be registered here.
 */
#include "game/ar/model/ar_model_types.h"

#include "engine/types/type_info.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/bodies/ar_human_body_tracker.h"
#include "game/ar/model/local_match/apple_local_multiplayer_manager.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/model/local_match/world_map_manager.h"
#include "game/ar/model/looks/ar_mode_fade_to_black.h"
#include "game/ar/model/looks/ar_mode_swaps.h"
#include "game/ar/model/sharing/remote_usdz_provider.h"
#include "game/ar/model/touch/ar_map_placement_controls.h"

void RegisterARModelTypes() {
    engine::TypeRegistry::Add<ARModeManager, ARModeSceneSettings, ARShadowSettings, ARModeFadeToBlack,
                              ARModeLightProbeSwapper, ARModeEnvironmentMaterialSwitch>();
    engine::TypeRegistry::Add<ARLocalMultiplayerManager, AppleLocalMultiplayerManager, WorldMapManager>();
    engine::TypeRegistry::Add<ARTouchControls, ARLocalGameplayControls, ARMapPlacementControls>();
    engine::TypeRegistry::Add<ARBoneMapper, ARHumanBodyTracker, BoneController>();
    engine::TypeRegistry::Add<QM::USDZList, RemoteUSDZProvider>();
}
