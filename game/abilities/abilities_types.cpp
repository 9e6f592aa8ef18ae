/*
 * Puts the ability, spell, effect, passive and target zone classes into the engine's type
 * registry, then tells units how to make their status effects. One function does it in a fixed
 * sequence: the units' types, the module, one Add for each class, and last the creator for
 * UnitStatusEffects. Nothing is returned or kept here; the results are reached through static
 * calls on TypeRegistry and UnitStatusEffects. The include list is long because Add is a template
 * that is instantiated here with each class.
 */
#include "game/abilities/abilities_types.h"

#include "game/abilities/effects/apply_status_effect.h"
#include "game/abilities/effects/blast.h"
#include "game/abilities/effects/confuse.h"
#include "game/abilities/effects/damage_over_time.h"
#include "game/abilities/effects/freeze_effect.h"
#include "game/abilities/effects/jade_vinecloud.h"
#include "game/abilities/effects/multi_blast.h"
#include "game/abilities/effects/pitlaunchers.h"
#include "game/abilities/effects/rings_of_torment.h"
#include "game/abilities/effects/slow_down.h"
#include "game/abilities/effects/spell_effect.h"
#include "game/abilities/general/attack_arena.h"
#include "game/abilities/general/brugnar.h"
#include "game/abilities/general/life_drain_beam.h"
#include "game/abilities/general/lightning_hammer.h"
#include "game/abilities/general/lord_argentor_lightning_hammer.h"
#include "game/abilities/general/spawn_units.h"
#include "game/abilities/general/vesperine_life_drain.h"
#include "game/abilities/hero/aimed_projectiles.h"
#include "game/abilities/hero/attack_aoe.h"
#include "game/abilities/hero/damage_and_heal_aoe.h"
#include "game/abilities/hero/explode.h"
#include "game/abilities/hero/moves/charge.h"
#include "game/abilities/hero/moves/crimsonbrute_slam.h"
#include "game/abilities/hero/moves/leap.h"
#include "game/abilities/hero/moves/teleport.h"
#include "game/abilities/hero/moves/teleport_and_apply_status_effect.h"
#include "game/abilities/hero/progressive_rectangle_damage.h"
#include "game/abilities/hero/root_single_unit.h"
#include "game/abilities/hero/self_heal.h"
#include "game/abilities/hero/self_status_effect.h"
#include "game/abilities/hero/summons/move_and_spawn_unit.h"
#include "game/abilities/hero/summons/spawn.h"
#include "game/abilities/hero/summons/spawn_and_self_heal.h"
#include "game/abilities/hero/summons/spawn_lady_mirewen.h"
#include "game/abilities/hero/summons/spawn_target_self.h"
#include "game/abilities/hero/vorrash_slam.h"
#include "game/abilities/passives/aoe_passive_component_base.h"
#include "game/abilities/passives/death_damage_passive_ability_component.h"
#include "game/abilities/passives/heal_passive_component.h"
#include "game/abilities/passives/resource_generation_passive_component.h"
#include "game/abilities/passives/spawn_passive_component.h"
#include "game/abilities/passives/taunt_aoe_passive_component.h"
#include "game/abilities/spells/aoe.h"
#include "game/abilities/spells/aoe_with_repeatable_transitions.h"
#include "game/abilities/spells/aoe_with_transitions_with_thrown_entity.h"
#include "game/abilities/spells/driven_interpolating_movement_poolable_object.h"
#include "game/abilities/spells/named/bat_swarm_spell_aoe_with_transitions.h"
#include "game/abilities/spells/named/damage_spell_progressive_rectangle.h"
#include "game/abilities/spells/named/harvest_of_spirits_lifedrain.h"
#include "game/abilities/spells/named/harvest_of_spirits_view.h"
#include "game/abilities/spells/named/interuptable_status_effect_spell_with_transitions.h"
#include "game/abilities/spells/named/oozrik_ability_spell_aoe_with_transitions.h"
#include "game/abilities/spells/named/oozrik_trail_spell_aoe_with_transitions.h"
#include "game/abilities/spells/named/thaloq_skyweaver_black_hole.h"
#include "game/abilities/spells/named/trundlebeast_stomp.h"
#include "game/abilities/spells/named/wall_of_fire_spell.h"
#include "game/abilities/status/aoe_status_effect_from_timeline.h"
#include "game/abilities/status/apply_aoe.h"
#include "game/abilities/status/apply_on_target.h"
#include "game/abilities/status/base_event_from_timeline.h"
#include "game/abilities/status/manager.h"
#include "game/abilities/zones/box_travelling_rectangle.h"
#include "game/abilities/zones/circle.h"
#include "game/abilities/zones/frontal_cone.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/units/units_types.h"

