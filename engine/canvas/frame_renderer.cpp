#include "engine/canvas/frame_renderer.h"

#include "engine/base/process_state.h"

namespace engine {
namespace {

class DrawsNothing final : public FrameRenderer {
    void Draw(std::span<const DrawnView>) override {}
};

std::unique_ptr<FrameRenderer>& TheRenderer() {
    return ProcessState<std::unique_ptr<FrameRenderer>>();
}

}  // namespace

FrameRenderer& FrameRenderer::Current() {
    if (!TheRenderer()) TheRenderer() = std::make_unique<DrawsNothing>();
    return *TheRenderer();
}

void FrameRenderer::SetCurrent(std::unique_ptr<FrameRenderer> renderer) {
    TheRenderer() = std::move(renderer);
}

void AddCanvases(const Camera* /*camera*/, std::vector<DrawnMesh>& /*meshes*/) {}

}  // namespace engine
