#include "engine/canvas/button.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/input/buttons/interaction.h"
#include "game/ui/input/buttons/press_and_hold.h"
#include "game/ui/input/buttons/slide_toggle.h"
#include "tests/game/ui/input/test_touch.h"

namespace {

class ButtonsTest : public TouchTest {
protected:
    UIButton_Cor& PlayButton(const std::string& beside = "", const std::string& fields = "") {
        Show(R"({"class": "UIButton_Cor", "m_actAsButtonHandler": true, "m_buttonID": "Play", )" + fields + "}, " +
                 beside,
             R"({"name": "Label", "components": [{"class": "RectTransform"}, {"class": "UIText"}]})");
        return The<UIButton_Cor>();
    }
};

TEST_F(ButtonsTest, ARefusedButtonRunsItsOwnEventsAndSendsNothing) {
    Write("clicks.json", R"({"asset": "UIButtonAudioType", "AudioID_Enabled": "Click", "AudioID_Disabled": "Dud"})");
    UIButton_Cor& button = PlayButton("", R"("m_buttonAudioType": "clicks")");
    Note(button.onClick_Any(), "any");
    Note(button.onClick_Enabled(), "enabled");
    Note(button.onClick_Disabled(), "disabled");

    ButtonHandler::SetAllowedButtonIDs({"Shop"});
    EXPECT_EQ(Tap(), "any enabled ");
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Click"));
    Messaging::Dispatch("OnInterruptFTUE");
    EXPECT_EQ(Tap(), "down:Play up:Play any enabled click:Play ");
    button.SetInteractable(false);
    EXPECT_EQ(Tap(), "any disabled ");
    EXPECT_THAT(SoundsAskedFor(), testing::Contains("Dud"));
}

TEST_F(ButtonsTest, RestrictionsDecideInTheirOrder) {
    auto& handler = *PlayButton().GetComponent<ButtonHandler>();
    const auto sends = [&](const std::string& id = "") { return handler.MaybeBroadcastEvent("OnButtonClicked", id); };
    ButtonHandler::SetAllowedButtonIDs({"", "Play"});
    EXPECT_THAT(ButtonHandler::AllowedButtonIDs(), testing::ElementsAre("Play"));
    EXPECT_TRUE(sends());
    EXPECT_FALSE(sends("Quit"));
    ButtonHandler::SetAllowedButtonObjectNames({"Widget"});
    EXPECT_THAT(ButtonHandler::AllowedButtonIDs(), testing::IsEmpty());
    EXPECT_THAT(ButtonHandler::AllowedButtonObjectNames(), testing::ElementsAre("Widget"));
    EXPECT_TRUE(sends("Quit"));
    ButtonHandler::SetAllowedButtonObjectNames({"Other"});
    EXPECT_FALSE(sends());
    ButtonHandler::SetAllowedButtonIDs({""});
    EXPECT_TRUE(sends());
    ButtonHandler::DisallowAllButtons();
    ButtonHandler::SetAllowedButtonIDs({"Play"});
    EXPECT_FALSE(sends());
    handler.NeverDisable = true;
    EXPECT_TRUE(sends());
}

TEST_F(ButtonsTest, ContentSendsEachMessageUnderTheOwnOrAnotherId) {
    struct Hover : QM::MessageTarget {
        void OnEnter(const std::string& id, ButtonHandler*) { heard += "enter:" + id + " "; }
        void OnExit(const std::string& id, ButtonHandler*) { heard += "exit:" + id + " "; }
        std::string heard;
    } hover;
    Messaging::AddListener(Messages::OnButtonEnter_NonConsumed, &hover, &Hover::OnEnter);
    Messaging::AddListener(Messages::OnButtonExit_NonConsumed, &hover, &Hover::OnExit);
    Show(R"({"class": "ButtonHandler", "m_buttonID": "Own"}, {"class": "Button", "onClick": [
        {"target": "./", "operation": "PointerEnter"}, {"target": "./", "operation": "PointerDown"},
        {"target": "./", "operation": "PointerUp", "argument": "Other"}, {"target": "./", "operation": "Clicked"},
        {"target": "./", "operation": "PointerExit", "argument": "Other"}]})");
    The<engine::Button>().OnClick().Raise();
    EXPECT_EQ(Heard(), "down:Own up:Other click:Own ");
    EXPECT_EQ(hover.heard, "enter:Own exit:Other ");
}

TEST_F(ButtonsTest, AConsumerThatDestroysTheButtonDoesNotSilenceTheListeners) {
    struct Dialog : QM::MessageTarget {
        bool OnButtonClicked(const std::string&, ButtonHandler* handler) {
            engine::DestroyNow(&handler->sceneObject());
            return true;
        }
    } dialog;
    PlayButton();
    Messaging::AddConsumer(Messages::OnButtonClicked, &dialog, &Dialog::OnButtonClicked);
    EXPECT_EQ(Tap(), "down:Play up:Play click:Play ");
    EXPECT_FALSE(m_made);
}

