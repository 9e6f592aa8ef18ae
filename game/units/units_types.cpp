#include "game/units/units_types.h"

#include "game/core/reflection_helper.h"
#include "game/sim/sim_types.h"
#include "game/units/ai_triggers.h"
#include "game/units/animation_event_dispatcher.h"
#include "game/units/arena_object_selector.h"
#include "game/units/assassin_unit.h"
#include "game/units/attack_component_base.h"
#include "game/units/attack_component_ranged_aoe.h"
#include "game/units/attack_component_turret.h"
#include "game/units/attack_damage_ramp.h"
#include "game/units/attack_on_tick_component.h"
#include "game/units/attack_over_time_component.h"
#include "game/units/attack_over_time_component_thaloq_skyweaver.h"
#include "game/units/attack_over_time_with_status_effect_component.h"
#include "game/units/attack_with_status_effect_component.h"
#include "game/units/base_targeting_priority.h"
#include "game/units/beam_projectile_unit.h"
#include "game/units/bt_corvane_acquire_target.h"
#include "game/units/bt_corvane_attack.h"
#include "game/units/bt_corvane_charge_attack.h"
#include "game/units/bt_corvane_death.h"
#include "game/units/bt_corvane_frozen.h"
#include "game/units/bt_corvane_general_ability.h"
#include "game/units/bt_corvane_hero_ability.h"
#include "game/units/bt_corvane_hero_ability_face_target.h"
#include "game/units/bt_corvane_idle.h"
#include "game/units/bt_corvane_inactive.h"
#include "game/units/bt_corvane_inactive_exit.h"
#include "game/units/bt_corvane_knock_back.h"
#include "game/units/bt_corvane_match_ended.h"
#include "game/units/bt_corvane_move_to_target.h"
#include "game/units/bt_corvane_spawn.h"
#include "game/units/bt_corvane_spawn_spell_hero.h"
#include "game/units/bt_corvane_spawn_via_riftdoor.h"
#include "game/units/bt_corvane_turret_idle.h"
#include "game/units/bt_corvane_utility_set_bool_on_event.h"
#include "game/units/bt_corvane_wait_lockstep.h"
#include "game/units/bullet_def.h"
#include "game/units/bullet_manager.h"
#include "game/units/collision_poly.h"
#include "game/units/die_after_time_component.h"
#include "game/units/disallow_movement_after_target_reached_component.h"
#include "game/units/distance_based_spawn_component.h"
#include "game/units/general_troop_spawner.h"
#include "game/units/general_unit.h"
#include "game/units/haldor_unit.h"
#include "game/units/hero_ability_component_base.h"
#include "game/units/hero_unit.h"
#include "game/units/knockback_config.h"
#include "game/units/lane_link_entity.h"
#include "game/units/lock_to_parent_while_spawning_component.h"
#include "game/units/lockstep_attackable.h"
#include "game/units/lockstep_collider.h"
#include "game/units/move_component_air.h"
#include "game/units/move_component_base.h"
#include "game/units/move_component_charge.h"
#include "game/units/move_component_ground.h"
#include "game/units/move_component_ground_locked_position.h"
#include "game/units/move_component_reveller_of_veyliss.h"
#include "game/units/move_component_thrown_object.h"
#include "game/units/pierced_shot_projectile_unit.h"
#include "game/units/projectile_unit.h"
#include "game/units/range_attacking_entity.h"
#include "game/units/resource_crystal.h"
#include "game/units/rotating_orbs_component.h"
#include "game/units/runt_gunner_unit.h"
#include "game/units/status_effect_apply_base.h"
#include "game/units/status_effects.h"
#include "game/units/targeting_component.h"
#include "game/units/thrown_entity.h"
#include "game/units/tower_container.h"
#include "game/units/unit_activatable.h"
#include "game/units/unit_activator.h"
#include "game/units/unit_animation_meta_data.h"
#include "game/units/unit_attached_vfx.h"
#include "game/units/unit_base.h"
#include "game/units/unit_charge.h"
#include "game/units/unit_container.h"
#include "game/units/unit_effects_manager.h"
#include "game/units/unit_group_spawner.h"
#include "game/units/unit_targeting_component.h"
#include "game/units/unit_targeting_priority.h"
#include "game/units/unit_tower.h"
#include "game/units/unit_without_attackable.h"

void RegisterUnitsTypes() {
    RegisterSimTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AITrigger>();
    TypeRegistry::Add<AITrigger_Bool>();
    TypeRegistry::Add<AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold>();
    TypeRegistry::Add<AITrigger_UnitCount>();
    TypeRegistry::Add<AITrigger_UnitCountDelta>();
    TypeRegistry::Add<AITrigger_UnitCountGeneralRadius>();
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
    TypeRegistry::Add<BaseTargetingPriority>();
    TypeRegistry::Add<BeamProjectileUnit>();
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
    TypeRegistry::Add<TargetingComponent>();
    TypeRegistry::Add<ThrownEntity>();
    TypeRegistry::Add<TowerContainer>();
    TypeRegistry::Add<UnitActivatable>();
    TypeRegistry::Add<UnitActivatorBase>();
    TypeRegistry::Add<UnitActivatorEnemyInRange>();
    TypeRegistry::Add<UnitAnimationMetaData>();
    TypeRegistry::Add<UnitAttachedVFX>();
    TypeRegistry::Add<UnitBase>();
    TypeRegistry::Add<UnitCharge>();
    TypeRegistry::Add<UnitContainer>();
    TypeRegistry::Add<UnitEffectsManager>();
    TypeRegistry::Add<UnitGroupSpawner>();
    TypeRegistry::Add<UnitTargetingComponent>();
    TypeRegistry::Add<UnitTargetingPriority>();
    TypeRegistry::Add<UnitTower>();
    TypeRegistry::Add<UnitWithoutAttackable>();
}
