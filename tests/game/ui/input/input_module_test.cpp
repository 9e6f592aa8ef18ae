#include "engine/canvas/canvas_group.h"
#include "engine/canvas/dispatch.h"
#include "engine/canvas/paged_view.h"
#include "engine/canvas/tap_series.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/forward_events.h"
#include "game/ui/input/toggle_group.h"
#include "game/ui/text/tag.h"
#include "tests/game/ui/input/test_touch.h"

namespace {

using Module = PointerInputModule_QM;

class DragWitness : public engine::Component,
                    public engine::DragHandler,
                    public engine::EndDragHandler,
                    public engine::DropHandler {
public:
    static void Describe(engine::TypeBuilder<DragWitness>& type) { type.Class<engine::Component>("DragWitness"); }
    void OnDrag(engine::PointerEvent&) override { heard += "drag "; }
    void OnEndDrag(engine::PointerEvent&) override { heard += "end "; }
    void OnDrop(engine::PointerEvent&) override { heard += "drop "; }
    std::string heard;
};

class NoticeWitness : public engine::Component,
                      public engine::SelectHandler,
                      public engine::MoveHandler,
                      public engine::SubmitHandler,
                      public engine::DeselectHandler,
                      public engine::PressLostHandler {
public:
    static void Describe(engine::TypeBuilder<NoticeWitness>& type) { type.Class<engine::Component>("NoticeWitness"); }
    void OnSelect(engine::UiEvent&) override { heard += "select "; }
    void OnMove(engine::MoveEvent&) override { heard += "move "; }
    void OnSubmit(engine::UiEvent&) override { heard += "submit "; }
    void OnDeselect(engine::UiEvent&) override { heard += "deselect "; }
    void OnPressLost(engine::PointerEvent&) override { heard += "lost "; }
    std::string heard;
};

class InputModuleTest : public TouchTest {
protected:
    static constexpr const char* c_button =
        R"({"class": "UIButton_Cor", "m_actAsButtonHandler": true, "m_buttonID": "A"})";
    static constexpr const char* c_wholeTap = "down:A up:A click:A ";

