#pragma once

// Part of messaging.h: how the bus remembers who hears what.

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/core/messages/bound_callback.h"

namespace engine {
class SceneObject;
}

namespace QM {

// Base of a receiver that is no engine object: its registrations go when it dies.
class MessageTarget {
protected:
    MessageTarget() = default;
    MessageTarget(const MessageTarget&) {}  // a copy hears nothing until it registers itself
    MessageTarget& operator=(const MessageTarget&) { return *this; }
    ~MessageTarget();

private:
    friend class MessagingCallback;
    engine::Object m_life;
};

// One address for each exact set of argument types and kind of callback; the name is for the log.
struct MessageSignature {
    std::string_view name;

    template <class Function>
    static constexpr std::string_view NameOf() {
        return __PRETTY_FUNCTION__;
    }
};
template <class Function>
inline constexpr MessageSignature SignatureOf{MessageSignature::NameOf<Function>()};

// What hears a message: a method that returns nothing (a listener) or a bool (a consumer).
class MessagingCallback : public BoundMethod {
public:
    // Result is void for a listener, bool for a consumer.
    template <class Result, class T, class U, class... Params>
    static MessagingCallback Bind(T* target, Result (U::*method)(Params...)) {
        return Make<Result, U, std::decay_t<Params>...>(target, method);
    }
    template <class Result, class T, class U, class... Params>
    static MessagingCallback Bind(T* target, Result (U::*method)(Params...) const) {
        return Make<Result, const U, std::decay_t<Params>...>(target, method);
    }

    // What it must be called with: void(Args...) or bool(Args...).
    const MessageSignature* Signature() const { return m_signature; }
    // Alive, and active by its own flag if the target is a scene object itself.
    bool IsValid() const;
    bool HasDied() const { return !Life(); }
    // Only with the arguments that its signature names. A listener never consumes.
    bool operator()(const void* const* arguments) const { return m_call(*this, arguments); }

private:
    using BoundMethod::BoundMethod;

    template <class Result, class U, class... Args, class T, class Method>
    static MessagingCallback Make(T* target, Method method) {
        static_assert(std::is_void_v<Result> || std::is_same_v<Result, bool>);
        if (!target || !method) return {};
        U* const owner = target;
        MessagingCallback callback(LifeOf(target), const_cast<std::remove_const_t<U>*>(owner), method);
        callback.m_isSceneObject = std::is_same_v<std::remove_const_t<T>, engine::SceneObject>;
        callback.m_signature = &SignatureOf<Result(Args...)>;
        callback.m_call = &Run<Result, U, Method, Args...>;
        return callback;
    }

    template <class T>
    static engine::Object* LifeOf(T* target) {
        if constexpr (std::is_base_of_v<engine::Object, T>) {
            return const_cast<std::remove_const_t<T>*>(target);
        } else {
            static_assert(std::is_base_of_v<MessageTarget, T>, "a receiver is an engine object or a MessageTarget");
            return const_cast<engine::Object*>(&static_cast<const MessageTarget*>(target)->m_life);
        }
    }

    template <class Result, class U, class Method, class... Args>
    static bool Run(const MessagingCallback& callback, const void* const* arguments) {
        return [&]<std::size_t... I>(std::index_sequence<I...>) {
            if constexpr (std::is_void_v<Result>) {
                callback.Call<U, Method>(*static_cast<const Args*>(arguments[I])...);
                return false;
            } else {
                return callback.Call<U, Method>(*static_cast<const Args*>(arguments[I])...);
            }
        }
        (std::index_sequence_for<Args...>());
    }

    const MessageSignature* m_signature = nullptr;
    bool (*m_call)(const MessagingCallback&, const void* const*) = nullptr;
    bool m_isSceneObject = false;
};

// One registration.
struct MessagingListener {
    MessagingCallback callback;
    bool consumer = false;
};

// Who hears which id, in the order of registration. All callbacks of one id have the signature of its first.
class MessageTable {
public:
    // Refused without an error: an unbound callback, one that is there already, one of another signature.
    void AddListener(std::string_view messageId, const MessagingCallback& callback, bool consumable);
    void RemoveListener(std::string_view messageId, const MessagingCallback& callback);
    void RemoveAllListeners(std::string_view messageId);
    void RemoveTarget(const engine::Object& life);
    std::size_t ListenerCount() const;  // of all ids, with those whose target has died

    // Calls those that are registered and valid now, whatever their calls change. Stops at a consumer that answers
    // true. What a callback raises ends that call alone.
    void Dispatch(std::string_view messageId, const MessageSignature& listener, const MessageSignature& consumer,
                  const void* const* arguments) const;

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::vector<MessagingListener> GetListeners(std::string_view messageId) const;

    std::unordered_map<std::string, std::vector<MessagingListener>, Hash, std::equal_to<>> m_table;
};

}  // namespace QM
