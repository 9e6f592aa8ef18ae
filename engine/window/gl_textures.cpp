#include "engine/window/gl_textures.h"

namespace engine {
namespace {

constexpr int c_framesTextureKept = 600;

void Send(int width, int height, const Color32* pixels) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void SetUp(GLuint sampler, GLint beyondEdges) {
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, beyondEdges);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, beyondEdges);
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

}  // namespace

GlTextures::GlTextures() {
    constexpr Color32 white;
    glBindTexture(GL_TEXTURE_2D, m_white);
    Send(1, 1, &white);
    SetUp(m_repeating, GL_REPEAT);
    SetUp(m_clamping, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(m_unfiltered, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glSamplerParameteri(m_unfiltered, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

GlTextures::Entry& GlTextures::Sent(const Texture& texture) {
    const auto [found, isNew] = m_entries.try_emplace(texture.InstanceId());
    Entry& entry = found->second;
    entry.lastFrame = m_frame;
    glBindTexture(GL_TEXTURE_2D, entry.texture);
    if (isNew || entry.version != texture.Version()) {
        const Texture::Drawn drawn = texture.DrawnPixels();
        Send(drawn.width, drawn.height, drawn.pixels.data());
    }
    entry.version = texture.Version();
    return entry;
}

void GlTextures::Bind(int unit, const Texture* texture, bool repeats) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    const GLuint sampler = repeats ? m_repeating : m_clamping;
    glBindSampler(static_cast<GLuint>(unit), texture ? sampler : m_unfiltered);
    if (texture) {
        Sent(*texture);
    } else {
        glBindTexture(GL_TEXTURE_2D, m_white);
    }
}

void GlTextures::DrawOnto(const Texture& texture) {
    glActiveTexture(GL_TEXTURE0);
    Entry& entry = Sent(texture);
    if (entry.target) return glBindFramebuffer(GL_FRAMEBUFFER, entry.target->framebuffer);
    const Entry::Target& target = entry.target.emplace();
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, entry.texture, 0);
    glBindRenderbuffer(GL_RENDERBUFFER, target.depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.Width(), texture.Height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.depth);
}

void GlTextures::FinishTarget(const Texture& texture) {
    glActiveTexture(GL_TEXTURE0);
    Sent(texture);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void GlTextures::EndFrame() {
    ++m_frame;
    std::erase_if(m_entries,
                  [this](const auto& entry) { return entry.second.lastFrame + c_framesTextureKept < m_frame; });
}

}  // namespace engine
