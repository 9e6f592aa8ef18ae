#pragma once

#include "engine/base/process_state.h"
#include "engine/time/clock.h"

// Holds back what shows that a score has risen, while the player looks at what raised it.
class QuestProgressReveals {
public:
    static void Delay(float seconds) { Until() = engine::Clock::SinceStart() + seconds; }
    static bool AreDelayed() { return engine::Clock::SinceStart() <= Until(); }

private:
    struct Moment {
        float time = -1;  // game time
    };
    static float& Until() { return engine::ProcessState<Moment>().time; }
};
