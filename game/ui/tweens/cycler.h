#pragma once

#include <span>
#include <vector>

#include "game/ui/tweens/tweenable.h"

// Shows its tweenables one after another, each for a while.
class TweenCycler : public engine::Component {
public:
    enum class State { TweeningIn, Waiting, TweeningOut };

    static void Describe(engine::TypeBuilder<TweenCycler>& type);

    bool ShouldCycle() const { return m_shouldCycle; }
    void SetShouldCycle(bool cycles);  // false shows the first
    void SkipToFirst();

    // For whoever keeps the list and the state himself; Cycle is one frame.
    static void SkipToFirst(std::span<ITweenable* const> tweenables, int& currentIndex, State& state,
                            float& elapsedTime);
    static void Cycle(std::span<ITweenable* const> tweenables, int& currentIndex, State& state, float& elapsedTime,
                      float cycleTime, bool useUnscaledTime);

    void OnEnabled() override { SkipToFirst(); }
    void OnUpdate() override;

private:
    std::vector<ITweenable*> Tweenables() const;

    std::vector<engine::Ref<Tweenable_Base>> m_tweens;
    float m_cycleTime = 5;
    bool m_shouldCycle = true;
    bool m_useUnscaledTime = false;

    State m_state = State::Waiting;
    int m_currentIndex = 0;
    float m_elapsedTime = 0;
};
