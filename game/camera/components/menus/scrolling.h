#pragma once

#include "engine/canvas/canvas_group.h"
#include "game/camera/post/post_fx_manager.h"

// Blurs the main menu's scene as the carousel moves away from the page that shows it.
class FrontEndScreenBlur : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndScreenBlur>& type);

    void OnUpdate() override;

private:
    engine::Ref<PostFXManager> m_postFXManager;
};

// Fades the canvas group beside it in on the same way.
class AnimateAlphaOnScroll : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AnimateAlphaOnScroll>& type);

    void OnStarted() override;
    void OnUpdate() override;

private:
    bool m_invert = false;
    bool m_useRaw = false;  // without the carousel's curve, and never inverted
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
};
