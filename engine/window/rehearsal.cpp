#include "engine/window/rehearsal.h"

#include "engine/base/guard.h"
#include "engine/canvas/frame_renderer.h"
#include "engine/canvas/text_label.h"
#include "engine/content/content_files.h"
#include "engine/objects/scene.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/renderer.h"
#include "engine/window/frame_views.h"
#include "engine/window/window.h"

namespace engine {
namespace {

void RehearseGraphic(Graphic& graphic) {
    if (auto* const label = dynamic_cast<TextLabel*>(&graphic)) label->PrepareGlyphs(label->Text() + "0123456789:,/+-");
    FrameRenderer::Current().Prepare({Rehearsed::Graphic, graphic.RenderedMaterial(), graphic.MainTexture()});
}

void RehearseRenderer(Renderer& renderer) {
    const bool isBand = dynamic_cast<const LineRenderer*>(&renderer) || dynamic_cast<const TrailRenderer*>(&renderer);
    for (const Ref<Material>& material : renderer.DrawnMaterials()) {
        FrameRenderer::Current().Prepare(
            {isBand ? Rehearsed::InTheWorld : Rehearsed::Model, material.Get(), nullptr, &renderer.Values()});
    }
}

void RehearseParticles(ParticleSystem& particles) {
    const Material* const material = particles.DrawnMaterial();
    FrameRenderer::Current().Prepare({Rehearsed::InTheWorld, material, StandInForParticles(material)});
}

template <class Shown>
void RehearseBelow(const SceneObject& root, void (&rehearse)(Shown&)) {
    for (Shown* const shown : root.GetComponentsBelow<Shown>(Inactive::Include)) {
        Guarded(shown, "preparing to draw", [&] { rehearse(*shown); });
    }
}

void RehearseWorldBelow(const SceneObject& root) {
    RehearseBelow(root, RehearseRenderer);
    RehearseBelow(root, RehearseParticles);
}

}  // namespace

void RehearseDrawing() {
    if (!Window::IsOpen()) return;
    for (const std::unique_ptr<Scene>& scene : Scenes::All()) {
        for (const Ref<SceneObject>& root : scene->Roots()) RehearseDrawing(*root);
    }
    // Not their graphics: most of those belong to the menus.
    for (const SceneObject* const original : ContentFiles::Get().LoadedTemplates()) RehearseWorldBelow(*original);
}

void RehearseDrawing(const SceneObject& root) {
    if (!Window::IsOpen()) return;
    RehearseWorldBelow(root);
    RehearseBelow(root, RehearseGraphic);
}

}  // namespace engine
