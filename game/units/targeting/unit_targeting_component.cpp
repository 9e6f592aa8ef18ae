/*
 * Chooses what a unit attacks. FindTarget keeps a valid forced target, and otherwise scores the
 * attackables in aggro range and falls back to a general of a targeted faction when none will do.
 * NeedToReevaluateTarget says when to search again, mostly by a timer that LockstepSimulate
 * advances and each search sets back to zero. The timer, the target and the general feed the sync
 * hash.
 */
#include "game/units/targeting/unit_targeting_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/host/match_host.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/movement/base.h"

namespace {

using Attacker = UnitTargetingComponent::Attacker;

// Without a grid the whole arena is one region.
bool IsInReachOfRegion(FixedVec3 attackerPos, FixedVec3 targetPos) {
    const EnvGrid* grid = MatchHost::Get().GetEnvGrid();
    return !grid || grid->TargetIsInCurentOrAdjacentAggroRegion(attackerPos, targetPos);
}

Fixed MovementSpeedOf(const UnitBase* unit) {
    return unit && unit->HasMoveComponent() ? unit->MoveComponent()->GetMovementSpeed() : Fixed::Zero;
}

bool IsCandidate(const LockstepEntity& entity, const Attacker& attacker) {
    if (!entity.IsAlive() || !attacker.targetFactions.Contains(entity.Faction()) || &entity == attacker.entity)
        return false;
    const UnitBase* unit = entity.AsUnit();
    // What is no unit passes, since only units are asked whether they are still spawning.
    return !unit || !unit->IsSpawning();
}

bool MayGoTo(const LockstepEntity& entity, const Attacker& attacker) {
    return attacker.isAirUnit || attacker.targetsAcrossAllAggroRegions ||
           IsInReachOfRegion(attacker.position, entity.Position.Current());
}

// What makes the score of a target.
struct Appeal {
    Fixed multiplier;  // 0: it can't be targeted
    Fixed distanceSquared;
    Fixed range;

    // Every product is cut to its precision, so the order is part of the result.
    Fixed Score(const UnitTargetingPriority& priority) const {
        // Proximity runs from 0 at the edge of the range to 1 at the attacker, which takes the
        // weight from 1 to 4. At distance 5 of range 10 it is 0.5 and the weight 2.5, so a
        // multiplier of 2 with a range weight of 1 scores 5. The test keeps a range of 0 from
        // being divided by.
        const Fixed proximity = range > Fixed::Zero ? Fixed::One - Fixed::Sqrt(distanceSquared) / range : Fixed::One;
        const Fixed weight = Fixed::Lerp(Fixed::One, Fixed::CreateFromInt(4), proximity);
        return multiplier * (weight * priority.Multiplier_RangeWeight);
    }
    // Its score is no higher then, which saves the root: it costs more than all the rest.
    bool IsNoBetterThan(const Appeal& other) const {
        // All three have to point the same way. A target that is farther off but has a higher
        // multiplier may still win, and only the full score can tell.
        return multiplier <= other.multiplier && distanceSquared >= other.distanceSquared && range <= other.range;
    }
};

Appeal AppealOf(const LockstepEntity& target, const Attacker& attacker) {
    const UnitTargetingPriority& priority = *attacker.targetingPriority;
    // An empty appeal is how this function says no: EvaluateTargets skips it by its multiplier of
    // 0.
    if (!LockstepEntityManager::SubtypeMatchesMask(target.UnitSubtypes, priority.TargetUnitSubTypes)) return {};
    if (!target.IsTargetable()) return {};
    // The target's own radius counts, so a large target is noticed from farther away: an aggro
    // range of 10 and a radius of 2 reach a centre 12 away.
    const Fixed range = attacker.aggroRange + target.Attackable()->CollisionRadius;
    // Height is left out. Squares are compared, so a candidate out of range is dropped without a
    // root: at distance 13, 169 is more than 144.
    const Fixed distanceSquared = Fixed::Abs((attacker.position - target.Position.Current()).MagnitudeSquaredXZ());
    if (distanceSquared > range * range) return {};

    const UnitBase* unit = target.AsUnit();
    Fixed multiplier = priority.GetTargetScoreMultiplierForSubTypes(target.UnitSubtypes);
    const bool attacksUs =
        unit && unit->HasAttackComponent() && unit->AttackComponent()->GetUnitUnderAttack() == attacker.entity;
    if (attacksUs) multiplier = multiplier * priority.Multiplier_AttackingUs;
    // A target that can't move has speed 0, so this applies to it for any attacker that moves. At
    // equal speeds it does not apply.
    if (attacker.movementSpeed > MovementSpeedOf(unit)) multiplier = multiplier * priority.Multiplier_IsTargetSlower;
    if (&target == attacker.currentTarget) multiplier = multiplier * priority.Multiplier_CurrentTarget;
    return {multiplier, distanceSquared, range};
}

}  // namespace

