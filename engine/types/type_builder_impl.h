/*
 * Turns what a class says in its Describe into the type-erased entries of its TypeInfo.
 * TypeInfo::Of runs Describe once through a TypeBuilder, whose calls store function pointers for
 * fields and closures for wires, members and operations. Later callers hold just an Object or a
 * void pointer; the stored code casts back to T, converts through ValueAs and ToValue, and touches
 * the member. Class or Record has to come first, since it names the type and takes over what the
 * base passes on.
 */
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
void DescribeAs(TypeInfo& info) {
    TypeBuilder<T> builder(info);
    T::Describe(builder);
}

template <class T>
const TypeInfo& TypeInfo::Of() {
    static_assert(Described<T>,
                  "this class needs a Describe of its own: public: static void Describe(engine::TypeBuilder<T>&)");
    // Built on first use and kept for the whole run, so its address can stand for the class.
    // Describe asks for the base's TypeInfo in turn, which is therefore finished before this one
    // is. A Describe must not ask for its own class here, as the static is still being
    // initialised.
    static const TypeInfo info(NoticesOf<T>(), &DescribeAs<T>);
    return info;
}

// Fields, members and operations reach their owner through what the caller has: an object's Object part, or the record
// itself.
template <class T>
T& OwnerAs(void* owner) {
    // The pointer must have been made from an Object*, not from a T*: with several base classes
    // the Object part may lie at another address than the T, and the static_cast corrects for
    // that.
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

// Undoes the cast made in Field. A member pointer may be used only after conversion back to the
// exact type it came from, so T and M here must be those of the Field call that stored it.
template <class T, class M>
void* FindFieldIn(void* owner, FieldInfo::AnyMember member) {
    return std::addressof(OwnerAs<T>(owner).*reinterpret_cast<M T::*>(member));
}

// The function pointers depend on M alone and not on the owner, so all fields of one type share
// them. Without isMember, read and write stay null and AddField makes no member entry.
template <class M, bool isMember>
FieldInfo::Kind KindOfField() {
    FieldInfo::Kind kind;
    kind.load = [](void* field, const ContentNode& node, Loading& loading) {
        FieldKind<M>::Load(node, *static_cast<M*>(field), loading);
    };
    kind.copy = [](const void* from, void* to, const CopyMap& copies) {
        FieldKind<M>::Copy(*static_cast<const M*>(from), *static_cast<M*>(to), copies);
    };
    if constexpr (isMember) {
        kind.read = [](const void* field) { return ToValue<M>(*static_cast<const M*>(field)); };
        kind.write = [](void* field, const Value& value) {
            auto fitting = ValueAs<M>(value);
            // A value that doesn't fit leaves the field as it was, and the caller learns it from
            // the result.
            if (fitting) *static_cast<M*>(field) = std::move(*fitting);
            return fitting.has_value();
        };
    }
    return kind;
}

// The everyday kinds are compiled once, in type_info.cpp.
extern template FieldInfo::Kind KindOfField<bool, true>();
extern template FieldInfo::Kind KindOfField<int, true>();
extern template FieldInfo::Kind KindOfField<float, true>();
extern template FieldInfo::Kind KindOfField<Fixed, true>();
extern template FieldInfo::Kind KindOfField<std::string, true>();
extern template FieldInfo::Kind KindOfField<Vec2, true>();
extern template FieldInfo::Kind KindOfField<Vec3, true>();
extern template FieldInfo::Kind KindOfField<Color, true>();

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
// A free function gets the owner as its first argument, so its parameter is the second one.
template <class R, class O>
struct ParameterOf<R (*)(O&)> {
    using Type = void;
};
template <class R, class O, class A>
struct ParameterOf<R (*)(O&, A)> {
    using Type = std::remove_cvref_t<A>;
};
// The constraint is needed because M O::* also matches member functions, with a function type as
// M. For a plain field the parameter is the field's own type.
template <class M, class O>
requires(!std::is_function_v<M>) struct ParameterOf<M O::*> {
    using Type = M;
};

template <class T>
template <class Base>
void TypeBuilder<T>::Class(std::string_view fullName) {
    static_assert(std::derived_from<T, Base> && !std::same_as<T, Base>, "the class named as base is none");
    // The roots describe themselves with Class<Object>, which says nothing itself.
    if constexpr (!std::same_as<Base, Object>) {
        m_info.Name(fullName, &TypeInfo::Of<Base>());
    } else {
        // Passing no base ends the walks up the chain here, so a root has no TypeInfo of Object
        // above it.
        m_info.Name(fullName, nullptr);
    }
    // Here and not in TypeInfo::Of, which is compiled wherever a class is named.
    if constexpr (!std::is_abstract_v<T>) m_info.m_create = &TypeInfo::New<T>;
}

template <class T>
void TypeBuilder<T>::Record(std::string_view name) {
    m_info.Name(name, nullptr);
}

template <class T>
template <class Base>
void TypeBuilder<T>::Record(std::string_view name) {
    static_assert(std::derived_from<T, Base> && !std::derived_from<T, Object>);
    static_assert(std::is_polymorphic_v<T> == std::is_polymorphic_v<Base>,
                  "a record starts with its base: both or neither have virtual functions");
    m_info.Name(name, &TypeInfo::Of<Base>());
}

template <class T>
template <class Owner, class M>
void TypeBuilder<T>::Field(std::string_view name, M Owner::*member) {
    // The member may belong to a base class of T. Converting it to a member of T lets FindFieldIn
    // get by with T and M.
    M T::*const own = member;
    // Member entries are reached through an Object, which a record isn't, so a record's fields can
    // be loaded and copied but not read by name.
    constexpr bool c_isMember = FitsValue<M> && std::derived_from<T, Object>;
    m_info.AddField(name, KindOfField<M, c_isMember>(), &FindFieldIn<T, M>,
                    reinterpret_cast<FieldInfo::AnyMember>(own));
}

template <class T>
template <auto load, class Owner, class M>
void TypeBuilder<T>::Field(std::string_view name, M Owner::*member) {
    M T::*const own = member;
    FieldInfo::Kind kind = KindOfField < M, FitsValue<M> && std::derived_from < T, Object >> ();
    // Replaces the loading alone; copying, reading and writing stay those of M. As a template
    // argument, `load` needs no capture, so the lambda still converts to a plain function pointer.
    kind.load = [](void* field, const ContentNode& node, Loading& loading) {
        load(node, *static_cast<M*>(field), loading);
    };
    m_info.AddField(name, kind, &FindFieldIn<T, M>, reinterpret_cast<FieldInfo::AnyMember>(own));
}

// Declared without a body, so that wiring a field of any other type fails to compile.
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
void TypeBuilder<T>::Wire(std::string_view name, M Owner::*member, SearchDirection direction, bool includeInactive) {
    using C = typename WiredClass<M>::Type;
    M T::*const own = member;
    // The reference holds only until the next Wire, which may move the list. The closures below
    // therefore capture the member pointer and not this entry.
    WiredField& wired = m_info.m_wired.emplace_back();
    wired.name = name;
    wired.direction = direction;
    wired.includeInactive = includeInactive;
    wired.isList = WiredClass<M>::isList;
    // A dynamic_cast, so that C may also be an interface that isn't derived from Component.
    wired.accepts = [](const Component& component) { return dynamic_cast<const C*>(&component) != nullptr; };
    wired.assign = [own](Object& owner, const std::vector<Component*>& found) {
        M& field = static_cast<T&>(owner).*own;
        if constexpr (WiredClass<M>::isList) {
            // Wiring again replaces the earlier list instead of adding to it.
            field.clear();
            for (Component* component : found) field.push_back(dynamic_cast<C*>(component));
        } else {
            // With nothing found the field is set to null, so no older reference stays behind.
            field = found.empty() ? nullptr : dynamic_cast<C*>(found.front());
        }
    };
}

template <class T>
template <class Getter>
void TypeBuilder<T>::Member(std::string_view name, Getter getter) {
    m_info.AddMember(name).read = [getter](const Object& object) {
        return ToValue<std::remove_cvref_t<std::invoke_result_t<Getter, const T&>>>(
            std::invoke(getter, static_cast<const T&>(object)));
    };
}

template <class T>
template <class Getter, class Setter>
void TypeBuilder<T>::Member(std::string_view name, Getter getter, Setter setter) {
    Member(name, getter);
    // AddMember finds the entry that the call above has just made and adds the writer to it, so
    // both halves share one name.
    m_info.AddMember(name).write = [setter](Object& object, const Value& value) {
        auto fitting = ValueAs<typename ParameterOf<Setter>::Type>(value);
        if (!fitting) return false;
        // std::invoke on a pointer to a field would take no value to store, so a field given as
        // setter is assigned directly.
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
void TypeBuilder<T>::Operation(std::string_view name, Method method) {
    using Parameter = typename ParameterOf<Method>::Type;
    OperationInfo& operation = m_info.AddOperation(name);
    if constexpr (std::is_void_v<Parameter>) {
        operation.call = [method](Object& object, const Value&) { std::invoke(method, static_cast<T&>(object)); };
    } else {
        // Keeping a reference to the entry is possible because it sits in a std::map, whose
        // elements don't move when others are added.
        operation.call = [method, &operation](Object& object, const Value& argument) {
            auto fitting = ValueAs<Parameter>(argument);
            // Unlike a member's write, which returns false, an operation has no result to report
            // with, so an unfit argument raises an error before the method runs.
            if (!fitting) RaiseUnfitArgument(operation.name);
            std::invoke(method, static_cast<T&>(object), *fitting);
        };
    }
}

template <class T>
void TypeBuilder<T>::AfterLoad(void (T::*step)()) {
    // There is one step for each class, and a second AfterLoad in the same Describe replaces the
    // first. Steps of base classes are kept in their own TypeInfo.
    m_info.m_afterLoad = [step](Object& object) { (static_cast<T&>(object).*step)(); };
}

}  // namespace engine
