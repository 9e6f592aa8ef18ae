#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/types/value.h"

namespace engine {

// One call authored in content: an operation of a component, scene object or asset, by name.
struct AuthoredCall {
    Ref<Object> target;
    std::string operation;
    Value argument;  // used when the event hands over none
};

// A list of calls: those that designers connected, then those that code added. Each is guarded: one that raises an
// error does not keep the next from running. Listeners may be added and removed while the event is raised.
template <class... Args>
class Event {
public:
    using Listener = std::function<void(Args...)>;
    using Token = std::uint64_t;

    Event() = default;
    Event(Event&&) = default;  // not to be copied: a listener belongs to one event
    Event& operator=(Event&&) = default;

    Token Add(Listener listener);
    void Remove(Token token);
    void RemoveAll();  // code-added listeners only
    void Raise(Args... args) const;

    std::vector<AuthoredCall> authored;

private:
    struct Added {
        Token token;  // 0 once it was removed
        Listener listener;
    };
    template <class First, class... Rest>
    static Value FirstAsValue(const Value& otherwise, const First& first, const Rest&...);

    std::vector<std::shared_ptr<Added>> m_added;
    Token m_lastToken = 0;
};

}  // namespace engine

#include "engine/types/event_impl.h"
