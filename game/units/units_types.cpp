/*
 * Puts the classes of units and combat, with their movement, targeting and states, into the
 * engine's type registry, where content and code look for them, and adds one content check. A
 * single function does it from top to bottom: the types of the simulation and the effects first,
 * then the module, then one entry for each class, then the check. The entries don't say which
 * module they belong to, so the order of these steps matters. The headers are needed because each
 * entry is a template call on the class itself.
 */
#include "game/units/units_types.h"

#include "engine/content/content_checks.h"
#include "game/battleview/effects/effects_types.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/sim/sim_types.h"
#include "game/units/animation/animation_event_dispatcher.h"
#include "game/units/animation/state_behaviours.h"
#include "game/units/animation/unit_animation_meta_data.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/attacks/attack_component_ranged_aoe.h"
#include "game/units/attacks/attack_component_turret.h"
#include "game/units/attacks/attack_damage_ramp.h"
#include "game/units/attacks/attack_on_tick_component.h"
#include "game/units/attacks/attack_over_time_component.h"
#include "game/units/attacks/attack_over_time_component_thaloq_skyweaver.h"
#include "game/units/attacks/attack_over_time_with_status_effect_component.h"
#include "game/units/attacks/attack_with_status_effect_component.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/attacks/rotating_orbs_component.h"
#include "game/units/health/die_after_time_component.h"
#include "game/units/health/knockback_config.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effect_apply_base.h"
#include "game/units/health/status_effects.h"
#include "game/units/health/status_effects_check.h"
#include "game/units/kinds/assassin_unit.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/haldor_unit.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/kinds/resource_crystal.h"
#include "game/units/kinds/runt_gunner_unit.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/kinds/unit_charge.h"
#include "game/units/kinds/unit_ground.h"
#include "game/units/kinds/unit_tower.h"
#include "game/units/kinds/unit_without_attackable.h"
#include "game/units/movement/air.h"
#include "game/units/movement/base.h"
#include "game/units/movement/charge.h"
#include "game/units/movement/collision_poly.h"
#include "game/units/movement/disallow_movement_after_target_reached_component.h"
#include "game/units/movement/ground.h"
#include "game/units/movement/ground_locked_position.h"
#include "game/units/movement/lane_link_entity.h"
#include "game/units/movement/lock_to_parent_while_spawning_component.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/movement/reveller_of_veyliss.h"
#include "game/units/movement/thrown_object.h"
#include "game/units/projectiles/beam_projectile_unit.h"
#include "game/units/projectiles/bullet_def.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/projectiles/pierced_shot_projectile_unit.h"
#include "game/units/projectiles/projectile_unit.h"
#include "game/units/projectiles/range_attacking_entity.h"
#include "game/units/projectiles/thrown_entity.h"
#include "game/units/spawning/arena_object_selector.h"
#include "game/units/spawning/distance_based_spawn_component.h"
#include "game/units/spawning/general_troop_spawner.h"
#include "game/units/spawning/unit_group_spawner.h"
#include "game/units/states/death.h"
#include "game/units/states/fighting/acquire_target.h"
#include "game/units/states/fighting/attack.h"
#include "game/units/states/fighting/charge_attack.h"
#include "game/units/states/fighting/frozen.h"
#include "game/units/states/fighting/general_ability.h"
#include "game/units/states/fighting/hero_ability.h"
#include "game/units/states/fighting/hero_ability_face_target.h"
#include "game/units/states/fighting/knock_back.h"
#include "game/units/states/fighting/move_to_target.h"
#include "game/units/states/fighting/turret_idle.h"
#include "game/units/states/idle.h"
#include "game/units/states/inactive.h"
#include "game/units/states/inactive_exit.h"
#include "game/units/states/match_ended.h"
#include "game/units/states/spawn.h"
#include "game/units/states/spawn_spell_hero.h"
#include "game/units/states/spawn_via_riftdoor.h"
#include "game/units/states/utility_set_bool_on_event.h"
#include "game/units/states/wait_lockstep.h"
#include "game/units/stats/tower_container.h"
#include "game/units/stats/unit_container.h"
#include "game/units/targeting/ai_triggers.h"
#include "game/units/targeting/base_targeting_priority.h"
#include "game/units/targeting/targeting_component.h"
#include "game/units/targeting/unit_activatable.h"
#include "game/units/targeting/unit_activator.h"
#include "game/units/targeting/unit_targeting_component.h"
#include "game/units/targeting/unit_targeting_priority.h"

