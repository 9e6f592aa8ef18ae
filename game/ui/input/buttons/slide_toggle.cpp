#include "game/ui/input/buttons/slide_toggle.h"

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

void UISlideToggle::OnMouseDown() {
    isOn = !isOn;
    SetValue(isOn);
}
