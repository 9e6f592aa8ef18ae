#pragma once

#include <optional>

#include "game/ui/input/buttons/button.h"

// A second way to use a button. Once it has happened, that press is no click any more.
class ButtonInteraction : public engine::Component,
                          public engine::PointerDownHandler,
                          public engine::PointerUpHandler,
                          public engine::PointerExitHandler,
                          public engine::PressLostHandler {
public:
    using ButtonActivatedEvent = engine::Event<>;

    static void Describe(engine::TypeBuilder<ButtonInteraction>& type);
    static std::optional<engine::Touch> GetTouchByFingerID(int fingerId);

    virtual float NormalizedValue() const = 0;  // how near it is, from 0 to 1
    ButtonActivatedEvent& Activated() { return m_activated; }
    virtual bool Activate();  // once a press, and not while the connected button is switched off

    void OnPointerDown(engine::PointerEvent& event) override {
        if (event.button == engine::MouseButton::Left) m_activePointerId = event.pointerId;
    }
    void OnPointerUp(engine::PointerEvent& /*event*/) override { m_activePointerId.reset(); }
    void OnPointerExit(engine::PointerEvent& /*event*/) override { m_activePointerId.reset(); }
    void OnPressLost(engine::PointerEvent& /*event*/) override { m_activePointerId.reset(); }
    void OnDisabled() override { m_activePointerId.reset(); }

protected:
    engine::PointerEvent* ActivePress() const;  // or none

private:
    ButtonActivatedEvent m_activated;
    engine::Ref<UIButton_Base> m_connectedButton;

    std::optional<int> m_activePointerId;
};

// A long press, in real time.
class ButtonHoldInteraction : public ButtonInteraction {
public:
    static void Describe(engine::TypeBuilder<ButtonHoldInteraction>& type);
    float NormalizedValue() const override;
    void OnUpdate() override;

private:
    float m_minHoldTime = 1;
};

// A hard press, on screens that feel it.
class ButtonPressureInteraction : public ButtonInteraction {
public:
    static void Describe(engine::TypeBuilder<ButtonPressureInteraction>& type);
    float NormalizedValue() const override;
    void OnUpdate() override;

private:
    float m_minPressure = 5;
    float m_activePressure = 0;
};
