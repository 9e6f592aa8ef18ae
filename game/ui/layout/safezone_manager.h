#pragma once

#include "engine/canvas/canvas.h"
#include "engine/shown/views/camera.h"
#include "game/core/services/singleton.h"
#include "game/ui/layout/safezone_device_preset.h"

// Holds the preset in force and the switch for safe zones, which starts off. There is one for the whole run: one that
// lies neither in the scene "Core" nor among the kept objects destroys its object.
class SafezoneManager_QM : public QM::SceneSingleton<SafezoneManager_QM> {
public:
    static void Describe(engine::TypeBuilder<SafezoneManager_QM>& type);

    // Rectangles that show a designer where the preset's features lie.
    struct SafezoneVisualizer {
        static void Describe(engine::TypeBuilder<SafezoneVisualizer>& type);

        engine::Ref<engine::Canvas> RootCanvas;
        engine::Ref<engine::RectTransform> TopLeftCorner, TopRightCorner, BottomLeftCorner, BottomRightCorner;
        engine::Ref<engine::RectTransform> LeftNotch, RightNotch, HomeBar;
    };

    static constexpr float c_superWideAspect = 2;

    bool SafeZonesActive() const { return m_safezonesActive && m_preset; }
    void SetSafeZonesActive(bool active) { m_safezonesActive = active; }  // for elements that start from now on
    SafezoneDevicePreset* CurrentSettings() const { return m_preset.Get(); }
    float GetScreenAspect() const;
    bool IsCoreSafezoneManager() const;
    void RefreshVisualizationUI();

    void OnCreated() override;

private:
    engine::Ref<SafezoneDevicePreset> m_preset;
    engine::Ref<SafezoneDevicePreset> m_iPhoneXPreset;
    engine::Ref<SafezoneDevicePreset> m_iPadProPreset;
    SafezoneVisualizer m_visualizationUI;
    engine::Ref<engine::Camera> m_uiCamera;
    bool m_safezonesActive = false;
};

// The game's own.
class SafezoneManager : public SafezoneManager_QM {
public:
    static void Describe(engine::TypeBuilder<SafezoneManager>& type);

    static engine::Ref<SafezoneManager> Instance();
};
