#pragma once

#include <utility>

namespace engine {

// How often a frame asks the graphics card to draw something.
class DrawCalls {
public:
    static int OfLastFrame() { return s_ofLastFrame; }  // 0 without a window

    // For whatever draws.
    static void Count() { ++s_soFar; }
    static void EndFrame() { s_ofLastFrame = std::exchange(s_soFar, 0); }

private:
    static inline int s_soFar = 0;
    static inline int s_ofLastFrame = 0;
};

}  // namespace engine
