/*
 * Hands debug text to the listeners of a shared event, and fades the overlay by a countdown.
 * ShowText touches neither the timer nor the label, so it does not bring up a hidden overlay.
 */
#include "game/platform/performance/performance_overlay.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

void PerformanceOverlay::Describe(engine::TypeBuilder<PerformanceOverlay>& type) {
    type.Class<engine::Component>("PerformanceOverlay");
    ENGINE_FIELDS(m_canvasGroup, m_text, m_alpha, m_timer);
}

void PerformanceOverlay::ShowText(std::string_view text, float /*seconds*/) {
    TextDropped().Raise(std::string(text));
}

engine::Event<const std::string&>& PerformanceOverlay::TextDropped() {
    return engine::ProcessState<engine::Event<const std::string&>>();
}

void PerformanceOverlay::OnCreated() {
    // A timer loaded above 0 leaves the overlay active, for OnUpdate to fade in.
    if (m_timer > 0) return;
    SetAlpha(0);
    sceneObject().SetActive(false);
}

void PerformanceOverlay::OnUpdate() {
    const float seconds = engine::Clock::UnscaledDeltaTime();
    m_timer -= seconds;
    // Fades in within half a second and out within one; SetAlpha stops at 0 and 1.
    if (m_timer > 0) return SetAlpha(m_alpha + 2 * seconds);
    SetAlpha(m_alpha - seconds);
    if (m_alpha <= 0) sceneObject().SetActive(false);
}

void PerformanceOverlay::SetAlpha(float alpha) {
    m_alpha = std::clamp(alpha, 0.0f, 1.0f);
    if (m_canvasGroup) m_canvasGroup->SetAlpha(m_alpha);
}
