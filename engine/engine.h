#pragma once

namespace engine {

// Names every class of the layer, so that content and code can find them. The first thing a program does; then each
// folder's own function, lowest folder first.
void RegisterEngineTypes();

}  // namespace engine
