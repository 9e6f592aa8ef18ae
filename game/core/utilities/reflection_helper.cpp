/*
 * Looks up registered classes by module and name. The name of an enumerator, with its underscore
 * turned into a hyphen, selects the module; the classes of the modules that match are gathered
 * into a list, and the name lookups scan it from the front, so the first match wins. The list is
 * built anew for each lookup.
 */
#include "game/core/utilities/reflection_helper.h"

#include <algorithm>

namespace QM {

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    // Folds A to Z only, whatever the locale; other bytes are compared as they are.
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; };
    // With both ends given, names of different lengths are unequal and neither is read past its
    // end.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

const engine::EnumTable& EnumTableOf(ScriptAssemblyType) {
    // GetAssemblyName derives the module names from these, so a renamed member searches another
    // module.
    static constexpr engine::EnumMember members[] = {{"Assembly_Game", 0}, {"Assembly_Framework", 1}};
    static constexpr engine::EnumTable table{"ScriptAssemblyType", members};
    return table;
}

std::string ReflectionHelper::GetAssemblyName(ScriptAssemblyType assembly) {
    std::string name(engine::EnumName(assembly));
    std::replace(name.begin(), name.end(), '_', '-');
    return name;
}

std::vector<const engine::TypeInfo*> ReflectionHelper::GetTypesInAssemblies(
    std::initializer_list<ScriptAssemblyType> assemblies) {
    std::vector<const engine::TypeInfo*> types;
    for (const ScriptAssemblyType assembly : assemblies) {
        const std::string name = GetAssemblyName(assembly);
        for (const engine::TypeRegistry::Module& module : engine::TypeRegistry::Modules()) {
            if (module.name == name) types.insert(types.end(), module.types.begin(), module.types.end());
        }
    }
    return types;
}

const engine::TypeInfo* ReflectionHelper::GetTypeFromName(std::string_view className, ScriptAssemblyType assembly) {
    for (const engine::TypeInfo* type : GetTypesInAssemblies({assembly})) {
        if (EqualIgnoringCase(type->FullName(), className)) return type;
    }
    return nullptr;
}

const engine::TypeInfo* ReflectionHelper::GetNestedTypeFromName(std::string_view className,
                                                                std::string_view nestedTypeName,
                                                                ScriptAssemblyType assembly) {
    const engine::TypeInfo* const outer = GetTypeFromName(className, assembly);
    if (!outer) return nullptr;
    const std::string nested = outer->FullName() + "." + std::string(nestedTypeName);
    for (const engine::TypeInfo* type : GetTypesInAssemblies({assembly})) {
        // The nested name must match in case, unlike the outer one, whose registered spelling is
        // used here.
        if (type->FullName() == nested) return type;
    }
    return nullptr;
}

}  // namespace QM
