#include "game/devtools/stand_ins/visible_accounts.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/recording/screen_broadcasting.h"
#include "game/platform/recording/screen_recording.h"
#include "game/social/presence/platforms/social_manager.h"
#include "services/adverts.h"
#include "services/notifications.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class VisibleStandIns : public DevelopersClient {};

TEST_F(VisibleStandIns, AnAdvertIsSkippedFailedOrWatchedToItsEnd) {
    using Result = services::Adverts::Result;
    GoHome();
    std::vector<Result> results;
    const auto show = [&] {
        // ASSERT_TRUE can stand here because the lambda returns nothing. On failure it leaves only
        // the lambda, and the test goes on with a result missing.
        ASSERT_TRUE(services::Adverts::Get().Show("cometTimer", "", [&](Result result) { results.push_back(result); }));
    };
    show();
    Tap("Card/First");
    show();
    Tap("Card/Second");
    show();
    // The same button ends the advert in two ways: tapped at once it gave Skipped, but after 3.1
    // seconds it reads Close and gives Finished.
    Wait(3.1);
    EXPECT_EQ(TextAt("Card/First/Label"), "Close");
    Tap("Card/First");
    EXPECT_THAT(results, testing::ElementsAre(Result::Skipped, Result::Failed, Result::Finished));
    EXPECT_TRUE(IsAtHome());
}

TEST_F(VisibleStandIns, WhoSignsInIsSoAgainAtTheNextStart) {
    changeServerSettings = [](server::HostSettings& settings) {
        settings.server.verifySocial = StandInAccount::ProvedBy;
    };
    GoHome();
    const auto isSignedIn = [] { return SocialManager::GetPlatformController(SocialPlatform::NATIVE)->IsLoggedIn(); };
    EXPECT_FALSE(isSignedIn()) << "nothing is asked at the start";
    Tap("CurrencyOverlay/Options");
    Wait(1);
    Step("options with platforms");
    // The second and third cards turn the sign-in down and the first one, tapped last, grants it.
    // A dialog need not follow each choice, hence TapIfInReach.
    for (const char* const refusal : {"Card/Second", "Card/Third", "Card/First"}) {
        Tap("LogInNative");
        Tap(refusal);
        Wait(2.5);
        TapIfInReach("DLG_General/First");
        Wait(0.5);
    }
    EXPECT_TRUE(isSignedIn());
    EXPECT_TRUE(Me().HasExternalID(SocialPlatform::NATIVE));
    Tap("LogInSocial");
    Tap("Card/First");
    Await("the social network", [] { return Me().HasExternalID(SocialPlatform::FACEBOOK); });
    Restart();
    GoHome();
    EXPECT_TRUE(isSignedIn());
    // The controller is fetched after the restart, since one from before might belong to the
    // client that is gone.
    SocialPlatformController& network = *SocialManager::GetPlatformController(SocialPlatform::FACEBOOK);
    EXPECT_TRUE(network.IsLoggedIn());
    network.LogOut();
    EXPECT_FALSE(network.IsLoggedIn());
}

TEST_F(VisibleStandIns, TheNextReminderShowsOnReturnAndLeadsToItsScreen) {
    GoHome();
    QM::Notification::Instance()->PermissionResponse(true);
    engine::Loop::ApplicationPaused(true);
    Frame();
    // The test's only reminder is cancelled again, so the toast on return has to be one that the
    // game scheduled itself.
    services::Notifications::Get().Schedule({.title = "Cancelled", .id = -7});  // it would be the first
    services::Notifications::Get().Cancel(-7);
    engine::Loop::ApplicationPaused(false);
    Wait(0.5);
    Step("reminder");
    EXPECT_NE(TextAt("Toast/Title"), "Cancelled");
    Tap("Toast/First");
    Wait(1.5);
    EXPECT_TRUE(IsUncovered());
}

TEST_F(VisibleStandIns, ARecordingIsMadeAndDiscarded) {
    GoHome();
    EnterBattle();
    Wait(1);
    using enum ScreenRecording::RecordingButtonStates;
    EXPECT_EQ(ScreenRecording::RecordingState(), Idle);
    ScreenRecording::EnableMicrophone(true);
    EXPECT_TRUE(ScreenRecording::IsMicrophoneEnabled());
    ScreenRecording::ToggleMicrophone();
    EXPECT_FALSE(ScreenRecording::IsMicrophoneEnabled());
    // The state goes from Idle through Recording to ClipAvailable, and only discarding the clip
    // leads back to Idle. A frame runs after each step before the state is read.
    ScreenRecording::StartRecording();
    Frame();
    EXPECT_EQ(ScreenRecording::RecordingState(), Recording);
    EXPECT_TRUE(Find("Recording/Films"));
    ScreenRecording::StopRecording();
    Frame();
    EXPECT_EQ(ScreenRecording::RecordingState(), ClipAvailable);
    Tap("Recording/Discard");
    Frame();
    EXPECT_EQ(ScreenRecording::RecordingState(), Idle);
    EXPECT_FALSE(Find("Recording/Film"));
    EXPECT_EQ(ScreenBroadcasting::Instance()->BroadcastingState(),
              ScreenBroadcasting::BroadcastingButtonStates::Unavailable);
}

}  // namespace
