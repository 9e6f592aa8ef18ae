/*
 * Tests the developers' menu, its dialogs and its requests against a running client. The fixture
 * opens the menu from home, and the tests then press buttons or call the screen's methods and wait
 * for the account, the text on screen or the recorded requests to change. Where a particular reply
 * is needed, it is queued before the action that asks for it. The unit filter is tested alone,
 * without a client.
 */
#include "engine/device/data_folder.h"
#include "engine/shown/pictures/picture.h"
#include "game/devtools/console/console_commands.h"
#include "game/devtools/menu/debug_events.h"
#include "game/devtools/menu/dev_menu_screen.h"
#include "game/devtools/menu/test_dialogs.h"
#include "game/devtools/requests/account_requests.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/platform/model/notifications/notification.h"
#include "game/social/model/boards/tournament_helper.h"
#include "services/backend/traffic.h"
#include "services/games_service.h"
#include "tests/game/devtools/developers_client.h"

namespace {

TEST(UnitFilterForDevelopers, GoesRoundItsCategoriesAndValues) {
    UnitFilter filter;
    EXPECT_TRUE(filter.ForRequest().IsEmpty());
    EXPECT_EQ(filter.SubcategoryName(), "-");
    filter.CycleCategory();
    EXPECT_EQ(filter.CategoryName() + " " + filter.SubcategoryName(), "Rarity Common");
    // There are four rarities, so four steps lead from Common back to Common.
    for (int i = 0; i < 4; ++i) filter.CycleSubcategory();
    EXPECT_EQ(filter.SubcategoryName(), "Common") << "after the last";
    filter.CycleCategory();
    EXPECT_EQ(filter.SubcategoryName(), "T1");
    // The second category has six values, and as many steps return to T1.
    for (int i = 0; i < 6; ++i) filter.CycleSubcategory();
    EXPECT_EQ(filter.SubcategoryName(), "T1");
    filter.CycleCategory();
    EXPECT_EQ(filter.SubcategoryName(), "General");
    // The fourth step closes the round of categories: all, rarity, the one with T1, the one with
    // General, and all again.
    filter.CycleCategory();
    EXPECT_TRUE(filter.IsAll());
}

class DevMenu : public DevelopersClient {
protected:
    // Goes home first, so it can be called from whatever screen a test has reached. The last wait
    // lets the menu settle before it is used.
    void Open() {
        GoHome();
        Tap("Wrench");
        Await("the menu", [] { return ScreenName() == "DevMenuScreen"; });
        Wait(1);
    }
    static DevMenuScreen& Menu() { return The<DevMenuScreen>(); }
    // Collects the attributes of the recorded requests with this key, in the order in which they
    // were recorded. An empty result means that none has been seen yet, which lets the tests wait
    // on it.
    std::vector<services::Json> Sent(const std::string& key) {  // their attributes
        std::vector<services::Json> sent;
        for (const auto& request : Levers().RequestsSeen()) {
            if (request.key == key) sent.push_back(request.attributes);
        }
        return sent;
    }
};

TEST_F(DevMenu, ChangesTheAccountAndTheNextMatch) {
    Open();
    Step("menu");
    const auto gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    // The odd capitals show that the currency's name is matched without regard to case.
    Menu().AwardCurrency("SOFTcurrency");
    Await("the gold", [&] { return Me().GetCurrencyCount(CurrencyType::softCurrency) == gold + 2000; });
    // A name that fits no currency must do no harm: the test simply goes on.
    Menu().AwardCurrency("nothing");
    const auto footman = [] { return Me().GetUnitOrDefault("uFootman"); };
    const int level = footman().level;
    // A fresh filter leaves nothing out, so the copies go to all units. They must have arrived
    // before the levels are raised below, since upgrades use them up.
    GachaManager::Dev_AwardUnits(UnitFilter().ForRequest(), 100);
    Await("copies of each card", [&] { return footman().levelProgress >= 100; });
    ConsoleCommands::Run("maxOutCardLevel uFootman");
    // More than one level must be gained, and no further upgrade may be left open.
    Await("all its levels", [&] { return footman().level > level + 1 && !footman().LevelUpgradeAvailable(); });
    Menu().AwardRankPointsAlmostToNextTier();
    Await("5 short of the next realm", [] {
        const std::string totals = TextAt("DevMenuScreen/Totals");
        // Reads the number after the first space and the one after the last. A text such as "Rank
        // 95 / 100" would give 95 and 100, a difference of 5.
        const int current = std::stoi(totals.substr(totals.find(' ')));
        return std::stoi(totals.substr(totals.rfind(' '))) - current == 5;
    });

    // Five named opponents come first, and the sixth step reaches the choice that is left to the
    // server.
    for (const char* const shown : {"novice", "recruit", "soldier", "standard", "veteran", "<ASSIGNED BY SERVER>"}) {
        Menu().CycleAIDefinition();
        EXPECT_EQ(TextAt("AIDefinition/State"), shown);
    }
    // One press more than the value expected, which stays at 3.
    for (int i = 0; i < 4; ++i) Menu().InstantBotMatchResult_AddVp();
    EXPECT_EQ(TextAt("Points/Value"), "3");
    // Noted before the match result is asked for, as the answer changes it.
    const int victoryPoints = Me().VictoryRewardsSlots().front().progress;
    Menu().InstantBotMatchResult(0);
    Await("the result", [] { return TextAt("DevMenuScreen/Outcome") == "Won"; });
    Await("its victory points", [&] { return Me().VictoryRewardsSlots().front().progress > victoryPoints; });
}

// By whatever way they lead away, the menu can be opened again, and no error is left in the log.
TEST_F(DevMenu, EachButtonWorks) {
    // These must be named before the buttons that log them are pressed. The second is the text
    // with which libstdc++ reports an index out of range in vector::at.
    Tolerate("Test exception from dev menu");
    Tolerate("vector::_M_range_check");
    Tolerate("Test crash");
    Open();
    // Just enough to enter the loop; the true number is read from the menu in each round.
    std::size_t count = 1;
    for (std::size_t index = 0; index < count; ++index) {
        while (TapIfInReach("Card/First")) Wait(0.5);  // an advert, a link to share
        if (ScreenName() != "DevMenuScreen") Open();
        // Looked up anew each time, because the previous button may have led away and the menu
        // been opened again, which would leave older pointers stale. The index carries the
        // progress across such changes.
        const auto buttons = Menu().sceneObject().GetComponentsBelow<UIButton_Cor>();
        count = buttons.size();
        UIButton_Cor& button = *buttons.at(index);
        SCOPED_TRACE(button.sceneObject().Parent()->Name() + "/" + button.Name());
        if (!button.Interactable()) continue;
        const bool coversHome = button.Name() == "Performance";  // until it is pressed again
        engine::PointerEvent click;
        // Called directly, so that a button scrolled out of sight is pressed as well.
        button.OnPointerClick(click);
        Wait(0.5);
        if (coversHome) button.OnPointerClick(click);
        DsyncTestManager::Instance()->EndTest();  // it would go on by itself
    }
    // Guards against a loop that ends early because the menu came up with few buttons.
    EXPECT_GT(count, 60u);
    // One of the buttons pressed above has left this picture behind; it must exist and be readable
    // as a picture.
    const auto picture = engine::ReadFile(engine::DataFolder::Path() / "cache" / "UserInviteImage.jpg");
    EXPECT_TRUE(picture && engine::Picture::Decode(*picture)) << "it goes with an invitation";
}

TEST_F(DevMenu, ShowsEvents) {
    Start();
    // Done before the menu is opened, so that there are events to list.
    GoToTheBusiestDay();
    Open();
    QM::Notification::Instance()->PermissionResponse(true);  // or it is asked for as an event is entered
    engine::PointerEvent click;
    At("DevMenuScreen/Events").GetComponent<UIButton_Cor>()->OnPointerClick(click);  // it may lie out of sight
    Await("the events", [] { return Find("DLG_EventsDebug/Lists"); });
    Wait(1);
    The<DebugUITimedEventInstance>().UI_RequestEnroll();
    Await("an entry", [] { return engine::Scenes::FindFirst<UITimedEventParticipation>(); });
    Step("events");
    EXPECT_THAT(TextAt("EntryRows/Ladder"), testing::MatchesRegex("Wins: 0/[0-9]+ . Losses: 0/[0-9]+"));
    // Queued before the claim, so that the claim meets this empty but valid reply whatever the
    // player has won.
    Levers().AnswerNextWith("Events_ClaimReward", "{}");
    The<UITimedEventParticipation>().UI_RequestClaimLadderRewards();
    Await("the claim", [&] { return !Sent("Events_ClaimReward").empty(); });
    // The entry's row starts with the same id that the claim carried, so the claim was made for
    // the event on show.
    EXPECT_THAT(TextAt("EntryRows/Id"),
                testing::StartsWith(Sent("Events_ClaimReward").front()["eventInstanceId"].AsString()));
    The<UITimedEventParticipation>().UI_RequestFinalize();
    Await("its end", [] { return TextAt("EntryRows/Status").ends_with("Finalized: True"); });
    // Forgetting empties the list, and the refresh must then fetch the events again.
    Tap("DLG_EventsDebug/Forget");
    Tap("DLG_EventsDebug/Refresh");
    Await("the events again", [] { return engine::Scenes::FindFirst<DebugUITimedEventInstance>(); });
    Tap("DLG_EventsDebug/Close");
    Wait(1);
    EXPECT_EQ(Dialog(), "") << "and nothing behind it is blocked";
}

TEST_F(DevMenu, HasDialogsForServersCometsAndPacks) {
    GoHome();
    DialogDefinition_ServerList().EnqueueNow();
    Await("the servers", [] { return Find("DLG_ServerList/Servers/Name"); });
    Wait(1);
    EXPECT_EQ(TextAt("DLG_ServerList/Info"), "Plays on Public");
    // Replaces the list with a single entry, so the tap below can hit no other server.
    The<UIDialog_ServerList>().ShowServers({{"Mine", "", ""}});
    Tap("DLG_ServerList/Servers");
    EXPECT_EQ(TextAt("DLG_ServerList/Info"), "Mine");
    Step("servers");
    Tap("DLG_ServerList/Close");

    DialogDefinition_GuildsTest().EnqueueNow();
    Tap("DLG_GuildsTest/TenWins");
    // A single tap must send ten separate requests.
    Await("the guild's wins", [&] { return Sent("DEV_ContributeToGuildChest").size() == 10; });
    Tap("DLG_GuildsTest/Close");

    ConsoleCommands::Run("gachaTestTool");
    Await("the comets", [] { return FindInReach("DLG_DEV_GachaTester/Claim"); });
    // Steps through the kinds until one has a sequence for battle wins, since the first claim
    // needs such a kind.
    auto& kinds = The<QM::DEV_GachaTestDropdown>();
    while (!kinds.GetSelection().battleWinSequence) kinds.Next();
    Tap("DLG_DEV_GachaTester/Claim");
    EXPECT_EQ(TextAt("DLG_DEV_GachaTester/Log"), "Asked for 1");
    while (kinds.GetSelection().text != "MatchWinGold") Tap("DLG_DEV_GachaTester/Kind");
    EXPECT_THAT(TextAt("DLG_DEV_GachaTester/Log"), testing::HasSubstr(" rare"));
    Tap("DLG_DEV_GachaTester/Count");
    Step("comets");
    Tap("DLG_DEV_GachaTester/Close");
    Await("its end", [] { return Dialog().empty(); });

    // The code is unknown on purpose, so the dialog must show the reason for the refusal.
    ConsoleCommands::Run("promoClaim NOSUCHCODE");
    Await("the reason", [] { return DialogText().find("## CODE_NOT_RECOGNIZED ##") != std::string::npos; });
    // The dialog is completed and gone before the next command, or it would stand in the way of
    // the packs.
    UIDialogManager::Instance()->CompleteCurrentDialog("button0");
    Await("its end", [] { return Dialog().empty(); });
    // Must come before the next command, so that packs of all tiers may be shown.
    ConsoleCommands::Run("storeShowAllTierPacks true");
    ConsoleCommands::Run("storeTestRealmUpDialogs");
    Await("the packs of a realm", [] { return FindInReach("DLG_FullScreenStorePack/Buy"); });
}

TEST_F(DevMenu, ItsRequestsForQuestsAndTheTrainingAreAnswered) {
    GoHome();
    int drawn = 0, rerolls = 0, done = 0;
    std::int64_t rerollTime = 0;
    // An answer with errors adds nothing, so a total of 2 below means that both requests
    // succeeded.
    const auto noteDone = [&](const services::BackendAnswer& answer) { done += !answer.HasErrors(); };
    GSRequestTracker::Send(DEV_LogRandomQuestsRequest(), [&](const services::BackendAnswer& answer) {
        // An answer that cannot be read counts as an empty one, and the wait at the end then runs
        // out instead of the callback failing.
        drawn = static_cast<int>(ScriptDataOf<DevDrawnQuests>(answer).value_or(DevDrawnQuests()).quests.size());
    });
    GSRequestTracker::Send(Dev_QuestsAdvanceRerollTimerRequest(), [&](const services::BackendAnswer& answer) {
        rerollTime = ScriptDataOf<DevRerollTimer>(answer).value_or(DevRerollTimer()).rerollTime;
    });
    GSRequestTracker::Send(Dev_QuestsRequestGainRerollPointRequest(), [&](const services::BackendAnswer& answer) {
        rerolls = ScriptDataOf<DevRerolls>(answer).value_or(DevRerolls()).rerolls;
    });
    GSRequestTracker::Send(DEV_RerollDailyQuests(), noteDone);
    GSRequestTracker::Send(Dev_SetPlayerIsBeginnerRequest(false), noteDone);
    Await("the answers", [&] { return drawn > 0 && rerollTime > 0 && rerolls > 0 && done == 2; });
}

TEST_F(DevMenu, ForgetsATournamentThatWasSpedUp) {
    GoHome();
    Await("the tournament", [] { return TournamentHelper::Retrieve() != nullptr; });
    // Kept for comparison, as a new record is told from the old one by its pointer.
    const auto known = TournamentHelper::Retrieve();
    Levers().AnswerNextWith("DEV_SpeedUpComets", R"({"scriptData": {"TournamentResponse": {}}})");
    GachaManager::Dev_SpeedUpComets();
    // The moment when the record is forgotten and none has come yet does not count: the pointer
    // must be set and differ from the old one.
    Await(
        "a new record", [&] { return TournamentHelper::Retrieve() && TournamentHelper::Retrieve() != known; }, 5);
}

TEST_F(DevMenu, ConnectsTheDevicesAccountForGames) {
    // Stands in for the device's service. It registers itself when made and withdraws when
    // destroyed, so it must live until the test has used it.
    struct Games : services::GamesService {
        Games() { Set(this); }
        ~Games() override { Set(nullptr); }
        void Authenticate(Answer answered) override { answered(true, ""); }
        std::string UserName() const override { return "Ann"; }
        std::string SignedIdentity() const override { return identity; }
        // Four parts divided by bars; the first is the address that the request must carry.
        std::string identity = "https://keys.example/1|sign|salt|1234";
    };
    GoHome();
    Games games;
    std::vector<std::string> sent;
    // Attached before the first click, or the request could go out unnoticed.
    services::Traffic::Instance().requestSent.Add(
        [&](std::int64_t, const services::BackendRequest& request, const std::source_location&) {
            if (request.key == ".socialConnect") sent.push_back(request.attributes["publicKeyUrl"].AsString());
        });
    auto& test = engine::SceneObject::New("Test").AddComponent<GameCenterAuthTest>();
    test.OnClickedStartAuthentication();
    // Without its four parts an identity must not be sent, so the second click adds nothing to the
    // single address expected below.
    games.identity = "one part";
    test.OnClickedStartAuthentication();
    Wait(1);
    EXPECT_THAT(sent, testing::ElementsAre("https://keys.example/1"));
}

}  // namespace
