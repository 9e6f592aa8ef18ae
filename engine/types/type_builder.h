#pragma once

// Part of type_info.h: how a class describes itself.

#include "engine/types/field_kind.h"
#include "engine/types/fields.h"
#include "engine/types/type_info.h"

namespace engine {

// Handed to a class's static Describe. Names are those that content and other code use.
template <class T>
class TypeBuilder {
public:
    explicit TypeBuilder(TypeInfo& info) : m_info(info) {}

    // First of all: the full name, with "Namespace." where the class is in one, and the base class.
    template <class Base>
    void Class(std::string_view fullName);

    // A plain record, stored inside objects; Base only where the record extends another.
    void Record(std::string_view name);
    template <class Base>
    void Record(std::string_view name);

    // A stored field: in content under this name, copied on instantiation, and a member readable and writable by name.
    template <class Owner, class M>
    void Field(std::string_view name, M Owner::*member);

    // The same, read by `load(node, value, loading)`: for numbers that content calls by name.
    template <auto load, class Owner, class M>
    void Field(std::string_view name, M Owner::*member);

    // A field filled by AutoComponent::Setup: Ref<C> or std::vector<Ref<C>>. Not stored.
    template <class Owner, class M>
    void Wire(std::string_view name, M Owner::*member, SearchDirection direction = SearchDirection::Here,
              bool includeInactive = false);

    // Read by name through a const operation without parameters, or a plain field; written through `setter`, if any.
    template <class Getter>
    void Member(std::string_view name, Getter getter);
    template <class Getter, class Setter>
    void Member(std::string_view name, Getter getter, Setter setter);

    // An operation that content may call by name: no parameter, or one that a Value can hold.
    template <class Method>
    void Operation(std::string_view name, Method method);

    // Runs once the stored fields were loaded or copied, before any notice.
    void AfterLoad(void (T::*step)());

    void UpdatePriority(int priority) { m_info.m_updatePriority = priority; }

private:
    TypeInfo& m_info;
};

}  // namespace engine

#include "engine/types/type_builder_impl.h"
