#pragma once

#include <deque>
#include <vector>

#include "engine/canvas/frame_renderer.h"

namespace engine {

// What the cameras see at this moment, ready to be drawn: models, particles, bands and canvases. Holds until the scene
// changes.
class FrameViews {
public:
    FrameViews();
    const std::vector<DrawnView>& Views() const { return m_views; }

private:
    std::vector<DrawnView> m_views;
    std::deque<VertexStream> m_streams;  // of what has no mesh of its own
};

// A soft dot, unless their material has a picture.
const Texture* StandInForParticles(const Material* material);

// Shows the present frame with the current renderer. The frame loop does so while a window can be seen.
void DrawFrame();

}  // namespace engine
