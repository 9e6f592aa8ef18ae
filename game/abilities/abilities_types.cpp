#include "game/abilities/abilities_types.h"

#include "game/abilities/general_ability_comp_attack_arena.h"
#include "game/abilities/general_ability_comp_brugnar.h"
#include "game/abilities/general_ability_comp_lord_argentor_lightning_hammer.h"
#include "game/abilities/general_ability_comp_spawn_units.h"
#include "game/abilities/general_ability_comp_vesperine_life_drain.h"
#include "game/abilities/lord_argentor_lightning_hammer.h"
#include "game/abilities/thaloq_skyweaver_black_hole.h"
#include "game/core/reflection_helper.h"

void RegisterAbilitiesTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<GeneralAbilityCompAttackArena>();
    TypeRegistry::Add<GeneralAbilityComp_Base>();
    TypeRegistry::Add<GeneralAbilityComp_Brugnar>();
    TypeRegistry::Add<GeneralAbilityComp_LordArgentorLightningHammer>();
    TypeRegistry::Add<GeneralAbilityComp_SpawnUnits>();
    TypeRegistry::Add<GeneralAbilityComp_VesperineLifeDrain>();
    TypeRegistry::Add<LordArgentorLightningHammer>();
    TypeRegistry::Add<ThaloqSkyweaverBlackHole>();
    TypeRegistry::Add<VesperineLifeDrain_View>();
}
