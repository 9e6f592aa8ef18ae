#pragma once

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

protected:
    void OnMouseDown() override;

private:
    bool isOn = false;

    engine::Ref<engine::Animator> m_animator;  // on its object or below
};
