/*
 * Steps through a list of tweens: the current one waits, plays out, and the next plays in. Cycle
 * advances this by one frame and keeps its place in the index, state and time that the caller
 * passes in, so the component and outside users share the same code. SkipToFirst sets all three
 * back along with the tweens.
 */
#include "game/ui/tweens/cycler.h"

#include <algorithm>

#include "engine/time/clock.h"

void TweenCycler::Describe(engine::TypeBuilder<TweenCycler>& type) {
    type.Class<engine::Component>("TweenCycler");
    ENGINE_FIELDS(m_tweens, m_cycleTime, m_shouldCycle, m_useUnscaledTime);
    type.Member("ShouldCycle", &TweenCycler::ShouldCycle, &TweenCycler::SetShouldCycle);
}

void TweenCycler::SetShouldCycle(bool cycles) {
    m_shouldCycle = cycles;
    if (!cycles) SkipToFirst();
}

void TweenCycler::SkipToFirst() {
    SkipToFirst(Tweenables(), m_currentIndex, m_state, m_elapsedTime);
}

void TweenCycler::OnUpdate() {
    if (m_shouldCycle) Cycle(Tweenables(), m_currentIndex, m_state, m_elapsedTime, m_cycleTime, m_useUnscaledTime);
}

// Leaves out missing tweens. The index counts within this shortened list, so it can fall off the
// end when one is destroyed.
std::vector<ITweenable*> TweenCycler::Tweenables() const {
    std::vector<ITweenable*> present;
    for (const auto& tween : m_tweens) {
        if (tween) present.push_back(tween.Get());
    }
    return present;
}

void TweenCycler::SkipToFirst(std::span<ITweenable* const> tweenables, int& currentIndex, State& state,
                              float& elapsedTime) {
    currentIndex = 0;
    elapsedTime = 0;
    state = State::Waiting;
    for (std::size_t i = 0; i < tweenables.size(); ++i) {
        // The first is fully in and the others fully out, which matches the Waiting state set
        // above.
        tweenables[i]->Skip(i == 0 ? ITweenable::Direction::Forward : ITweenable::Direction::Reverse);
    }
}

void TweenCycler::Cycle(std::span<ITweenable* const> tweenables, int& currentIndex, State& state, float& elapsedTime,
                        float cycleTime, bool useUnscaledTime) {
    // Also keeps the modulo below from dividing by zero.
    if (tweenables.empty()) return;
    const int count = static_cast<int>(tweenables.size());
    if (currentIndex >= count) return SkipToFirst(tweenables, currentIndex, state, elapsedTime);  // the list has shrunk

    ITweenable& current = *tweenables[currentIndex];
    switch (state) {
        case State::TweeningIn:
            if (current.GetTweenValue() >= 1) state = State::Waiting;
            break;
        case State::Waiting:
            // Only waiting counts, so a full turn takes the cycle time plus both tweens. One long
            // unscaled frame adds at most a second.
            elapsedTime +=
                useUnscaledTime ? std::min(engine::Clock::UnscaledDeltaTime(), 1.0f) : engine::Clock::DeltaTime();
            if (elapsedTime <= cycleTime) break;
            elapsedTime = 0;
            state = State::TweeningOut;
            current.PlayReverse();
            break;
        case State::TweeningOut:
            if (current.GetTweenValue() > 0) break;
            // Wraps around: of three, index 2 is followed by 0. A single tween plays out and in
            // again.
            currentIndex = (currentIndex + 1) % count;
            state = State::TweeningIn;
            tweenables[currentIndex]->Play(ITweenable::Direction::Forward);
            break;
    }
}
