/*
 * Lets a long or a hard press do something other than a click. A left press stores its pointer id,
 * each update measures that press, and past the threshold Activate takes the click away from it
 * and raises the event. Lifting the pointer, leaving the button or disabling the component forgets
 * the id and so ends the measuring.
 */
#include "game/ui/input/buttons/interaction.h"

#include <algorithm>

#include "engine/canvas/event_system.h"
#include "engine/time/clock.h"

namespace {

// With a threshold of 2, 0.5 gives 0.25 and 3 gives 1. A threshold of 0 is never divided by, since
// nothing above 0 is below it.
float PartOfThreshold(float reached, float threshold) {
    if (reached <= 0) return 0;
    return reached < threshold ? reached / threshold : 1;
}

}  // namespace

void ButtonInteraction::Describe(engine::TypeBuilder<ButtonInteraction>& type) {
    type.Class<engine::Component>("ButtonInteraction");
    ENGINE_FIELDS(m_activated, m_connectedButton);
    type.Member("NormalizedValue", &ButtonInteraction::NormalizedValue);
}

std::optional<engine::Touch> ButtonInteraction::GetTouchByFingerID(int fingerId) {
    const std::vector<engine::Touch>& touches = engine::Input::Touches();
    const auto found = std::ranges::find(touches, fingerId, &engine::Touch::fingerId);
    return found == touches.end() ? std::nullopt : std::optional(*found);
}

engine::PointerEvent* ButtonInteraction::ActivePress() const {
    const engine::EventSystem* const events = engine::EventSystem::Current();
    return events && m_activePointerId ? events->Pointer(*m_activePointerId) : nullptr;
}

bool ButtonInteraction::Activate() {
    engine::PointerEvent* const press = ActivePress();
    if (!IsActiveAndEnabled() || !press || !press->eligibleForClick) return false;
    if (m_connectedButton && !m_connectedButton->IsInteractable()) return false;
    // Cleared before the event is raised, so that neither a listener nor the next update can
    // activate the same press again.
    press->eligibleForClick = false;
    m_activated.Raise();
    return true;
}

void ButtonHoldInteraction::Describe(engine::TypeBuilder<ButtonHoldInteraction>& type) {
    type.Class<ButtonInteraction>("ButtonHoldInteraction");
    ENGINE_FIELDS(m_minHoldTime);
}

float ButtonHoldInteraction::NormalizedValue() const {
    const engine::PointerEvent* const press = ActivePress();
    if (!press) return 0;
    return PartOfThreshold(static_cast<float>(engine::Clock::SinceStartUnscaled() - press->clickTime), m_minHoldTime);
}

void ButtonHoldInteraction::OnUpdate() {
    // The exact comparison works because PartOfThreshold returns 1 itself from the threshold on.
    if (NormalizedValue() == 1) Activate();
}

void ButtonPressureInteraction::Describe(engine::TypeBuilder<ButtonPressureInteraction>& type) {
    type.Class<ButtonInteraction>("ButtonPressureInteraction");
    ENGINE_FIELDS(m_minPressure);
}

float ButtonPressureInteraction::NormalizedValue() const {
    return PartOfThreshold(m_activePressure, m_minPressure);
}

void ButtonPressureInteraction::OnUpdate() {
    const engine::PointerEvent* const press = ActivePress();
    const auto touch = press ? GetTouchByFingerID(press->pointerId) : std::nullopt;
    m_activePressure = touch ? touch->pressure : 0;
    // Strictly more than the minimum: at exactly 5 of 5 NormalizedValue is 1, but nothing is
    // activated yet.
    if (touch && touch->pressure > m_minPressure) Activate();
}
