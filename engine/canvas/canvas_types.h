#pragma once

namespace engine {

// Names the classes of this folder for content. Part of RegisterEngineTypes.
void RegisterCanvasTypes();

}  // namespace engine
