#pragma once

#include <vector>

#include "engine/fixed/fixed.h"

class LockstepEntity;
class LockstepEntityReference;
class UnitDefinition;

// A box that travels with its entity and knows who is inside. A component on the entity's own object implements it.
class BoxTargetZone {
public:
    virtual ~BoxTargetZone() = default;

    virtual void Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) = 0;
    virtual Fixed Width() const = 0;
    virtual Fixed Height() const = 0;
    virtual void SetBoxSize(Fixed width, Fixed height) = 0;
    virtual void SetTransitionPercent(Fixed percent, bool transitioningOut) = 0;

    // Whom it may affect, as of now. The list is the zone's own: the caller may take entries out of it.
    virtual std::vector<LockstepEntity*>& GetTargetEntities() = 0;
};
