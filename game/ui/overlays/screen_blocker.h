#pragma once

#include "engine/canvas/canvas.h"
#include "engine/canvas/pointer_event.h"
#include "engine/device/on_screen_keyboard.h"

// Swallows every tap, with a canvas over the whole screen, from when it is shown until T says that it should hide. That
// canvas lies below the blocker's own object.
template <class T>
class UIScreenBlocker : public engine::Component, public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<UIScreenBlocker>& type) {
        type.template Class<engine::Component>("UIScreenBlocker");
        ENGINE_FIELDS(m_blocker);
    }

    static engine::Ref<T> Instance() { return s_instance; }  // the one created last

    void ShowWithAutoHide() { SetVisible(true); }
    void HideNow() { SetVisible(false); }

    void OnPointerClick(engine::PointerEvent& /*event*/) override {}
    void OnCreated() override {
        s_instance = static_cast<T*>(this);
        HideNow();
    }
    void OnLateUpdate() override {
        if (m_visible && ShouldHide()) HideNow();
    }

protected:
    virtual bool ShouldHide() const = 0;

private:
    void SetVisible(bool visible) {
        m_visible = visible;
        if (m_blocker) m_blocker->sceneObject().SetActive(visible);
    }

    static inline engine::Ref<T> s_instance;

    engine::Ref<engine::Canvas> m_blocker;
    bool m_visible = false;
};

// While the on-screen keyboard is open.
class UITouchKeyboardBlocker : public UIScreenBlocker<UITouchKeyboardBlocker> {
public:
    static void Describe(engine::TypeBuilder<UITouchKeyboardBlocker>& type) {
        type.Class<UIScreenBlocker>("UITouchKeyboardBlocker");
    }

protected:
    bool ShouldHide() const override { return !engine::OnScreenKeyboard::IsAnyVisible(); }
};
