#pragma once

#include <functional>

namespace engine {

// How much work goes into a picture. Plain values, with or without a window; each frame is drawn as they then are.
struct RenderSettings {
    static RenderSettings& Current();

    static constexpr int c_lightByVertex = 1500, c_lightByPixel = 2500, c_withHighlights = 3500;

    int samples = 1;                     // for each pixel, against jagged edges
    int shadowMapSize = 0;               // 0: no shadows
    float shadowDistance = 100;          // what is farther from the camera casts none
    int shaderDetail = c_lightByVertex;  // one of the three above
    int textureLimit = 0;                // how many of their largest sizes the textures of models go without
    int skinWeights = 2;                 // bones for each vertex

    // The frame is drawn at this size, and stretched over the window. It is the device's screen size from here on.
    void SetRenderSize(int width, int height);

    // The window says so. Frames have its size again, unless who listens sets another.
    void WindowResized(int width, int height);
    std::function<void()> onWindowResized;
};

}  // namespace engine
