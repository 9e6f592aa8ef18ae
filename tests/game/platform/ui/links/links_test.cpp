/*
 * Follows deep links to their places and checks that the player gets control back however the
 * journey ends. Links go in either by a direct call to DeepLinks or as the message of a clicked
 * notification, for which GoHomeAndListen must have set up a provider. Journeys are completed,
 * refused for bad ids, cut off by a reload or cut off by a battle. The common measure is
 * IsInputFree: a link that blocks the input and forgets to release it would leave the game dead to
 * touch.
 */
#include <set>

#include "game/appflow/states/corvane_fsm.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/details/details_screen.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/match/flow/game_manager.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/platform/deep_links.h"
#include "game/platform/model/deeplink_tooltip_assets.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "services/install_attribution.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

// One link and what it should lead to: id is what is followed, location is what the tooltip is to
// point at and may be empty, and screen is what must be shown at the end.
struct LinkedPlace {
    const char* id;
    const char* location;
    const char* screen;
};
// The part after the slash is an argument, as the deck index in "EditDeck/1". The screen can't be
// read off the id: "Achievements" ends at QuestsScreen and "PlayerProfile" at HomeScreen.
constexpr LinkedPlace c_places[] = {
    {"Carousel/HomeScreen", "BattleButton", "HomeScreen"},
    {"Carousel/DeckScreen", "DeckCard", "DeckScreen"},
    {"EditDeck/1", "DeckSquad", "DeckScreen"},
    {"Store/dailyDeals", "", "StoreScreen"},
    {"UnitDetails/uFootman", "", "UnitDetailsScreen"},
    {"Achievements", "", "QuestsScreen"},
    {"PlayerProfile", "", "HomeScreen"},
    {"Leaderboard/guilds", "", "GlobalLeaderboardScreen"},
    {"Social", "GuildJoinHeader", "SocialScreen"},
};

class Links : public FrontEndClient {
protected:
    static void Follow(const std::string& id, const std::string& location = {}) {
        DeepLinks::Get().JumpToDeepLinkWithID(id, "STR_JOURNEY_DECK", "STR_JOURNEY_DECK_INFO", location, "deck");
    }
    // On a device with notifications: a tap on one is followed.
    void GoHomeAndListen() {
        GoHome();
        QM::Notification::Instance()->Init(std::make_unique<NotificationProvider>());
    }
    // The instance is tested first because there may be no tooltip object yet.
    static bool IsTooltipShown() { return CorvaneTooltip::Instance() && CorvaneTooltip::Instance()->IsVisible(); }
    // Both are needed: the pointer module may be free while a jump is still under way, and the
    // other way round.
    static bool IsInputFree() { return !PointerInputModule_QM::IsBlockingAllInput() && !DeepLinks::Get().IsBusy(); }
};

TEST_F(Links, LeadToTheirPlaceAndPointAtIt) {
    GoHome();
    for (const auto& [id, location, screen] : c_places) {
        Follow(id, location);
        Await(id, IsTooltipShown, 10);
        EXPECT_EQ(Shown(), screen) << id;
        // Checked while the tooltip still shows, as the touch that puts it away has to get
        // through.
        EXPECT_TRUE(IsInputFree()) << id;
        Step(std::string("link ") + screen);
        // A short touch in the corner puts the tooltip away. One left over would satisfy the next
        // round's wait before its link had led anywhere.
        Finger(engine::TouchPhase::Began, {5, 5});
        Finger(engine::TouchPhase::Ended, {5, 5});
        Wait(0.5);
        GoHome();
    }
    Follow("VictoryRewardProgressionScreen");
    // This link is awaited by its screen and not by a tooltip, so it isn't in the table.
    Await("the victory rewards", [] { return Shown() == "VictoryRewardProgressionScreen"; });
    GoHome();
    // "EditDeck/1" was followed in the loop and counts from zero. The choice must have outlasted
    // the places visited since.
    EXPECT_EQ(Me().GetEquippedDeckIndex(), 1) << "the link to the second deck chose it";
    EXPECT_TRUE(DeeplinkTooltipAssets::GetTooltipSpriteById("deck"));
    // Ids are matched exactly; a trailing space is enough to find nothing.
    EXPECT_FALSE(DeeplinkTooltipAssets::GetTooltipSpriteById("deck "));
}

