#pragma once

#include "engine/fixed/fixed.h"
#include "game/units/states/qm_base_state.h"

class UnitBase;

// A behaviour state that belongs to one unit.
class BT_UnitState : public BT_QMBaseState {
public:
    static void Describe(engine::TypeBuilder<BT_UnitState>& type);
    void Init() override;

protected:
    static Fixed TimeStep();      // seconds that one update stands for
    std::int32_t UnitId() const;  // for the hash; 0 without a unit
    bool HasBeenKilled() const;   // a unit without health never is
    void AllowMovement(bool allowed);

    UnitBase* m_unit = nullptr;
};
