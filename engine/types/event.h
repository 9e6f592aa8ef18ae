#pragma once

#include <cstdint>
#include <functional>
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

    Token Add(Listener listener);
    void Remove(Token token);
    void RemoveAll();  // code-added listeners only
    void Raise(Args... args) const;

    std::vector<AuthoredCall> authored;

private:
    struct Added {
        Token token;
        Listener listener;
    };
    std::vector<Added> m_added;
    Token m_lastToken = 0;
};

}  // namespace engine

#include "engine/types/event_impl.h"
