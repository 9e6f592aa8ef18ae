#pragma once

#include <cstdint>
#include <string>
#include <type_traits>

#include "engine/base/error.h"

namespace engine {

class TypeInfo;
template <class T>
class Ref;

// Holds the id of the object that lives in it, 0 once that is destroyed. Slots are reused, ids never.
struct LifeSlot {
    std::uint64_t objectId = 0;
};

// Whatever a reference can point to: scene objects, components and assets.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    virtual const std::string& Name() const { return m_name; }
    virtual void SetName(std::string name) { m_name = std::move(name); }
    std::uint64_t InstanceId() const { return m_id; }

    // The class as it described itself. Not yet known inside constructors.
    const TypeInfo& Type() const { return *m_type; }

protected:
    // From here on every reference to this object tests as absent. The destructor does it at the latest.
    void EndLife();

private:
    template <class T>
    friend class Ref;
    friend class TypeInfo;

    std::string m_name;
    std::uint64_t m_id;
    LifeSlot* m_life;
    const TypeInfo* m_type = nullptr;
};

// A reference that tests as absent once its target is destroyed. Copying it costs nothing, testing it one compare.
// T may be an interface that only some engine objects implement.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_target(target) {
        if (!target) return;
        const Object* object = AsObject(target);
        m_life = object->m_life;
        m_id = object->m_id;
    }
    Ref(T& target) : Ref(&target) {}
    template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other)
        : m_target(other.m_target), m_life(other.m_life), m_id(other.m_id) {}

    // Null when absent. Valid for this call only: never store it.
    T* Get() const { return *this ? m_target : nullptr; }
    explicit operator bool() const { return m_life->objectId == m_id; }

    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!*this) throw AbsentReference(m_target ? "the object was destroyed" : "the reference is not set");
        return *m_target;
    }

    // Two absent references are equal, whatever they pointed to.
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

    // Tells apart targets that are gone, too; 0 for a reference that was never set.
    std::uint64_t TargetId() const { return m_target ? m_id : 0; }

private:
    template <class U>
    friend class Ref;

    static const Object* AsObject(T* target) {
        if constexpr (std::is_convertible_v<T*, const Object*>) {
            return target;
        } else {
            return dynamic_cast<const Object*>(target);
        }
    }

    static constexpr LifeSlot s_nobody{0};

    T* m_target = nullptr;
    const LifeSlot* m_life = &s_nobody;
    std::uint64_t m_id = 1;  // ids begin at 2, so an unset reference never matches
};

}  // namespace engine