void UnitTargetingComponent::Describe(engine::TypeBuilder<UnitTargetingComponent>& type) {
    type.Class<TargetingComponent>("UnitTargetingComponent");
    ENGINE_FIELDS(m_reevaluateTargetInterval, m_targetAcrossAllAggroRegions);
}

void UnitTargetingComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                  LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    TargetingComponent::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_target.Clear();
    m_nonAggroTarget.Clear();
    m_overrideTarget.Clear();
    m_allowedToTarget = true;
    m_timeSinceLastTargetFound = Fixed::Zero;
    if (m_unitDef && m_unitDef->TargeterDef())
        m_aggroRange = m_unitDef->TargeterDef()->GetFixed("aggroRange", Fixed::CreateFromInt(10));
    // On Init the general is looked up even if one is stored, so that the fallback is there before
    // the first search.
    EvaluateNonAggroTargets(true);
}

void UnitTargetingComponent::LockstepSimulate(Fixed timeStep) {
    if (m_allowedToTarget) m_timeSinceLastTargetFound = m_timeSinceLastTargetFound + timeStep;
}

void UnitTargetingComponent::SetAllowedToTarget(bool allowed) {
    // A repeated call with the same value must not touch the timer; made on each step, it would
    // hold the timer near zero and put off the timed search.
    if (m_allowedToTarget == allowed) return;
    m_allowedToTarget = allowed;
    m_timeSinceLastTargetFound = Fixed::Zero;
}

// Null when the configured priority is of another class. EvaluateTargets then finds nothing, and
// the general is the only target left.
const ::UnitTargetingPriority* UnitTargetingComponent::UnitTargetingPriority() const {
    return dynamic_cast<const ::UnitTargetingPriority*>(BaseTargetingPriority());
}

// --- The current target

LockstepEntity* UnitTargetingComponent::FindTarget(bool resetAggro) {
    if (IsTargetOverrideValid()) {
        m_target = m_overrideTarget;
        return m_target.Get();
    }
    // Dropping the target first means the search sees no current one, so the old target has to win
    // again without Multiplier_CurrentTarget.
    if (resetAggro) SetTarget(nullptr);
    SetTarget(EvaluateTargetScores());
    m_timeSinceLastTargetFound = Fixed::Zero;
    return m_target.Get();
}

bool UnitTargetingComponent::NeedToReevaluateTarget() {
    if (IsTargetOverrideValid()) return false;
    const LockstepEntity* target = m_target.Get();
    // A target that died or can't be targeted any more is replaced without waiting for the
    // interval. Having no target at all is not as urgent and waits for the timer.
    if (target && (!target->IsTargetable() || (target->IsAttackable() && target->Attackable()->IsDead))) return true;
    return m_timeSinceLastTargetFound >= m_reevaluateTargetInterval;
}

bool UnitTargetingComponent::ForceTarget(LockstepEntity* newTarget, bool forceOverride) {
    // `forceOverride` only replaces an override that is still valid; it does not lift the checks
    // on the new target below. When the answer is false, the current target and the timer are as
    // before.
    if (!forceOverride && IsTargetOverrideValid()) return false;
    if (!newTarget || !newTarget->IsTargetable() || !newTarget->IsAlive()) return false;
    if (!IsInReachOfRegion(m_entity->Position.Current(), newTarget->Position.Current())) return false;
    m_overrideTarget = newTarget;
    SetTarget(newTarget);
    m_timeSinceLastTargetFound = Fixed::Zero;
    return true;
}

