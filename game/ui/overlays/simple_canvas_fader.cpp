/*
 * Moves a value between 0 and 1 towards a desired end and maps it to a canvas group's alpha. Show
 * and Hide set only the end, and OnUpdate does the fading; the immediate forms set the current
 * value as well. All four pass through Desire, which applies the alpha and raises the event. The
 * group is looked up when first needed, and its input switches are noted then for restoring later.
 */
#include "game/ui/overlays/simple_canvas_fader.h"

#include <algorithm>

#include "engine/time/clock.h"

void SimpleCanvasFader::Describe(engine::TypeBuilder<SimpleCanvasFader>& type) {
    type.Class<engine::Component>("SimpleCanvasFader");
    ENGINE_FIELDS(m_canvasGroup, m_minAlpha, m_maxAlpha, m_fadeInDuration, m_fadeOutDuration, m_disableWhenHidden,
                  m_ignoreTimescale);
    type.Operation("Show", &SimpleCanvasFader::Show);
    type.Operation("Hide", &SimpleCanvasFader::Hide);
}

bool SimpleCanvasFader::Visible() const {
    // Stays true while fading out, whereas DesiredVisible turns false as soon as Hide is called.
    return m_currentValue > 0 && sceneObject().IsActive();
}

bool SimpleCanvasFader::DesiredVisible() const {
    return m_desiredValue > 0 && sceneObject().IsActive();
}

void SimpleCanvasFader::Show() {
    sceneObject().SetActive(true);
    Desire(1);
}

void SimpleCanvasFader::Hide() {
    Desire(0);
}

void SimpleCanvasFader::ShowImmediately() {
    sceneObject().SetActive(true);
    // Has to follow the activation, because OnEnabled puts the value back to 0.
    m_currentValue = 1;
    Desire(1);
}

void SimpleCanvasFader::HideImmediately() {
    if (DisableWhenHidden()) sceneObject().SetActive(false);
    m_currentValue = 0;
    Desire(0);
}

void SimpleCanvasFader::Desire(float value) {
    m_desiredValue = value;
    ApplyAlpha();
    // Raised when the wish is set, not when the fade ends, and also when the wish is the same as
    // before.
    m_onStateChanged.Raise(this);
}

void SimpleCanvasFader::OnEnabled() {
    // The desired value is kept. It starts at 1, so a newly enabled fader fades in without a call
    // to Show.
    m_currentValue = 0;
    ApplyAlpha();
}

void SimpleCanvasFader::OnUpdate() {
    if (m_currentValue != m_desiredValue) {
        const float seconds = m_ignoreTimescale ? engine::Clock::UnscaledDeltaTime() : engine::Clock::DeltaTime();
        const float duration = m_currentValue < m_desiredValue ? m_fadeInDuration : m_fadeOutDuration;
        // A duration covers the full way from 0 to 1; one of 0 or less gets there in a single
        // frame.
        const float step = duration > 0 ? seconds / duration : 1;
        // Limits the desired value to what one step can reach, so it cannot overshoot. From 0.2
        // towards 1, with 0.1 seconds of a 0.5 second fade, the step is 0.2 and the result 0.4.
        m_currentValue = std::clamp(m_desiredValue, m_currentValue - step, m_currentValue + step);
    }
    // Applied even when the value stands still, so a changed minimum or maximum alpha shows at the
    // next update.
    ApplyAlpha();
    if (m_currentValue <= 0 && m_desiredValue <= 0 && DisableWhenHidden()) sceneObject().SetActive(false);
}

// --- The group

engine::CanvasGroup* SimpleCanvasFader::FindGroup() {
    if (!m_canvasGroup) m_canvasGroup = sceneObject().GetComponentAbove<engine::CanvasGroup>(engine::Inactive::Include);
    // Noted only once, before an override can change the switches.
    if (m_canvasGroup && !m_defaultSwitches) {
        m_defaultSwitches = {m_canvasGroup->IsInteractable(), m_canvasGroup->BlocksRaycasts()};
    }
    return m_canvasGroup.Get();
}

void SimpleCanvasFader::ApplyAlpha() {
    if (FindGroup()) m_canvasGroup->SetAlpha(Alpha());
}

void SimpleCanvasFader::OverrideInteractable(bool interactable) {
    if (FindGroup()) SetSwitches({interactable, interactable});
}

void SimpleCanvasFader::RestoreInteractable() {
    // FindGroup fills the defaults whenever it returns a group, so they hold a value here.
    if (FindGroup()) SetSwitches(*m_defaultSwitches);
}

void SimpleCanvasFader::SetSwitches(InputSwitches switches) {
    m_canvasGroup->SetInteractable(switches.interactable);
    m_canvasGroup->SetBlocksRaycasts(switches.blocksRaycasts);
}