TEST_F(Links, ThatNameNothingLeadNowhere) {
    GoHome();
    // Besides unknown names these are a missing section, deck indexes that are too high, not a
    // number or negative, empty arguments and a wrong case. "InviteFriends" fails here because
    // this test sets neither the invite service nor the feed that its own test below provides.
    for (const char* const id : {"", "Nowhere", "Store", "EditDeck/3", "EditDeck/x", "EditDeck/-1",
                                 "UnitDetails/hNobody", "UnitDetails/", "Carousel/", "store/deals", "InviteFriends"}) {
        Follow(id);
        // Asked right after the call, so a refused link may not block the input even for a moment.
        EXPECT_TRUE(IsInputFree()) << id;
        Wait(0.2);
        EXPECT_TRUE(IsAtHome()) << id;
    }
}

// At every quarter of a second of each way.
TEST_F(Links, ThatAreCutOffGiveTheInputBack) {
    GoHome();
    for (const auto& [id, location, screen] : c_places) {
        // Nine places by five delays make 45 reloads. At 0.0 the reload comes straight after the
        // link has been followed.
        for (const double seconds : {0.0, 0.25, 0.8, 1.1, 1.5}) {
            Follow(id, location);
            Wait(seconds);
            CorvaneFSM::Instance()->ReloadGame();
            GoHome();
            // Only asked once home is back, so a block that the old journey left behind shows up
            // here.
            EXPECT_TRUE(IsInputFree()) << id << " after " << seconds << " s";
        }
    }
}

// By a hint, and by a notification: none leaves anything behind in the battle or after it.
TEST_F(Links, ThatABattleCutsOffGiveTheInputBack) {
    GoHomeAndListen();
    // Lets the journey run for the given time, then starts a match over it. The input is checked
    // when the intro has finished, and the way back home readies the next round.
    const auto cutOff = [this](const std::string& place, double seconds) {
        Wait(seconds);
        MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                                   MatchmakingManager::MatchEntryPoint::RemotePvp);
        Await("the battle", [] { return State() == GameStates::InGame && GameManager::Instance()->IntroFinished(); });
        EXPECT_TRUE(IsInputFree()) << place << " after " << seconds << " s";
        ComeBackFromBattle();
        GoHome();
    };
    const double moments[] = {0.1, 0.5, 0.9, 1.5};  // at first, leaving home would end the search
    int battle = 0;
    for (const auto& [id, location, screen] : c_places) {
        Follow(id, location);
        // The counter runs on through both loops, so the delays keep rotating: the ninth place has
        // index 8 and gets 0.1 s, and the first notification has index 9 and gets 0.5 s.
        cutOff(id, moments[battle++ % std::size(moments)]);
    }
    namespace Reminder = QM::NotificationsPayload;
    for (const char* const link :
         {Reminder::CometScreenLink, Reminder::HomeScreenLink, Reminder::StoreScreenLink, Reminder::QuestsScreen,
          Reminder::DeckScreen, Reminder::EventsScreen, Reminder::SocialScreen, Reminder::DailyLoginRewardsScreen}) {
        Messaging::Dispatch(Messages::OnNotificationClicked, link);
        cutOff(link, moments[battle++ % std::size(moments)]);
    }
}

