/*
 * Flips the switch on the press and takes that back if the press doesn't end as a click.
 * OnMouseDown stores the shown value in m_shownBefore; OnPointerUp or OnPressLost, whichever comes
 * first, empties it, so one press is undone at most once.
 */
#include "game/ui/input/buttons/slide_toggle.h"

#include <utility>

#include "game/core/components/auto_component.h"

void UISlideToggle::Describe(engine::TypeBuilder<UISlideToggle>& type) {
    type.Class<UIButton_Cor>("UISlideToggle");
    ENGINE_FIELDS(isOn);
    type.Wire("m_animator", &UISlideToggle::m_animator, engine::SearchDirection::Down, true);
    type.Member("IsOn", &UISlideToggle::IsOn);
}

void UISlideToggle::OnCreated() {
    UIButton_Cor::OnCreated();
    QM::AutoComponent::Setup(*this);
}

void UISlideToggle::SetValue(bool value, bool /*immediate*/) {
    if (!m_animator) QM::AutoComponent::Setup(*this);
    if (m_animator) m_animator->SetBool("value", value);
}

// Let go elsewhere, it was no click.
void UISlideToggle::OnPointerUp(engine::PointerEvent& event) {
    UIButton_Cor::OnPointerUp(event);
    const std::optional<bool> before = std::exchange(m_shownBefore, std::nullopt);
    const engine::SceneObject* const under = event.current.object.Get();
    // A click needs a release without dragging, over the pressed object or something below it.
    const bool isClick = !event.dragging && under && event.pressed && under->IsBelow(*event.pressed);
    if (before && !isClick) SetValue(isOn = *before);
}

void UISlideToggle::OnPressLost(engine::PointerEvent& event) {
    UIButton_Cor::OnPressLost(event);
    if (const std::optional<bool> before = std::exchange(m_shownBefore, std::nullopt)) SetValue(isOn = *before);
}

void UISlideToggle::OnMouseDown() {
    // Taken from the animator, because SetValue changes what is shown without touching isOn.
    m_shownBefore = m_animator && m_animator->GetBool("value");
    isOn = !isOn;
    SetValue(isOn);
}
