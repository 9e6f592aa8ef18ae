#pragma once

#include <concepts>
#include <memory>

#include "engine/objects/object.h"

namespace QM {

// An operation of one engine object, to be called later. Equal to any other made of the same object and operation.
template <class... Args>
class BoundCallback {
public:
    BoundCallback() = default;
    template <std::derived_from<engine::Object> T, class Owner>
    requires std::derived_from<T, Owner> BoundCallback(T* target, void (Owner::*operation)(Args...))
        : m_bound(std::make_shared<Bound<Owner>>(target, operation)) {}

    // False when nothing was bound, or the object is gone.
    explicit operator bool() const { return m_bound && m_bound->IsAlive(); }
    void operator()(Args... args) const { m_bound->Call(args...); }
    bool operator==(const BoundCallback& other) const {
        return m_bound == other.m_bound || (m_bound && other.m_bound && m_bound->Equals(*other.m_bound));
    }

private:
    struct Anything {
        virtual ~Anything() = default;
        virtual bool IsAlive() const = 0;
        virtual void Call(Args... args) const = 0;
        virtual bool Equals(const Anything& other) const = 0;
    };

    template <class Owner>
    struct Bound : Anything {
        Bound(Owner* target, void (Owner::*operation)(Args...)) : target(target), operation(operation) {}
        bool IsAlive() const override { return static_cast<bool>(target); }
        void Call(Args... args) const override { ((*target).*operation)(args...); }
        bool Equals(const Anything& other) const override {
            const auto* same = dynamic_cast<const Bound*>(&other);
            return same && same->target.TargetId() == target.TargetId() && same->operation == operation;
        }
        engine::Ref<Owner> target;
        void (Owner::*operation)(Args...);
    };

    std::shared_ptr<const Anything> m_bound;
};

}  // namespace QM
