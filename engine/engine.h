#pragma once

namespace engine {

// Names every class of the layer, so that content and code can find them. Each folder above has such a function, which
// calls that of the folder below; a program calls the highest one before anything else.
void RegisterEngineTypes();

}  // namespace engine