    // From the button to beside it.
    std::string DragAndHear() {
        Press();
        Move({30, 0});
        Release({30, 0});
        Heard();
        return std::exchange(m_canvas->GetComponent<DragWitness>()->heard, {});
    }
};

TEST_F(InputModuleTest, ABlockLastsUntilEachHolderHasLetGoOrIsGone) {
    Show(c_button);
    const int loading = 0;
    auto& chest = engine::SceneObject::New("Chest").AddComponent<UITag>();
    Module::SetBlockAllInput(true, &loading);
    Module::SetBlockAllInput(true, &loading);
    Module::SetBlockAllInput(true, &chest);
    Module::SetBlockInputForDebugConsole(false, &chest);
    Module::SetBlockAllInput(false, &loading);
    EXPECT_EQ(Tap(), "");
    EXPECT_EQ(Module::BlockedBy(), "UITag on Chest");
    engine::DestroyNow(&chest);
    EXPECT_EQ(Tap(), c_wholeTap);

    Module::SetBlockInputForDebugConsole(true, &loading);
    Module::RestrictInputToTag("Lesson");
    ButtonHandler::DisallowAllButtons();
    Messaging::Dispatch("OnReloadGame");
    EXPECT_FALSE(Module::IsInputRestricted());
    EXPECT_EQ(Tap(), c_wholeTap);
}

TEST_F(InputModuleTest, ALessonLetsPressesAndDragsThroughBelowItsTagAlone) {
    Show(c_button);
    m_canvas->AddComponent<DragWitness>();
    auto& tag = m_canvas->AddComponent<UITag>();
    Module::RestrictInputToTag("Lesson");
    EXPECT_EQ(Tap(), "");
    EXPECT_EQ(DragAndHear(), "");
    tag.SetTagName("Lesson");
    EXPECT_EQ(Tap(), c_wholeTap);
    EXPECT_EQ(DragAndHear(), "drag drop end ");

    tag.SetTagName("Other");
    Messaging::Dispatch("OnInterruptFTUE");
    Module::RestrictInputToTag("");
    Module::RestrictInputToTag("Lesson");
    EXPECT_EQ(Tap(), c_wholeTap);
    Module::RemoveTagFromInputRestrictions("");
    EXPECT_EQ(Tap(), "");
}

TEST_F(InputModuleTest, ADialogTakesPressesUnlessItHoldsWhatALessonPointsAt) {
    Show(c_button);
    Module::RestrictInputToTag("Lesson");
    EXPECT_EQ(Tap(), "");
    m_canvas->AddComponent<UIDialog>();
    EXPECT_EQ(Tap(), c_wholeTap);
    auto& taught = engine::SceneObject::New("Taught", m_canvas.Get()).AddComponent<UITag>();
    taught.SetTagName("Lesson");
    EXPECT_EQ(Tap(), "");
}

TEST_F(InputModuleTest, WhileOnlyDragsAreAllowedNothingIsClicked) {
    Show(c_button);
    m_canvas->AddComponent<DragWitness>();
    const InputBlock block("the pages move", InputBlock::Kind::AllExceptDrag);
    EXPECT_EQ(Tap(), "down:A up:A ");
    EXPECT_EQ(DragAndHear(), "drag drop end ");
}

TEST_F(InputModuleTest, NeitherWhatIsFadedOutNorASecondFingerPresses) {
    Show(std::string(R"({"class": "CanvasGroup"}, )") + c_button);
    auto& outer = m_canvas->AddComponent<engine::CanvasGroup>();
    outer.SetAlpha(0);
    EXPECT_EQ(Tap(), "");
    outer.SetAlpha(0.01f);
    EXPECT_EQ(Tap(), c_wholeTap);
    Finger(engine::TouchPhase::Began, {}, 1);
    Finger(engine::TouchPhase::Ended, {}, 1);
    EXPECT_EQ(Heard(), "");
}

// A price, over which a notice comes as soon as it is tapped.
class QuickTaps : public InputModuleTest {
protected:
    static std::string Button(const std::string& name) {
        return R"({"name": ")" + name + R"(", "components": [{"class": "RectTransform"}, {"class": "Image"},
                   {"class": "UIButton_Cor", "m_actAsButtonHandler": true, "m_buttonID": ")" +
               name + R"("}]})";
    }
    static std::string Whole(const std::string& name) {
        return "down:" + name + " up:" + name + " click:" + name + " ";
    }
    std::string TapAt(float x) {
        Press({x, 0});
        Release({x, 0});
        return Heard();
    }
};

TEST_F(QuickTaps, OnOneSpotAreMeantForWhatTheFirstOfThemHit) {
    const struct {
        const char* what;
        float x;
        int framesBetween;  // an eighth of a second each, beside the two of the tap
        bool isCovered, isClicked;
    } cases[] = {{"near, soon, the same", 10, 0, false, true},
                 {"near, soon, another", 10, 0, true, false},
                 {"near, late, another", 10, 2, true, true},
                 {"far, soon, another", 30, 0, true, true}};
    for (const auto& second : cases) {
        SCOPED_TRACE(second.what);
        Show("", Button("Price") + "," + Button("Notice"));
        engine::SceneObject& notice = *m_made->FindChild("Notice");
        notice.SetActive(false);
        EXPECT_EQ(TapAt(-20), Whole("Price"));
        notice.SetActive(second.isCovered);
        Frames(second.framesBetween);
        const std::string hit = second.isCovered ? "Notice" : "Price";
        EXPECT_EQ(TapAt(second.x), second.isClicked ? Whole(hit) : "down:" + hit + " up:" + hit + " ");
        engine::DestroyNow(m_made.Get());
        Frames(5);
    }
}

TEST_F(QuickTaps, AreHeardAgainAfterTwoSecondsAlsoWithoutAPause) {
    Show("", Button("Price") + "," + Button("Notice"));
    m_made->FindChild("Notice")->SetActive(false);
    Tap();
    m_made->FindChild("Notice")->SetActive(true);
    int unheard = 0;
    while (Tap() != Whole("Notice") && unheard < 20) ++unheard;
    EXPECT_EQ(unheard, 7) << "four a second";
}

