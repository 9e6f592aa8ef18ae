#pragma once

#include <string>

#include "game/units/targeting/base_targeting_priority.h"

// What makes one target better than another: a candidate's score is multiplied by all that hold for it.
class UnitTargetingPriority : public BaseTargetingPriority {
public:
    static void Describe(engine::TypeBuilder<UnitTargetingPriority>& type);

    Fixed GetTargetScoreMultiplierForSubTypes(UnitSubTypes subTypes) const;
    std::string ToString() const;  // the kinds it targets

    Fixed Multiplier_Hero = Fixed::One;
    Fixed Multiplier_Ground = Fixed::One;
    Fixed Multiplier_Troop = Fixed::One;
    Fixed Multiplier_Air = Fixed::One;
    Fixed Multiplier_Building = Fixed::One;
    Fixed Multiplier_Vehicle = Fixed::One;
    Fixed Multiplier_Objective = Fixed::One;
    Fixed Multiplier_Resource = Fixed::One;
    Fixed Multiplier_Short = Fixed::One;
    Fixed Multiplier_Tall = Fixed::One;
    Fixed Multiplier_CurrentTarget = Fixed::CreateFromHundredths(150);
    Fixed Multiplier_AttackingUs = Fixed::CreateFromHundredths(150);
    Fixed Multiplier_IsTargetSlower = Fixed::CreateFromHundredths(125);
    Fixed Multiplier_RangeWeight = Fixed::CreateFromInt(4);
};
