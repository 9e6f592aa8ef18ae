#pragma once

#include <array>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/error.h"
#include "game/core/messages/message_table.h"

namespace QM {

// A message's id and what it carries, declared beside whoever sends it:
//
//     namespace Messages {
//     inline constexpr QM::Message<> OnMatchStart{"OnMatchStart"};
//     inline constexpr QM::Message<int, std::string> OnCardPlayed{"OnCardPlayed"};
//     }
//
// It lies in that namespace because the methods that hear it often have its name.
template <class... Args>
struct Message {
    static_assert(sizeof...(Args) <= 3, "a message carries up to three arguments");
    static_assert((std::is_same_v<Args, std::decay_t<Args>> && ...), "arguments are named without const and &");

    std::string_view id;
};

// The one bus on which any part of the game tells the others what happened, without knowing who listens.
//
//     Messaging::AddListener(Messages::OnCardPlayed, this, &Hud::OnCardPlayed);
//     Messaging::Dispatch(Messages::OnCardPlayed, slot, unitId);
//
// Listeners are always told. A consumer answers true to keep the message from those registered after it; one id has
// either listeners or consumers.
// Ids that content or a console gives as text work too: a registration or dispatch whose types don't match what the id
// has is then ignored, and logged in development builds.
class Messaging {
public:
    template <class... Args, class T, class Method>
    static void AddListener(const Message<Args...>& message, T* target, Method method) {
        Table().AddListener(message.id, Checked<void(Args...)>(target, method), false);
    }
    template <class... Args, class T, class Method>
    static void AddConsumer(const Message<Args...>& message, T* target, Method method) {
        Table().AddListener(message.id, Checked<bool(Args...)>(target, method), true);
    }
    template <class... Args, class T, class Method>
    static void RemoveListener(const Message<Args...>& message, T* target, Method method) {
        Table().RemoveListener(message.id, MessagingCallback::Bind(target, method));
    }
    template <class... Args, class T, class Method>
    static void RemoveConsumer(const Message<Args...>& message, T* target, Method method) {
        RemoveListener(message, target, method);
    }
    template <class... Args>
    static void RemoveAllListeners(const Message<Args...>& message) {
        Table().RemoveAllListeners(message.id);
    }
    template <class... Args>
    static void Dispatch(const Message<Args...>& message, const std::type_identity_t<Args>&... arguments) {
        Send<Args...>(message.id, arguments...);
    }

    // --- Ids given as text
    template <class T, class Method>
    static void AddListener(std::string_view messageId, T* target, Method method) {
        Table().AddListener(messageId, MessagingCallback::Bind<void>(target, method), false);
    }
    template <class T, class Method>
    static void AddConsumer(std::string_view messageId, T* target, Method method) {
        Table().AddListener(messageId, MessagingCallback::Bind<bool>(target, method), true);
    }
    template <class T, class Method>
    static void RemoveListener(std::string_view messageId, T* target, Method method) {
        Table().RemoveListener(messageId, MessagingCallback::Bind(target, method));
    }
    template <class T, class Method>
    static void RemoveConsumer(std::string_view messageId, T* target, Method method) {
        RemoveListener(messageId, target, method);
    }
    static void RemoveAllListeners(std::string_view messageId) { Table().RemoveAllListeners(messageId); }
    template <class... Args>
    static void Dispatch(std::string_view messageId, const Args&... arguments) {
        Send<Carried<Args>...>(messageId, arguments...);
    }

    static std::size_t ListenerCount() { return Table().ListenerCount(); }  // to find leaks

private:
    friend class MessageTarget;

    // Any kind of text travels as a std::string.
    template <class Arg>
    using Carried = std::conditional_t<std::is_convertible_v<const Arg&, std::string_view>, std::string, Arg>;

    template <class Function, class T, class Method>
    static MessagingCallback Checked(T* target, Method method) {
        static_assert(std::is_same_v<Function, typename Heard<Method>::Type>,
                      "the method must take exactly what the message carries; a listener returns nothing, a consumer "
                      "bool");
        return MessagingCallback::Bind(target, method);
    }
    template <class Method>
    struct Heard;
    template <class Result, class U, class... Params>
    struct Heard<Result (U::*)(Params...)> {
        using Type = Result(std::decay_t<Params>...);
    };
    template <class Result, class U, class... Params>
    struct Heard<Result (U::*)(Params...) const> : Heard<Result (U::*)(Params...)> {};

    template <class... Args>
    static void Send(std::string_view messageId, const Args&... arguments) {
        static_assert(sizeof...(Args) <= 3, "a message carries up to three arguments");
        const std::array<const void*, sizeof...(Args) + 1> addresses{&arguments..., nullptr};
        Table().Dispatch(messageId, SignatureOf<void(Args...)>, SignatureOf<bool(Args...)>, addresses.data());
    }

    static MessageTable& Table();
};

// For callers of the bus; nothing on the bus raises it.
class MessagingException : public engine::Error {
public:
    using Error::Error;
};

}  // namespace QM

// Sent and heard everywhere.
using QM::Messaging;
