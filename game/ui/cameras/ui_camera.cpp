/*
 * Keeps one table for the whole process that says which camera draws which layer of the interface,
 * and which one is the main camera. A UICamera enters its neighbour there when it is enabled.
 * Canvases, clear flags and other code then look cameras up by layer, without references of their
 * own.
 */
#include "game/ui/cameras/ui_camera.h"

#include <map>

#include "engine/base/process_state.h"
#include "game/core/components/auto_component.h"

namespace {

struct KnownUICameras {
    std::map<UICamera::Layer, engine::Ref<engine::Camera>> byLayer;
    engine::Ref<engine::Camera> main;
};

}  // namespace

const engine::EnumTable& EnumTableOf(UICamera::Layer) {
    // The numbers have to match the order of the Layer enum.
    static constexpr engine::EnumMember members[] = {{"UI1", 0}, {"UI3D1", 1}, {"UI2", 2}, {"UI3D2", 3}, {"UI3", 4}};
    static constexpr engine::EnumTable table{"UICamera.Layer", members};
    return table;
}

void UICamera::Describe(engine::TypeBuilder<UICamera>& type) {
    type.Class<engine::Component>("UICamera");
    ENGINE_FIELDS(m_activeLayer, m_isMainUICamera);
}

engine::Camera* UICamera::GetCameraForLayer(Layer layer) {
    // Looking up a layer that no camera has entered adds an empty entry, which gives null just
    // like a camera that is gone.
    return engine::ProcessState<KnownUICameras>().byLayer[layer].Get();
}

engine::Camera* UICamera::GetMainUICamera() {
    return engine::ProcessState<KnownUICameras>().main.Get();
}

void UICamera::DisableCamera(Layer layer) {
    // The camera keeps its entry while it is off, so whoever looks it up must also check that it
    // is enabled.
    if (engine::Camera* const camera = GetCameraForLayer(layer)) camera->SetEnabled(false);
}

void UICamera::OnEnabled() {
    auto& known = engine::ProcessState<KnownUICameras>();
    // Replaces an earlier camera of the same layer. Nothing takes the entry out again on
    // disabling.
    known.byLayer[m_activeLayer] = GetComponent<engine::Camera>();
    if (m_isMainUICamera) known.main = GetComponent<engine::Camera>();
}

void CanvasCameraConnector::Describe(engine::TypeBuilder<CanvasCameraConnector>& type) {
    type.Class<engine::Component>("CanvasCameraConnector");
    type.Wire("m_canvas", &CanvasCameraConnector::m_canvas);
    ENGINE_FIELDS(m_targetCameraLayer);
}

void CanvasCameraConnector::OnEnabled() {
    QM::AutoComponent::Setup(*this);
    // Asked only once, so the layer's camera has to be enabled before this canvas is. A camera
    // that replaces it later isn't picked up until the canvas is enabled again.
    if (m_canvas) m_canvas->SetWorldCamera(UICamera::GetCameraForLayer(m_targetCameraLayer));
}

void UICameraDependentClearFlags::Describe(engine::TypeBuilder<UICameraDependentClearFlags>& type) {
    type.Class<engine::Component>("UICameraDependentClearFlags");
}

void UICameraDependentClearFlags::SetClearFlag(engine::ClearMode newClearFlags) {
    if (engine::Camera* const camera = UICamera::GetMainUICamera()) camera->clearMode = newClearFlags;
}

void UICameraDependentClearFlags::OnLateUpdate() {
    const engine::Camera* const below = UICamera::GetCameraForLayer(UICamera::Layer::UI3D1);
    // A known camera that is switched off counts the same as none.
    SetClearFlag(below && below->IsActiveAndEnabled() ? engine::ClearMode::Depth : engine::ClearMode::Color);
}
