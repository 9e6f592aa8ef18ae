#pragma once

#include "engine/content/content.h"
#include "game/sim/entities/entity_faction.h"

class GeneralUnit;

// Tells the computer opponent when to use a general's ability. Each general has a copy of its own.
class AITrigger : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AITrigger>& type);
    virtual void Init(GeneralUnit& /*general*/) {}
    virtual void SetInspectedFactionSet(EntityFactionSet factions) { m_inspectedFactionSet = factions; }
    virtual void ResetTrigger() {}  // whatever it compares with is taken anew
    virtual bool IsTriggerSatisfied() = 0;

protected:
    EntityFactionSet m_inspectedFactionSet;
};
