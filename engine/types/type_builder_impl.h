#pragma once

// Part of type_builder.h.

#include <concepts>

#include "engine/types/field_kinds.h"

namespace engine {

// Whether T, or a class between it and Component, has a notice of its own. One that can't be named from here is not
// Component's, which is public.
#define ENGINE_OVERRIDES(T, Notice) (!requires { requires std::same_as<decltype(&T::Notice), void (Component::*)()>; })

template <class T>
constexpr NoticeSet NoticesOf() {
    if constexpr (std::derived_from<T, Component>) {
        return {.update = ENGINE_OVERRIDES(T, OnUpdate),
                .animate = ENGINE_OVERRIDES(T, OnAnimate),
                .lateUpdate = ENGINE_OVERRIDES(T, OnLateUpdate)};
    } else {
        return {};
    }
}

#undef ENGINE_OVERRIDES

template <class T>
TypeInfo::TypeInfo(std::type_identity<T>) : m_notices(NoticesOf<T>()) {
    TypeBuilder<T> builder(*this);
    T::Describe(builder);
    if constexpr (std::derived_from<T, Object> && !std::is_abstract_v<T>) {
        m_create = [] { return std::unique_ptr<Object>(new T()); };
    }
    Finish();
}

template <class T>
const TypeInfo& TypeInfo::Of() {
    static_assert(Described<T>,
                  "this class needs a Describe of its own: public: static void Describe(engine::TypeBuilder<T>&)");
    static const TypeInfo info{std::type_identity<T>()};
    return info;
}

// Fields, members and operations reach their owner through what the caller has: an object's Object part, or the record
// itself.
template <class T>
T& OwnerAs(void* owner) {
    if constexpr (std::derived_from<T, Object>) {
        return static_cast<T&>(*static_cast<Object*>(owner));
    } else {
        return *static_cast<T*>(owner);
    }
}
template <class T>
const T& OwnerAs(const void* owner) {
    return OwnerAs<T>(const_cast<void*>(owner));
}

template <class T, class M>
class FieldOf final : public FieldInfo {
public:
    FieldOf(std::string name, M T::*member) : FieldInfo(std::move(name)), m_member(member) {}

