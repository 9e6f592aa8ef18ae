#pragma once

namespace engine {

// Names the classes of this folder for content. Part of RegisterEngineTypes.
void RegisterBehaviourTypes();

}  // namespace engine
