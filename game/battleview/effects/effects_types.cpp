/*
 * Enters the effect components in the engine's type registry, all of them under the module name
 * that ReflectionHelper gives for the game assembly.
 */
#include "game/battleview/effects/effects_types.h"

#include "game/battleview/effects/animate_material_property.h"
#include "game/battleview/effects/animation_vfx.h"
#include "game/battleview/effects/effect_carrier.h"
#include "game/battleview/effects/multi_part_vfx.h"
#include "game/battleview/effects/particles_vfx.h"
#include "game/battleview/effects/pooled_vfx.h"
#include "game/battleview/effects/weapon_trail.h"
#include "game/core/utilities/reflection_helper.h"

void RegisterEffectsTypes() {
    using engine::TypeRegistry;
    // The module is begun before the first Add, because the Add calls name no module themselves
    // and rely on the one begun last.
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AnimateMaterialProperty>();
    TypeRegistry::Add<AnimationVFX>();
    TypeRegistry::Add<EffectCarrier>();
    TypeRegistry::Add<MultiPartVFX>();
    TypeRegistry::Add<ParticlesVFX>();
    TypeRegistry::Add<SpawnedPoolableMultiPartVFX>();
    TypeRegistry::Add<SpawnedPoolableVFX>();
    TypeRegistry::Add<UnitAttachedVFX>();
    TypeRegistry::Add<WeaponTrail>();
}
