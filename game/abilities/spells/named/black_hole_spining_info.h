#pragma once

#include "game/abilities/spells/named/thaloq_skyweaver_black_hole.h"

class HeroUnit;
class UnitBase;

// A unit that a black hole has caught. Its place is kept as if it weren't spinning, and turned about the centre by an
// angle that grows. Heroes finish their ability first.
class ThaloqSkyweaverBlackHole::BlackHoleSpiningInfo {
public:
    BlackHoleSpiningInfo(UnitBase& unit, FixedVec3 targetPos, Fixed range);

    UnitBase* TargetUnit() const;  // none when gone
    bool TargetAbilityActive() const { return m_targetAbilityActive; }

    void SetUnitAffected(bool affected) const;  // while it is, it neither collides nor moves by itself
    void CheckAbilityChange();
    void UpdatePositionAndRotation(Fixed timeStep, Fixed speed, Fixed gravStrength, bool clockwise);
    void UpdatePreImplosion();  // a tenth of the way to the centre

private:
    HeroUnit* TargetHero() const;
    bool CanBeMoved() const;

    EntityHandle m_unit;
    bool m_targetAbilityActive = false;
    Fixed m_gravityRot;  // turns
    Fixed m_massModifier = Fixed::One;
    FixedVec3 m_offset;
    FixedVec3 m_targetPos;
    Fixed m_rangeSqr;
};
