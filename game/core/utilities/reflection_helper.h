#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/type_info.h"

namespace QM {

// Names of classes and enumerations are ASCII.
bool EqualIgnoringCase(std::string_view a, std::string_view b);

// The modules under which classes are registered (engine::TypeRegistry::BeginModule with GetAssemblyName).
enum class ScriptAssemblyType { Assembly_Game, Assembly_Framework };
const engine::EnumTable& EnumTableOf(ScriptAssemblyType);

// Finds the registered classes by module and name.
class ReflectionHelper {
public:
    static std::string GetAssemblyName(ScriptAssemblyType assembly);  // "Assembly-Game"

    // Every class of each module, in the order given and registered.
    static std::vector<const engine::TypeInfo*> GetTypesInAssemblies(
        std::initializer_list<ScriptAssemblyType> assemblies);

    // By full name, ignoring case; none when there is no such class in the module.
    static const engine::TypeInfo* GetTypeFromName(std::string_view className, ScriptAssemblyType assembly);
    // A class described as "Outer.Nested".
    static const engine::TypeInfo* GetNestedTypeFromName(std::string_view className, std::string_view nestedTypeName,
                                                         ScriptAssemblyType assembly);
};

}  // namespace QM