TEST_F(ButtonsTest, OnlyAPrefixAndANumberAreAnIndex) {
    const std::pair<const char*, std::optional<int>> cases[] = {{"slot3", 3},  {"slot-2", -2}, {"slot", {}},
                                                                {"slotA", {}}, {"card3", {}},  {"slot99999999999", {}}};
    for (const auto& [name, expected] : cases) {
        int index = 7;
        EXPECT_EQ(ButtonHandler::TryParseButtonNameIntoIndex(name, "slot", index), expected.has_value()) << name;
        EXPECT_EQ(index, expected.value_or(0)) << name;
    }
}

TEST_F(ButtonsTest, TheOlderLookFollowsThePressAndHidesTransparentLayers) {
    Write("resources/Buttons/UIButtonStyle_Secondary.json", R"({"asset": "UIButtonStyle_Cor",
        "m_pressedAppearance": {"m_defaultTint": [1, 0, 0], "m_audioOnClick": "Thud"},
        "m_inactiveAppearance": {"m_defaultTint": [0, 0, 0, 0], "m_textOpacity": 0.5}})");
    UIButton_Cor& button = PlayButton("", R"("m_backgroundImage": "./", "m_labelTextObject": "./Label")");
    button.SetVisualStyleFromString("secondary");
    EXPECT_EQ(button.VisualStyleName(), "UIButtonStyle_Secondary");
    Press();
    EXPECT_EQ(button.image()->GetColor(), (engine::Color{1, 0, 0, 1}));
    EXPECT_THAT(SoundsAskedFor(), testing::IsEmpty());
    button.PlayAudio();
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Thud"));
    button.onUp_Enabled().Add([&] { button.SetInteractable(false); });
    Release();
    EXPECT_FALSE(button.image()->Enabled());
    EXPECT_EQ(button.Label()->GetColor().a, 0.5f);
}

TEST_F(ButtonsTest, ATextThatTheFontLacksGivesWayToItsFallback) {
    UIButton_Cor& button = PlayButton("", R"("m_labelTextObject": "./Label")");
    button.Label()->SetFont(engine::FontAsset::Default());
    button.SetTextManual("$4", "USD 4");
    EXPECT_EQ(button.Label()->Text(), "$4");
    button.SetTextManual("\U000F0000 4", "XXX 4");
    EXPECT_EQ(button.Label()->Text(), "XXX 4");
    button.SetTextFormatted("\U000F0000 {0}", 4);
    EXPECT_EQ(button.Label()->Text(), "\U000F0000 4");
}

TEST_F(ButtonsTest, TheNewerLookHasAScaleATextColourAScanlineAndASoundForEachState) {
    Write("text.json", R"({"asset": "UITextStyle", "m_styleColors": [{"m_col": [0, 1, 0]}]})");
    Write(
        "style.json",
        R"({"asset": "UIButtonStyle_Cor_New", "m_UIButtonTextStyle": {"m_textStyle": "text", "m_inactiveColorIndex": 0},
        "m_defaultAppearance": {"m_audioOnClick": "Down", "m_showScanline": true},
        "m_pressedAppearance": {"m_audioOnClick": "Up", "m_buttonScale": 0.5},
        "m_inactiveAppearance": {"m_audioOnClick": "Dud"}})");
    Show(
        R"({"class": "UIButton_Cor_New", "m_buttonVisualStyle": "style", "m_backgroundRect": "./", "m_backgroundImage": "./",
             "m_labelText": "./Label", "m_scanlineController": "./Label:UITag"})",
        R"({"name": "Label", "components": [{"class": "RectTransform"}, {"class": "UIText"}, {"class": "UITag"}]})");
    auto& button = The<UIButton_Cor_New>();
    const auto& scanline = *m_made->FindChild("Label")->Components().back();
    button.SetInteractable(false);
    Tap();
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Dud"));
    EXPECT_FALSE(scanline.Enabled());
    button.SetStyle(dynamic_cast<UIButtonStyle_Cor_New*>(engine::Content::Load("style")));
    EXPECT_TRUE(scanline.Enabled());
    EXPECT_EQ(button.Label()->GetColor(), (engine::Color{0, 1, 0, 1}));

    button.SetInteractable(true);
    Press();
    EXPECT_EQ(button.transform().LocalScale().x, 0.5f);
    EXPECT_THAT(SoundsAskedFor(), testing::UnorderedElementsAre("Dud", "Down"));
    Release();
    EXPECT_THAT(SoundsAskedFor(), testing::Contains("Up"));

    button.SetTextFormattedWithFallback("\U000F0000 {0}", "XXX {0}", 4);
    EXPECT_EQ(button.Label()->Text(), "XXX 4");
}