TEST_F(Links, AnInvitationIsPinnedWhileTheTooltipSpeaksOfIt) {
    struct Service : services::InstallAttribution {
        bool HasInviteLinks() const override { return true; }
    } service;
    // A component, so that an engine::Ref can point to it, and a feed that merely remembers which
    // entry is pinned.
    struct Feed : engine::Component, PinnableFeed {
        static void Describe(engine::TypeBuilder<Feed>& type) { type.Class<Component>("TestFeed"); }
        void SetFixedEntry(const std::string& entryId) override { pinned = entryId; }
        void ReleaseFixedEntry() override { pinned.clear(); }
        std::string pinned;
    };
    GoHome();
    services::InstallAttribution::Set(&service);
    // The type is made known to the engine before the component is added.
    engine::TypeRegistry::Add<Feed>();
    Feed& feed = engine::SceneObject::New("Feed").AddComponent<Feed>();
    DeepLinks::Get().SetActivityFeed(engine::Ref<PinnableFeed>(&feed));
    Follow("InviteFriends");
    Await("the tooltip", IsTooltipShown, 10);
    EXPECT_EQ(feed.pinned, "InvitePlayers");
    Finger(engine::TouchPhase::Began, {5, 5});
    Finger(engine::TouchPhase::Ended, {5, 5});
    Wait(0.5);
    // The touch that closes the tooltip must also release the entry.
    EXPECT_EQ(feed.pinned, "");
    // With no texts there is no tooltip, and so nothing whose closing could release the entry. It
    // must therefore not stay pinned.
    DeepLinks::Get().JumpToDeepLinkWithID("InviteFriends", "", "", "", "");
    Wait(2);
    EXPECT_EQ(feed.pinned, "") << "nothing speaks of it";
    EXPECT_TRUE(IsInputFree());
}

// Gives the guild fixture a name of its own, so that its test is listed with the links.
struct GuildLinks : GuildLife {};

TEST_F(GuildLinks, LeadToTheGuildsComet) {
    EnterAsFounder();
    Join("foxes");
    DeepLinks::Get().JumpToDeepLinkWithID("Social", "STR_GUILD_TAB_COMET", "STR_TOOLTIP_GUILD_DESC",
                                          "GuildChestTabButton", "");
    // Spelled out again because IsTooltipShown belongs to Links, from which this fixture doesn't
    // derive.
    Await("the tooltip", [] { return CorvaneTooltip::Instance() && CorvaneTooltip::Instance()->IsVisible(); });
    EXPECT_EQ(Shown(), "SocialScreen");
    EXPECT_FALSE(DeepLinks::Get().IsBusy());
    Step("link guild comet");
}

// What comes from outside, by a notification: with no query and with a broken one.
TEST_F(Links, FromOutsideOpenEveryScreenAndEscapeLeadsHome) {
    GoHomeAndListen();
    std::vector<std::string> screens;
    // Taken from the manifest, so a new screen is covered without touching this test.
    for (const auto& mapping : ScreenManager::Instance()->Manifest()->GetAllMappings())
        screens.push_back(mapping.SceneAsset().ScreenTypeName());
    // An empty manifest would let the loops below pass without checking anything.
    ASSERT_GT(screens.size(), 10u);
    std::set<std::string> opened;
    for (const std::string& screen : screens) {
        // The broken query holds an encoded null, an invalid escape, empty values, a negative row,
        // a parameter without a name and an event that doesn't exist.
        for (const char* const query : {"", "?unitId=%00%zz&section=&row=-9&=&eventId=none&sortMode=7"}) {
            const std::string link = "corvane://goto/" + screen + query;
            Messaging::Dispatch(Messages::OnNotificationClicked, link);
            Wait(3);
            // Notes whatever came up, since not each link has to open its own screen. The last
            // check of the test relies on this.
            opened.insert(Shown());
            EXPECT_FALSE(PointerInputModule_QM::IsBlockingAllInput())
                << link << ": " << PointerInputModule_QM::BlockedBy();
            // Four presses at most, so a screen that ignores Escape fails the check below instead
            // of hanging the test.
            for (int press = 0; press < 4 && Shown() != "HomeScreen"; ++press) PressEscape();
            EXPECT_EQ(Shown(), "HomeScreen") << link;
            GoHome();
        }
    }

    // While this object lives the tutorial counts as unfinished, and the same kind of link must
    // leave the player at home.
    const UnfinishedTutorial learner;
    Messaging::Dispatch(Messages::OnNotificationClicked, "corvane://goto/OptionsMenuScreen");
    Wait(3);
    EXPECT_EQ(Shown(), "HomeScreen");
    // Staying at home proves something only if this screen did open by its link earlier.
    EXPECT_TRUE(opened.contains("OptionsMenuScreen")) << "no link was followed";
}

}  // namespace
