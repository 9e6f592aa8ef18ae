#pragma once

#include "game/units/states/unit_state.h"

class HeroUnit;

// Turns the hero to where its ability aims, for abilities that ask for it.
class BT_Corvane_HeroAbilityFaceTarget : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_HeroAbilityFaceTarget>& type);
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    bool FacesTarget() const;
    void RefundCost() const;

    HeroUnit* m_heroUnit = nullptr;
    Fixed m_timer;                // counts down to 0
    Fixed m_turnRate;             // of the timer, a second
    Fixed m_startingOrientation;  // turns
    Fixed m_targetOrientation;    // turns
    bool m_usingTurnOnTheSpotAnim = false;
};
