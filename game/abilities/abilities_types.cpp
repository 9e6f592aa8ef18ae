#include "game/abilities/abilities_types.h"

#include "game/abilities/aoe_passive_component_base.h"
#include "game/abilities/aoe_status_effect_from_timeline.h"
#include "game/abilities/base_event_from_timeline.h"
#include "game/abilities/bat_swarm_spell_aoe_with_transitions.h"
#include "game/abilities/damage_spell_progressive_rectangle.h"
#include "game/abilities/death_damage_passive_ability_component.h"
#include "game/abilities/driven_interpolating_movement_poolable_object.h"
#include "game/abilities/general_ability_comp_attack_arena.h"
#include "game/abilities/general_ability_comp_brugnar.h"
#include "game/abilities/general_ability_comp_lord_argentor_lightning_hammer.h"
#include "game/abilities/general_ability_comp_spawn_units.h"
#include "game/abilities/general_ability_comp_vesperine_life_drain.h"
#include "game/abilities/harvest_of_spirits_lifedrain.h"
#include "game/abilities/harvest_of_spirits_view.h"
#include "game/abilities/heal_passive_component.h"
#include "game/abilities/hero_ability_comp_aimed_projectiles.h"
#include "game/abilities/hero_ability_comp_attack_aoe.h"
#include "game/abilities/hero_ability_comp_charge.h"
#include "game/abilities/hero_ability_comp_crimsonbrute_slam.h"
#include "game/abilities/hero_ability_comp_damage_and_heal_aoe.h"
#include "game/abilities/hero_ability_comp_explode.h"
#include "game/abilities/hero_ability_comp_leap.h"
#include "game/abilities/hero_ability_comp_move_and_spawn_unit.h"
#include "game/abilities/hero_ability_comp_progressive_rectangle_damage.h"
#include "game/abilities/hero_ability_comp_root_single_unit.h"
#include "game/abilities/hero_ability_comp_self_heal.h"
#include "game/abilities/hero_ability_comp_self_status_effect.h"
#include "game/abilities/hero_ability_comp_spawn.h"
#include "game/abilities/hero_ability_comp_spawn_and_self_heal.h"
#include "game/abilities/hero_ability_comp_spawn_lady_mirewen.h"
#include "game/abilities/hero_ability_comp_spawn_target_self.h"
#include "game/abilities/hero_ability_comp_teleport.h"
#include "game/abilities/hero_ability_comp_teleport_and_apply_status_effect.h"
#include "game/abilities/hero_ability_comp_vorrash_slam.h"
#include "game/abilities/interuptable_status_effect_spell_with_transitions.h"
#include "game/abilities/life_drain_beam.h"
#include "game/abilities/lord_argentor_lightning_hammer.h"
#include "game/abilities/multi_part_vfx.h"
#include "game/abilities/oozrik_ability_spell_aoe_with_transitions.h"
#include "game/abilities/oozrik_trail_spell_aoe_with_transitions.h"
#include "game/abilities/resource_generation_passive_component.h"
#include "game/abilities/spawn_passive_component.h"
#include "game/abilities/spell_aoe.h"
#include "game/abilities/spell_aoe_with_repeatable_transitions.h"
#include "game/abilities/spell_aoe_with_transitions_with_thrown_entity.h"
#include "game/abilities/spell_effect.h"
#include "game/abilities/spell_effect_apply_status_effect.h"
#include "game/abilities/spell_effect_blast.h"
#include "game/abilities/spell_effect_confuse.h"
#include "game/abilities/spell_effect_damage_over_time.h"
#include "game/abilities/spell_effect_freeze_effect.h"
#include "game/abilities/spell_effect_jade_vinecloud.h"
#include "game/abilities/spell_effect_multi_blast.h"
#include "game/abilities/spell_effect_pitlaunchers.h"
#include "game/abilities/spell_effect_rings_of_torment.h"
#include "game/abilities/spell_effect_slow_down.h"
#include "game/abilities/status_effect_apply_aoe.h"
#include "game/abilities/status_effect_apply_on_target.h"
#include "game/abilities/status_effect_manager.h"
#include "game/abilities/target_zone_box_travelling_rectangle.h"
#include "game/abilities/target_zone_circle.h"
#include "game/abilities/target_zone_frontal_cone.h"
#include "game/abilities/taunt_aoe_passive_component.h"
#include "game/abilities/thaloq_skyweaver_black_hole.h"
#include "game/abilities/trundlebeast_stomp.h"
#include "game/abilities/wall_of_fire_spell.h"
#include "game/core/reflection_helper.h"
#include "game/units/units_types.h"

