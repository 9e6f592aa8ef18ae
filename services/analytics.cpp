#include "services/analytics.h"

#include "engine/base/process_state.h"

namespace services {

void Analytics::CustomEvent(std::string name, Json values) {
    auto& events = engine::ProcessState<std::deque<Event>>();
    if (events.size() == c_remembered) events.pop_front();
    events.push_back({std::move(name), std::move(values)});
}

const std::deque<Analytics::Event>& Analytics::LastEvents() {
    return engine::ProcessState<std::deque<Event>>();
}

}  // namespace services
