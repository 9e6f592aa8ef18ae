/*
 * Bends a wished direction away from neighbours and, for ground units, from the nearest wall. Init
 * stores the owner that the lookup works from, so it has to run first. LockstepSimulate only
 * counts down a timer; once that has run out, ApplyLocalAvoidance gathers the neighbours, sums
 * their pushes into m_latestRepulsion and restarts it. Until the next lookup the stored push is
 * blended with each new wish, so it can lag behind what the neighbours do.
 */
#include "game/units/movement/local_avoidance.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/targeting/unit_targeting_component.h"

namespace {

constexpr Fixed c_baseRepulsionMagnitude = Fixed::CreateFromInt(2);  // by a neighbour of equal mass, at contact
constexpr Fixed c_maxConsideredMassRatio = Fixed::CreateFromInt(3);  // who is lighter still is walked over
constexpr Fixed c_updateInterval = Fixed::CreateFromHundredths(20);
// On the wall's push, when a neighbour leaves no way between itself and the wall.
constexpr Fixed c_walkThroughGapWallAvoidAdjustment = Fixed::CreateFromHundredths(30);
constexpr std::size_t c_usualNeighbours = 16;  // room for them is made when the unit is spawned, not while it walks

}  // namespace

void LocalAvoidance::Init(LockstepEntity& owner, Fixed maximumTurnDeviation) {
    m_owner = &owner;
    m_maximumTurnDeviation = maximumTurnDeviation;
    m_localAvoidanceDetectionRange = Fixed::One;
    m_avoidArenaWalls = false;
    if (const UnitBase* unit = owner.AsUnit()) {
        m_avoidArenaWalls = MatchHost::Get().GetEnvGrid() &&
                            LockstepEntityManager::SubtypeContainsMask(owner.UnitSubtypes, UnitSubTypes::Ground);
        // Who turns in a wide arc has to notice obstacles earlier: a turning radius of 0.5 gives a
        // range of 1.5.
        if (unit->HasMoveComponent() && owner.HasCollider()) {
            m_localAvoidanceDetectionRange = Fixed::One + unit->MoveComponent()->GetTurningRadius();
        }
    }
    m_nearbyAgents.clear();
    m_nearbyAgents.reserve(c_usualNeighbours);
    m_latestRepulsion = FixedVec2::Zero;
    // Zero, so that the first call looks around at once.
    m_updateCounter = Fixed::Zero;
}

void LocalAvoidance::LockstepSimulate(Fixed timeStep) {
    if (m_updateCounter > 0) m_updateCounter = m_updateCounter - timeStep;
}

FixedVec2 LocalAvoidance::ApplyLocalAvoidance(FixedVec2 desired, UnitSubTypes consideredSubtypes) {
    // Without a wish there is nothing to bend. Leaving here also keeps a zero length out of the
    // division below.
    if (desired.MagnitudeSquared() == 0) return FixedVec2::Zero;
    if (m_updateCounter <= 0) {
        FindNearbyObstacles(consideredSubtypes);
        m_latestRepulsion = CalculateRepulsionVector();
        m_updateCounter = c_updateInterval;
    }
    const Fixed wanted = desired.ToXZAngle();
    const Fixed repulsion = m_latestRepulsion.Magnitude();
    // The push is brought to within m_maximumTurnDeviation of the wish, on the side where it
    // already lies, and keeps its length. A push from straight ahead thus leads sideways instead
    // of back.
    const Fixed turn = Fixed::CompareAngles(wanted, m_latestRepulsion.ToXZAngle());
    if (Fixed::Abs(turn) > m_maximumTurnDeviation) {  // kept turned until it looks around again
        const Fixed deviation = turn > 0 ? m_maximumTurnDeviation : -m_maximumTurnDeviation;
        m_latestRepulsion = FixedVec2::FromXZAngle(wanted + deviation) * repulsion;
    }
    // The longer vector wins: a wish of length 3 against a push of length 1 gives a share of 0.75,
    // so the result lies a quarter of the way from the wish to the push. Without a push the share
    // is 1 and the wish stays as it is.
    const Fixed length = desired.Magnitude();
    const Fixed shareOfWish = length / (length + m_latestRepulsion.Magnitude());
    return FixedVec2::FromXZAngle(Fixed::LerpAngle(m_latestRepulsion.ToXZAngle(), wanted, shareOfWish));
}

