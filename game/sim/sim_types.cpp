/*
 * Registers the simulation's classes with the engine's type registry, under the name of the game
 * assembly. The catalogue's types are registered first, through their own function.
 */
#include "game/sim/sim_types.h"

#include "game/core/utilities/reflection_helper.h"
#include "game/player/catalogue/catalogue_types.h"
#include "game/sim/commands/action.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/commands/lockstep_sim_perf_counter.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/lockstep_animation.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/grid/flowfield_modifier.h"
#include "game/sim/grid/spatial_hash_grid.h"

void RegisterSimTypes() {
    RegisterCatalogueTypes();
    using engine::TypeRegistry;
    // The Add calls below name no module themselves, so they rely on this one coming before them
    // and after the catalogue's registration, which may have begun another.
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    // Registration is by hand: a new simulation class that must be found through the registry
    // needs a line of its own here.
    TypeRegistry::Add<EnvGrid>();
    TypeRegistry::Add<SpatialHashGrid>();
    TypeRegistry::Add<FlowfieldModifier>();
    TypeRegistry::Add<EntityHealth>();
    TypeRegistry::Add<EntityCollider>();
    TypeRegistry::Add<LockstepEntity>();
    TypeRegistry::Add<ComponentBase>();
    TypeRegistry::Add<LockstepResourceBar>();
    TypeRegistry::Add<LockstepAnimation>();
    TypeRegistry::Add<LockstepActions>();
    TypeRegistry::Add<LockstepAction>();
    TypeRegistry::Add<LockstepAction_Spawn>();
    TypeRegistry::Add<LockstepAction_HeroAbilityBase>();
    TypeRegistry::Add<LockstepAction_TriggerHeroAbility>();
    TypeRegistry::Add<LockstepAction_BurnHeroAbility>();
    TypeRegistry::Add<LockstepAction_GeneralAbilityTrigger>();
    TypeRegistry::Add<LockstepAction_BuffStatRange>();
    TypeRegistry::Add<LockstepManager>();
    TypeRegistry::Add<LockstepSimPerfCounter>();
}
