/*
 * Moves one caught unit towards and around the centre of a black hole. The place without the spin
 * and the angle are kept apart, and each update builds the position from both, so the turning
 * doesn't disturb the pull. The constructor and CheckAbilityChange take hold through
 * SetUnitAffected; the owner has to call it with false to let go, as dropping the object doesn't
 * do so.
 */
#include "game/abilities/spells/named/black_hole_spining_info.h"

#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/lockstep_collider.h"

using BlackHoleSpiningInfo = ThaloqSkyweaverBlackHole::BlackHoleSpiningInfo;

BlackHoleSpiningInfo::BlackHoleSpiningInfo(UnitBase& unit, FixedVec3 targetPos, Fixed range)
    : m_unit(unit), m_offset(unit.Position.Current()), m_targetPos(targetPos), m_rangeSqr(range * range) {
    // A mass of zero or less leaves the modifier at 1, because both the spin and the pull are
    // divided by it.
    if (const LockstepCollider* collider = LockstepCollider::Of(unit); collider && collider->Mass > 0) {
        m_massModifier = collider->Mass;
    }
    const HeroUnit* hero = unit.AsHero();
    m_targetAbilityActive = hero && (hero->IsHeroAbilityInProgress() || hero->IsHeroAbilityTriggered());
    SetUnitAffected(!m_targetAbilityActive);
}

UnitBase* BlackHoleSpiningInfo::TargetUnit() const {
    return m_unit ? m_unit->AsUnit() : nullptr;
}

HeroUnit* BlackHoleSpiningInfo::TargetHero() const {
    return m_unit ? m_unit->AsUnit()->AsHero() : nullptr;
}

void BlackHoleSpiningInfo::SetUnitAffected(bool affected) const {
    if (!m_unit) return;
    if (LockstepCollider* collider = LockstepCollider::Of(*m_unit.Get())) collider->SetEnableUnitCollisions(!affected);
    if (LockstepAttackable* health = LockstepAttackable::Of(*m_unit.Get())) health->SetForceKnockback(affected);
}

void BlackHoleSpiningInfo::CheckAbilityChange() {
    if (!m_targetAbilityActive || TargetHero()->IsHeroAbilityInProgress()) return;
    m_targetAbilityActive = false;
    m_offset = m_unit->Position.Current();  // where the ability has brought him
    SetUnitAffected(true);
}

bool BlackHoleSpiningInfo::CanBeMoved() const {
    const UnitBase* unit = TargetUnit();
    if (!unit || !unit->HasMoveComponent()) return false;
    const LockstepCollider* collider = LockstepCollider::Of(*unit);
    return !collider || !collider->Immoveable;
}

void BlackHoleSpiningInfo::UpdatePositionAndRotation(Fixed timeStep, Fixed speed, Fixed gravStrength, bool clockwise) {
    if (!CanBeMoved()) return;
    // Heavier units turn and come in more slowly: with mass 2, speed 1 and a step of 0.1 the angle
    // changes by 0.05, and a gravity of 4 draws the place in by 0.2.
    m_gravityRot += (clockwise ? timeStep : -timeStep) * speed / m_massModifier;
    const FixedVec3 inwards = m_targetPos - m_offset;
    if (inwards.MagnitudeSquared() > m_rangeSqr) {
        m_offset += inwards.Normalized() * (gravStrength / m_massModifier) * timeStep;
    }
    m_unit->Position.SetCurrent(m_targetPos + FixedVec3::RotateAroundY(m_offset - m_targetPos, m_gravityRot));
}

void BlackHoleSpiningInfo::UpdatePreImplosion() {
    constexpr Fixed c_closeEnough = Fixed::CreateRaw(512);
    constexpr Fixed c_partOfTheWay = Fixed::CreateRaw(409);
    if (!CanBeMoved()) return;
    if (const HeroUnit* hero = TargetHero()) {
        if (!hero->IsHeroAbilityInProgress()) {
            m_targetAbilityActive = false;
        } else if (!m_targetAbilityActive) {
            // This ability began after he was caught, so he is left to it until it ends.
            return;
        }
    }
    const FixedVec3 place = m_unit->Position.Current();
    const FixedVec3 inwards = m_targetPos - place;
    if (inwards.MagnitudeSquaredXZ() <= c_closeEnough * c_closeEnough) return;
    // Aims one unit short of the centre, on the unit's own side: from a distance of 5, a tenth of
    // the way towards 1 gives 4.6.
    m_unit->Position.SetCurrent(FixedVec3::Lerp(place, m_targetPos - inwards.Normalized(), c_partOfTheWay));
}
