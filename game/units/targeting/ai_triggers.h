#pragma once

#include <string>

#include "engine/fixed/fixed_vector.h"
#include "game/units/targeting/ai_trigger.h"

// When a computer opponent finds it worth using its general's ability, each by what the other factions have on the
// field. They only read the simulation.

class LockstepEntity;

class AITrigger_Bool : public AITrigger {
public:
    static void Describe(engine::TypeBuilder<AITrigger_Bool>& type);
    bool IsTriggerSatisfied() override { return m_isSatisfied; }

private:
    bool m_isSatisfied = true;
};

class AITrigger_UnitCount : public AITrigger {
public:
    static void Describe(engine::TypeBuilder<AITrigger_UnitCount>& type);
    bool IsTriggerSatisfied() override;

private:
    int m_requiredUnitCount = 0;
};

// Enemies have become more, or with a delta of 0 or less fewer, since it was last asked.
class AITrigger_UnitCountDelta : public AITrigger {
public:
    static void Describe(engine::TypeBuilder<AITrigger_UnitCountDelta>& type);
    void ResetTrigger() override;
    bool IsTriggerSatisfied() override;

private:
    int m_requiredUnitDelta = 0;
    float m_minReassessInterval = 0;  // seconds; asked sooner, the answer is no
    float m_lastAssessTime = 0;
    int m_lastUnitCount = 0;
};

// Enemies around the place where a general was first seen.
class AITrigger_UnitCountGeneralRadius : public AITrigger {
public:
    static void Describe(engine::TypeBuilder<AITrigger_UnitCountGeneralRadius>& type);
    void Init(GeneralUnit& unit) override;
    bool IsTriggerSatisfied() override;

private:
    const GeneralUnit* FindGeneral() const;

    int m_requiredUnitCount = 0;
    bool m_nearFriendlyGeneral = true;  // else the opponent's
    Fixed m_radius;
    FixedVec3 m_origin;
    bool m_generalFound = false;
    GeneralUnit* m_unit = nullptr;  // owns this trigger
};

class AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold : public AITrigger {
public:
    static void Describe(engine::TypeBuilder<AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold>& type);
    void Init(GeneralUnit& unit) override;
    bool IsTriggerSatisfied() override;

private:
    bool Counts(const LockstepEntity& entity) const;

    int m_minimumCombinedHealthThreshold = 0;
    float m_thresholdPerLevelScalingFactor = 0;  // that much more, as a share, for each level above 1
    bool m_ignoreGeneral = false;
    bool m_ignoreTower = false;
    float m_minimumCombinedHealthThresholdScaledToLevel = 0;
};
