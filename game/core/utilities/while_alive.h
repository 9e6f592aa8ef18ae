#pragma once

#include <functional>

#include "engine/objects/object.h"

// A callback that is an operation of an engine object, and does nothing once the object is gone.
template <class T, class Owner, class... Args>
std::function<void(Args...)> WhileAlive(T* target, void (Owner::*operation)(Args...)) {
    return [life = engine::Ref<engine::Object>(target), target, operation](Args... args) {
        if (life) (target->*operation)(args...);
    };
}
