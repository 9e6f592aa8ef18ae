#include "engine/canvas/pointer_event.h"
#include "engine/canvas/text_input.h"
#include "engine/window/clipboard.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"
#include "game/frontend/account/actions.h"
#include "game/frontend/account/credits_screen.h"
#include "game/frontend/account/options_screen.h"
#include "game/frontend/whats_new/whats_new_manager.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/model/player_manager.h"
#include "game/social/presence/presence.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/skin/label_faults.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/address_opener.h"
#include "tests/game/client/account/account_fixture.h"
#include "tests/game/client/online/test_platform.h"

namespace {

using engine::StoredSettings;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Options : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        PerformanceManager::StartForDrawing();
        OpenAnew();
    }
    void OpenAnew() {
        if (ScreenManager::Instance()) engine::DestroyNow(&ScreenManager::Instance()->sceneObject());
        engine::SceneObject& screens = Make("ui/canvas");
        for (const char* screen : {"frontend/account/options", "frontend/account/credits"}) {
            Make(screen, &screens).SetActive(false);
        }
        screens.AddComponent<ScreenManager>().Show<OptionsMenuScreen>();
        RunFor(1);
    }
};

TEST_F(Options, EachSwitchActsAtOnceAndIsStored) {
    const struct {
        const char* row;
        const char* key;
        int afterOneClick;
    } cases[] = {{"Music", "MusicEnabled", 0},
                 {"Sounds", "SFXEnabled", 0},
                 {"AbilityCamera", "GeneralAbilityCamerasEnabled", 1},
                 {"BatterySaver", "Graphics.BatterySaver", 1}};
    Click("Graphics", "Lower");  // the highest level has something to save
    for (const auto& [row, key, afterOneClick] : cases) {
        for (const int expected : {afterOneClick, 1 - afterOneClick}) {
            Click(row, "Switch");
            EXPECT_EQ(StoredSettings::GetInt(key, -1), expected) << row;
            EXPECT_FLOAT_EQ(At(row, "Switch/On").GetComponent<engine::CanvasGroup>()->Alpha(), expected) << row;
            EXPECT_THAT(LabelFaults(), IsEmpty());
        }
    }
}

TEST_F(Options, WhatCodeWritesFitsInEveryLanguage) {
    for (const QM::Language language : {QM::Language::de_DE, QM::Language::ja_JP, QM::Language::ru_RU}) {
        QM::Languages::SetCurrentLanguage(language);
        OpenAnew();
        for (int level = 0; level < 6; ++level) {
            OptionsMenuScreen& screen = *engine::Scenes::FindFirst<OptionsMenuScreen>();
            screen.Trigger_IncGraphicsQuality();
            screen.Trigger_ToggleBatterySaver();
            screen.Trigger_ToggleGeneralAbilityCamera();
            Frame();
            EXPECT_THAT(LabelFaults(), IsEmpty());
        }
    }
}

TEST_F(Options, TheGraphicsLevelGoesRound) {
    Click("Graphics", "Lower");
    EXPECT_EQ(StoredSettings::GetInt("Graphics.Quality"), 4);
    EXPECT_EQ(TextAt("Quality"), QM::Text::Get("STR_GRAPHICS_QUALITY_ULTRA"));
    Click("Graphics", "Higher");
    EXPECT_EQ(TextAt("Quality"), QM::Text::Get("STR_GRAPHICS_QUALITY_DEFAULT"));
}

TEST_F(Options, TheFieldEndsUpWithTheNameThatTheServerHas) {
    const struct {
        std::string typed;
        bool isSent;
        const char* name;
    } cases[] = {{"  Ada 2 ", true, "Ada 2"},
                 {"Ярослав星", true, "Ярослав星"},
                 {"", false, "Ярослав星"},
                 {"   ", false, "Ярослав星"},
                 {"Anne-Marie", false, "Ярослав星"},
                 {"<b>Ada", false, "Ярослав星"},
                 {"Al", true, "Ярослав星"},                         // too short for the server
                 {std::string(32, 'a'), true, "aaaaaaaaaaaaaaa"}};  // the field takes no more than it
    EXPECT_THAT(TextAt("NameHint"), testing::StartsWith("3 to 15 "));
    engine::TextInput& field = *At("Account", "Name").GetComponent<engine::TextInput>();
    for (const auto& [typed, isSent, name] : cases) {
        const std::size_t before = Levers().RequestsSeen().size();
        Click("Account", "Name");
        field.SetText("");
        Type(typed);
        Confirm();
        EXPECT_EQ(Levers().RequestsSeen().size() > before, isSent) << typed;
        EXPECT_EQ(field.Text(), name) << typed;
        EXPECT_EQ(PlayerManager::Player().DisplayName(), name) << typed;
    }
}

