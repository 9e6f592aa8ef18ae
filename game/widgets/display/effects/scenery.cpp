/*
 * Stretches an arc to a target, swaps the mesh a cloth draws, and registers two overlays that add
 * only their type names. The arc is placed anew on each update while it is toggled on and has a
 * target. Its thickness and alpha change only when an intensity is set. Renderers and mesh parts
 * are looked up on the object at each call, and an absent one is passed over.
 */
#include "game/widgets/display/effects/scenery.h"

#include "engine/base/math.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/renderer.h"

void FrontEndArcScaler::Describe(engine::TypeBuilder<FrontEndArcScaler>& type) {
    type.Class<engine::Component>("FrontEndArcScaler");
    ENGINE_FIELDS(m_thicknessMultiplier, m_alphaCurve, m_targetTransform, m_enabled);
    type.Operation("Toggle", &FrontEndArcScaler::Toggle);
    type.Operation("SetIntensity", &FrontEndArcScaler::SetIntensity);
}

void FrontEndArcScaler::Toggle(bool enabled) {
    m_enabled = enabled;
    if (auto* const renderer = GetComponent<engine::Renderer>()) renderer->SetEnabled(enabled);
}

void FrontEndArcScaler::SetIntensity(float intensity) {
    auto* const renderer = GetComponent<engine::Renderer>();
    engine::Material* const material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    // With the default multiplier and curve, an intensity of 0.5 gives a thickness of 0.5 and an
    // alpha of 0.5. The rest of the main colour stays as it is.
    material->SetFloat("_ArcThicknessMod", m_thicknessMultiplier * intensity);
    engine::Color color = material->MainColor();
    color.a = m_alphaCurve.Evaluate(intensity);
    material->SetMainColor(color);
}

void FrontEndArcScaler::OnUpdate() {
    if (!m_enabled || !m_targetTransform) return;
    const engine::Vec3 way = m_targetTransform->Position() - transform().Position();
    // Only z carries the length, as the rotation below turns that axis to the target: a distance
    // of 5 gives {2, 2, 5}.
    transform().SetLocalScale({2, 2, Length(way)});
    // Two points in the same place give no direction to look in, so the last rotation stays.
    if (Length(way) > 0) transform().SetRotation(engine::Quat::LookRotation(way));
}

void FakeCloth::Describe(engine::TypeBuilder<FakeCloth>& type) {
    type.Class<engine::Component>("FakeCloth");
    ENGINE_FIELDS(m_sourceMesh, m_proxyMesh, m_bakedMesh);
}

void FakeCloth::SetBakedMesh(engine::Ref<engine::Mesh> mesh) {
    m_bakedMesh = mesh;
    // Either kind of part may draw the cloth, so the mesh goes to whichever is there.
    if (auto* const filter = GetComponent<engine::MeshFilter>()) filter->SetSharedMesh(mesh);
    if (auto* const skinned = GetComponent<engine::SkinnedMeshRenderer>()) skinned->SetSharedMesh(mesh);
}

void StarryBackgroundOverlay::Describe(engine::TypeBuilder<StarryBackgroundOverlay>& type) {
    type.Class<BaseOverlay>("StarryBackgroundOverlay");
}

void StarryBackgroundFrontOverlay::Describe(engine::TypeBuilder<StarryBackgroundFrontOverlay>& type) {
    type.Class<BaseOverlay>("StarryBackgroundFrontOverlay");
}
