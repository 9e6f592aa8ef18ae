#pragma once

#include <memory>

#include "engine/shown/materials/name_hash.h"
#include "game/units/animation/animation_event_timeline.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/projectiles/bullet_def.h"

class AnimationEventTimeLineProgression;
class MoveComponentCharge;
class MoveComponentGround;

// The attack of a unit that fights by its behaviour tree. One start is one cycle of its attack animation, with the
// strike on its frame: a direct hit, a sweep, an area, a projectile, a beam or a bullet. It also tells how close a
// target must be, and holds a melee attacker at that distance while it swings.
class AttackOverTimeComponent : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<AttackOverTimeComponent>& type);
    AttackOverTimeComponent();
    ~AttackOverTimeComponent() override;

    enum class State { Idle, PreAttack, Attack };
    enum class AttackType { Attackable, AOE };  // its target, or an area around the unit
    enum class AttackDistanceType { Auto, Melee, Ranged };

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void LockstepSimulate(Fixed timeStep) override;

    // --- Starting: a callback for its end, the timings of its animation, then the request
    // Every callback of one attack runs once, whether it ran out or was stopped. Equal ones join once.
    void SetOnAttackTimelineEndedCallback(const QM::BoundCallback<>& callback) override;
    void TriggerOnAttackTimelineEndedCallback() override;
    void SetAttackEventTimings(const AnimationSet& animSet, int animSequenceIdx) override;
    void ResetAttackEventTimings() override;
    void SetNeedToTriggerAttack(bool resetAnim) override;
    void StopAttack() override;
    bool IsAttacking() const override { return m_needToTriggerAttack || m_State != State::Idle; }
    State CurrentState() const { return m_State; }

    // --- The target, and how near it was when the ranges were last measured
    void BT_SetTarget(const EntityHandle& target) override;
    LockstepEntity* GetUnitUnderAttack() const override { return m_target.Get(); }
    std::string TargetName() const override;
    bool IsTargetAlive() const override;
    void RecalulateRange() override;
    bool IsTargetInsideAttackRadius() const override { return m_isTargetInsideAttackRadius; }
    bool IsTargetCloseEnoughToAttack() const override { return m_isTargetCloseEnoughToAttack; }
    bool IsTargetInsideCancelRadius() const override { return m_isTargetInsideCancelRadius; }
    bool BT_CloseEnoughToBeginAttack() const override;
    bool BT_CanAttack() const;

    // --- What kind of attack it is
    bool IsRangedAttack() const override { return m_attackDistType == AttackDistanceType::Ranged; }
    bool UseContinuousAttack() const { return m_useContinuousAttack; }
    AttackShapetype AttackShapeType() const { return m_attackShapeType; }
    bool FaceTargetBeforeAttacking() const { return m_faceTargetBeforeAttacking; }

    void Attack();  // one strike
    void SetAttackRangeSpringTarget(const EntityHandle& target, Fixed length);
    void ApplyAttackRangeSpringForce();

    // The point that far along the curve, from 0 to 1.
    static FixedVec3 FindAttackPosOnCurve(std::span<const FixedVec3> curve, Fixed alpha);

protected:
    virtual void LockstepSimulate_Idle(Fixed timeStep);
    virtual void LockstepSimulate_PreAttack(Fixed timeStep);
    virtual void LockstepSimulate_Attack(Fixed timeStep);
    virtual void AttackTargetAttackable();
    // Where a shot leaves, from the unit's position.
    virtual FixedVec3 CalculateMuzzlePosition(LockstepEntity& entityUnderAttack);

    std::string m_projectileUnitID;  // spawned by each attack; may be empty

private:
    Fixed DesiredAttackRange(const LockstepEntity& target) const;
    bool IsFacing(const LockstepEntity& target) const;
    void PlayTimelineEvents(Fixed timeStep);
    void PlayEffectOn(const LockstepEntity& entity, const std::string& effectGroup) const;
    void EndCycle();
    bool AnimatesEachAttack() const;
    void SetAnimatorBool(engine::NameHash name, bool value);
    void Shoot(LockstepEntity& target);
    void SpawnProjectile(FixedVec3 muzzle, LockstepEntity& target);
    void Sweep();
    bool DoesSpringHold() const;

    // --- As the unit's template has them
    Fixed m_chargingAttackRangeAddition = Fixed::CreateFromInt(1);
    bool m_faceTargetBeforeAttacking = false;
    Fixed m_maxAngleDiffForAttack = Fixed::CreateFromInt(10);  // degrees
    FixedVec3 m_shootPos;
    bool m_shootDirectional = false;  // the muzzle moves between the three points with the target's bearing
    FixedVec3 m_shootLeftPos;
    FixedVec3 m_shootRightPos;
    engine::Ref<BulletDef> m_bulletDef;
    engine::Ref<engine::Transform> m_beamSourceTransform;
    bool m_useContinuousAttack = false;  // one start goes on while the target stays near
    AttackType m_type = AttackType::Attackable;
    AttackDistanceType m_attackDistType = AttackDistanceType::Auto;
    Fixed m_cancelAttackBufferRange = Fixed::CreateFromInt(2);
    Fixed m_closeEnoughAttackBuffferRange = Fixed::CreateRaw(409);
    Fixed m_threshold = Fixed::CreateRaw(204);  // of the spring: smaller stretches don't count
    Fixed m_force = Fixed::CreateRaw(327);
    Fixed m_maxExtension = Fixed::CreateRaw(409);

    MoveComponentGround* m_groundMovement = nullptr;  // of the unit, when it walks
    MoveComponentCharge* m_chargeMovement = nullptr;  // when it charges, too

    // --- The attack under way
    State m_State = State::Idle;
    EntityHandle m_target;
    Fixed m_attackingStateTimer;  // since it began; runs on while idle
    bool m_damageDealt = false;
    bool m_needToTriggerAttack = false;
    bool m_resetAnim = false;
    Fixed m_attackAnimLength;
    Fixed m_attackAnimDamageTime;
    std::unique_ptr<AnimationEventTimeLineProgression> m_attackAnimEventTimelineProgression;
    std::vector<const AnimationEventTimeLineData*> m_animEventsTriggeredThisUpdate;
    std::vector<LockstepEntity*> m_sweptVictims;
    std::vector<QM::BoundCallback<>> m_onAttackTimelineEnded;
    std::vector<QM::BoundCallback<>> m_spareCallbacks;  // empty: keeps its room for the next attack

    bool m_isTargetInsideAttackRadius = false;
    bool m_isTargetCloseEnoughToAttack = false;
    bool m_isTargetInsideCancelRadius = false;
    EntityHandle m_attackRangeSpringTarget;
    Fixed m_attackRangeSpringLength;
};
const engine::EnumTable& EnumTableOf(AttackOverTimeComponent::AttackType);
const engine::EnumTable& EnumTableOf(AttackOverTimeComponent::AttackDistanceType);