// Not its own target, nor those spawned in one group with it.
void LocalAvoidance::FindNearbyObstacles(UnitSubTypes consideredSubtypes) {
    LockstepEntityManager::RadiusQuery query;
    query.pos = m_owner->Position.Current();
    query.searchRangeOuter = m_localAvoidanceDetectionRange;
    query.factions = EntityFactionSet::Everything();
    query.affectedSubtypes = consideredSubtypes;
    query.sourceEntity = m_owner;
    query.checkDistanceBetweenColliders = true;
    query.allowPartialSubtypeMatch = true;
    m_nearbyAgents.clear();
    m_owner->EntityManager()->GetAllAttackablesInsideRadius(query, m_nearbyAgents);

    const UnitBase* unit = m_owner->AsUnit();
    const LockstepEntity* target = unit && unit->Targeter() ? unit->Targeter()->Target() : nullptr;
    // A negative group index means no group, so two such entities do not spare each other. Those
    // without a collider have to go, as the sum reads the collider of each one left.
    std::erase_if(m_nearbyAgents, [&](const LockstepEntity* agent) {
        const bool sameGroup = agent->GroupIdx() >= 0 && agent->GroupIdx() == m_owner->GroupIdx();
        return agent == target || !agent->HasCollider() || !agent->ShouldBeLocalAvoided() || sameGroup;
    });
}

FixedVec2 LocalAvoidance::CalculateRepulsionVector() const {
    const LockstepCollider& own = *LockstepCollider::Of(*m_owner);
    FixedVec2 sum;
    bool wallGapIsClosed = false;
    Fixed strongestPush = Fixed::One;
    for (const LockstepEntity* agent : m_nearbyAgents) {
        const LockstepCollider& collider = *LockstepCollider::Of(*agent);
        if (m_avoidArenaWalls) {
            Fixed fromWall;
            collider.GetNearestArenaEdgeFromSDF(fromWall);
            // Closed when the gap is narrower than the owner. With radii of 0.5 and a neighbour's
            // centre 1.2 from the wall, the gap is 0.7, and its half, 0.35, is less than 0.5. This
            // comes before the mass check, so light neighbours close a gap too.
            if ((fromWall - collider.CollisionRadius) / 2 < own.CollisionRadius) wallGapIsClosed = true;
        }
        // Heavier neighbours push harder: at half their mass the ratio is 0.5 and the push 4, at
        // three times their mass it is 2/3.
        const Fixed massRatio = own.Mass / collider.Mass;
        if (massRatio > c_maxConsideredMassRatio) continue;
        const Fixed push = c_baseRepulsionMagnitude / massRatio;
        strongestPush = Fixed::Max(strongestPush, push);
        sum += CalculateRepulsionVector(agent->Position.Current().xz(), push, collider.CollisionRadius);
    }
    if (m_avoidArenaWalls) {
        Fixed distance;
        const FixedVec2 edge = own.GetNearestArenaEdgeFromSDF(distance);
        const Fixed factor = wallGapIsClosed ? c_walkThroughGapWallAvoidAdjustment : Fixed::One;
        // The edge is a point, hence no radius. Its push matches the strongest neighbour's and is
        // at least 1 before the factor, so a heavy neighbour does not simply outweigh the wall.
        sum += CalculateRepulsionVector(edge, strongestPush * factor, Fixed::Zero);
    }
    // The wall counts as one of them, for flyers too, and so do those that are walked over.
    return sum / (m_nearbyAgents.size() + 1);
}

// Full strength at contact, nothing at the end of the detection range.
FixedVec2 LocalAvoidance::CalculateRepulsionVector(FixedVec2 obstaclePos, Fixed repulsionMagnitudeAtMinDistance,
                                                   Fixed obstacleColliderRadius) const {
    const FixedVec2 towards = obstaclePos - m_owner->Position.Current().xz();
    const Fixed gap = towards.Magnitude() - m_owner->Collider()->CollisionRadius - obstacleColliderRadius;
    // With a push of 2, a range of 1.5, radii of 0.5 and centres 1.75 apart, the gap is 0.75, half
    // the range, and the strength 1.
    const Fixed strength =
        Fixed::Lerp(repulsionMagnitudeAtMinDistance, Fixed::Zero, gap / m_localAvoidanceDetectionRange);
    return towards.Normalized() * -strength;
}
