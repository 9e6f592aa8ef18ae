#pragma once

namespace QM {

// Names the classes of the core framework and of the engine, for content and code that looks for them.
void RegisterCoreTypes();

}  // namespace QM