// Takes nothing and returns nothing, so a caller is told of no failure. Whatever looks these
// classes up in the registry, or creates units with status effects, has to come after this call,
// since the names and the creator are set here.
void RegisterAbilitiesTypes() {
    // The units' types go ahead of BeginModule. The Add calls below name no module themselves, so
    // they rely on the one begun last; a registration that begins a module of its own must not
    // stand between BeginModule and them.
    RegisterUnitsTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    // The list is alphabetical, letter case aside, and not in order of inheritance:
    // SpellEffect_ApplyStatusEffect, for one, is added before its base SpellEffect_StatusEffect. A
    // new class needs its header above and an Add of its own here. Leaving the Add out still
    // compiles, but the class is then missing from the registry.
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
    TypeRegistry::Add<OozrikAbility_SpellAOEWithTransitions>();
    TypeRegistry::Add<OozrikTrail_SpellAOEWithTransitions>();
    TypeRegistry::Add<ResourceGenerationPassiveComponent>();
    TypeRegistry::Add<SpawnPassiveComponent>();
    TypeRegistry::Add<SpellAOE>();
    TypeRegistry::Add<SpellAOEWithRepeatableTransitions>();
    TypeRegistry::Add<SpellAOEWithTransitions>();
    TypeRegistry::Add<SpellAOEWithTransitionsWithThrownEntity>();
    TypeRegistry::Add<SpellBase>();
    // Effects such as SpellEffect_Blast give their name, base and data fields in a static Describe
    // of their own. The name is a string there, so renaming the C++ class alone does not change
    // it. A new data field belongs in that Describe and leaves this list as it is.
    TypeRegistry::Add<SpellEffect>();
    TypeRegistry::Add<SpellEffect_ApplyStatusEffect>();
    TypeRegistry::Add<SpellEffect_Blast>();
    TypeRegistry::Add<SpellEffect_Confuse>();
    TypeRegistry::Add<SpellEffect_DamageOverTime>();
    TypeRegistry::Add<SpellEffect_Freeze_Effect>();
    TypeRegistry::Add<SpellEffect_JadeVinecloud>();
    // Declared in blast.h beside its base SpellEffect_Blast, as SpellEffect_LifedrainOverTime is
    // in damage_over_time.h. Neither has a header of its own name, so each of those two includes
    // serves two classes of this list.
    TypeRegistry::Add<SpellEffect_Lifedrain>();
    TypeRegistry::Add<SpellEffect_LifedrainOverTime>();
    TypeRegistry::Add<SpellEffect_MultiBlast>();
    TypeRegistry::Add<SpellEffect_Pitlaunchers>();
    TypeRegistry::Add<SpellEffect_RingsOfTorment>();
    TypeRegistry::Add<SpellEffect_SlowDown>();
    // Base of the apply, confuse and freeze effects. Their headers bring in its own, hence there
    // is no include for it above.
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

    // Units know UnitStatusEffects, while StatusEffectManager belongs to the abilities; this
    // creator joins the two at run time. The unit comes as a reference and so has to exist. The
    // attackable, attack and move parts are pointers and are passed on as they are, null included.
    UnitStatusEffects::SetCreator([](UnitBase& unit, LockstepAttackable* attackable, AttackComponentBase* attack,
                                     MoveComponentBase* move) -> std::unique_ptr<UnitStatusEffects> {
        // The braces fill StatusEffectVictim in the order unit, attackable, attack, move, so its
        // members must keep that order. The written return type turns the pointer to
        // StatusEffectManager into one to UnitStatusEffects, and whoever calls the creator owns
        // the result.
        return std::make_unique<StatusEffectManager>(StatusEffectVictim{unit, attackable, attack, move});
    });
}
