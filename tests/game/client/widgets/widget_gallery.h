#pragma once

#include <gmock/gmock.h>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/reset.h"
#include "engine/canvas/rect_transform.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/core/messages/message_table.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/languages.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/screens/show_request.h"
#include "game/widgets/navigation/carousel_overlay.h"
#include "game/widgets/widget_surroundings.h"

// The widget gallery under a finger. Whatever is logged as an error is a fault.
class WidgetGalleryTest : public testing::Test, public QM::MessageTarget {
protected:
    static constexpr double c_frame = 1.0 / 60;
    static constexpr engine::Vec2 c_sky{960, 1000};  // nothing but the scroller lies there

    WidgetGalleryTest() {
        m_log = engine::SetLogSink([](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::Error) ADD_FAILURE() << line;
        });
        Begin(QM::Language::en_GB);
    }
    ~WidgetGalleryTest() override {
        engine::ResetProcess();
        engine::SetLogSink(m_log);
    }

    void Begin(QM::Language language, int width = 1920) {
        engine::ResetProcess();
        StartClientProcess();
        engine::InputSource::SetTouchSupported(true);
        UIStage::Open(language, width, 1080);
        UIStage::Show("WidgetGallery");
        Messaging::AddListener(Messages::OnScrnHideStart, this, &WidgetGalleryTest::Hear<'h'>);
        Messaging::AddListener(Messages::OnScrnHideCompl, this, &WidgetGalleryTest::Hear<'H'>);
        Messaging::AddListener(Messages::OnScrnShowStart, this, &WidgetGalleryTest::Hear<'s'>);
        Messaging::AddListener(Messages::OnScrnShowCompl, this, &WidgetGalleryTest::Hear<'S'>);
    }

    static void Frames(int count) {
        for (int i = 0; i < count; ++i) engine::Loop::RunFrame(c_frame);
    }
    static void Rest() { Frames(50); }

    // The first active object of that name, and a path from there.
    static engine::SceneObject& At(const std::string& name, const std::string& path = "") {
        engine::SceneObject* const object = engine::Scenes::FindObject(name);
        engine::SceneObject* const found = object && !path.empty() ? object->FindChild(path) : object;
        if (!found) throw engine::Error("nothing at " + name + "/" + path);
        return *found;
    }
    template <class T>
    static T& The(const std::string& name, const std::string& path = "") {
        return *engine::Ref<T>(At(name, path).GetComponent<T>());
    }
    static CarouselOverlay& Carousel() { return *CarouselPages::Get().SharedOverlay(); }
    static ScreenManager& Screens() { return *ScreenManager::Instance(); }
    static ScreenType Page(int index) { return &CarouselPages::Get().GetScreen(index)->Type(); }
    static int CurrentPage() { return CarouselPages::Get().GetIndex(&Screens().CurrentScreen()->Type()); }

    static engine::Vec2 OnScreen(const engine::SceneObject& object) {
        const engine::Vec2 middle = engine::RectTransform::Of(object)->WorldRect().Center();
        const engine::Vec3 point = UICamera::GetMainUICamera()->WorldToScreen({middle.x, middle.y, 100});
        return {point.x, point.y};
    }
    static void Finger(engine::TouchPhase phase, engine::Vec2 position) {
        engine::InputSource::Finger({.phase = phase, .position = position});
        Frames(1);
    }
    static void Drag(engine::Vec2 from, engine::Vec2 by, int frames = 6) {
        Finger(engine::TouchPhase::Began, from);
        for (int step = 1; step <= frames; ++step)
            Finger(engine::TouchPhase::Moved, from + by * (static_cast<float>(step) / frames));
        Finger(engine::TouchPhase::Ended, from + by);
    }
    static void Touch(const engine::SceneObject& object) { Drag(OnScreen(object), {}, 0); }
    static void Tap(const engine::SceneObject& object) {
        Touch(object);
        Rest();
    }
    static void Escape() {
        engine::InputSource::Press(engine::Key::Escape);
        Frames(1);
        engine::InputSource::Release(engine::Key::Escape);
        Rest();
    }
    void Open(int page) {
        Screens().Show(Page(page));
        Rest();
        Heard();
    }

    // "h2 H2 s3 S3 ": the start and the end of hiding and showing, since the last question.
    std::string Heard() { return std::exchange(m_heard, {}); }

private:
    template <char kind>
    void Hear(BaseScreen* screen) {
        m_heard += kind + std::to_string(CarouselPages::Get().GetIndex(&screen->Type())) + " ";
    }

    std::string m_heard;
    engine::LogSink m_log;
};
