#include "engine/canvas/toggle.h"

#include "engine/canvas/graphic.h"

namespace engine {

void ToggleGroup::Describe(TypeBuilder<ToggleGroup>& type) {
    type.Class<CanvasComponent>("ToggleGroup");
    type.Field("allowSwitchOff", &ToggleGroup::m_allowSwitchOff);
}

std::vector<Toggle*> ToggleGroup::Toggles() const {
    return {};
}

Toggle* ToggleGroup::FirstActive() const {
    return nullptr;
}

void ToggleGroup::SwitchedOn(Toggle& /*toggle*/) {}

void Toggle::Describe(TypeBuilder<Toggle>& type) {
    type.Class<Control>("Toggle");
    type.Field("isOn", &Toggle::m_isOn);
    type.Field("group", &Toggle::m_group);
    type.Field("checkmark", &Toggle::m_checkmark);
    type.Field("onValueChanged", &Toggle::m_onValueChanged);
}

void Toggle::SetOn(bool on) {
    m_isOn = on;
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
    m_group = group;
}

void Toggle::OnPointerClick(PointerEvent& /*event*/) {}
void Toggle::OnSubmit(UiEvent& /*event*/) {}
void Toggle::OnEnabled() {}
void Toggle::OnDisabled() {}

}  // namespace engine
