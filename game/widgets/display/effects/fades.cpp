/*
 * Three ways of fading interface parts. One copies the alpha of a canvas group into the materials
 * of a mesh, one moves a canvas group towards a target alpha, and one fades a group out after a
 * time without input and brings it back on a tap. The last keeps its whole progress in a single
 * position, which pointer input and elapsed time move and from which the alpha is worked out each
 * frame.
 */
#include "game/widgets/display/effects/fades.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/math.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/raycaster.h"
#include "engine/device/input.h"
#include "engine/objects/layers.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/materials/material.h"
#include "engine/time/clock.h"
#include "game/core/components/input_qm.h"

namespace {

// True if anything hit at the point is on the UI layer, by its own layer or its canvas's, and
// isn't under a canvas group faded to zero. Without an event system nothing counts as hit.
bool IsVisibleInterfaceAt(engine::Vec3 screenPoint) {
    if (!engine::EventSystem::Current()) return false;
    return std::ranges::any_of(engine::RaycastAll({screenPoint.x, screenPoint.y}), [](const engine::RaycastHit& hit) {
        // The pieces of a canvas don't repeat its layer.
        const engine::Canvas* const canvas = engine::Canvas::Above(*hit.object);
        const int layer = engine::LayerByName("UI");
        if (hit.object->Layer() != layer && !(canvas && canvas->sceneObject().Layer() == layer)) return false;
        const auto* const group = hit.object->GetComponentAbove<engine::CanvasGroup>();
        return !group || group->Alpha() > 0;
    });
}

}  // namespace

void FadeMeshWithCanvasGroup::Describe(engine::TypeBuilder<FadeMeshWithCanvasGroup>& type) {
    type.Class<engine::Component>("FadeMeshWithCanvasGroup");
}

void FadeMeshWithCanvasGroup::OnEnabled() {
    m_renderer = GetComponent<engine::Renderer>();
    m_canvasGroup = sceneObject().GetComponentAbove<engine::CanvasGroup>();
    // An empty value differs from every alpha, so the call below writes to the materials even if
    // the group's alpha is the same as before.
    m_alpha.reset();
    OnLateUpdate();
}

void FadeMeshWithCanvasGroup::OnLateUpdate() {
    // Materials are written only when the alpha has changed.
    if (!m_renderer || !m_canvasGroup || m_alpha == m_canvasGroup->Alpha()) return;
    m_alpha = m_canvasGroup->Alpha();
    for (const engine::Ref<engine::Material>& material : m_renderer->Materials()) {
        if (material) material->SetFloat("_Alpha", *m_alpha);
    }
}

void CanvasGroupAlphaController::Describe(engine::TypeBuilder<CanvasGroupAlphaController>& type) {
    type.Class<engine::Component>("CanvasGroupAlphaController");
    ENGINE_FIELDS(m_animationBlendSpeed, m_canvasGroup);
    type.Operation("Show", &CanvasGroupAlphaController::Show);
    type.Operation("Hide", &CanvasGroupAlphaController::Hide);
}

void CanvasGroupAlphaController::OnCreated() {
    // A target set before creation is kept.
    if (!m_targetAlpha) Hide(true);
}

void CanvasGroupAlphaController::Aim(float alpha, bool force) {
    if (!m_canvasGroup) m_canvasGroup = GetComponent<engine::CanvasGroup>();
    // Forcing jumps straight to the alpha. Without it, the very first target starts from 0 and
    // later ones from wherever the fade has got to.
    if (force || !m_targetAlpha) m_canvasGroup->SetAlpha(force ? alpha : 0);
    m_targetAlpha = alpha;
}

void CanvasGroupAlphaController::OnUpdate() {
    const float alpha = m_canvasGroup->Alpha(), step = std::abs(m_animationBlendSpeed) * engine::Clock::DeltaTime();
    // Moves by at most one step and cannot overshoot: with a step of 0.1 and a target of 1, 0.5
    // becomes 0.6 and 0.95 becomes 1. The absolute speed keeps the clamp's lower bound below its
    // upper one.
    m_canvasGroup->SetAlpha(std::clamp(*m_targetAlpha, alpha - step, alpha + step));
}

void UIAutoHide::Describe(engine::TypeBuilder<UIAutoHide>& type) {
    type.Class<engine::Component>("UIAutoHide");
    ENGINE_FIELDS(m_canvasGroup, m_timeUntilFade, m_fadeOutDuration, m_fadeInDuration, m_mouseHoldDuration);
}

void UIAutoHide::OnEnabled() {
    m_fadingIn = false;
    // Position 0 to 1 is the wait before the fade, and 1 to 2 the fade-out itself.
    m_fadePosition = m_mouseHoldTimer = 0;
}

void UIAutoHide::OnUpdate() {
    const float seconds = engine::Clock::UnscaledDeltaTime();
    // Input is read before the position moves, so a tap takes effect in the same frame.
    WatchPointer(seconds);
    Fade(seconds);
    // The group stays opaque up to position 1; at 1.25 its alpha is 0.75, and at 2 it is 0.
    m_canvasGroup->SetAlpha(1 - std::clamp(m_fadePosition - 1, 0.0f, 1.0f));
}

void UIAutoHide::WatchPointer(float seconds) {
    if (engine::Input::PointerReleased()) {
        // A release after a short hold is a tap and starts the fade-in; after a long hold it
        // cancels one. The hold timer is zeroed in both cases.
        m_fadingIn = std::exchange(m_mouseHoldTimer, 0.0f) < m_mouseHoldDuration;
    } else if (engine::Input::PointerHeld()) {
        m_mouseHoldTimer += seconds;
    }
    // A press on visible interface counts at once, without waiting for the release.
    if (engine::Input::PointerPressed() && !m_fadingIn)
        m_fadingIn = IsVisibleInterfaceAt(QM::Input_QM::PrimaryTouchPosition());
}

void UIAutoHide::Fade(float seconds) {
    // A duration of zero or less finishes its phase in one step.
    const auto share = [seconds](float duration) { return duration > 0 ? seconds / duration : 1; };
    if (!m_fadingIn) {
        // Stopping at 1 keeps the rest of a long frame out of the fade-out, which then starts from
        // full alpha.
        const bool waits = m_fadePosition < 1;
        m_fadePosition =
            std::min(m_fadePosition + share(waits ? m_timeUntilFade : m_fadeOutDuration), waits ? 1.0f : 2.0f);
    } else if (m_fadePosition >= 1) {
        m_fadePosition -= share(m_fadeInDuration);
    } else {
        // Below 1 the group is fully visible again, so the wait starts over. A tap during the wait
        // comes straight here and just restarts it.
        m_fadePosition = 0;
        m_fadingIn = false;
    }
}
