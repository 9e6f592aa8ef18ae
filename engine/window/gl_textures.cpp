#include "engine/window/gl_textures.h"

#include <algorithm>
#include <bit>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/device/render_settings.h"
#include "engine/shown/pictures/alpha_texture.h"
#include "engine/shown/pictures/render_texture.h"
#include "engine/shown/pictures/texture_3d.h"

namespace engine {
namespace {

constexpr int c_framesTexturesAreKept = 600;
constexpr GLenum c_sendingUnit = GL_TEXTURE15;  // no program has that many

const RenderTexture* AsRenderTexture(const Texture& texture) {
    return dynamic_cast<const RenderTexture*>(&texture);
}

void SendPixels(int width, int height, const Color32* pixels, int level = 0) {
    glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void SendPixels(int width, int height, const std::uint8_t* alphas, int level) {
    glTexImage2D(GL_TEXTURE_2D, level, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, alphas);
}

// The two pixels of a longer side between which one of a shorter side lies.
struct Neighbours {
    int first, second;
    std::uint32_t share;  // of the second, in 256
};
std::vector<Neighbours> NeighboursOn(int longer, int shorter) {
    std::vector<Neighbours> neighbours;
    for (int i = 0; i < shorter; ++i) {
        const float place = (static_cast<float>(i) + 0.5f) * static_cast<float>(longer) / static_cast<float>(shorter);
        const int first = static_cast<int>(place - 0.5f);
        const auto share = static_cast<std::uint32_t>((place - 0.5f - static_cast<float>(first)) * 256);
        neighbours.push_back({first, std::min(first + 1, longer - 1), share});
    }
    return neighbours;
}

// All four parts of a colour at once, two in each number.
Color32 Blended(Color32 from, Color32 to, std::uint32_t share) {
    constexpr std::uint32_t c_parts = 0x00ff00ff, c_half = 0x00800080;
    const auto blend = [=](std::uint32_t a, std::uint32_t b) {
        return ((a & c_parts) * (256 - share) + (b & c_parts) * share + c_half) >> 8 & c_parts;
    };
    const auto first = std::bit_cast<std::uint32_t>(from), second = std::bit_cast<std::uint32_t>(to);
    return std::bit_cast<Color32>(blend(first, second) | blend(first >> 8, second >> 8) << 8);
}

std::uint8_t Blended(std::uint8_t from, std::uint8_t to, std::uint32_t share) {
    return static_cast<std::uint8_t>((from * (256 - share) + to * share + 128) >> 8);
}

// With all its smaller sizes. A driver would make them, too, but one that draws on processors builds eight programs
// for that while the player waits for the first page.
template <class Pixel>
void SendWithSmallerSizes(int width, int height, std::span<const Pixel> pixels) {
    SendPixels(width, height, pixels.data(), 0);
    std::vector<Pixel> larger, smaller;
    for (int level = 1; width > 1 || height > 1; ++level) {
        const std::vector<Neighbours> columns = NeighboursOn(width, std::max(width / 2, 1));
        const std::vector<Neighbours> rows = NeighboursOn(height, std::max(height / 2, 1));
        smaller.clear();
        smaller.reserve(columns.size() * rows.size());
        for (const Neighbours& row : rows) {
            const Pixel* const low = &pixels[static_cast<std::size_t>(row.first) * width];
            const Pixel* const high = &pixels[static_cast<std::size_t>(row.second) * width];
            const auto at = [&](int x) { return Blended(low[x], high[x], row.share); };
            for (const Neighbours& column : columns) {
                smaller.push_back(Blended(at(column.first), at(column.second), column.share));
            }
        }
        width = static_cast<int>(columns.size());
        height = static_cast<int>(rows.size());
        SendPixels(width, height, smaller.data(), level);
        std::swap(larger, smaller);
        pixels = larger;
    }
}

void SendPicture(const Texture& texture) {
    if (AsRenderTexture(texture)) return SendPixels(texture.Width(), texture.Height(), nullptr);
    if (const auto* const page = dynamic_cast<const AlphaTexture*>(&texture)) {
        constexpr GLint white[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
        glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, white);
        return SendWithSmallerSizes<std::uint8_t>(page->Width(), page->Height(), page->Alphas());
    }
    const Texture::Drawn drawn = texture.DrawnPixels();
    SendWithSmallerSizes<Color32>(drawn.width, drawn.height, drawn.pixels);
}

}  // namespace

GlTextures::GlTextures() {
    constexpr Color32 white;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);  // rows of single bytes may have any length
    glBindTexture(GL_TEXTURE_2D, m_white);
    SendPixels(1, 1, &white);
}

GlTextures::Entry& GlTextures::Sent(const Texture& texture) {
    const auto [found, isNew] = m_entries.try_emplace(texture.InstanceId());
    Entry& entry = found->second;
    entry.lastFrame = m_frame;
    if (!isNew && entry.version == texture.Version() && entry.drawnScale == texture.DrawnScale()) return entry;
    m_hasSent = true;
    entry.of = &texture;
    glActiveTexture(c_sendingUnit);
    if (const auto* const cube = dynamic_cast<const Texture3D*>(&texture)) {
        glBindTexture(GL_TEXTURE_3D, entry.texture);
        glTexImage3D(GL_TEXTURE_3D, 0, GL_RGBA8, cube->Width(), cube->Width(), cube->Slices(), 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, cube->DrawnPixels().pixels.data());
    } else {
        glBindTexture(GL_TEXTURE_2D, entry.texture);
        SendPicture(texture);
    }
    entry.version = texture.Version();
    entry.drawnScale = texture.DrawnScale();
    return entry;
}

void GlTextures::KeepReady(const Texture& texture) {
    if (!m_hasSent || m_entries.contains(texture.InstanceId())) Sent(texture);
}

void GlTextures::Read(int unit, const Reading& reading) {
    const auto [found, isNew] = m_samplers.try_emplace(reading);
    const GLuint sampler = found->second;
    if (isNew) {
        for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R}) {
            glSamplerParameteri(sampler, axis, reading.beyondEdges);
        }
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, reading.whenSmaller);
        glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, reading.whenSmaller == GL_NEAREST ? GL_NEAREST : GL_LINEAR);
        // Rather the larger size than a blurred picture.
        if (reading.whenSmaller == GL_LINEAR_MIPMAP_NEAREST) glSamplerParameterf(sampler, GL_TEXTURE_LOD_BIAS, -0.3f);
        if (reading.sizesSkipped > 0) glSamplerParameteri(sampler, GL_TEXTURE_MIN_LOD, reading.sizesSkipped);
    }
    glBindSampler(static_cast<GLuint>(unit), sampler);
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
}

