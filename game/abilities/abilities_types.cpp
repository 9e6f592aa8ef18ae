#include "game/abilities/abilities_types.h"

#include "game/abilities/aoe_passive_component_base.h"
#include "game/abilities/aoe_status_effect_from_timeline.h"
#include "game/abilities/base_event_from_timeline.h"
#include "game/abilities/death_damage_passive_ability_component.h"
#include "game/abilities/driven_interpolating_movement_poolable_object.h"
#include "game/abilities/heal_passive_component.h"
#include "game/abilities/resource_generation_passive_component.h"
#include "game/abilities/spawn_passive_component.h"
#include "game/abilities/spell_effect.h"
#include "game/abilities/status_effect_apply_aoe.h"
#include "game/abilities/status_effect_apply_on_target.h"
#include "game/abilities/status_effect_manager.h"
#include "game/abilities/taunt_aoe_passive_component.h"
#include "game/core/reflection_helper.h"

void RegisterAbilitiesTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AOEPassiveComponent_Base>();
    TypeRegistry::Add<AOEStatusEffectFromTimeline>();
    TypeRegistry::Add<BaseEventFromTimeline>();
    TypeRegistry::Add<DeathDamagePassiveAbilityComponent>();
    TypeRegistry::Add<DrivenInterpolatingMovementPoolableObject>();
    TypeRegistry::Add<HealPassiveComponent>();
    TypeRegistry::Add<ResourceGenerationPassiveComponent>();
    TypeRegistry::Add<SpawnPassiveComponent>();
    TypeRegistry::Add<SpellEffect>();
    TypeRegistry::Add<StatusEffectApply_AOE>();
    TypeRegistry::Add<StatusEffectApply_OnTarget>();
    TypeRegistry::Add<TauntAOEPassiveComponent>();

    UnitStatusEffects::SetCreator([](UnitBase& unit, LockstepAttackable* attackable, AttackComponentBase* attack,
                                     MoveComponentBase* move) -> std::unique_ptr<UnitStatusEffects> {
        return std::make_unique<StatusEffectManager>(StatusEffectVictim{unit, attackable, attack, move});
    });
}