// Runs the registration of the simulation and effects types itself, so a caller needs no separate
// calls for those. It keeps no note of having run: a second call would go through every step
// again, the adding of the content check included.
void RegisterUnitsTypes() {
    // Both calls stay above BeginModule. Should either open a module of its own, the entries below
    // would otherwise follow that one instead of the module meant for them.
    RegisterSimTypes();
    RegisterEffectsTypes();
    using engine::TypeRegistry;
    // Add takes no module, so the registry has to remember the one begun here, and an entry moved
    // above this line would miss it. The name comes from ReflectionHelper and not from a literal,
    // which leaves one place that decides how the game's module is called.
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    // C++ can't list the subclasses of a class, so an entry for a base brings in none of the
    // classes built on it. That is why the base and each variant have their own lines, and why a
    // new AITrigger_ class needs one too.
    TypeRegistry::Add<AITrigger>();
    TypeRegistry::Add<AITrigger_Bool>();
    TypeRegistry::Add<AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold>();
    TypeRegistry::Add<AITrigger_UnitCount>();
    TypeRegistry::Add<AITrigger_UnitCountDelta>();
    TypeRegistry::Add<AITrigger_UnitCountGeneralRadius>();
    // The list is close to alphabetical but not strictly so. Search all of it before adding a
    // class, since each one stands here once and its entry may not be where its name suggests.
    TypeRegistry::Add<AnimationEventDispatcher>();
    TypeRegistry::Add<ArenaObjectSelector>();
    TypeRegistry::Add<AssassinUnit>();
    TypeRegistry::Add<AttackComponentBase>();
    TypeRegistry::Add<AttackComponentRangedAOE>();
    TypeRegistry::Add<AttackComponentTurret>();
    TypeRegistry::Add<AttackDamageRamp>();
    TypeRegistry::Add<AttackOnTickComponent>();
    TypeRegistry::Add<AttackOverTimeComponent>();
    TypeRegistry::Add<AttackOverTimeComponent_ThaloqSkyweaver>();
    TypeRegistry::Add<AttackOverTimeWithStatusEffectComponent>();
    TypeRegistry::Add<AttackWithStatusEffectComponent>();
    // The base that UnitTargetingPriority names in its Describe; its entry comes well before that
    // of the derived class.
    TypeRegistry::Add<BaseTargetingPriority>();
    TypeRegistry::Add<BeamProjectileUnit>();
    // Stands ahead of the BT_Corvane_ states although its name sorts after them. The twenty
    // entries that follow are in alphabetical order among themselves.
    TypeRegistry::Add<BT_QMBaseState>();
    TypeRegistry::Add<BT_Corvane_AcquireTarget>();
    TypeRegistry::Add<BT_Corvane_Attack>();
    TypeRegistry::Add<BT_Corvane_ChargeAttack>();
    TypeRegistry::Add<BT_Corvane_Death>();
    TypeRegistry::Add<BT_Corvane_Frozen>();
    TypeRegistry::Add<BT_Corvane_GeneralAbility>();
    TypeRegistry::Add<BT_Corvane_HeroAbility>();
    TypeRegistry::Add<BT_Corvane_HeroAbilityFaceTarget>();
    TypeRegistry::Add<BT_Corvane_Idle>();
    TypeRegistry::Add<BT_Corvane_Inactive>();
    TypeRegistry::Add<BT_Corvane_Inactive_Exit>();
    TypeRegistry::Add<BT_Corvane_KnockBack>();
    TypeRegistry::Add<BT_Corvane_MatchEnded>();
    TypeRegistry::Add<BT_Corvane_MoveToTarget>();
    TypeRegistry::Add<BT_Corvane_Spawn>();
    TypeRegistry::Add<BT_Corvane_SpawnSpellHero>();
    TypeRegistry::Add<BT_Corvane_SpawnViaRiftdoor>();
    TypeRegistry::Add<BT_Corvane_TurretIdle>();
    TypeRegistry::Add<BT_Corvane_Utility_SetBoolOnEvent>();
    TypeRegistry::Add<BT_Corvane_WaitLockstep>();
    TypeRegistry::Add<BulletDef>();
    TypeRegistry::Add<BulletManager>();
    TypeRegistry::Add<CollisionPoly>();
    TypeRegistry::Add<CollisionPolyManager>();
    TypeRegistry::Add<DieAfterTimeComponent>();
    TypeRegistry::Add<DisallowMovementAfterTargetReachedComponent>();
    TypeRegistry::Add<DistanceBasedSpawnComponent>();
    TypeRegistry::Add<GeneralTroopSpawner>();
    // One of the entries out of order: by name it would go above GeneralTroopSpawner.
    TypeRegistry::Add<GeneralArenaObjectSelector>();
    TypeRegistry::Add<GeneralUnit>();
    TypeRegistry::Add<HaldorUnit>();
    TypeRegistry::Add<HealPassiveBase>();
    TypeRegistry::Add<HeroAbilityComponentBase>();
    TypeRegistry::Add<HeroPassiveAbilityComponentBase>();
    TypeRegistry::Add<HeroUnit>();
    TypeRegistry::Add<KnockbackConfig>();
    TypeRegistry::Add<LaneLinkEntity>();
    TypeRegistry::Add<LockToParentWhileSpawningComponent>();
    TypeRegistry::Add<LockstepAttackable>();
    TypeRegistry::Add<LockstepCollider>();
    TypeRegistry::Add<MoveComponentAir>();
    TypeRegistry::Add<MoveComponentBase>();
    TypeRegistry::Add<MoveComponentCharge>();
    TypeRegistry::Add<MoveComponentGround>();
    TypeRegistry::Add<MoveComponentGroundLockedPosition>();
    TypeRegistry::Add<MoveComponentRevellerOfVeyliss>();
    TypeRegistry::Add<MoveComponentThrownObject>();
    TypeRegistry::Add<PiercedShotProjectileUnit>();
    TypeRegistry::Add<ProjectileUnit>();
    TypeRegistry::Add<RangeAttackingEntity>();
    TypeRegistry::Add<ResourceCrystal>();
    TypeRegistry::Add<RotatingOrbsComponent>();
    TypeRegistry::Add<RuntGunnerUnit>();
    TypeRegistry::Add<StatusEffectApply_Base>();
    TypeRegistry::Add<StatusEffectCollection>();
    // The base of UnitTargetingComponent. It has its own entry, as the derived class's entry
    // further down names only the derived class.
    TypeRegistry::Add<TargetingComponent>();
    TypeRegistry::Add<ThrownEntity>();
    TypeRegistry::Add<TowerContainer>();
    TypeRegistry::Add<UnitActivatable>();
    TypeRegistry::Add<UnitActivatorBase>();
    TypeRegistry::Add<UnitActivatorEnemyInRange>();
    TypeRegistry::Add<UnitAnimationMetaData>();
    // This entry and the next two interrupt the run of names that begin with Unit, which goes on
    // with UnitBase.
    TypeRegistry::Add<AnimatorTurnOffParameter>();
    TypeRegistry::Add<BlendAnimLayerWeight>();
    TypeRegistry::Add<RandomizeAnimCycleOffset>();
    // The base of UnitTower, whose entry follows below. A change to this class also reaches the
    // classes derived from it, though each of them is registered separately.
    TypeRegistry::Add<UnitBase>();
    TypeRegistry::Add<UnitCharge>();
    TypeRegistry::Add<UnitContainer>();
    TypeRegistry::Add<UnitEffectsManager>();
    TypeRegistry::Add<UnitGround>();
    TypeRegistry::Add<UnitGroupSpawner>();
    // Works together with the next entry: the component hands out its priority as a
    // UnitTargetingPriority, or null when it only filters, so code that gets one through it has to
    // allow for null.
    TypeRegistry::Add<UnitTargetingComponent>();
    // Its registered name is the string that its Describe passes to Class, and its multipliers go
    // by the strings in that file's table. Renaming the C++ class or a field therefore leaves the
    // registered names as they were until those strings change too.
    TypeRegistry::Add<UnitTargetingPriority>();
    TypeRegistry::Add<UnitTower>();
    TypeRegistry::Add<UnitWithoutAttackable>();
    // Hands over the function itself and doesn't call it, so nothing is checked at this point.
    // Coming last, it is added when all the types above already have their entries.
    engine::ContentChecks::Add(CheckStatusEffects);
}