void GlTextures::Bind(int unit, const Texture* texture, bool repeats, int sizesSkipped) {
    if (!texture || dynamic_cast<const Texture3D*>(texture)) {
        Read(unit, {GL_REPEAT, GL_NEAREST, 0});  // white is white: where the processor draws, every look at it counts
        return glBindTexture(GL_TEXTURE_2D, m_white);
    }
    const Entry& entry = Sent(*texture);
    if (const RenderTexture* const drawn = AsRenderTexture(*texture)) {
        Read(unit, {GL_CLAMP_TO_EDGE, drawn->smooth ? GL_LINEAR : GL_NEAREST, 0});
    } else {
        const bool blendsSizes = RenderSettings::Current().shaderDetail > RenderSettings::c_lightByVertex;
        const GLint whenSmaller = blendsSizes ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
        Read(unit, {repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE, whenSmaller, sizesSkipped});
    }
    glBindTexture(GL_TEXTURE_2D, entry.texture);
}

void GlTextures::BindWhole(int unit, const Texture* texture) {
    Bind(unit, texture, false);
    if (texture && !AsRenderTexture(*texture)) Read(unit, {GL_CLAMP_TO_EDGE, GL_LINEAR, 0});
}

void GlTextures::BindCube(int unit, const Texture* cube) {
    const GLuint name = dynamic_cast<const Texture3D*>(cube) ? GLuint{Sent(*cube).texture} : 0;
    Read(unit, {GL_CLAMP_TO_EDGE, GL_LINEAR, 0});
    glBindTexture(GL_TEXTURE_3D, name);
}

void GlTextures::AddSamples(Target& target, const Texture& texture, int wanted) {
    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const Target::Sampled& sampled = target.sampled.emplace();
    glBindFramebuffer(GL_FRAMEBUFFER, sampled.framebuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, sampled.color);
    int samples = std::min(wanted, most);
    for (; samples > 1; samples /= 2) {
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, texture.Width(), texture.Height());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, sampled.color);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) break;
    }
    if (samples > 1) {
        target.samples = samples;
    } else {
        target.sampled.reset();
    }
    if (samples == wanted) return;
    Log(LogLevel::Warning, "the graphics device refuses " + std::to_string(wanted) + " samples: drawing with " +
                               std::to_string(std::max(samples, 1)));
}

GlTextures::Target& GlTextures::TargetOf(const Texture& texture) {
    Entry& entry = Sent(texture);
    if (entry.target) return *entry.target;
    Target& target = entry.target.emplace(Target());  // Clang takes only one that is made already
    glBindFramebuffer(GL_FRAMEBUFFER, target.plain);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, entry.texture, 0);
    const RenderTexture* const drawn = AsRenderTexture(texture);
    if (drawn && drawn->Samples() > 1) AddSamples(target, texture, drawn->Samples());
    return target;
}

void GlTextures::DrawOnto(const Texture& texture, bool withDepth) {
    Target& target = TargetOf(texture);
    glBindFramebuffer(GL_FRAMEBUFFER, target.sampled ? target.sampled->framebuffer : target.plain);
    if (!withDepth || target.depth) return;
    glBindRenderbuffer(GL_RENDERBUFFER, target.depth.emplace());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, target.samples, GL_DEPTH24_STENCIL8, texture.Width(),
                                     texture.Height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, *target.depth);
}

void GlTextures::FinishTarget(const Texture& texture) {
    const Target& target = TargetOf(texture);
    if (target.sampled) {
        const int width = texture.Width(), height = texture.Height();
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, target.sampled->framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.plain);
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    if (AsRenderTexture(texture)) return;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glActiveTexture(c_sendingUnit);
    glBindTexture(GL_TEXTURE_2D, Sent(texture).texture);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void GlTextures::ReadFrom(const Texture& texture) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, TargetOf(texture).plain);
}

// What was drawn on can't be sent again, so it stays while it lives.
void GlTextures::EndFrame() {
    const int lastToGo = m_frame - (std::exchange(m_keepsUndrawn, true) ? c_framesTexturesAreKept : 1);
    std::erase_if(m_entries, [=](const auto& known) {
        const Entry& entry = known.second;
        return !entry.of || (!entry.target && entry.lastFrame <= lastToGo);
    });
    ++m_frame;
    m_hasSent = false;
}

}  // namespace engine
