#pragma once

#include <optional>

#include "engine/canvas/canvas_group.h"
#include "engine/objects/component.h"
#include "engine/shown/models/renderer.h"
#include "engine/types/type_info.h"

// Hands the alpha of the nearest canvas group to the materials of the model beside it.
class FadeMeshWithCanvasGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FadeMeshWithCanvasGroup>& type);

    void OnEnabled() override;
    void OnLateUpdate() override;

private:
    engine::Ref<engine::Renderer> m_renderer;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    std::optional<float> m_alpha;  // as it was applied
};

// Fades a canvas group in and out. It begins hidden.
class CanvasGroupAlphaController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CanvasGroupAlphaController>& type);

    void Show(bool force) { Aim(1, force); }  // forced: at once
    void Hide(bool force) { Aim(0, force); }

    void OnCreated() override;
    void OnUpdate() override;

private:
    void Aim(float alpha, bool force);

    float m_animationBlendSpeed = 2.5f;              // a second
    engine::Ref<engine::CanvasGroup> m_canvasGroup;  // else the one on its object
    std::optional<float> m_targetAlpha;
};

// Hides controls that nobody has used for a while. A tap, or a press on what is still seen, brings them back.
class UIAutoHide : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIAutoHide>& type);

    void OnEnabled() override;
    void OnUpdate() override;

private:
    void WatchPointer(float seconds);
    void Fade(float seconds);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    float m_timeUntilFade = 3, m_fadeOutDuration = 0.5f, m_fadeInDuration = 0.25f;
    float m_mouseHoldDuration = 0.3f;  // a longer press is no tap

    float m_fadePosition = 0;  // waits from 0 to 1, fades from 1 to 2
    float m_mouseHoldTimer = 0;
    bool m_fadingIn = false;
};