void RegisterAbilitiesTypes() {
    RegisterUnitsTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AOEPassiveComponent_Base>();
    TypeRegistry::Add<AOEStatusEffectFromTimeline>();
    TypeRegistry::Add<BaseEventFromTimeline>();
    TypeRegistry::Add<BatSwarm_SpellAOEWithTransitions>();
    TypeRegistry::Add<Damage_SpellProgressiveRectangle>();
    TypeRegistry::Add<DeathDamagePassiveAbilityComponent>();
    TypeRegistry::Add<DrivenInterpolatingMovementPoolableObject>();
    TypeRegistry::Add<GeneralAbilityComp_Base>();
    TypeRegistry::Add<GeneralAbilityComp_Brugnar>();
    TypeRegistry::Add<GeneralAbilityComp_LordArgentorLightningHammer>();
    TypeRegistry::Add<GeneralAbilityComp_SpawnUnits>();
    TypeRegistry::Add<GeneralAbilityComp_VesperineLifeDrain>();
    TypeRegistry::Add<GeneralAbilityCompAttackArena>();
    TypeRegistry::Add<HarvestOfSpirits_Lifedrain>();
    TypeRegistry::Add<HarvestOfSpirits_View>();
    TypeRegistry::Add<HealPassiveComponent>();
    TypeRegistry::Add<HeroAbilityCompAimedProjectiles>();
    TypeRegistry::Add<HeroAbilityCompAttackAOE>();
    TypeRegistry::Add<HeroAbilityCompCharge>();
    TypeRegistry::Add<HeroAbilityCompCrimsonbruteSlam>();
    TypeRegistry::Add<HeroAbilityCompDamageAndHealAOE>();
    TypeRegistry::Add<HeroAbilityCompExplode>();
    TypeRegistry::Add<HeroAbilityCompLeap>();
    TypeRegistry::Add<HeroAbilityCompMoveAndSpawnUnit>();
    TypeRegistry::Add<HeroAbilityCompProgressiveRectangleDamage>();
    TypeRegistry::Add<HeroAbilityCompRootSingleUnit>();
    TypeRegistry::Add<HeroAbilityCompSelfHeal>();
    TypeRegistry::Add<HeroAbilityCompSelfStatusEffect>();
    TypeRegistry::Add<HeroAbilityCompSpawn>();
    TypeRegistry::Add<HeroAbilityCompSpawnAndSelfHeal>();
    TypeRegistry::Add<HeroAbilityCompSpawnLadyMirewen>();
    TypeRegistry::Add<HeroAbilityCompSpawnTargetSelf>();
    TypeRegistry::Add<HeroAbilityCompTeleport>();
    TypeRegistry::Add<HeroAbilityCompTeleportAndApplyStatusEffect>();
    TypeRegistry::Add<HeroAbilityCompVorrashSlam>();
    TypeRegistry::Add<HeroAbilityLeapBase>();
    TypeRegistry::Add<InteruptableStatusEffect_SpellWithTransitions>();
    TypeRegistry::Add<LifeDrainBeam>();
    TypeRegistry::Add<LordArgentorLightningHammer>();
    TypeRegistry::Add<MultiPartVFX>();
    TypeRegistry::Add<OozrikAbility_SpellAOEWithTransitions>();
    TypeRegistry::Add<OozrikTrail_SpellAOEWithTransitions>();
    TypeRegistry::Add<ResourceGenerationPassiveComponent>();
    TypeRegistry::Add<SpawnPassiveComponent>();
    TypeRegistry::Add<SpellAOE>();
    TypeRegistry::Add<SpellAOEWithRepeatableTransitions>();
    TypeRegistry::Add<SpellAOEWithTransitions>();
    TypeRegistry::Add<SpellAOEWithTransitionsWithThrownEntity>();
    TypeRegistry::Add<SpellBase>();
    TypeRegistry::Add<SpellEffect>();
    TypeRegistry::Add<SpellEffect_ApplyStatusEffect>();
    TypeRegistry::Add<SpellEffect_Blast>();
    TypeRegistry::Add<SpellEffect_Confuse>();
    TypeRegistry::Add<SpellEffect_DamageOverTime>();
    TypeRegistry::Add<SpellEffect_Freeze_Effect>();
    TypeRegistry::Add<SpellEffect_JadeVinecloud>();
    TypeRegistry::Add<SpellEffect_Lifedrain>();
    TypeRegistry::Add<SpellEffect_LifedrainOverTime>();
    TypeRegistry::Add<SpellEffect_MultiBlast>();
    TypeRegistry::Add<SpellEffect_Pitlaunchers>();
    TypeRegistry::Add<SpellEffect_RingsOfTorment>();
    TypeRegistry::Add<SpellEffect_SlowDown>();
    TypeRegistry::Add<SpellEffect_StatusEffect>();
    TypeRegistry::Add<SpellEffect_Wanderer>();
    TypeRegistry::Add<SpellProgressiveRectangleBase>();
    TypeRegistry::Add<SpellWithTransitions>();
    TypeRegistry::Add<StatusEffectApply_AOE>();
    TypeRegistry::Add<StatusEffectApply_OnTarget>();
    TypeRegistry::Add<TargetZone>();
    TypeRegistry::Add<TargetZone_Box>();
    TypeRegistry::Add<TargetZone_Box_TravellingRectangle>();
    TypeRegistry::Add<TargetZone_Circle>();
    TypeRegistry::Add<TargetZone_FrontalCone>();
    TypeRegistry::Add<TauntAOEPassiveComponent>();
    TypeRegistry::Add<ThaloqSkyweaverBlackHole>();
    TypeRegistry::Add<TrundlebeastStomp>();
    TypeRegistry::Add<VesperineLifeDrain_View>();
    TypeRegistry::Add<WallOfFireSpell>();

    UnitStatusEffects::SetCreator([](UnitBase& unit, LockstepAttackable* attackable, AttackComponentBase* attack,
                                     MoveComponentBase* move) -> std::unique_ptr<UnitStatusEffects> {
        return std::make_unique<StatusEffectManager>(StatusEffectVictim{unit, attackable, attack, move});
    });
}
