#pragma once

#include "game/units/states/unit_state.h"

// A unit that doesn't walk keeps its target while that is in reach. Its attack component shoots by itself.
class BT_Corvane_TurretIdle : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_TurretIdle>& type);
    engine::BehaviourStatus OnUpdated() override;
};
