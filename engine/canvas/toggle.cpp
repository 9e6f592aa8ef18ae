/*
 * On and off switches, and groups in which one going on puts the others off. A click or a submit
 * ends in SetOn, which settles the group, then the checkmark, then raises the event. A toggle
 * joins its group's list when it is enabled and leaves it when disabled, so the group neither
 * counts nor switches a disabled one.
 */
#include "engine/canvas/toggle.h"

#include <algorithm>

#include "engine/canvas/graphic.h"

namespace engine {

void ToggleGroup::Describe(TypeBuilder<ToggleGroup>& type) {
    type.Class<CanvasComponent>("ToggleGroup");
    type.Field("allowSwitchOff", &ToggleGroup::m_allowSwitchOff);
}

std::vector<Toggle*> ToggleGroup::Toggles() const {
    std::vector<Toggle*> toggles;
    for (const Ref<Toggle>& toggle : m_toggles) {
        if (toggle) toggles.push_back(toggle.Get());
    }
    return toggles;
}

Toggle* ToggleGroup::FirstActive() const {
    const std::vector<Toggle*> toggles = Toggles();
    const auto active = std::ranges::find_if(toggles, &Toggle::IsOn);
    return active == toggles.end() ? nullptr : *active;
}

void ToggleGroup::SwitchedOn(Toggle& toggle) {
    // Runs over a copy, since listeners called by SetOn may join or leave the group. The new
    // toggle must already be on and listed, or AnyOn would fail and the last of the others would
    // refuse to go off.
    for (const Ref<Toggle>& other : std::vector(m_toggles)) {
        if (other && other != &toggle) other->SetOn(false);
    }
}

void Toggle::Describe(TypeBuilder<Toggle>& type) {
    type.Class<Control>("Toggle");
    type.Field("isOn", &Toggle::m_isOn);
    type.Field("group", &Toggle::m_group);
    type.Field("checkmark", &Toggle::m_checkmark);
    type.Field("onValueChanged", &Toggle::m_onValueChanged);
    type.Member("isOn", &Toggle::IsOn, &Toggle::SetOn);
}

// In a group the others are off before anyone hears of the new one, and the last one may have to stay on.
void Toggle::SetOn(bool on) {
    if (on == m_isOn) return;
    ToggleGroup* const group =
        IsActiveAndEnabled() && m_group && m_group->IsActiveAndEnabled() ? m_group.Get() : nullptr;
    m_isOn = on;
    // The state is already off here, so AnyOn asks about the others. With A on and B off,
    // switching A off finds none and puts A back on, without an event.
    if (group && !on && !group->AllowsSwitchOff() && !group->AnyOn()) {
        m_isOn = true;
        return;
    }
    if (group && on) group->SwitchedOn(*this);
    ShowCheckmark();
    m_onValueChanged.Raise(m_isOn);
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
    if (group == m_group) return;
    LeaveGroup();
    m_group = group;
    if (IsActiveAndEnabled()) JoinGroup();
}

void Toggle::JoinGroup() {
    if (!m_group) return;
    // Listed before SwitchedOn, so that the others find this one on when they go off.
    m_group->m_toggles.emplace_back(this);
    if (m_isOn) m_group->SwitchedOn(*this);
}

void Toggle::LeaveGroup() {
    if (m_group) std::erase(m_group->m_toggles, this);
}

void Toggle::ShowCheckmark() {
    if (m_checkmark) m_checkmark->SetEnabled(m_isOn);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (Takes(event)) SetOn(!m_isOn);
}

void Toggle::OnSubmit(UiEvent& /*event*/) {
    if (IsInteractable()) SetOn(!m_isOn);
}

void Toggle::OnEnabled() {
    JoinGroup();
    ShowCheckmark();
}

void Toggle::OnDisabled() {
    LeaveGroup();
}

}  // namespace engine