TEST_F(QuickTaps, AreAsQuickAsTheyWereMadeHoweverLateASlowFrameTellsOfThem) {
    Show("", Button("Price") + "," + Button("Notice"));
    m_made->FindChild("Notice")->SetActive(false);
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended, engine::TouchPhase::Began}) {
        engine::InputSource::Finger({.phase = phase, .position = c_middle});
    }
    const auto slowFrame = [] { engine::Loop::RunFrame(0.3); };
    slowFrame();
    slowFrame();
    EXPECT_EQ(Heard(), Whole("Price"));
    m_made->FindChild("Notice")->SetActive(true);
    engine::TapMoment opened;
    opened.Note();
    slowFrame();
    EXPECT_TRUE(opened.IsStillTapped());
    Release();
    EXPECT_EQ(Heard(), "down:Notice up:Notice ");
}

TEST_F(QuickTaps, AreMeantForWhatWasShownHoweverLongAFrameTakes) {
    Show("", Button("Price") + "," + Button("Notice"));
    m_made->FindChild("Notice")->SetActive(false);
    const auto finger = [](engine::TouchPhase phase) {
        engine::InputSource::Finger({.phase = phase, .position = c_middle});
    };
    const auto verySlowFrame = [] { engine::Loop::RunFrame(0.6); };
    finger(engine::TouchPhase::Began);
    finger(engine::TouchPhase::Ended);
    verySlowFrame();
    finger(engine::TouchPhase::Began);
    verySlowFrame();
    EXPECT_EQ(Heard(), Whole("Price"));
    m_made->FindChild("Notice")->SetActive(true);
    verySlowFrame();
    Release();
    EXPECT_EQ(Heard(), "down:Notice up:Notice ");
}

TEST_F(QuickTaps, AreOneSeriesThoughSlowFramesForgetSomeOfThem) {
    Show("", Button("Price") + "," + Button("Notice"));
    engine::SceneObject& notice = *m_made->FindChild("Notice");
    notice.SetActive(false);
    for (int frame = 0; frame < 7; ++frame) {
        for (int tap = 0; tap < 4; ++tap) {
            for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
                engine::InputSource::Finger({.phase = phase, .position = c_middle});
            }
        }
        engine::Loop::RunFrame(0.28);
        notice.SetActive(m_heard.find("click") != std::string::npos);
    }
    EXPECT_EQ(Heard(), Whole("Price") + "down:Notice up:Notice down:Notice up:Notice down:Notice ");
}

TEST_F(QuickTaps, ThatWereMadeBeforeABlockEndedCountForNothingAfterIt) {
    Show("", Button("Price"));
    for (int tap = 0; tap < 3; ++tap) {
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
            engine::InputSource::Finger({.phase = phase, .position = c_middle});
        }
    }
    Frames(2);
    EXPECT_EQ(Heard(), Whole("Price"));
    {
        const InputBlock block("the purchase runs");
        Frames(1);
    }
    Frames(3);
    EXPECT_EQ(Heard(), "down:Price up:Price ");
}

TEST_F(QuickTaps, DontBeginWithADrag) {
    for (const bool isTappedBefore : {false, true}) {
        Show("", Button("Price") + "," + Button("Notice"));
        m_canvas->AddComponent<DragWitness>();
        m_made->FindChild("Notice")->SetActive(false);
        if (isTappedBefore) Tap();
        DragAndHear();
        m_made->FindChild("Notice")->SetActive(true);
        EXPECT_EQ(Tap(), isTappedBefore ? "down:Notice up:Notice " : Whole("Notice"));
        engine::DestroyNow(m_made.Get());
        Frames(5);
    }
}

TEST_F(QuickTaps, CountWhileInputIsBlocked) {
    Show("", Button("Price") + "," + Button("Notice"));
    m_made->FindChild("Notice")->SetActive(false);
    Tap();
    {
        const InputBlock block("the purchase runs");
        for (int i = 0; i < 3; ++i) EXPECT_EQ(Tap(), "");
    }
    m_made->FindChild("Notice")->SetActive(true);
    EXPECT_EQ(Tap(), "down:Notice up:Notice ");
}

