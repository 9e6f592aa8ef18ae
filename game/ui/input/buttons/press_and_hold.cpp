/*
 * Times how long the button beside it stays pressed. That button's down and up events set and
 * clear m_isHeld, and OnUpdate adds frame time while it is set. The held events go out in the
 * frame where the sum reaches the interval; the timer then stays there until release, so one press
 * tells once.
 */
#include "game/ui/input/buttons/press_and_hold.h"

#include <algorithm>

#include "engine/time/clock.h"

void PressAndHoldButton::Describe(engine::TypeBuilder<PressAndHoldButton>& type) {
    type.Class<engine::Component>("PressAndHoldButton");
    ENGINE_FIELDS(m_holdInterval, m_onHeldEvent_Any, m_onHeldEvent_Enabled, m_onHeldEvent_Disabled);
    type.Member("CurrentlyHeld", &PressAndHoldButton::CurrentlyHeld);
    type.Member("HoldProgress", &PressAndHoldButton::HoldProgress);
}

float PressAndHoldButton::HoldProgress() const {
    // An interval of 0 counts as full and avoids the division. With 1.2, a timer of 0.3 gives
    // 0.25, and 1.5 is cut to 1.
    return m_holdInterval > 0 ? std::min(m_holdTimer / m_holdInterval, 1.0f) : 1;
}

void PressAndHoldButton::OnStarted() {
    m_decoratedButton = GetComponent<UIButton_Base>();
    if (!m_decoratedButton) return;
    m_downListener = m_decoratedButton->onDown_Any().Add([this] {
        m_isHeld = true;
        m_holdTimer = 0;  // it may have been hidden since the last hold
    });
    m_upListener = m_decoratedButton->onUp_Any().Add([this] { m_isHeld = false; });
}

void PressAndHoldButton::OnDestroyed() {
    if (!m_decoratedButton) return;
    m_decoratedButton->onDown_Any().Remove(m_downListener);
    m_decoratedButton->onUp_Any().Remove(m_upListener);
}

void PressAndHoldButton::OnUpdate() {
    if (!m_isHeld) m_holdTimer = 0;
    if (!m_isHeld || m_holdTimer >= m_holdInterval) return;
    m_holdTimer += engine::Clock::UnscaledDeltaTime();
    if (m_holdTimer < m_holdInterval) return;

    // A listener may destroy this component, so the reference is tested before a member is read
    // again.
    const engine::Ref<PressAndHoldButton> self = this;
    m_onHeldEvent_Any.Raise();
    if (!self || !m_decoratedButton) return;
    (m_decoratedButton->IsEnabled() ? m_onHeldEvent_Enabled : m_onHeldEvent_Disabled).Raise();
}
