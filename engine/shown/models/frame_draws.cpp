/*
 * Collects the meshes to draw in the current frame. Adding and reading both go through
 * CurrentDraws, which empties the list at the first call in a new frame, so a frame in which
 * nothing was added doesn't show the draws of an earlier one.
 */
#include "engine/shown/models/frame_draws.h"

#include "engine/base/reset.h"
#include "engine/time/clock.h"

namespace engine {

namespace {

struct Draws {
    std::int64_t frame = -1;
    std::vector<FrameDraw> list;
};

Draws& CurrentDraws() {
    static Draws draws;
    static const bool resets = (OnReset([] { draws = {}; }), true);
    (void)resets;
    if (draws.frame != Clock::FrameCount()) {
        draws.frame = Clock::FrameCount();
        draws.list.clear();
    }
    return draws;
}

}  // namespace

void DrawThisFrame(Ref<Mesh> mesh, Ref<Material> material, const Matrix4& placement, int layer) {
    CurrentDraws().list.push_back({mesh, material, placement, layer});
}

const std::vector<FrameDraw>& DrawnThisFrame() {
    return CurrentDraws().list;
}

}  // namespace engine
