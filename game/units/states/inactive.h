#pragma once

#include "game/units/states/unit_state.h"

class UnitActivatorBase;

// The unit lies dormant until its activator wakes it.
class BT_Corvane_Inactive : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Inactive>& type);
    void Init() override;
    void OnStarted() override { m_unitIsfrozen = false; }
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override;

private:
    void Thaw();

    UnitActivatorBase* m_unitActivator = nullptr;  // without one, others wake it
    bool m_unitIsfrozen = false;
};
