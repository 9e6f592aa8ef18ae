/*
 * Carries the clipping and opacity of the canvas over to the materials of a model or particle
 * system, which the canvas doesn't draw itself. Changes arrive through the overridden Graphic
 * calls, are passed on to the base class as well, and end as shader values on the materials.
 */
#include "game/ui/cameras/ui_renderer.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/renderer.h"

void UIRenderer::Describe(engine::TypeBuilder<UIRenderer>& type) {
    type.Class<engine::Graphic>("UIRenderer");
}

std::vector<engine::Ref<engine::Material>> UIRenderer::Materials() const {
    auto* const renderer = GetComponent<engine::Renderer>();
    // Particles come first, so an object with both uses only the particles' own material.
    if (auto* const particles = GetComponent<engine::ParticleSystem>()) return {particles->OwnMaterial()};
    if (!renderer) return {};
    std::vector<engine::Ref<engine::Material>> materials = renderer->Materials();
    // The loops below dereference each entry, so the renderer's empty slots are dropped.
    std::erase(materials, nullptr);
    return materials;
}

void UIRenderer::SetClipRect(const engine::Rect& clipRect, bool validRect) {
    const engine::Canvas* const canvas = GetCanvas();
    for (const engine::Ref<engine::Material>& material : Materials()) {
        // Set in both cases, because an invalid rectangle has to switch the clipping off again.
        material->SetKeyword(engine::c_clipRectKeyword, validRect);
        if (!validRect || !canvas) continue;
        const engine::Matrix4 toWorld = canvas->RootCanvas().LocalToWorld();
        // The rectangle is given in the space of the root canvas, the shader's in the world. At a
        // scale of 0.01 around the origin, corners {-100, -50} and {100, 50} become {-1, -0.5, 1,
        // 0.5}.
        const engine::Vec3 low = toWorld.Point({clipRect.x, clipRect.y, 0});
        const engine::Vec3 high = toWorld.Point({clipRect.XMax(), clipRect.YMax(), 0});
        material->SetVector("_ClipRect", {low.x, low.y, high.x, high.y});
    }
    Graphic::SetClipRect(clipRect, validRect);
}

// The groups may have changed while it was off and heard nothing.
void UIRenderer::OnEnabled() {
    Graphic::OnEnabled();
    // Without a group above, the materials keep their own colour.
    if (sceneObject().GetComponentAbove<engine::CanvasGroup>()) FollowGroups();
}

void UIRenderer::OnCanvasGroupsChanged() {
    Graphic::OnCanvasGroupsChanged();
    FollowGroups();
}

void UIRenderer::FollowGroups() {
    const float alpha = GroupAlpha();
    for (const engine::Ref<engine::Material>& material : Materials()) {
        // Replaces the whole colour with white at the group's opacity, so a tint kept in this
        // property is lost.
        material->SetColor("_Color", {1, 1, 1, alpha});
        material->SetFloat("_Alpha", alpha);
    }
}