bool UnitTargetingComponent::IsTargetOverrideValid() {
    const LockstepEntity* forced = m_overrideTarget.Get();
    const bool isValid =
        forced && forced->IsAlive() && IsInReachOfRegion(m_entity->Position.Current(), forced->Position.Current());
    // Asking has an effect: an override that died or went out of reach is dropped for good, and
    // does not return if its entity comes back into reach.
    if (!isValid) m_overrideTarget.Clear();
    return isValid;
}

void UnitTargetingComponent::SetTarget(LockstepEntity* target) {
    // The counter belongs to one target, so it survives when a search settles on the same one
    // again.
    if (m_target != target) m_targetAttackedCounter = 0;
    m_target = target;
}

// --- The search

LockstepEntity* UnitTargetingComponent::EvaluateTargetScores() {
    // Gathered once for each search, so that the loop need not look these up again for each
    // candidate.
    Attacker attacker;
    attacker.entity = m_entity;
    attacker.targetFactions = m_entity->TargetFactions();
    attacker.targetingPriority = UnitTargetingPriority();
    attacker.aggroRange = m_aggroRange;
    attacker.position = m_entity->Position.Current();
    attacker.movementSpeed = MovementSpeedOf(m_unit);
    attacker.isAirUnit = LockstepEntityManager::SubtypeContainsMask(m_entity->UnitSubtypes, UnitSubTypes::Air);
    attacker.targetsAcrossAllAggroRegions = m_targetAcrossAllAggroRegions;
    // The current target gets its multiplier only while the counter is above 0. SetTarget zeroes
    // that on a change, so a newly chosen target has no advantage yet.
    attacker.currentTarget = m_targetAttackedCounter > 0 ? m_target.Get() : nullptr;
    if (LockstepEntity* best = EvaluateTargets(attacker)) return best;

    // The general needs neither range nor score, so a unit with nobody near still has somewhere to
    // go.
    EvaluateNonAggroTargets(false);
    return m_nonAggroTarget.Get();
}

LockstepEntity* UnitTargetingComponent::EvaluateTargets(const Attacker& attacker) {
    const LockstepEntityManager* entities = LockstepManager::CurrentEntityManager();
    if (!entities || !attacker.targetingPriority) return nullptr;
    LockstepEntity* best = nullptr;
    Appeal bestAppeal;
    Fixed bestScore;
    for (LockstepEntity* candidate : entities->GetAttackables()) {
        if (!IsCandidate(*candidate, attacker)) continue;
        const Appeal appeal = AppealOf(*candidate, attacker);
        // The comparison of appeals only saves work, as such a candidate would fail the score test
        // below too.
        if (appeal.multiplier == 0 || (best && appeal.IsNoBetterThan(bestAppeal))) continue;
        // On equal scores the earlier candidate stays, so the order of GetAttackables is part of
        // the result.
        const Fixed score = appeal.Score(*attacker.targetingPriority);
        // Its region comes last: few candidates get that far.
        if (score <= bestScore || !MayGoTo(*candidate, attacker)) continue;
        // Score and appeal have to change together, since the shortcut compares with one and the
        // test after it with the other.
        bestScore = score;
        bestAppeal = appeal;
        best = candidate;
    }
    return best;
}

void UnitTargetingComponent::EvaluateNonAggroTargets(bool onInit) {
    // A stored general is kept for as long as its reference holds, and looked up again only after
    // that.
    if (!onInit && m_nonAggroTarget) return;
    const EntityFactionSet factions = m_entity->TargetFactions();
    for (LockstepEntity* general : m_entityMgr->GetEntitiesOfType(engine::TypeInfo::Of<GeneralUnit>())) {
        // There is no early exit, so with several matching generals the last one listed is taken.
        // If none matches, the stored one is left alone.
        if (factions.Contains(general->Faction())) m_nonAggroTarget = general;
    }
}

void UnitTargetingComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    // The raw bits go in, so even the smallest difference in the timer changes the value. A
    // missing target or general leaves it as it is.
    std::int32_t value = m_timeSinceLastTargetFound.RawValue;
    if (const LockstepEntity* target = m_target.Get()) value ^= target->EntityId();
    if (const LockstepEntity* general = m_nonAggroTarget.Get()) value ^= general->EntityId();
    hash.Add(value, EntitySyncHashID::ComponentTarget);
}
