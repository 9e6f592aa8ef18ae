#pragma once

#include "engine/behaviour/behaviour_task.h"

class LockStepEntityHash;

// Base of the tasks whose state belongs to the simulation.
class BT_QMBaseState : public engine::BehaviourTask {
public:
    static void Describe(engine::TypeBuilder<BT_QMBaseState>& type) {
        type.Class<engine::BehaviourTask>("BT_QMBaseState");
    }

    virtual void Init() {}                                              // once in each life of the unit
    virtual void CalcHashForSyncCheck(LockStepEntityHash& /*hash*/) {}  // running or not
};
