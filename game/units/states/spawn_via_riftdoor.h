#pragma once

#include "game/units/states/unit_state.h"

// The unit walks in through the capture gate and fights only once it is inside.
class BT_Corvane_SpawnViaRiftdoor : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_SpawnViaRiftdoor>& type);
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void TakePart(bool takesPart);

    Fixed m_startingX;
    Fixed m_distanceMoved;  // towards +x
    const Fixed m_requiredDistanceMoved = Fixed::CreateFromInt(7);
};
