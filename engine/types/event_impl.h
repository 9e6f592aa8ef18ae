#pragma once

// Part of event.h.

#include <algorithm>

#include "engine/base/guard.h"

namespace engine {

// Runs one connected call; one whose target is gone is passed over.
void RunAuthoredCall(const AuthoredCall& call, const Value& argument);

template <class... Args>
typename Event<Args...>::Token Event<Args...>::Add(Listener listener) {
    m_added.push_back(std::make_shared<Added>(Added{++m_lastToken, std::move(listener)}));
    return m_lastToken;
}

template <class... Args>
void Event<Args...>::Remove(Token token) {
    const auto found =
        std::find_if(m_added.begin(), m_added.end(), [&](const auto& added) { return added->token == token; });
    if (found == m_added.end()) return;
    (*found)->token = 0;
    m_added.erase(found);
}

template <class... Args>
void Event<Args...>::RemoveAll() {
    for (const auto& added : m_added) added->token = 0;
    m_added.clear();
}

template <class... Args>
void Event<Args...>::Raise(Args... args) const {
    // Copies: a call may change the lists, or destroy the object that this event belongs to.
    const auto calls = authored;
    const auto listeners = m_added;
    for (const AuthoredCall& call : calls) {
        if constexpr (sizeof...(Args) == 0) {
            RunAuthoredCall(call, call.argument);
        } else {
            RunAuthoredCall(call, FirstAsValue(call.argument, args...));
        }
    }
    for (const auto& added : listeners) {
        if (added->token) Guarded(nullptr, "an event's listener", [&] { added->listener(args...); });
    }
}

template <class... Args>
template <class First, class... Rest>
Value Event<Args...>::FirstAsValue(const Value& otherwise, const First& first, const Rest&...) {
    if constexpr (FitsValue<std::remove_cvref_t<First>>) {
        return ToValue(first);
    } else {
        return otherwise;
    }
}

}  // namespace engine
