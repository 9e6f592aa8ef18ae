#pragma once

#include <any>
#include <concepts>
#include <functional>
#include <type_traits>
#include <typeindex>
#include <utility>

#include "engine/base/error.h"
#include "engine/objects/object.h"

namespace QM {

// Any value, which is later asked for as its own class or as one of its bases.
class CallbackArgument {
public:
    CallbackArgument() = default;
    template <class T>
    explicit CallbackArgument(T value) : m_value(std::move(value)) {
        m_throwAddress = [](const std::any& held) {
            if constexpr (std::is_pointer_v<T>) {
                throw std::any_cast<T>(held);
            } else {
                throw std::any_cast<T>(&held);
            }
        };
    }

    // None when it is empty or no T. Only a catch clause knows the bases of a class that was forgotten.
    template <class T>
    T* As() const {
        try {
            if (m_throwAddress) m_throwAddress(m_value);
        } catch (T* fitting) {
            return fitting;
        } catch (const void*) {
        }
        return nullptr;
    }

private:
    std::any m_value;
    void (*m_throwAddress)(const std::any&) = nullptr;
};

template <class T = void>
class CustomCallback;

// A callback whose argument is checked when it is called: callers know only that it takes something.
template <>
class CustomCallback<void> {
public:
    explicit CustomCallback(std::type_index type) : type(type) {}
    virtual ~CustomCallback() = default;

    virtual void Invoke(engine::Object* /*object*/) {}
    virtual void Invoke(const CallbackArgument& /*object*/) {}

    const std::type_index type;  // of the argument
};

// Takes a T: a pointer for an engine class, else a value.
template <class T>
class CustomCallback : public CustomCallback<> {
public:
    using Argument = std::conditional_t<std::is_base_of_v<engine::Object, T>, T*, T>;

    explicit CustomCallback(std::function<void(Argument)> call)
        : CustomCallback<>(typeid(T)), callback(std::move(call)) {}

    void Invoke(Argument object) requires(!std::is_same_v<Argument, engine::Object*>) { Call(std::move(object)); }

    // Both raise an error for an argument that is empty or no T.
    void Invoke(engine::Object* object) override {
        if constexpr (std::is_pointer_v<Argument>) {
            if (T* const fitting = dynamic_cast<T*>(object)) return Call(fitting);
        }
        Refuse();
    }
    void Invoke(const CallbackArgument& object) override {
        if constexpr (std::is_base_of_v<engine::Object, T>) {
            return Invoke(object.As<engine::Object>());
        } else if (const T* const fitting = object.As<const T>()) {
            return Call(*fitting);
        }
        Refuse();
    }

    std::function<void(Argument)> callback;  // may be empty

private:
    void Call(Argument object) {
        if (callback) callback(std::move(object));
    }
    [[noreturn]] static void Refuse() { throw engine::Error("Object Provided is not of the correct type"); }
};

template <std::derived_from<engine::Object> T>
using CustomEngineObjectCallback = CustomCallback<T>;

}  // namespace QM
