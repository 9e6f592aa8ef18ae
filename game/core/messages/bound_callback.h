#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstring>
#include <utility>

#include "engine/objects/object.h"

namespace QM {

// A method of one target, which may die before it is called. Equal to any other of the same target and method.
class BoundMethod {
public:
    bool IsAlive() const { return static_cast<bool>(m_life); }
    bool IsBoundTo(const engine::Object& life) const { return m_life.TargetId() == life.InstanceId(); }
    bool operator==(const BoundMethod& other) const {
        return m_life.TargetId() == other.m_life.TargetId() && m_target == other.m_target && m_method == other.m_method;
    }

protected:
    BoundMethod() = default;

    // `life` dies with the target; mostly it is the target.
    template <class Owner, class Method>
    BoundMethod(engine::Object* life, Owner* target, Method method) : m_life(life), m_target(target) {
        static_assert(sizeof(Method) <= sizeof(m_method));
        std::memcpy(m_method.data(), &method, sizeof(method));
    }

    // Owner and Method are those that were bound. Raises an error when the target is gone.
    template <class Owner, class Method, class... Args>
    auto Call(Args&&... args) const {
        static_cast<void>(*m_life);
        Method method;
        std::memcpy(&method, m_method.data(), sizeof(method));
        return (static_cast<Owner*>(m_target)->*method)(std::forward<Args>(args)...);
    }

    const engine::Ref<engine::Object>& Life() const { return m_life; }

private:
    engine::Ref<engine::Object> m_life;
    void* m_target = nullptr;
    std::array<std::byte, 2 * sizeof(void*)> m_method{};
};

// An operation of one engine object, to be called later.
template <class... Args>
class BoundCallback : public BoundMethod {
public:
    BoundCallback() = default;
    template <std::derived_from<engine::Object> T, class Owner>
    requires std::derived_from<T, Owner> BoundCallback(T* target, void (Owner::*operation)(Args...))
        : BoundMethod(target, static_cast<Owner*>(target), operation), m_call(&Run<Owner>) {}

    // False when nothing was bound, or the object is gone.
    explicit operator bool() const { return IsAlive(); }
    void operator()(Args... args) const { m_call(*this, std::forward<Args>(args)...); }

private:
    template <class Owner>
    static void Run(const BoundCallback& bound, Args... args) {
        bound.template Call<Owner, void (Owner::*)(Args...)>(std::forward<Args>(args)...);
    }

    void (*m_call)(const BoundCallback&, Args...) = nullptr;
};

}  // namespace QM
