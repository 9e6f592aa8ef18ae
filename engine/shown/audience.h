#pragma once

namespace engine {

// Of this process, in its ProcessState. Without one, nothing is made that only a picture could show: clips pose no
// figures, and models are put together without their meshes.
struct Audience {
    bool isAbsent = false;
};

}  // namespace engine
