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

template <class T = void>
class CustomCallback;

// A callback whose argument is checked when it is called: callers know only that it takes something.
template <>
class CustomCallback<void> {
public:
    explicit CustomCallback(std::type_index type) : type(type) {}
    virtual ~CustomCallback() = default;

    virtual void Invoke(engine::Object* /*object*/) {}
    virtual void Invoke(const std::any& /*object*/) {}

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
    void Invoke(const std::any& object) override {
        const Argument* const fitting = std::any_cast<Argument>(&object);
        if (!fitting) Refuse();
        if constexpr (std::is_pointer_v<Argument>) {
            if (!*fitting) Refuse();
        }
        Call(*fitting);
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
