#pragma once

#include <optional>

#include "engine/shown/motion/animator.h"
#include "game/ui/input/buttons/button.h"

// An on/off switch that slides as soon as it is pressed. A screen shows its setting with SetValue and changes it on the
// click.
class UISlideToggle : public UIButton_Cor {
public:
    static void Describe(engine::TypeBuilder<UISlideToggle>& type);

    bool IsOn() const { return isOn; }
    void SetValue(bool value, bool immediate = false);  // only shows it, by the animator's parameter "value"

    void OnCreated() override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPressLost(engine::PointerEvent& event) override;

protected:
    void OnMouseDown() override;

private:
    bool isOn = false;
    std::optional<bool> m_shownBefore;  // the press

    engine::Ref<engine::Animator> m_animator;  // on its object or below
};
