#include "engine/canvas/event_system.h"
#include "game/ui/input/drag_receiver.h"
#include "game/ui/input/draggable.h"
#include "game/ui/input/input_field.h"
#include "game/ui/overlays/screen_blocker.h"
#include "tests/game/ui/input/test_touch.h"

namespace {

class DraggedCard : public UIDraggable {
public:
    static void Describe(engine::TypeBuilder<DraggedCard>& type) { type.Class<UIDraggable>("DraggedCard"); }
    std::string heard;
    std::function<void(UIDragReceiver&)> onDrop = [](UIDragReceiver&) {};

private:
    void End() override { heard += "end "; }
    void RespondToDrop(UIDragReceiver& receiver) override {
        heard += receiver.Name() + " ";
        onDrop(receiver);
    }
};

class DragAndDropTest : public TouchTest {
protected:
    // The slots lie 200 and 260 to the right of the card, which is grabbed near its corner.
    DragAndDropTest() {
        engine::TypeRegistry::Add<DraggedCard>();
        Write("drag.json",
              R"({"asset": "UIDragAudioType", "AudioID_DragBegin": "Lift", "AudioID_DragCancel": "Back"})");
        Show("", R"({"name": "Card", "components": [{"class": "RectTransform"}, {"class": "CanvasGroup"},
                                                    {"class": "DraggedCard", "m_dragAudioType": "drag"}]},
            {"name": "Near", "components": [{"class": "RectTransform", "anchoredPosition": [200, 0]}, {"class": "UIDragReceiver"}]},
            {"name": "Far", "components": [{"class": "RectTransform", "anchoredPosition": [260, 0]}, {"class": "UIDragReceiver"}]})");
        Press({40, 40});
        Card().ActivateAndBeginDrag();
    }
    DraggedCard& Card() const { return The<DraggedCard>("Card"); }
    void DropAt(float x) {
        Move({x + 40, 40});
        Frames();
        Release({x + 40, 40});
    }
};

TEST_F(DragAndDropTest, ACardThatOnlyTouchesASlotGoesBackAFrameLater) {
    EXPECT_FALSE(The<engine::CanvasGroup>("Card").BlocksRaycasts());
    DropAt(100);
    EXPECT_EQ(Card().transform().LocalPosition(), (engine::Vec3{100, 0, 0}));
    EXPECT_EQ(Card().heard, "");
    Frames(2);
    EXPECT_EQ(Card().heard, "end ");
    EXPECT_TRUE(The<engine::CanvasGroup>("Card").BlocksRaycasts());
    EXPECT_THAT(SoundsAskedFor(), testing::UnorderedElementsAre("Lift", "Back"));
}

TEST_F(DragAndDropTest, ACardIsLetGoByItsOwnFingerWhileAnotherOneRestsOnTheScreen) {
    Finger(engine::TouchPhase::Began, {-300, 0}, 1);
    DropAt(200);
    EXPECT_EQ(Card().heard, "Near ");
    Frames();
    EXPECT_EQ(Card().transform().LocalPosition(), (engine::Vec3{200, 0, 0}));
}

TEST_F(DragAndDropTest, TheNearestSlotGetsTheDropAndAnAcceptedOneHasNoEnd) {
    Card().onDrop = [this](UIDragReceiver&) { Card().CancelDrag(); };
    DropAt(240);
    EXPECT_EQ(Card().heard, "Far ");
    Frames(2);
    EXPECT_EQ(Card().heard, "Far ");
    EXPECT_EQ(UIDraggable::GetCurrentDraggable(), nullptr);
}

TEST_F(DragAndDropTest, ACardFallsWhereItIsLetGoHoweverFarASlowFrameTakesIt) {
    Card().onDrop = [this](UIDragReceiver&) { Card().CancelDrag(); };
    Move({200 + 40, 40});
    Frames();
    Release({300 + 40, 40});
    EXPECT_EQ(Card().heard, "Far ");
}

