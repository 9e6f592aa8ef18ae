/*
 * Holds a unit in its frozen state and follows changes of freeze style on the way.
 */
#pragma once

#include "game/units/health/freeze_style.h"
#include "game/units/states/unit_state.h"

// The unit is held still until the freeze ends.
class BT_Corvane_Frozen : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Frozen>& type);
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void ShowFrozen(bool frozen);

    // The style last taken from the unit; None until the state starts.
    FreezeStyle m_freezeStyle = FreezeStyle::None;
};
