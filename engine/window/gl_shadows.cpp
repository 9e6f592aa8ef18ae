/*
 * Keeps a square depth texture in which the sun's view of the casters is stored. SightOf picks the
 * casters and fits a box around them, without touching OpenGL. Begin makes the texture ready to be
 * drawn into, End follows the drawing, and Bind offers the result to a shader. Begin leaves its
 * framebuffer and viewport set and the scissor test off, so whoever draws next must set their own.
 */
#include "engine/window/gl_shadows.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

#include "engine/base/log.h"
#include "engine/device/render_settings.h"
#include "engine/objects/transform.h"
#include "engine/window/bounds.h"

namespace engine {

GlShadows::GlShadows() {
    glSamplerParameteri(m_comparing, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glSamplerParameteri(m_comparing, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // Reading gives the outcome of a comparison instead of a depth, and the linear filter softens
    // the edges of shadows.
    glSamplerParameteri(m_comparing, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glSamplerParameteri(m_comparing, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_BORDER);
    glSamplerParameteri(m_comparing, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_BORDER);
    // The border has the farthest depth, so whatever lies beside the map counts as lit.
    constexpr float c_lit[] = {1, 1, 1, 1};
    glSamplerParameterfv(m_comparing, GL_TEXTURE_BORDER_COLOR, c_lit);
}

void GlShadows::Resize(int wanted) {
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    // The wish is kept apart from the size obtained. Otherwise Begin would resize and warn for
    // every frame on a device that can't fulfil it.
    m_wantedSize = wanted;
    m_size = std::min(wanted, largest);
    if (m_size < wanted) Log(LogLevel::Warning, "the graphics device refuses shadows of " + std::to_string(wanted));
    glBindTexture(GL_TEXTURE_2D, m_depth);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, m_size, m_size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 nullptr);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_depth, 0);
    // There is no color attachment, so drawing to and reading from one must be off for the
    // framebuffer to be complete.
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
}

std::optional<GlShadows::Sight> GlShadows::SightOf(const DrawnView& view) {
    const RenderSettings& settings = RenderSettings::Current();
    if (settings.shadowMapSize <= 0 || !view.camera || !view.sun || !view.sun->castsShadows) return {};
    // Only turned, not moved: distances stay those of the world, and z runs along the sun's own
    // axis.
    const Matrix4 turned = Matrix4::TRS({}, view.sun->transform().Rotation().Inverse(), {1, 1, 1});
    const Vec3 eye = turned.Point(view.camera->transform().Position());
    constexpr float c_far = std::numeric_limits<float>::max();
    // The box starts inside out, so the first caster sets both of its corners.
    Vec3 low{c_far, c_far, c_far}, high = -low;
    Sight sight{};
    for (const DrawnMesh& mesh : view.meshes) {
        if (!mesh.castsShadow) continue;
        bool isNear = false;
        for (const Matrix4& placement : mesh.placements) {
            const auto [center, reach] = Transformed(mesh.bounds, turned * placement);
            // Measured to the sphere around the bounds, so nothing near is missed: at a distance
            // of 30 with a reach of 5, a limit of 20 leaves it out, one of 25 doesn't.
            if (Length(center - eye) - Length(reach) > settings.shadowDistance) continue;
            isNear = true;
            low = Lowest(low, center - reach);
            high = Highest(high, center + reach);
        }
        // One near placement is enough to enlist the mesh, but only near ones have widened the
        // box.
        if (isNear) sight.casters.push_back(&mesh);
    }
    if (sight.casters.empty()) return {};
    low.z -= view.sun->shadowNearPlane;
    // The least half size prevents a division by zero for flat casters, and the extra hundredth
    // keeps their edges inside the map.
    const Vec3 middle = (low + high) / 2, half = Highest((high - low) / 2, {0.01f, 0.01f, 0.01f}) * 1.01f;
    const Vec3 scale{1 / half.x, 1 / half.y, 1 / half.z};
    // Brings the box to -1 to 1 on each axis. From 10 to 30 the middle is 20 and the half 10.1, so
    // 30 lands at 0.99.
    sight.worldToSun = Matrix4::TRS(-Scale(middle, scale), {}, scale) * turned;
    sight.width = 2 * std::max(half.x, half.y);
    return sight;
}

void GlShadows::Begin(const Light& sun) {
    // A size set on the light goes before the one in the settings.
    const int wanted = sun.shadowMapSize > 0 ? sun.shadowMapSize : RenderSettings::Current().shadowMapSize;
    if (wanted != m_wantedSize) Resize(wanted);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    // Clearing obeys both the scissor test and the depth mask, so they are set before it.
    glDisable(GL_SCISSOR_TEST);
    glViewport(0, 0, m_size, m_size);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    // A surface must not lie in its own shadow.
    glEnable(GL_POLYGON_OFFSET_FILL);
    // The first number grows with the slope of a surface, the second is the same for all: a bias
    // of 0.05 gives 4.
    glPolygonOffset(2, sun.shadowBias * 80);
}

void GlShadows::End() {
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void GlShadows::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, m_depth);
    // The sampler overrules the texture's own settings, and stays on the unit until another is
    // bound there.
    glBindSampler(static_cast<GLuint>(unit), m_comparing);
}

}  // namespace engine
