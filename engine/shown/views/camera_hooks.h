#pragma once

namespace engine {

// A component beside a camera that takes part in its drawing, while it is enabled and a window draws. This is where
// FrameRenderer::Blit works. A hook leaves the scene as it is: what is to be drawn has been gathered.
class CameraHooks {
public:
    virtual void OnBeforeRender() {}  // may set the camera's effect target, or narrow what it sees
    virtual void OnAfterSolids() {}   // before whatever one sees through
    virtual void OnAfterRender() {}

protected:
    ~CameraHooks() = default;
};

}  // namespace engine
