#pragma once

#include "engine/base/process_state.h"

// What is known of timed events. Nothing fetches them yet.
struct TimedEventsDataStore {
    static TimedEventsDataStore& Instance() { return engine::ProcessState<TimedEventsDataStore>(); }

    bool HasGoodData = false;  // the last fetch succeeded
};
