/*
 * Sets up the one manager that lasts through the run, and lays out the visualiser from the
 * preset's fractions of the screen. Creation first decides whether this object may stay, then
 * registers it and leaves safe zones off with the visualiser hidden. The game's own class adds a
 * narrower way to reach the same instance.
 */
#include "game/ui/layout/safezone_manager.h"

#include "engine/device/device.h"
#include "engine/objects/scene.h"
#include "game/core/services/persist_across_scenes_manager.h"

void SafezoneManager_QM::SafezoneVisualizer::Describe(engine::TypeBuilder<SafezoneVisualizer>& type) {
    type.Record("SafezoneManager_QM.SafezoneVisualizer");
    ENGINE_FIELDS(RootCanvas, TopLeftCorner, TopRightCorner, BottomLeftCorner, BottomRightCorner, LeftNotch, RightNotch,
                  HomeBar);
}

void SafezoneManager_QM::Describe(engine::TypeBuilder<SafezoneManager_QM>& type) {
    type.Class<SceneSingleton>("SafezoneManager_QM");
    ENGINE_FIELDS(m_preset, m_iPhoneXPreset, m_iPadProPreset, m_visualizationUI, m_uiCamera);
}

void SafezoneManager_QM::OnCreated() {
    // This comes before OnAwake, so that a manager which is about to be destroyed is not
    // registered.
    if (!IsCoreSafezoneManager()) return engine::Destroy(&sceneObject());
    QM::PersistAcrossScenesManager::PersistAcrossScenes(sceneObject(), true);
    OnAwake(this);
    m_safezonesActive = false;
    if (m_visualizationUI.RootCanvas) m_visualizationUI.RootCanvas->sceneObject().SetActive(false);
    RefreshVisualizationUI();
}

bool SafezoneManager_QM::IsCoreSafezoneManager() const {
    const engine::Scene* const scene = sceneObject().GetScene();
    // An object without a scene fails the test too, and is destroyed on creation.
    return scene && (scene->Name() == "Core" || scene->Name() == "01-Core" || scene->Name() == "PersistAcrossScenes");
}

float SafezoneManager_QM::GetScreenAspect() const {
    if (m_uiCamera) return m_uiCamera->Aspect();
    const engine::Device& device = engine::Device::Current();
    // The casts keep the fraction: 1920 by 1080 gives about 1.78, not 1. The lower bound of 1
    // prevents a division by zero.
    return static_cast<float>(device.screenWidth) / static_cast<float>(std::max(device.screenHeight, 1));
}

void SafezoneManager_QM::RefreshVisualizationUI() {
    if (!m_preset) return;
    const SafezoneVisualizer& shown = m_visualizationUI;
    const float corner = m_preset->CornerRadius;
    // Just one anchor of each corner moves, and its x stays on the screen's edge. With a radius of
    // 0.1 the lower corners reach up to 0.1 and the upper ones down to 0.9.
    if (shown.BottomLeftCorner) shown.BottomLeftCorner->SetAnchorMax({0, corner});
    if (shown.TopLeftCorner) shown.TopLeftCorner->SetAnchorMin({0, 1 - corner});
    if (shown.TopRightCorner) shown.TopRightCorner->SetAnchorMin({1, 1 - corner});
    if (shown.BottomRightCorner) shown.BottomRightCorner->SetAnchorMax({1, corner});

    const auto place = [](const engine::Ref<engine::RectTransform>& rect, engine::Vec2 min, engine::Vec2 max, bool on) {
        if (!rect) return;
        rect->SetAnchorMin(min);
        rect->SetAnchorMax(max);
        rect->sceneObject().SetActive(on);
    };
    // Centres the notch: a length of 0.4 leaves 0.3 on either side, so it runs from 0.3 to 0.7 of
    // the height.
    const float depth = m_preset->NotchDepth, besideNotch = (1 - m_preset->NotchLength) / 2;
    place(shown.LeftNotch, {0, besideNotch}, {depth, 1 - besideNotch}, m_preset->HasNotch);
    place(shown.RightNotch, {1 - depth, besideNotch}, {1, 1 - besideNotch}, m_preset->HasNotch);
    const float height = m_preset->HomeBarPos, besideBar = (1 - m_preset->HomeBarWidth) / 2;
    // Both anchors have the same y, so they give the bar a width but no height. ShowHomeBar
    // governs only this drawing; the clearance goes by HasHomeBar.
    place(shown.HomeBar, {besideBar, height}, {1 - besideBar, height}, m_preset->ShowHomeBar);
}

void SafezoneManager::Describe(engine::TypeBuilder<SafezoneManager>& type) {
    type.Class<SafezoneManager_QM>("SafezoneManager");
}

engine::Ref<SafezoneManager> SafezoneManager::Instance() {
    // Gives null if the instance is a plain SafezoneManager_QM.
    return dynamic_cast<SafezoneManager*>(SafezoneManager_QM::Instance().Get());
}
