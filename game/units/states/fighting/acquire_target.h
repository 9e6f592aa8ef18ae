#pragma once

#include "engine/behaviour/behaviour_task.h"

class AttackComponentBase;
class UnitBase;
class UnitTargetingComponent;

// Chooses whom the unit goes for, and tells its movement and its attack.
class BT_Corvane_AcquireTarget : public engine::BehaviourTask {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AcquireTarget>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;  // failure: there is nobody

private:
    UnitBase* m_ownerUnit = nullptr;
    UnitTargetingComponent* m_targeter = nullptr;
    AttackComponentBase* m_attackComp = nullptr;
    const void* m_prevTarget = nullptr;  // only to be compared
};
