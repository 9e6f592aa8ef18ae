#include "engine/window/rehearsal.h"

#include "engine/base/guard.h"
#include "engine/canvas/frame_renderer.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene.h"
#include "engine/shown/particle_system.h"
#include "engine/shown/renderer.h"
#include "engine/window/frame_views.h"
#include "engine/window/window.h"

namespace engine {
namespace {

void RehearseGraphic(Graphic& graphic) {
    if (auto* const label = dynamic_cast<TextLabel*>(&graphic)) label->PrepareGlyphs(label->Text() + "0123456789:,/+-");
    FrameRenderer::Current().Prepare({Rehearsed::Graphic, graphic.RenderedMaterial(), graphic.MainTexture()});
}

void RehearseRenderer(const Renderer& renderer) {
    const bool isBand = dynamic_cast<const LineRenderer*>(&renderer) || dynamic_cast<const TrailRenderer*>(&renderer);
    for (const Ref<Material>& material : renderer.DrawnMaterials()) {
        FrameRenderer::Current().Prepare(
            {isBand ? Rehearsed::InTheWorld : Rehearsed::Model, material.Get(), nullptr, &renderer.Values()});
    }
}

void RehearseComponent(Component& component) {
    if (auto* const graphic = dynamic_cast<Graphic*>(&component)) return RehearseGraphic(*graphic);
    if (const auto* const renderer = dynamic_cast<const Renderer*>(&component)) return RehearseRenderer(*renderer);
    if (auto* const particles = dynamic_cast<ParticleSystem*>(&component)) {
        const Material* const material = particles->DrawnMaterial();
        FrameRenderer::Current().Prepare({Rehearsed::InTheWorld, material, StandInForParticles(material)});
    }
}

void RehearseAllBelow(const SceneObject& root) {
    for (Component* const component : root.GetComponentsBelow<Component>(Inactive::Include)) {
        Guarded(component, "preparing to draw", [&] { RehearseComponent(*component); });
    }
}

}  // namespace

void RehearseDrawing() {
    if (!Window::IsOpen()) return;
    for (const std::unique_ptr<Scene>& scene : Scenes::All()) {
        for (const Ref<SceneObject>& root : scene->Roots()) RehearseAllBelow(*root);
    }
    for (const SceneObject* const original : Resources::AllLoaded<SceneObject>()) RehearseAllBelow(*original);
}

}  // namespace engine
