#pragma once

#include <deque>
#include <string>

#include "services/json.h"

namespace services {

// Events for an analytics service. There is none: the last ones are remembered, and nothing is sent.
class Analytics {
public:
    struct Event {
        std::string name;
        Json values;
    };
    static constexpr std::size_t c_remembered = 100;

    static void CustomEvent(std::string name, Json values);
    static const std::deque<Event>& LastEvents();  // the oldest first
};

}  // namespace services
