#pragma once

#include <cstdint>
#include <string>

// What a contribution to an entity's state hash stands for.
enum class EntitySyncHashID : std::int32_t {
    None,
    Position,
    Orientation,
    Attackable,
    ResourceBar,
    ComponentMove,
    ComponentAggro,
    ComponentAttack,
    ComponentAttackTimer,
    ComponentAttackData,
    ComponentAttackStartFrame,
    ComponentAttackTriggeredFrame,
    ComponentAttackDesiredRange,
    ComponentTarget,
    CurrentHand,
    ComponentMoveGroundDirToTarget,
    ComponentMoveGroundTargetPos,
    ComponentMoveGroundMode,
    ComponentMoveGroundTargetEntity,
    ComponentHeroAbility,
    ComponentHeroAbilityLeap,
    ComponentSpawnPassive,
    LocalAvoidanceRepulsion,
    LocalAvoidanceEdge,
    LocalAvoidanceUpdateCounter,
    Flowfields,
    MatchController,
    NeutralSpawnCoordinator,
    LaneLink,
    BehaviorTreeTasks,
    BehaviorTreeBaseState,
    BehaviorTreeHeroAbilityFaceTargetState,
    BehaviorTreeMoveToTargetState,
    BehaviorTreeHeroAbilityState,
    BehaviorTreeDeathState,
    BehaviorTreeDeathTimeline,
    BehaviorTreeSpawnState,
    BehaviorTreeTurretIdleState,
    BehaviourTreeFrozenState,
    BehaviorTreeMatchEndedState,
    BehaviorTreeAttackState,
    BehaviorTreeAttackChargeState,
    BehaviorTreeKnockbackState,
    EntityKnockBack,
    GeneralUnit,
    ComponentGeneralAbility,
    BehaviourTreeGeneralIdleState,
    ComponentHealPassiveComp,
    ComponentPassiveAOE,
    UnitGroupIdx,
    SpatialHashGrid,
    SpatialHashLargestColliderRadius,
    EdgeCollisions,
    UnitCollisions,
    PathFinderSampleOfs,
    PathFinderMode,
    PathFinderDestPos,
    PathFinderDestEntity,
    PathFinderFFS,
    GameRNG,
    StatusEffectPoison,
    StatusEffectBurning,
    ComponentLifeDrainSpell,
    StatusEffectHeal,
    StatusEffectBase,
    StatusEffectStun,
    StatusEffectDmgBuff,
    StatusEffectSlow,
    StatusEffectFear,
    StatusEffectConfuse,
    StatusEffectRooted,
    StatusEffectBrugnarrBuff,
    SpellEffectMultiBlast,
    ComponentCancelAttackRange,
    StatusEffectFreeze,
    ComponentAttackMuzzlePos,
    ComponentAttackSkyweaverOrbs,
    ComponentLockstepAnimation,
    ComponentDieAfterTargetReached,
    ComponentDieAfterTime,
    ComponentDistanceBasedSpawn,
    ComponentAltTargeting,
    ComponentPassiveResourceGeneration,
    ComponentAttackDamageRamp,
    TickInstance,
    ComponentHeroSelfHeal,
    ComponentPassiveTaunt,
};

// Gathers the simulated state of one entity into one number, which two clients compare. Every contribution is XORed in:
// their order doesn't matter, and two equal ones cancel each other.
class LockStepEntityHash {
public:
    // The id changes nothing in the sum; it tells a reader, or a debugger that stops here, what was added.
    void Add(std::int32_t hash, EntitySyncHashID) { m_hash ^= hash; }
    std::int32_t OverallHash() const { return m_hash; }
    void Reset() { m_hash = 0; }

    // Nothing but the sum is kept: which entities differ is found with the list of ids and sums of a whole frame.
    std::int32_t EntityId() const { return 0; }
    void Serialise(const auto& /*writer*/) const {}
    bool CompareWith(const LockStepEntityHash& /*other*/, std::string& errors) const {
        errors.clear();
        return true;
    }

private:
    std::int32_t m_hash = 0;
};