TEST_F(DragAndDropTest, ASlotThatItsDropHidesGetsItOnce) {
    Card().onDrop = [](UIDragReceiver& slot) { slot.sceneObject().SetActive(false); };
    DropAt(200);
    Frames();
    EXPECT_EQ(Card().heard, "Near end ");
}

class InputFieldTest : public TouchTest {
protected:
    InputFieldEventWrapper& NameField(const std::string& fields) {
        Show(R"({"class": "InputFieldEx", )" + fields + R"(}, {"class": "InputFieldEventWrapper"})");
        auto& wrapper = The<InputFieldEventWrapper>();
        wrapper.OnSubmit().Add([this](const std::string& text) { m_heard += text + " "; });
        Note(wrapper.OnCancel(), "cancel");
        return wrapper;
    }
};

TEST_F(InputFieldTest, TheOnScreenKeyboardShowsWhatTheFieldAccepts) {
    using Keyboard = engine::OnScreenKeyboard;
    Keyboard::SetSupported(true);
    InputFieldEventWrapper& wrapper = NameField(R"("characterLimit": 4, "contentType": "Password")");
    engine::SceneObject& cover = engine::SceneObject::New("Cover");
    cover.AddComponent<engine::RectTransform>();
    auto& blocker = engine::SceneObject::New().AddComponent<UITouchKeyboardBlocker>();
    blocker.Type().FindMember("m_blocker")->write(blocker, engine::ToValue(&cover.AddComponent<engine::Canvas>()));
    blocker.HideNow();
    Tap();
    EXPECT_TRUE(cover.IsActive());
    const auto keyboard = Keyboard::Shown();
    ASSERT_TRUE(keyboard);
    EXPECT_TRUE(keyboard->Options().secure);
    wrapper.BeginEditing();
    keyboard->SetText("Dragon");
    Frames();
    EXPECT_EQ(keyboard->Text(), "Drag");
    keyboard->Close(Keyboard::Status::Done);
    Frames(2);
    wrapper.BeginEditing();
    wrapper.Keyboard()->Close(Keyboard::Status::LostFocus);
    Frames(2);
    EXPECT_EQ(Heard(), "Drag cancel ");

    wrapper.BeginEditing();
    m_made->SetActive(false);
    EXPECT_FALSE(Keyboard::IsAnyVisible());
}

TEST_F(InputFieldTest, WhileTheKeyboardIsOpenATapReachesNothingBelow) {
    Show(R"({"class": "UIButton_Cor", "m_actAsButtonHandler": true, "m_buttonID": "Play"})");
    const engine::Ref<engine::SceneObject> button = m_made;
    Make(R"({"components": [{"class": "UITouchKeyboardBlocker", "m_blocker": "*/Cover"}], "children": [
        {"name": "Cover", "place": "fill",
         "components": [{"class": "Canvas", "sortingOrder": 9}, {"class": "CanvasRaycaster"}, {"class": "Image"}]}]})");
    engine::OnScreenKeyboard::SetSupported(true);
    const auto keyboard = engine::OnScreenKeyboard::Open("");
    UITouchKeyboardBlocker::Instance()->ShowWithAutoHide();
    Frames();
    EXPECT_EQ(Tap(), "");
    keyboard->Close(engine::OnScreenKeyboard::Status::Done);
    Frames(4);  // or the tap would still be meant for the keyboard
    EXPECT_EQ(Tap(), "down:Play up:Play click:Play ");
    engine::DestroyNow(button.Get());
}

TEST_F(InputFieldTest, WithoutOneTheFieldIsTypedIntoAfterAClickButNotASelection) {
    InputFieldEventWrapper& wrapper = NameField("");
    engine::EventSystem::Current()->SetSelected(m_made.Get());
    EXPECT_FALSE(wrapper.InputField()->IsEditing());
    Tap();
    engine::InputSource::Type("Ada");
    engine::InputSource::Press(engine::Key::Enter);
    Frames(2);
    EXPECT_EQ(Heard(), "Ada ");
    wrapper.BeginEditing();
    EXPECT_TRUE(wrapper.InputField()->IsEditing());
}

}  // namespace
