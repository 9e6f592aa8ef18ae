/*
 * Keeps a ring of evenly spaced orbs turning around a unit and finds the one nearest to a point. A
 * single rotation drives them all: each step advances it, then places each orb from its index. Orb
 * positions are relative to the unit, so its own position is added wherever a world position is
 * needed.
 */
#include "game/units/attacks/rotating_orbs_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/lockstep_animation.h"

void RotatingOrbsComponent::Describe(engine::TypeBuilder<RotatingOrbsComponent>& type) {
    type.Class<ComponentBase>("RotatingOrbsComponent");
    ENGINE_FIELDS(m_orbs, m_orbHeight, m_orbRadius, m_orbSpeed);
}

void RotatingOrbsComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                 LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_orbRotation.Reset();
    // Without orbs the divisions by the count below would divide by zero.
    if (m_orbs.empty()) return;
    const int count = static_cast<int>(m_orbs.size());
    m_angleDifference = Fixed::CreateFromInt(360) / count;
    // Speed counts orb spacings a second, not turns: four orbs at speed 2 make half a turn a
    // second, so each moves on two places.
    m_orbRotationSpeed = Fixed::One / count * m_orbSpeed;
    for (int orb = 0; orb < count; ++orb) m_orbs[orb]->Init(OrbPlace(orb), Fixed::Zero);
}

FixedVec3 RotatingOrbsComponent::OrbPlace(int orb) const {
    const FixedVec3 height(Fixed::Zero, m_orbHeight, Fixed::Zero);
    const FixedVec3 radius(Fixed::Zero, Fixed::Zero, m_orbRadius);
    // The spacing is in degrees but the rotation in turns, hence the 360. With four orbs, orb 1 is
    // 90 / 360 = 0.25 turns ahead of orb 0.
    return height + radius.RotateAroundY(m_angleDifference * orb / 360 + m_orbRotation.Current());
}

void RotatingOrbsComponent::LockstepSimulate(Fixed timeStep) {
    // Comes before the change, so that the rotation can keep its previous value.
    m_orbRotation.BeforeSimulate();
    m_orbRotation.SetCurrent(m_orbRotation.Current() + timeStep * m_orbRotationSpeed);
    for (int orb = 0; orb < static_cast<int>(m_orbs.size()); ++orb) {
        m_orbs[orb]->LockstepSimulate(timeStep);  // first: it remembers the place that it leaves
        m_orbs[orb]->Position.SetCurrent(OrbPlace(orb));
    }
}

LockstepAnimation* RotatingOrbsComponent::GetClosestOrb(FixedVec3 target) const {
    LockstepAnimation* closest = nullptr;
    Fixed closestDistance;
    for (const engine::Ref<LockstepAnimation>& orb : m_orbs) {
        const FixedVec3 place = m_entity->Position.Current() + orb->Position.Current();
        const Fixed distance = (target - place).MagnitudeSquaredXZ();
        // On a tie the earlier orb in the list stays, which keeps the choice the same on every
        // machine. Squared distances order the same way as real ones, without a root.
        if (closest && distance >= closestDistance) continue;
        closest = orb.Get();
        closestDistance = distance;
    }
    return closest;
}

void RotatingOrbsComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    // The count goes in first, so lists of different length differ from the first entry.
    hash.Add(static_cast<std::int32_t>(m_orbs.size()), EntitySyncHashID::ComponentAttackSkyweaverOrbs);
    for (const engine::Ref<LockstepAnimation>& orb : m_orbs) orb->CalcHashForSyncCheck(hash);
}
