#include "game/sim/sim_types.h"

#include "game/core/reflection_helper.h"
#include "game/player/catalogue/catalogue_types.h"
#include "game/sim/action.h"
#include "game/sim/entity.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/grid/flowfield_modifier.h"
#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/lockstep_animation.h"
#include "game/sim/lockstep_manager.h"
#include "game/sim/lockstep_sim_perf_counter.h"
#include "game/sim/resource_bar.h"

void RegisterSimTypes() {
    RegisterCatalogueTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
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
