#pragma once

#include "engine/canvas/pointer_event.h"
#include "engine/canvas/rect_transform.h"
#include "game/audio/playback/audio_id.h"

// For what takes taps without wearing a button's skin (a card, a counter, a tab): it grows under the finger, and its
// click sounds. It grows rather than sinks, so that a finger on its edge stays on it. Content names it before the
// object's button, whose click may hide the object.
class PressFeedback : public engine::Component,
                      public engine::PointerDownHandler,
                      public engine::PointerUpHandler,
                      public engine::PressLostHandler,
                      public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<PressFeedback>& type);

    bool Sounds() const { return !m_sound.empty(); }

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& /*event*/) override { MoveTo(0); }
    void OnPressLost(engine::PointerEvent& /*event*/) override { MoveTo(0); }
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnDisabled() override;

private:
    bool IsUsable() const;
    void MoveTo(float grown);
    engine::Routine Move(float grown);
    void Show(float grown);

    engine::Ref<engine::RectTransform> m_face;  // none: the object itself
    AudioID m_sound = "UI_Click";               // empty where the button sounds by itself

    engine::RoutineHandle m_movement;
    float m_grown = 0;  // from 0 to 1
    engine::Vec3 m_restingScale, m_shownScale;
};
