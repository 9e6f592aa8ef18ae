#include "engine/window/gl_shadows.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/objects/transform.h"

namespace engine {
namespace {

constexpr GLsizei c_size = 2048;

}  // namespace

GlShadows::GlShadows() {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, m_depth);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, c_size, c_size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 nullptr);
    glSamplerParameteri(m_comparing, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glSamplerParameteri(m_comparing, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glSamplerParameteri(m_comparing, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glSamplerParameteri(m_comparing, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_BORDER);
    glSamplerParameteri(m_comparing, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_BORDER);
    constexpr float c_lit[] = {1, 1, 1, 1};
    glSamplerParameterfv(m_comparing, GL_TEXTURE_BORDER_COLOR, c_lit);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_depth, 0);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Matrix4 GlShadows::WorldToSun(const Light& sun, std::span<const DrawnMesh> meshes) {
    const Matrix4 turned = Matrix4::TRS({}, sun.transform().Rotation().Inverse(), {1, 1, 1});
    constexpr float c_far = std::numeric_limits<float>::max();
    std::array<float, 3> low{c_far, c_far, c_far}, high{-c_far, -c_far, -c_far};
    for (const DrawnMesh& mesh : meshes) {
        if (!mesh.castsShadow) continue;
        const Bounds bounds = mesh.model->GetBounds();
        for (const Matrix4& placement : mesh.placements) {
            const Matrix4 seen = turned * placement;
            const Vec3 center = seen.Point(bounds.center), extents = bounds.extents;
            const std::array<float, 3> middle{center.x, center.y, center.z};
            for (std::size_t axis = 0; axis < 3; ++axis) {
                const auto& row = seen.m[axis];
                const float reach =
                    std::abs(row[0]) * extents.x + std::abs(row[1]) * extents.y + std::abs(row[2]) * extents.z;
                low[axis] = std::min(low[axis], middle[axis] - reach);
                high[axis] = std::max(high[axis], middle[axis] + reach);
            }
        }
    }
    Matrix4 fitted;
    for (std::size_t axis = 0; axis < 3; ++axis) {
        const float half = std::max((high[axis] - low[axis]) / 2, 0.01f) * 1.01f;
        fitted.m[axis][axis] = 1 / half;
        fitted.m[axis][3] = -(high[axis] + low[axis]) / 2 / half;
    }
    return fitted * turned;
}

void GlShadows::Begin() {
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glDisable(GL_SCISSOR_TEST);
    glViewport(0, 0, c_size, c_size);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    // A surface must not lie in its own shadow.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
}

void GlShadows::End() {
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void GlShadows::Bind() const {
    glActiveTexture(GL_TEXTURE2);
    glBindTexture(GL_TEXTURE_2D, m_depth);
    glBindSampler(2, m_comparing);
}

}  // namespace engine
