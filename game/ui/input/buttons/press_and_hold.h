#pragma once

#include "game/ui/input/buttons/button.h"

// Lets the older button beside it be held to confirm: tells once when a press has lasted long enough, in real time.
class PressAndHoldButton : public engine::Component, public engine::PressLostHandler {
public:
    static void Describe(engine::TypeBuilder<PressAndHoldButton>& type);

    bool CurrentlyHeld() const { return m_isHeld; }
    float HoldInterval() const { return m_holdInterval; }  // with 0 it never tells
    float HoldProgress() const;
    UIButton_Base* DecoratedButton() const { return m_decoratedButton.Get(); }

    engine::Event<>& onHeld_Any() { return m_onHeldEvent_Any; }
    engine::Event<>& onHeld_Enabled() { return m_onHeldEvent_Enabled; }
    engine::Event<>& onHeld_Disabled() { return m_onHeldEvent_Disabled; }

    void OnStarted() override;
    void OnUpdate() override;
    void OnPressLost(engine::PointerEvent& /*event*/) override { m_isHeld = false; }
    void OnApplicationPaused(bool paused) override { m_isHeld = m_isHeld && paused; }
    void OnDisabled() override { m_isHeld = false; }
    void OnDestroyed() override;

private:
    float m_holdInterval = 0;
    engine::Event<> m_onHeldEvent_Any;
    engine::Event<> m_onHeldEvent_Enabled;
    engine::Event<> m_onHeldEvent_Disabled;

    float m_holdTimer = 0;
    bool m_isHeld = false;
    engine::Ref<UIButton_Base> m_decoratedButton;
    engine::Event<>::Token m_downListener = 0;
    engine::Event<>::Token m_upListener = 0;
};
