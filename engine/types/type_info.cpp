/*
 * Builds a TypeInfo from its description and keeps the program's register of types by name. The
 * constructor runs the describe function, which calls back into Name and the Add methods; then
 * Finish joins the base's fields with the class's own. Fields are looked up in that joined table,
 * while members and operations are searched up the chain of bases. The registry keeps pointers and
 * string views into the TypeInfos, so these must live as long as it does.
 */
#include "engine/types/type_info.h"

#include <algorithm>

#include "engine/base/letter_case.h"

namespace engine {

// These match the extern templates in type_builder_impl.h. A type listed there needs its line here
// too, or the program may not link.
template FieldInfo::Kind KindOfField<bool, true>();
template FieldInfo::Kind KindOfField<int, true>();
template FieldInfo::Kind KindOfField<float, true>();
template FieldInfo::Kind KindOfField<Fixed, true>();
template FieldInfo::Kind KindOfField<std::string, true>();
template FieldInfo::Kind KindOfField<Vec2, true>();
template FieldInfo::Kind KindOfField<Vec3, true>();
template FieldInfo::Kind KindOfField<Color, true>();

FieldInfo::FieldInfo(std::string_view name, const Kind& kind, Finder find, AnyMember member)
    : m_name(name), m_kind(kind), m_find(find), m_member(member) {}

TypeInfo::TypeInfo(NoticeSet notices, void (*describe)(TypeInfo&)) : m_notices(notices) {
    describe(*this);
    Finish();
}

TypeInfo::~TypeInfo() = default;

void TypeInfo::Name(std::string_view fullName, const TypeInfo* base) {
    m_fullName = fullName;
    m_base = base;
    // The base's priority is a starting value that UpdatePriority may replace. Called before the
    // class is named, UpdatePriority would be overwritten here.
    if (base) m_updatePriority = base->m_updatePriority;
}

void TypeInfo::AddField(std::string_view name, const FieldInfo::Kind& kind, FieldInfo::Finder find,
                        FieldInfo::AnyMember member) {
    // Each field is allocated on its own so that its address survives growth of the list: the
    // closures below, m_allFields and the fields of derived classes refer to it.
    const FieldInfo& field = *m_ownFields.emplace_back(std::make_unique<FieldInfo>(name, kind, find, member));
    if (!kind.read) return;
    MemberInfo& byName = AddMember(name);
    byName.read = [&field](const Object& object) { return field.m_kind.read(field.In(&object)); };
    byName.write = [&field](Object& object, const Value& value) {
        return field.m_kind.write(field.In(&object), value);
    };
}

MemberInfo& TypeInfo::AddMember(std::string_view name) {
    // A name described again gets the existing entry, so a reader and a writer can be added in
    // separate calls.
    MemberInfo& member = m_members[std::string(name)];
    member.name = name;
    return member;
}

OperationInfo& TypeInfo::AddOperation(std::string_view name) {
    OperationInfo& operation = m_operations[std::string(name)];
    operation.name = name;
    return operation;
}

void TypeInfo::Finish() {
    // Without a dot, rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    // "QM.TimeManager" is cut at 3. The result is a view into m_fullName, which must not change
    // from here on.
    m_shortName = std::string_view(m_fullName).substr(m_fullName.rfind('.') + 1);
    if (m_base) m_allFields = m_base->m_allFields;
    for (const auto& field : m_ownFields) m_allFields.push_back(field.get());
    for (const FieldInfo* field : m_allFields) {
        // The table includes inherited fields, so a class can't reuse the name of a base's field
        // either.
        if (!m_fieldsByName.emplace(field->Name(), field).second) {
            throw Error(m_fullName + " describes the field \"" + field->Name() + "\" twice");
        }
    }
}

bool TypeInfo::IsA(const TypeInfo& other) const {
    for (const TypeInfo* type = this; type; type = type->m_base) {
        if (type == &other) return true;
    }
    return false;
}

std::unique_ptr<Object> TypeInfo::Create() const {
    if (!m_create) throw Error("an abstract class has no objects: " + m_fullName);
    std::unique_ptr<Object> object(m_create());
    // Set after construction, so the constructors of the class can't rely on it.
    object->m_type = this;
    return object;
}

const FieldInfo* TypeInfo::FindField(std::string_view name) const {
    const auto found = m_fieldsByName.find(name);
    return found == m_fieldsByName.end() ? nullptr : found->second;
}

const MemberInfo* TypeInfo::FindMember(std::string_view name) const {
    // The first entry found hides those of the bases entirely: a derived entry without a writer
    // makes the member read only, even where the base has one.
    for (const TypeInfo* type = this; type; type = type->m_base) {
        const auto found = type->m_members.find(name);
        if (found != type->m_members.end()) return &found->second;
    }
    return nullptr;
}

const OperationInfo* TypeInfo::FindOperation(std::string_view name) const {
    for (const TypeInfo* type = this; type; type = type->m_base) {
        const auto found = type->m_operations.find(name);
        if (found != type->m_operations.end()) return &found->second;
    }
    return nullptr;
}

void TypeInfo::RunAfterLoad(Object& object) const {
    if (m_base) m_base->RunAfterLoad(object);
    if (m_afterLoad) m_afterLoad(object);
}

void RaiseUnfitArgument(std::string_view operation) {
    throw Error("\"" + std::string(operation) + "\" can't take this argument");
}

namespace {

struct Registry {
    std::vector<TypeRegistry::Module> modules;
    std::size_t current = 0;                                       // the module named last
    std::unordered_map<std::string_view, const TypeInfo*> byName;  // full names, and short ones that are free
    std::unordered_map<std::string, const TypeInfo*> byLowerCaseName;
};

// Filled once when the program starts and the same ever after, so it outlasts a reset.
Registry& TheRegistry() {
    static Registry registry;
    return registry;
}

}  // namespace

void TypeRegistry::BeginModule(std::string name) {
    Registry& registry = TheRegistry();
    const auto known = std::ranges::find(registry.modules, name, &Module::name);
    // For a new name the search ends at the end of the list, so this is already the index that
    // push_back fills next. With two modules known, a third gets 2.
    registry.current = known - registry.modules.begin();
    if (known == registry.modules.end()) registry.modules.push_back({std::move(name), {}});
}

void TypeRegistry::Add(const TypeInfo& type) {
    Registry& registry = TheRegistry();
    const auto known = registry.byName.find(type.FullName());
    if (known != registry.byName.end() && known->second == &type) return;
    // The entry may be there under another class's short name, which is no clash. Only an equal
    // full name is an error.
    if (known != registry.byName.end() && known->second->FullName() == type.FullName()) {
        throw Error("two classes are called " + type.FullName());
    }
    if (registry.modules.empty()) BeginModule("");
    registry.modules[registry.current].types.push_back(&type);
    // A full name takes the entry even from a short name, while emplace leaves a short name with
    // whoever has it. If "A.Door" came first, a later class "Door" takes over "Door", and "A.Door"
    // keeps its full name.
    registry.byName[type.FullName()] = &type;
    registry.byName.emplace(type.ShortName(), &type);
    // Without case the first class registered keeps the name, be it full or short.
    registry.byLowerCaseName.emplace(LowerCase(type.FullName()), &type);
    registry.byLowerCaseName.emplace(LowerCase(type.ShortName()), &type);
}

const std::vector<TypeRegistry::Module>& TypeRegistry::Modules() {
    return TheRegistry().modules;
}

const TypeInfo* TypeRegistry::Find(std::string_view name) {
    const Registry& registry = TheRegistry();
    const auto exact = registry.byName.find(name);
    if (exact != registry.byName.end()) return exact->second;
    const auto similar = registry.byLowerCaseName.find(LowerCase(name));
    return similar == registry.byLowerCaseName.end() ? nullptr : similar->second;
}

}  // namespace engine
