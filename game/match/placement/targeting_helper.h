#pragma once

#include <string>

#include "game/units/targeting/unit_targeting_component.h"

// Foretells whom a card's unit would go for, were it placed somewhere.
class PlacementTargetingHelper {
public:
    explicit PlacementTargetingHelper(const std::string& unitId);

    bool IsValid() const { return m_targeting != nullptr; }  // false for what doesn't fight by itself
    LockstepEntity* EvaluateTargets(FixedVec3 pos) const;    // none when nobody is in reach

private:
    const UnitTargetingComponent* m_targeting = nullptr;  // of the unit's template
    Fixed m_movementSpeed;
    Fixed m_aggroRange;
    bool m_isAirUnit = false;
};
