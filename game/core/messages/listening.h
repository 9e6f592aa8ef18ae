#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/messages/messaging.h"

namespace QM {

// A member that holds what its owner listens to, and ends it: when told to, and with the owner at the latest.
//
//     void Hud::OnEnabled() { m_listening.To(Messages::OnCardPlayed, this, &Hud::OnCardPlayed); }
//     void Hud::OnDisabled() { m_listening.Stop(); }
class Listening {
public:
    Listening() = default;
    Listening(const Listening&) = delete;
    Listening& operator=(const Listening&) = delete;
    ~Listening() { Stop(); }

    template <class... Args, class T, class Method>
    void To(const Message<Args...>& message, T* owner, Method method) {
        Messaging::AddListener(message, owner, method);
        m_ends.push_back([=] { Messaging::RemoveListener(message, owner, method); });
    }
    template <class... Args, class T, class Method>
    void AsConsumerTo(const Message<Args...>& message, T* owner, Method method) {
        Messaging::AddConsumer(message, owner, method);
        m_ends.push_back([=] { Messaging::RemoveConsumer(message, owner, method); });
    }
    template <class T, class Method>
    void To(std::string_view messageId, T* owner, Method method) {
        Messaging::AddListener(messageId, owner, method);
        m_ends.push_back([=, id = std::string(messageId)] { Messaging::RemoveListener(id, owner, method); });
    }
    void Stop() {
        for (const auto& end : std::exchange(m_ends, {})) end();
    }

private:
    std::vector<std::function<void()>> m_ends;
};

}  // namespace QM
