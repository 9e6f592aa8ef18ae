#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/objects/object.h"
#include "engine/types/value.h"

namespace engine {

class Component;
class ContentNode;
class Loading;
class CopyMap;
template <class T>
class TypeBuilder;

// One stored field of a class or record: read from content, copied with the object, read and written by name.
class FieldInfo {
public:
    // A pointer to a member of any class, converted back before use. What is compiled for each class and field is kept
    // as small as this allows: there are thousands of them.
    using AnyMember = char FieldInfo::*;
    using Finder = void* (*)(void* owner, AnyMember member);

    // What all fields of one kind share. Without `read` and `write` the field is no member.
    struct Kind {
        void (*load)(void* field, const ContentNode& node, Loading& loading) = nullptr;
        void (*copy)(const void* from, void* to, const CopyMap& copies) = nullptr;
        Value (*read)(const void* field) = nullptr;
        bool (*write)(void* field, const Value& value) = nullptr;
    };

    FieldInfo(std::string_view name, const Kind& kind, Finder find, AnyMember member);

    const std::string& Name() const { return m_name; }

    // `owner` is the described object or record itself (for objects: its Object part).
    void Load(void* owner, const ContentNode& node, Loading& loading) const { m_kind.load(In(owner), node, loading); }
    void Copy(const void* from, void* to, const CopyMap& copies) const { m_kind.copy(In(from), In(to), copies); }

private:
    friend class TypeInfo;
    void* In(const void* owner) const { return m_find(const_cast<void*>(owner), m_member); }

    std::string m_name;
    Kind m_kind;
    Finder m_find;
    AnyMember m_member;
};

enum class SearchDirection { Here, Down, Up };

// A field that is filled with components found near its own: on the object, below it or above it.
struct WiredField {
    std::string name;
    SearchDirection direction = SearchDirection::Here;
    bool includeInactive = false;
    bool isList = false;
    std::function<bool(const Component&)> accepts;  // is it of the field's class?
    std::function<void(Object& owner, const std::vector<Component*>&)>
        assign;  // a single field takes the first, or none
};

// Something that content, bindings and behaviour trees reach by name.
struct MemberInfo {
    std::string name;
    std::function<Value(const Object&)> read;
    std::function<bool(Object&, const Value&)> write;  // empty: read only. False: the value doesn't fit
};

struct OperationInfo {
    std::string name;
    std::function<void(Object&, const Value& argument)> call;  // without parameter: the argument is ignored
};

// Which notices and frame steps a class overrides; the frame loop lists only those objects that want them.
struct NoticeSet {
    bool update = false;
    bool animate = false;
    bool lateUpdate = false;
};

// What one class says about itself. Made on first use from its static Describe:
//
//     void Footman::Describe(engine::TypeBuilder<Footman>& type) {
//         type.Class<UnitBase>("Footman");
//         type.Field("m_speed", &Footman::m_speed);
//     }
//
// Every class that exists as a component or asset, and every record stored in one, has a Describe of its own.
class TypeInfo {
public:
    template <class T>
    static const TypeInfo& Of();

    const std::string& FullName() const { return m_fullName; }  // "QM.TimeManager"
    std::string_view ShortName() const { return m_shortName; }  // "TimeManager"
    const TypeInfo* Base() const { return m_base; }             // none for a root
    bool IsA(const TypeInfo& other) const;                      // the same or derived
    bool IsAbstract() const { return !m_create; }
    int UpdatePriority() const { return m_updatePriority; }  // lower runs first; inherited
    const NoticeSet& Notices() const { return m_notices; }

    // A new object of this class with its run-time fields as constructed. Raises an error for an abstract class.
    std::unique_ptr<Object> Create() const;

    // Base classes' entries first, each in the order described.
    const std::vector<const FieldInfo*>& Fields() const { return m_allFields; }
    const FieldInfo* FindField(std::string_view name) const;
    // The class's own entries; walk Base() for the rest.
    const std::vector<WiredField>& OwnWiredFields() const { return m_wired; }
    // The most derived entry of that name, or none.
    const MemberInfo* FindMember(std::string_view name) const;
    const OperationInfo* FindOperation(std::string_view name) const;

    void RunAfterLoad(Object& object) const;  // base classes first

    TypeInfo(const TypeInfo&) = delete;
    ~TypeInfo();

private:
    template <class T>
    friend class TypeBuilder;
    TypeInfo(NoticeSet notices, void (*describe)(TypeInfo&));
    void Name(std::string_view fullName, const TypeInfo* base);
    void AddField(std::string_view name, const FieldInfo::Kind& kind, FieldInfo::Finder find,
                  FieldInfo::AnyMember member);
    MemberInfo& AddMember(std::string_view name);
    OperationInfo& AddOperation(std::string_view name);
    template <class T>
    static Object* New() {
        return new T();
    }
    void Finish();  // joins what the base classes described

    std::string m_fullName;
    std::string_view m_shortName;
    const TypeInfo* m_base = nullptr;
    int m_updatePriority = 0;
    NoticeSet m_notices;
    Object* (*m_create)() = nullptr;
    std::vector<std::unique_ptr<FieldInfo>> m_ownFields;
    std::vector<const FieldInfo*> m_allFields;
    std::unordered_map<std::string_view, const FieldInfo*> m_fieldsByName;
    std::vector<WiredField> m_wired;
    std::map<std::string, MemberInfo, std::less<>> m_members;
    std::map<std::string, OperationInfo, std::less<>> m_operations;
    std::function<void(Object&)> m_afterLoad;
};

// The classes that content and code can name, in the order in which each folder's function registered them.
class TypeRegistry {
public:
    struct Module {
        std::string name;
        std::vector<const TypeInfo*> types;
    };

    // Registers classes under the module named last by BeginModule. Registering one twice changes nothing.
    template <class... Classes>
    requires(sizeof...(Classes) > 0) static void Add() { (Add(TypeInfo::Of<Classes>()), ...); }
    static void BeginModule(std::string name);
    static void Add(const TypeInfo& type);

    static const std::vector<Module>& Modules();
    // By full or short name, exact first, then ignoring case; none when unknown.
    static const TypeInfo* Find(std::string_view name);
};

}  // namespace engine

#include "engine/types/type_builder.h"
