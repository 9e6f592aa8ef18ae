#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"

// Says whom an online match is waiting for, and that any match waits for its result.
class HUDNetworkError : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDNetworkError>& type);

    void Init();

    void OnUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_errorRoot;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::TextLabel> m_errorMessage;

    float m_errorFade = 0;
    float m_awaitedResultFor = 0;  // seconds
};

// Hides its object while participants are missing. The HUD drives it: hidden, it has no update of its own.
class HUDHideIfDisconnected : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDHideIfDisconnected>& type);

    void Refresh();

    int RequiredPlayersConnected = 2;
};

// Covers the battle while it catches up with what happened during a pause of the application.
class HUDResumeGameFadeToBlack : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDResumeGameFadeToBlack>& type);

    void OnUpdate() override;
    void OnApplicationPaused(bool /*paused*/) override { m_timeSinceLastPause = 0; }

private:
    static constexpr float c_timeThresholdToShowResumingOverlay = 5;

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::SceneObject> m_rootToHide;

    float m_timeSinceLastPause = c_timeThresholdToShowResumingOverlay;
    float m_fadeValue = 0;
};