TEST_F(Options, TheIdIsCopiedAndGoingBackResetsItsLook) {
    const engine::Color before = At("PlayerID").GetComponent<UIText>()->GetColor();
    Click("Copy");
    EXPECT_EQ(engine::Clipboard::Text(), "PID: " + Session().UserId());
    EXPECT_TRUE(IsShown("Copied"));
    Click("Back");
    EXPECT_FALSE(IsShown("Copied"));
    EXPECT_EQ(At("PlayerID").GetComponent<UIText>()->GetColor(), before);
}

TEST_F(Options, OnlyAPlatformAccountLogsOutAndOnlyAfterYes) {
    Click("LogOutNative");
    EXPECT_FALSE(HasDialog());

    TestPlatform platform;
    platform.Connect();
    RunFor(1);
    Click("LogOutNative");
    AnswerDialog("button0");
    EXPECT_THAT(reloads, IsEmpty());
    Click("LogOutNative");
    AnswerDialog("button1");
    EXPECT_THAT(reloads, ElementsAre("settings_logout"));
    EXPECT_FALSE(GSRequestsHandler::HasGameServerAuthToken());
}

TEST_F(Options, TwoPlatformsShareOneButton) {
    struct Network : services::SocialNetwork {
        bool IsInitialised() const override { return true; }
        bool IsLoggedIn() const override { return true; }
    } network;
    TestPlatform gamesService;
    EXPECT_FALSE(IsShown("LogOutBoth"));
    gamesService.Connect();
    services::SocialNetwork::Set(&network);
    SocialManager::Register(engine::SceneObject::New("Network").AddComponent<SocialPlatformController_FB>());
    RunFor(0.2);
    EXPECT_TRUE(IsShown("LogOutBoth"));
    EXPECT_FALSE(IsShown("LogOutNative") || IsShown("LogOutSocial"));
}

TEST_F(Options, ThePlayersFeedIsAskedForOnlyWhileSignedIn) {
    auto& actions = dynamic_cast<UIActions&>(*engine::Content::Load("frontend/account/actions"));
    actions.ShowPlayerFeed();
    EXPECT_TRUE(HasDialog());
    Messaging::Dispatch(Messages::OnReloadGame);  // it has no panel yet
    Session().LogOut();
    Frame();
    actions.ShowPlayerFeed();
    EXPECT_FALSE(HasDialog());
}

TEST_F(Options, GoingBackClosesThePromoCodePanelFirst) {
    ScreenManager::Instance()->Show<CreditsScreen>();
    ScreenManager::Instance()->Show<OptionsMenuScreen>();
    RunFor(3);
    OptionsMenuScreen& screen = *engine::Scenes::FindFirst<OptionsMenuScreen>();
    UIPanel& panel = Make("ui/panel", &screen.sceneObject()).AddComponent<UIPanel>();
    ASSERT_TRUE(screen.Type().FindMember("m_promoCodePanel")->write(screen, engine::ToValue(engine::Ref(&panel))));
    screen.RequestShowPromoCodePanel();
    for (const char* shown : {"OptionsMenuScreen", "CreditsScreen"}) {
        screen.GoBack();
        RunFor(1);
        EXPECT_FALSE(panel.sceneObject().IsActive());
        EXPECT_EQ(ScreenManager::Instance()->CurrentScreen()->Name(), shown);
    }
}

TEST_F(Options, WhatIsNewIsOfferedOnlyUntilItWasRead) {
    EXPECT_FALSE(IsShown("WhatsNew"));
    WhatsNewManager::EnableDisplayNewFeatures();
    OpenAnew();
    Click("WhatsNew");
    EXPECT_TRUE(ShownDialog<DialogDefinition_WhatsNew>());
    while (HasDialog()) Click("Continue");
    EXPECT_FALSE(IsShown("WhatsNew"));
}

