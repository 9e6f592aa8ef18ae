/*
 * Reads the active carousel's fade in every update and passes it on, as blur for the post effects
 * or as alpha for a canvas group. Neither component keeps a state of its own between frames.
 */
#include "game/camera/components/menus/scrolling.h"

#include "game/camera/battle/camera_math.h"
#include "game/core/components/auto_component.h"
#include "game/widgets/navigation/carousel_parts.h"

void FrontEndScreenBlur::Describe(engine::TypeBuilder<FrontEndScreenBlur>& type) {
    type.Class<engine::Component>("FrontEndScreenBlur");
    ENGINE_FIELDS(m_postFXManager);
}

void FrontEndScreenBlur::OnUpdate() {
    const ScrollTransitionController* const scroll = ScrollTransitionController::ActiveController();
    // A fade up to 0.1 gives no blur, 0.25 gives half, and from about 0.4 it is full; the factor 3
    // overshoots and the clamp below cuts it.
    const float blur =
        scroll && scroll->On3DBackedScreen() ? CameraMath::InverseLerp(0.1f, 1, scroll->Get2DFadeRaw()) * 3 : 0;
    // Zero is written too, so the blur goes once no carousel is active.
    if (m_postFXManager) m_postFXManager->SetBlurOverride(CameraMath::Clamp01(blur));
}

void AnimateAlphaOnScroll::Describe(engine::TypeBuilder<AnimateAlphaOnScroll>& type) {
    type.Class<engine::Component>("AnimateAlphaOnScroll");
    ENGINE_FIELDS(m_invert, m_useRaw);
    type.Wire("m_canvasGroup", &AnimateAlphaOnScroll::m_canvasGroup);
}

void AnimateAlphaOnScroll::OnStarted() {
    QM::AutoComponent::Setup(*this);
}

void AnimateAlphaOnScroll::OnUpdate() {
    const ScrollTransitionController* const scroll = ScrollTransitionController::ActiveController();
    // Without an active carousel the alpha stays as it was last set.
    if (scroll && m_canvasGroup)
        m_canvasGroup->SetAlpha(m_useRaw ? scroll->Get2DFadeRaw() : scroll->Get2DFade(m_invert));
}
