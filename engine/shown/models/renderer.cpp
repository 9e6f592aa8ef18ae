#include "engine/shown/models/renderer.h"

#include "engine/objects/transform.h"
#include "engine/time/clock.h"

namespace engine {

void Renderer::Describe(TypeBuilder<Renderer>& type) {
    type.Class<Component>("Renderer");
    type.Field("materials", &Renderer::m_materials);
    type.Field("castsShadows", &Renderer::m_castsShadows);
    type.Field("receivesShadows", &Renderer::m_receivesShadows);
    type.Field("usesLightProbes", &Renderer::m_usesLightProbes);
    type.Field("sortingOrder", &Renderer::m_sortingOrder);
}

void MeshFilter::Describe(TypeBuilder<MeshFilter>& type) {
    type.Class<Component>("MeshFilter");
    type.Field("mesh", &MeshFilter::m_mesh);
}

void MeshRenderer::Describe(TypeBuilder<MeshRenderer>& type) {
    type.Class<Renderer>("MeshRenderer");
}

void SkinnedMeshRenderer::Describe(TypeBuilder<SkinnedMeshRenderer>& type) {
    type.Class<Renderer>("SkinnedMeshRenderer");
    type.Field("mesh", &SkinnedMeshRenderer::m_mesh);
    type.Field("bones", &SkinnedMeshRenderer::m_bones);
}

void LineRenderer::Describe(TypeBuilder<LineRenderer>& type) {
    type.Class<Renderer>("LineRenderer");
    ENGINE_FIELDS(points, inWorldSpace, width, color);
}

void TrailRenderer::Describe(TypeBuilder<TrailRenderer>& type) {
    type.Class<Renderer>("TrailRenderer");
    ENGINE_FIELDS(time, minimumDistance, width, color);
    type.Field("emitting", &TrailRenderer::m_emitting);
}

void Renderer::SetSharedMaterials(std::vector<Ref<Material>> materials) {
    m_materials = std::move(materials);
    m_ownMaterials.clear();
}

Material* Renderer::SharedMaterial() const {
    return m_materials.empty() ? nullptr : m_materials.front().Get();
}

std::vector<Ref<Material>> Renderer::Materials() {
    if (m_ownMaterials.empty()) {
        for (const Ref<Material>& shared : m_materials) m_ownMaterials.push_back(shared ? shared->Copy() : nullptr);
    }
    return DrawnMaterials();
}

Material* Renderer::OwnMaterial() {
    const std::vector<Ref<Material>> own = Materials();
    return own.empty() ? nullptr : own.front().Get();
}

std::vector<Ref<Material>> Renderer::DrawnMaterials() const {
    if (m_ownMaterials.empty()) return m_materials;
    std::vector<Ref<Material>> own;
    own.reserve(m_ownMaterials.size());
    for (const std::unique_ptr<Material>& material : m_ownMaterials) own.emplace_back(material.get());
    return own;
}

void TrailRenderer::OnAnimate() {
    Advance(Clock::DeltaTime());
}

void TrailRenderer::Advance(float seconds) {
    for (Point& point : m_points) point.age += seconds;
    std::erase_if(m_points, [this](const Point& point) { return point.age >= time; });
    if (!m_emitting) return;
    const Vec3 here = transform().Position();
    if (m_points.empty() || Length(here - m_points.back().position) >= minimumDistance) m_points.push_back({here, 0});
}

}  // namespace engine
