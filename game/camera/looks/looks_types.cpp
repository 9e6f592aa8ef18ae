/*
 * Registers the component and asset classes for looks in the game assembly's module, and adds the
 * check of the units' looks to the content checks.
 */
#include "game/camera/looks/looks_types.h"

#include "engine/content/content_checks.h"
#include "game/camera/looks/ar_mode_lighting.h"
#include "game/camera/looks/arena_looks.h"
#include "game/camera/looks/decal_plane.h"
#include "game/camera/looks/environment_modifier.h"
#include "game/camera/looks/looks_check.h"
#include "game/camera/looks/material_fx_manager.h"
#include "game/camera/looks/player_material_swapper.h"
#include "game/camera/looks/point_light.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/core/utilities/reflection_helper.h"

void RegisterLooksTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<ARModeLighting>();
    TypeRegistry::Add<ArenaLooks>();
    TypeRegistry::Add<BlobShadowManager>();
    TypeRegistry::Add<DissolveConfig>();
    TypeRegistry::Add<EnvironmentLightingEffect>();
    TypeRegistry::Add<EnvironmentModifier>();
    TypeRegistry::Add<MaterialFXManager>();
    TypeRegistry::Add<PlayerMaterialSwapper>();
    TypeRegistry::Add<PostFXManager>();
    TypeRegistry::Add<PostFXManagerProfileOverrider>();
    TypeRegistry::Add<PostFXProfile>();
    TypeRegistry::Add<PostFXSharedAssets>();
    TypeRegistry::Add<QM::DecalManager>();
    TypeRegistry::Add<QM::DecalPlane>();
    TypeRegistry::Add<QM::LightManager>();
    TypeRegistry::Add<QM::PointLight>();
    TypeRegistry::Add<QM::PointLightFlash>();
    // Only the function is handed over, and nothing is checked at this point. When it runs it asks
    // units for their MaterialFXManager and loads a QM::DecalManager, both of which are among the
    // types added above.
    engine::ContentChecks::Add(CheckUnitLooks);
}