TEST_F(QuickTaps, GoOnToTheSameButtonOfTheNextRowButToNoOther) {
    const auto row = [](const std::string& button) {
        return R"({"name": "Row", "components": [{"class": "RectTransform"}], "children": [)" + Button(button) + "]}";
    };
    Show(R"({"class": "ScrollView"})", row("Decline") + "," + row("Claim") + "," + row("Claim"));
    const auto closeUp = [this] {
        engine::DestroyNow(&m_made->Child(m_made->ChildCount() - 1));
    };  // the last is on top
    EXPECT_EQ(Tap(), Whole("Claim"));
    closeUp();
    EXPECT_EQ(Tap(), Whole("Claim"));
    closeUp();
    EXPECT_EQ(Tap(), "down:Decline up:Decline ");
}

TEST_F(InputModuleTest, AMouseLetGoDuringABlockDragsNothingAfterwards) {
    using engine::InputSource;
    Show(R"({"class": "PagedView"})");
    const std::string& heard = m_made->AddComponent<DragWitness>().heard;
    InputSource::SetMousePresent(true);
    InputSource::MoveMouse(c_middle);
    InputSource::Press(engine::MouseButton::Left);
    Frames();
    InputSource::MoveMouse(c_middle + engine::Vec2{30, 0});
    Frames();
    EXPECT_TRUE(The<engine::PagedView>().IsPointerDown());
    {
        const InputBlock block("a screen changes");
        InputSource::Release(engine::MouseButton::Left);
        Frames();
    }
    InputSource::MoveMouse(c_middle);
    Frames(2);
    EXPECT_EQ(heard, "drag end ");
    EXPECT_FALSE(The<engine::PagedView>().IsPointerDown());
}

TEST_F(InputModuleTest, TheDragThresholdGrowsWithTheDensityOfTheScreen) {
    engine::Device::Current().dpi = 392;  // 24.5 pixels
    Frames();
    EXPECT_EQ(engine::EventSystem::Current()->PixelDragThreshold(), 24);
}

TEST_F(InputModuleTest, AForwarderReachesItsTargetButNotThatOnesParents) {
    Show(c_button, R"({"name": "Area", "components": [{"class": "RectTransform"}, {"class": "Image"},
                                                      {"class": "ForwardUIEvents", "m_target": "./Other"}]},
                      {"name": "Other"})");
    EXPECT_EQ(Tap(), "");
    The<ForwardUIEvents>("Area").SetTarget(m_made);
    EXPECT_EQ(Tap(), c_wholeTap);
}

TEST_F(InputModuleTest, AForwarderPassesKeysAndLostPressesOnToo) {
    Show(R"({"class": "ForwardUIEvents", "m_target": "./Other"})", R"({"name": "Other"})");
    const std::string& heard = m_made->FindChild("Other")->AddComponent<NoticeWitness>().heard;
    engine::UiEvent notice;
    engine::MoveEvent step;
    engine::PointerEvent press;
    engine::Execute<engine::SelectHandler>(*m_made, notice);
    engine::Execute<engine::MoveHandler>(*m_made, step);
    engine::Execute<engine::SubmitHandler>(*m_made, notice);
    engine::Execute<engine::DeselectHandler>(*m_made, notice);
    engine::Execute<engine::PressLostHandler>(*m_made, press);
    EXPECT_EQ(heard, "select move submit deselect lost ");
}

TEST_F(InputModuleTest, AToggleGroupNamesEachNewChoiceOnce) {
    Show(R"({"class": "BetterToggleGroup"})",
         R"({"name": "A", "components": [{"class": "RectTransform"}, {"class": "Toggle", "group": "./", "isOn": true}]},
            {"name": "Line"},
            {"name": "B", "components": [{"class": "RectTransform"}, {"class": "Toggle", "group": "./"}]})");
    The<BetterToggleGroup>().OnChange().Add([this](engine::Toggle* toggle) { m_heard += toggle->Name(); });
    The<engine::Toggle>("B").SetOn(true);
    The<engine::Toggle>("A").SetOn(true);
    EXPECT_EQ(Heard(), "BA");
}

}  // namespace
