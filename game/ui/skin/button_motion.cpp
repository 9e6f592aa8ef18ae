#include "game/ui/skin/button_motion.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/input/buttons/button_new.h"

namespace {

constexpr float c_answerSeconds = 0.08f;
constexpr float c_sinkingDepth = 6;
constexpr float c_fullShine = 0.16f;

}  // namespace

void ButtonMotion::Describe(engine::TypeBuilder<ButtonMotion>& type) {
    type.Class<engine::Component>("ButtonMotion");
    ENGINE_FIELDS(m_face, m_shine, m_icon);
}

void ButtonMotion::OnCreated() {
    m_button = GetComponent<StyledButton>();
    Show(0, 0);
    // The newer family shows no look of its own accord.
    if (auto* const newer = GetComponent<UIButton_Cor_New>()) {
        newer->SetButtonVisualState(newer->Interactable() ? newer->VisualState() : ButtonVisualState_New::Inactive);
    }
}

bool ButtonMotion::IsPressed() const {
    if (const auto* const older = dynamic_cast<const UIButton_Cor*>(m_button.Get())) {
        return older->VisualState() == ButtonVisualState::Pressed;
    }
    const auto* const newer = dynamic_cast<const UIButton_Base_New*>(m_button.Get());
    return newer && newer->VisualState() == ButtonVisualState_New::Pressed;
}

void ButtonMotion::OnLateUpdate() {
    if (!m_button) return;
    if (m_icon && m_button->Label()) m_icon->SetColor(m_button->Label()->GetColor());
    const float step = engine::Clock::UnscaledDeltaTime() / c_answerSeconds;
    const auto towards = [step](float value, bool on) { return std::clamp(value + (on ? step : -step), 0.0f, 1.0f); };
    const bool isPressed = IsPressed();
    const float sunk = towards(m_sunk, isPressed);
    const float shine = towards(m_shining, m_underMouse && !isPressed && m_button->Interactable());
    if (sunk != m_sunk || shine != m_shining) Show(sunk, shine);
}

void ButtonMotion::OnDisabled() {
    m_underMouse = false;
    engine::PointerEvent press;
    if (IsPressed()) m_button->OnPressLost(press);  // whoever is hidden doesn't hear of the release
    Show(0, 0);
}

void ButtonMotion::Show(float sunk, float shine) {
    if (m_face)
        m_face->SetAnchoredPosition(m_face->AnchoredPosition() + engine::Vec2{0, (m_sunk - sunk) * c_sinkingDepth});
    if (m_shine) {
        m_shine->SetColor({1, 1, 1, shine * c_fullShine});
        m_shine->SetEnabled(shine > 0);
    }
    m_sunk = sunk;
    m_shining = shine;
}