TEST_F(ButtonsTest, ASlideToggleFlipsOnThePress) {
    Show(R"({"class": "UISlideToggle"})");
    Press();
    The<UISlideToggle>().SetValue(false);
    EXPECT_TRUE(The<UISlideToggle>().IsOn());
    Release();
    Tap();
    EXPECT_FALSE(The<UISlideToggle>().IsOn());
    Press();
    Release({500, 0});
    EXPECT_FALSE(The<UISlideToggle>().IsOn()) << "let go elsewhere, it was no click";
}

TEST_F(ButtonsTest, AHoldHappensOnceAndTakesTheClickAway) {
    UIButton_Cor& button = PlayButton(R"({"class": "ButtonHoldInteraction", "m_connectedButton": "./"},
                                         {"class": "PressAndHoldButton", "m_holdInterval": 1.5})");
    Note(The<ButtonInteraction>().Activated(), "long");
    Note(The<PressAndHoldButton>().onHeld_Enabled(), "held");
    Note(The<PressAndHoldButton>().onHeld_Disabled(), "refused");
    Press();
    Frames(4);
    EXPECT_EQ(The<ButtonInteraction>().NormalizedValue(), 0.5f);
    Frames(20);
    Release();
    EXPECT_EQ(Heard(), "down:Play long held up:Play ");
    EXPECT_EQ(The<PressAndHoldButton>().HoldProgress(), 0);

    button.SetInteractable(false);
    Press();
    Frames(20);
    EXPECT_EQ(Heard(), "refused ");
}

TEST_F(ButtonsTest, ATapInASlowFrameIsNoHold) {
    PlayButton(R"({"class": "ButtonHoldInteraction", "m_minHoldTime": 0.3})");
    Note(The<ButtonInteraction>().Activated(), "long");
    engine::InputSource::Finger({.phase = engine::TouchPhase::Began, .position = c_middle});
    Frames(1, 0.4);
    Release();
    EXPECT_EQ(Heard(), "down:Play up:Play click:Play ");
}

TEST_F(ButtonsTest, AHoldDoesNotOutlastTheApplicationsAbsence) {
    PlayButton(R"({"class": "PressAndHoldButton", "m_holdInterval": 1})");
    Note(The<PressAndHoldButton>().onHeld_Any(), "held");
    Press();
    engine::Loop::ApplicationPaused(true);
    EXPECT_TRUE(The<PressAndHoldButton>().CurrentlyHeld());
    engine::Loop::ApplicationPaused(false);
    Frames(20);
    EXPECT_EQ(Heard(), "down:Play ");
}

TEST_F(ButtonsTest, AHardPressMustExceedTheThreshold) {
    PlayButton(R"({"class": "ButtonPressureInteraction"})");
    Note(The<ButtonInteraction>().Activated(), "hard");
    Finger(engine::TouchPhase::Began, {}, 0, 5);
    EXPECT_EQ(Heard(), "down:Play ");
    Finger(engine::TouchPhase::Moved, {}, 0, 6);
    Finger(engine::TouchPhase::Moved, {}, 0, 7);
    Release();
    EXPECT_EQ(Heard(), "hard up:Play ");
}

TEST_F(ButtonsTest, HiddenWhilePressedItComesBackWithItsUsualLook) {
    UIButton_Cor& button = PlayButton(R"({"class": "ButtonMotion"})");
    Press();
    EXPECT_EQ(button.VisualState(), ButtonVisualState::Pressed);
    button.sceneObject().SetActive(false);
    Release();
    button.sceneObject().SetActive(true);
    EXPECT_EQ(button.VisualState(), ButtonVisualState::Default);
}

TEST_F(ButtonsTest, AReleaseDuringABlockEndsHoldsAndLookAndSendsNothing) {
    UIButton_Cor& button =
        PlayButton(R"({"class": "ButtonHoldInteraction"}, {"class": "PressAndHoldButton", "m_holdInterval": 1},
                      {"class": "PressFeedback"})");
    Note(The<ButtonInteraction>().Activated(), "long");
    Note(The<PressAndHoldButton>().onHeld_Any(), "held");
    Note(button.onUp_Any(), "up");
    Press();
    {
        const InputBlock block("a screen changes");
        Frames();
        EXPECT_EQ(button.VisualState(), ButtonVisualState::Pressed);
        EXPECT_GT(button.transform().LocalScale().x, 1);
        Release();
        EXPECT_EQ(button.VisualState(), ButtonVisualState::Default);
    }
    Frames(20);
    EXPECT_EQ(button.transform().LocalScale().x, 1);
    EXPECT_EQ(Heard(), "down:Play ");
}

}  // namespace
