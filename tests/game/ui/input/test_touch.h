#pragma once

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/raycaster.h"
#include "engine/device/device.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/input/pointer_input_module.h"
#include "tests/game/ui/test_widgets.h"

// A touch screen with the game's input module. What is shown lies in its middle, 100 pixels wide unless it says more.
class TouchTest : public WidgetsTest, public QM::MessageTarget {
protected:
    static constexpr engine::Vec2 c_middle{960, 540};

    TouchTest() {
        m_canvas = engine::SceneObject::New("Canvas");
        m_canvas->AddComponent<engine::RectTransform>();
        m_canvas->AddComponent<engine::Canvas>();
        m_canvas->AddComponent<engine::CanvasRaycaster>();
        engine::SceneObject& events = engine::SceneObject::New("Events");
        events.AddComponent<engine::EventSystem>();
        events.AddComponent<PointerInputModule_QM>();
        engine::InputSource::SetTouchSupported(true);
        Messaging::AddListener(Messages::OnButtonDown_NonConsumed, this, &TouchTest::HearDown);
        Messaging::AddListener(Messages::OnButtonUp_NonConsumed, this, &TouchTest::HearUp);
        Messaging::AddListener(Messages::OnButtonClicked_NonConsumed, this, &TouchTest::HearClick);
    }
    ~TouchTest() override { engine::DestroyNow(m_made.Get()); }  // while there is someone to hear of it

    void Show(const std::string& components, const std::string& children = "") {
        const std::string start =
            R"({"name": "Widget", "components": [{"class": "RectTransform"}, {"class": "Image"}, )";
        Make(start + components + R"(], "children": [)" + children + "]}", m_canvas.Get());
        Frames();
    }

    static void Finger(engine::TouchPhase phase, engine::Vec2 offset = {}, int finger = 0, float pressure = 0) {
        engine::InputSource::Finger(
            {.fingerId = finger, .phase = phase, .position = c_middle + offset, .pressure = pressure});
        Frames();
    }
    static void Press(engine::Vec2 offset = {}) { Finger(engine::TouchPhase::Began, offset); }
    static void Move(engine::Vec2 offset) { Finger(engine::TouchPhase::Moved, offset); }
    static void Release(engine::Vec2 offset = {}) { Finger(engine::TouchPhase::Ended, offset); }
    std::string Tap() {
        Press();
        Release();
        return Heard();
    }

    void Note(engine::Event<>& event, const std::string& name) {
        event.Add([this, name] { m_heard += name + " "; });
    }
    std::string Heard() { return std::exchange(m_heard, {}); }  // since the last question

    engine::Ref<engine::SceneObject> m_canvas;
    std::string m_heard;

private:
    void HearDown(const std::string& id, ButtonHandler*) { m_heard += "down:" + id + " "; }
    void HearUp(const std::string& id, ButtonHandler*) { m_heard += "up:" + id + " "; }
    void HearClick(const std::string& id, ButtonHandler*) { m_heard += "click:" + id + " "; }
};
