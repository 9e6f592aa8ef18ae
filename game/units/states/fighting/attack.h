#pragma once

#include "game/core/messages/bound_callback.h"
#include "game/units/states/unit_state.h"

class HeroUnit;

// Strikes the target, again and again for units that keep at it until it is dead. A blow that has begun is finished
// even if its victim dies meanwhile.
class BT_Corvane_Attack : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Attack>& type);
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

protected:
    virtual void OnAttackTimelineFinish();

    bool m_running = false;
    bool m_doneAttackingTarget = false;

private:
    bool MustStop() const;
    bool HasLostTarget() const;

    HeroUnit* m_heroUnit = nullptr;          // the unit, if it is one
    QM::BoundCallback<> m_onTimelineFinish;  // made once: it is handed over at every blow
};
