#pragma once

namespace QM {

// Names every class of the core framework, so that content and code can find them. Begins the framework's module; the
// game's folders register theirs after BeginModule(ReflectionHelper::GetAssemblyName(Assembly_Game)).
void RegisterCoreTypes();

}  // namespace QM
