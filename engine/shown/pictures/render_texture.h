#pragma once

#include <memory>

#include "engine/shown/pictures/texture.h"

namespace engine {

// A picture that is drawn on, by a camera or by FrameRenderer::Blit. Its pixels lie on the graphics device alone.
class RenderTexture : public Texture {
public:
    static void Describe(TypeBuilder<RenderTexture>& type);
    static std::unique_ptr<RenderTexture> Make(int width, int height, int samples = 1);

    // For the length of a frame: who asks for the same in the next one gets the same again, at no cost.
    static RenderTexture& Borrow(int width, int height, int samples = 1);
    void GiveBack() { m_borrowed = false; }

    int Samples() const { return m_samples; }
    bool Is(int width, int height, int samples) const;

    bool smooth = true;  // read between its pixels; else the nearest one counts

private:
    int m_samples = 1;
    bool m_borrowed = false;
};

}  // namespace engine