TEST_F(Options, HelpThatDidNotHelpLeadsToAMail) {
    for (const char* answer : {"button1", "button0"}) {
        EXPECT_THAT(services::AddressOpener::Opened(), IsEmpty());
        Click("Help");
        Click("Done");
        AnswerDialog(answer);
    }
    EXPECT_THAT(
        services::AddressOpener::Opened(),
        ElementsAre(testing::AllOf(testing::StartsWith("mailto:support%40corvane.example?subject=Corvane"
                                                       "&body=%0A%0A%0AVersion%3A" +
                                                       QM::Settings::Instance().ReleaseVersion + "%20-%20SubVersions"),
                                   HasSubstr("Bundles%20Built%3A%20Unknown%0APID%3A" + Session().UserId()))));
}

TEST_F(Options, LinksLeadOutside) {
    for (const char* link : {"Rate", "GameSite", "Chat", "MakerSite"}) Click(link);
    EXPECT_THAT(services::AddressOpener::Opened(),
                ElementsAre("https://corvane.example/download", "https://corvane.example/",
                            "https://chat.example/corvane", "https://quillmoss.example/"));
}

TEST_F(Options, TheCreditsRollRestAfterADragAndBeginAgain) {
    Click("About", "Credits");
    EXPECT_TRUE(MatchInviteLocks::AnyIsHeld());
    EXPECT_THAT(TextAt("Lines"), testing::Not(testing::AnyOf(HasSubstr("STR_"), HasSubstr(QM::Text::c_missing))));
    engine::RectTransform& roll = *engine::RectTransform::Of(At("Roll"));
    const float start = -roll.ParentRect()->GetRect().height;
    const auto risesWithin = [&](double seconds) {
        const float before = roll.AnchoredPosition().y;
        RunFor(seconds);
        return roll.AnchoredPosition().y - before;
    };
    EXPECT_NEAR(roll.AnchoredPosition().y, start + 40, 40);
    EXPECT_NEAR(risesWithin(1), 80, 4);

    MoveMouseTo(At("View"));
    engine::InputSource::Press(engine::MouseButton::Left);
    Frame();
    for (int step = 1; step <= 10; ++step) MoveMouseTo(At("View"), {0, 20.0f * static_cast<float>(step)});
    EXPECT_NEAR(risesWithin(2), 0, 0.1);
    engine::InputSource::Release(engine::MouseButton::Left);
    EXPECT_GT(risesWithin(1), 20);

    roll.SetAnchoredPosition({0, start - 300});
    engine::PointerEvent wheel;
    At("View").GetComponent<ScrollByHandEvent>()->OnScroll(wheel);
    RunFor(0.3);
    EXPECT_NEAR(roll.AnchoredPosition().y, start - 20, 0.1);
    EXPECT_GT(risesWithin(0.5), 10);

    roll.SetAnchoredPosition({0, roll.GetRect().height});
    Frame();
    EXPECT_NEAR(roll.AnchoredPosition().y, start, 1);
}

TEST_F(Options, IdsInTheCreditsBecomeTheirTexts) {
    EXPECT_EQ(CreditsScreen::WithLocalisedIds("STR_YES or STR_NO, STR_ <b>STR_OK"), "Yes or No, STR_ <b>OK");
}

TEST_F(Options, ActionsWithoutAButtonLeadWhereTheyShould) {
    auto& actions = dynamic_cast<UIActions&>(*engine::Content::Load("frontend/account/actions"));
    actions.Trigger_OpenPartnerWebsite();
    actions.Trigger_OpenRetailWebsite();
    actions.Trigger_OpenRetailPromoItemWebsite();
    EXPECT_THAT(services::AddressOpener::Opened(),
                ElementsAre("https://partner.example/", "https://shop.example/", "https://shop.example/corvane"));

    actions.ShowEventsDebugDialog();
    EXPECT_EQ(UIDialogManager::Instance()->PeekDialog()->DialogObjectName(), "DLG_EventsDebug");
    UIDialogManager::Instance()->PeekDialog()->CloseNow();

    Click("Terms");
    const auto terms =
        std::dynamic_pointer_cast<DialogInstance_GDPRWebView>(UIDialogManager::Instance()->CurrentDialog());
    ASSERT_TRUE(terms);
    EXPECT_EQ(terms->Definition()->Url, "legal/terms-of-service.html");
}

TEST_F(Options, TheCreditsFollowAChangeOfLanguageWhenTold) {
    Click("About", "Credits");
    const std::string english = TextAt("Lines");
    QM::Languages::SetCurrentLanguage(QM::Language::de_DE);
    engine::Scenes::FindFirst<CreditsScreen>()->ForceRefreshCreditsText();
    EXPECT_NE(TextAt("Lines"), english);
}

}  // namespace
