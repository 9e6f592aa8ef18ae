#pragma once

#include "game/units/targeting/targeting_component.h"
#include "game/units/targeting/unit_targeting_priority.h"

// Chooses whom a unit fights: the best of those in reach by kind, distance and situation, a taunter while the taunt
// holds, and the enemy general when nobody is near.
class UnitTargetingComponent : public TargetingComponent {
public:
    static void Describe(engine::TypeBuilder<UnitTargetingComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void LockstepSimulate(Fixed timeStep) override;

    LockstepEntity* Target() const { return m_target.Get(); }  // none when it left the match
    LockstepEntity* FindTarget(bool resetAggro);               // with `resetAggro` the present one has no advantage
    bool NeedToReevaluateTarget();
    // A taunt. False, and nothing changes, when it can't be fought or another taunt holds.
    bool ForceTarget(LockstepEntity* newTarget, bool forceOverride);
    bool IsTargetOverridden() const { return m_overrideTarget.EntityId() != -1; }
    void IncrementCurrentTargetAttackedCounter() { ++m_targetAttackedCounter; }

    bool AllowedToTarget() const { return m_allowedToTarget; }
    void SetAllowedToTarget(bool allowed);
    bool CanTargetAcrossAllAggroRegions() const { return m_targetAcrossAllAggroRegions; }
    Fixed AggroRange() const { return m_aggroRange; }
    const ::UnitTargetingPriority* UnitTargetingPriority() const;  // none when it only filters

    // Who looks for a target, from where; also a card that is about to be placed.
    struct Attacker {
        const LockstepEntity* entity = nullptr;
        EntityFactionSet targetFactions;
        const ::UnitTargetingPriority* targetingPriority = nullptr;
        Fixed aggroRange;
        FixedVec3 position;
        Fixed movementSpeed;
        bool isAirUnit = false;
        bool targetsAcrossAllAggroRegions = false;
        const LockstepEntity* currentTarget = nullptr;
    };
    static LockstepEntity* EvaluateTargets(const Attacker& attacker);

private:
    bool IsTargetOverrideValid();
    LockstepEntity* EvaluateTargetScores();
    void EvaluateNonAggroTargets(bool onInit);
    void SetTarget(LockstepEntity* target);

    Fixed m_reevaluateTargetInterval = Fixed::CreateFromHundredths(20);
    bool m_targetAcrossAllAggroRegions = false;
    Fixed m_aggroRange;
    EntityHandle m_target;
    EntityHandle m_nonAggroTarget;  // the enemy general
    EntityHandle m_overrideTarget;
    int m_targetAttackedCounter = 0;
    Fixed m_timeSinceLastTargetFound;
    bool m_allowedToTarget = true;
};