    void Load(void* owner, const ContentNode& node, Loading& loading) const override {
        FieldKind<M>::Load(node, OwnerAs<T>(owner).*m_member, loading);
    }
    void Copy(const void* from, void* to, const CopyMap& copies) const override {
        FieldKind<M>::Copy(OwnerAs<T>(from).*m_member, OwnerAs<T>(to).*m_member, copies);
    }

private:
    M T::*m_member;
};

// What the parameter of a setter or operation is: void when it has none.
template <class Callable>
struct ParameterOf;
template <class R, class O>
struct ParameterOf<R (O::*)()> {
    using Type = void;
};
template <class R, class O>
struct ParameterOf<R (O::*)() const> {
    using Type = void;
};
template <class R, class O, class A>
struct ParameterOf<R (O::*)(A)> {
    using Type = std::remove_cvref_t<A>;
};
template <class R, class O, class A>
struct ParameterOf<R (O::*)(A) const> {
    using Type = std::remove_cvref_t<A>;
};
template <class R, class O>
struct ParameterOf<R (*)(O&)> {
    using Type = void;
};
template <class R, class O, class A>
struct ParameterOf<R (*)(O&, A)> {
    using Type = std::remove_cvref_t<A>;
};
template <class M, class O>
requires(!std::is_function_v<M>) struct ParameterOf<M O::*> {
    using Type = M;
};

template <class T>
template <class Base>
void TypeBuilder<T>::Class(std::string fullName) {
    static_assert(std::derived_from<T, Base> && !std::same_as<T, Base>, "the class named as base is none");
    m_info.m_fullName = std::move(fullName);
    // The roots describe themselves with Class<Object>, which says nothing itself.
    if constexpr (!std::same_as<Base, Object>) {
        m_info.m_base = &TypeInfo::Of<Base>();
        m_info.m_updatePriority = m_info.m_base->m_updatePriority;
    }
}

template <class T>
void TypeBuilder<T>::Record(std::string name) {
    m_info.m_fullName = std::move(name);
}

template <class T>
template <class Base>
void TypeBuilder<T>::Record(std::string name) {
    static_assert(std::derived_from<T, Base> && !std::derived_from<T, Object>);
    static_assert(std::is_polymorphic_v<T> == std::is_polymorphic_v<Base>,
                  "a record starts with its base: both or neither have virtual functions");
    m_info.m_fullName = std::move(name);
    m_info.m_base = &TypeInfo::Of<Base>();
}

template <class T>
template <class Owner, class M>
void TypeBuilder<T>::Field(std::string name, M Owner::*member) {
    M T::*const own = member;
    if constexpr (FitsValue<M> && std::derived_from<T, Object>) Member(name, own, own);
    m_info.m_ownFields.push_back(std::make_unique<FieldOf<T, M>>(std::move(name), own));
}

template <class M>
struct WiredClass;
template <class C>
struct WiredClass<Ref<C>> {
    using Type = C;
    static constexpr bool isList = false;
};
template <class C>
struct WiredClass<std::vector<Ref<C>>> {
    using Type = C;
    static constexpr bool isList = true;
};

template <class T>
template <class Owner, class M>
void TypeBuilder<T>::Wire(std::string name, M Owner::*member, SearchDirection direction, bool includeInactive) {
    using C = typename WiredClass<M>::Type;
    M T::*const own = member;
    WiredField& wired = m_info.m_wired.emplace_back();
    wired.name = std::move(name);
    wired.direction = direction;
    wired.includeInactive = includeInactive;
    wired.isList = WiredClass<M>::isList;
    wired.accepts = [](const Component& component) { return dynamic_cast<const C*>(&component) != nullptr; };
    wired.assign = [own](Object& owner, const std::vector<Component*>& found) {
        M& field = static_cast<T&>(owner).*own;
        if constexpr (WiredClass<M>::isList) {
            field.clear();
            for (Component* component : found) field.push_back(dynamic_cast<C*>(component));
        } else {
            field = found.empty() ? nullptr : dynamic_cast<C*>(found.front());
        }
    };
}

template <class T>
template <class Getter>
void TypeBuilder<T>::Member(std::string name, Getter getter) {
    MemberInfo& member = m_info.m_members[name];
    member.name = std::move(name);
    member.read = [getter](const Object& object) {
        return ToValue<std::remove_cvref_t<std::invoke_result_t<Getter, const T&>>>(
            std::invoke(getter, static_cast<const T&>(object)));
    };
}

template <class T>
template <class Getter, class Setter>
void TypeBuilder<T>::Member(std::string name, Getter getter, Setter setter) {
    Member(name, getter);
    m_info.m_members[name].write = [setter](Object& object, const Value& value) {
        auto fitting = ValueAs<typename ParameterOf<Setter>::Type>(value);
        if (!fitting) return false;
        if constexpr (std::is_member_object_pointer_v<Setter>) {
            static_cast<T&>(object).*setter = std::move(*fitting);
        } else {
            std::invoke(setter, static_cast<T&>(object), *fitting);
        }
        return true;
    };
}

[[noreturn]] void RaiseUnfitArgument(std::string_view operation);

template <class T>
template <class Method>
void TypeBuilder<T>::Operation(std::string name, Method method) {
    using Parameter = typename ParameterOf<Method>::Type;
    OperationInfo& operation = m_info.m_operations[name];
    operation.name = name;
    if constexpr (std::is_void_v<Parameter>) {
        operation.call = [method](Object& object, const Value&) { std::invoke(method, static_cast<T&>(object)); };
    } else {
        operation.call = [method, name](Object& object, const Value& argument) {
            auto fitting = ValueAs<Parameter>(argument);
            if (!fitting) RaiseUnfitArgument(name);
            std::invoke(method, static_cast<T&>(object), *fitting);
        };
    }
}

template <class T>
void TypeBuilder<T>::AfterLoad(void (T::*step)()) {
    m_info.m_afterLoad = [step](Object& object) { (static_cast<T&>(object).*step)(); };
}

}  // namespace engine
