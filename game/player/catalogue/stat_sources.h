#pragma once

#include <string_view>
#include <vector>

#include "game/core/data/data_value.h"
#include "game/core/services/installed.h"

class StatsContainer;
class UnitDefinition;

// What stats read besides a unit's definition. The folders above implement these.

// The values of a unit's animation sets (UnitAnimationMetaData).
class AnimationValues {
public:
    virtual ~AnimationValues() = default;
    virtual QM::DataValue GetValue(std::string_view animationSet, std::string_view member) const = 0;  // null: missing
};

// Whom a unit aims at (BaseTargetingPriority).
class TargetingPriority {
public:
    virtual ~TargetingPriority() = default;
    virtual bool TargetsAir() const = 0;
    virtual bool TargetsGround() const = 0;
};
using TargetingPriorities = std::vector<const TargetingPriority*>;  // with null for an empty one

// What the front end shows of a unit (UnitContainerFrontEnd).
class DisplayedStats {
public:
    virtual ~DisplayedStats() = default;
    virtual const StatsContainer* DisplayedStatData() const = 0;
};

// The rules of card levels, as the backend sets them.
class CardLevelRules : public QM::Installed<CardLevelRules> {
public:
    virtual ~CardLevelRules() = default;

    virtual int LevelUpgradeIncrementHundredths() const { return 5; }  // per cent of the base value, each level
    virtual int GetMaxLevel(const UnitDefinition* /*unit*/) const { return 1; }
};
