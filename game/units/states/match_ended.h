#pragma once

#include "game/units/states/unit_state.h"

// The match is over: the winner's units celebrate, the others fall one after the other.
class BT_Corvane_MatchEnded : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_MatchEnded>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    bool HasToDie() const;
    void DrawCelebrationTime();
    void CelebrateVictory();

    const Fixed m_minTimeBeforeKill = Fixed::CreateFromHundredths(10);
    const Fixed m_maxTimeBeforeKill = Fixed::CreateFromInt(2);
    const Fixed m_minTimeBetweenCelebrations = Fixed::One;
    const Fixed m_maxTimeBetweenCelebrations = Fixed::CreateFromInt(3);
    bool m_forceKill = false;
    Fixed m_timer;  // seconds left; below 0: nothing more happens
};
