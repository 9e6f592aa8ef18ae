#pragma once

#include "game/sim/entities/entity.h"

// A fork of the arena's lanes: it keeps which way out is in use, for the sync check.
class LaneLinkEntity : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<LaneLinkEntity>& type) { type.Class<LockstepEntity>("LaneLinkEntity"); }
    void SetActiveOutLaneIndex(int activeOutSplineIdx) { m_activeOutSplineIdx = activeOutSplineIdx; }
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    int m_activeOutSplineIdx = -1;  // none chosen
};
