#include "engine/base/work_done.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/boards/tournament_helper.h"
#include "game/social/ui/boards/global_leaderboard_screen.h"
#include "game/social/ui/boards/tournament_display.h"
#include "server/store/database.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using testing::ElementsAre;

class Leaderboards : public FrontEndClient {
protected:
    static void Open(const char* page) {
        ScreenManager::Instance()->Show<GlobalLeaderboardScreen>(page);
        Await("the boards", [] {
            return ScreenManager::Instance()->IsScreenActive<GlobalLeaderboardScreen>() &&
                   !ScreenManager::Instance()->IsActiveTransition();
        });
        Wait(1);
    }
    // As the rows of a list say it, from its top.
    static std::vector<std::string> All(const std::string& label) {
        std::vector<std::string> texts;
        for (const engine::SceneObject* found : FindAll("Rows/" + label))
            texts.push_back(found->GetComponent<engine::TextLabel>()->Text());
        return texts;
    }
    std::vector<services::Json> Requests(const std::string& key) {
        std::vector<services::Json> requests;
        for (const auto& seen : Levers().RequestsSeen())
            if (seen.key == key) requests.push_back(seen.attributes);
        return requests;
    }
};

TEST_F(Leaderboards, TheLadderLeadsToTheTopAndThatToThePlayersNeighbours) {
    EnterFrontEnd();
    AwardRankPoints(700);
    Tap("HomeScreen/Ladder");
    Tap("TierProgressionScreen/Leaderboards");
    Await("the top", [] { return All("Rank").size() == 25; });
    EXPECT_EQ(All("Rank").front(), "1");
    EXPECT_EQ(TextAt("Foot/Score"), "900") << "the own row, pinned";
    EXPECT_EQ(TextAt("ShowMe/Label"), "Show me");
    EXPECT_EQ(TextAt("Foot/EntrantName"), Me().DisplayName()) << "also before one is chosen";
    int drawn = 0;
    for (const engine::SceneObject* const rank : FindAll("Rows/Rank"))
        drawn += !rank->GetComponent<engine::Graphic>()->IsCulled();
    EXPECT_LT(drawn, 10) << "rows out of sight cost nothing";

    const std::string own = At("Foot/Score").Parent()->Name();
    Tap("ShowMe");
    Await("the neighbours", [] { return All("Rank").size() == 25 && All("Rank").front() != "1"; });
    Wait(0.5);
    EXPECT_TRUE(FindInReach("Rows/" + own));
    EXPECT_EQ(Find("Foot/Score"), nullptr);
    EXPECT_EQ(TextAt("ShowMe/Label"), "Top 25");
    const engine::Vec2 middle = MiddleOf(At("Rows"));
    for (int drag = 0; drag < 4; ++drag) Drag(middle, middle - engine::Vec2(0, 300));
    EXPECT_EQ(TextAt("Foot/Rank"), "44");
    for (int drag = 0; drag < 8; ++drag) Drag(middle, middle + engine::Vec2(0, 300));
    EXPECT_EQ(Find("Foot/Score"), nullptr);
    EXPECT_TRUE(Find("Players/" + own)) << "above the list";

    Tap("ShowMe");
    Wait(2);
    EXPECT_EQ(All("Rank").front(), "1");
    const engine::WorkDone before = engine::WorkDone::SoFar();
    Wait(0.5);
    EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{}) << "at rest it does nothing";
    Tap("Rows/[1] Queen Maerwyn");
    Await("her profile", [] { return Dialog() == "DLG_RemotePlayerProfile"; });
    PressEscape();
    Tap("GuildsTab");
    Await("the guilds", [] { return All("Members").size() == 8; });
    Tap("Rows/[2] Ember Company");
    Await("the guild", [] { return Dialog() == "DLG_JoinGuild"; });
}

TEST_F(Leaderboards, ABoardThatDidntComeIsAskedForAgain) {
    EnterFrontEnd();
    const std::size_t before = Requests("Leaderboard_Get").size();
    for (int lost = 0; lost < 2; ++lost) Levers().FailNext("Leaderboard_Get", "BUSY");
    Open("player");
    EXPECT_TRUE(Find("Loading"));
    EXPECT_EQ(TextAt("Players/MessageText"), "One moment...");
    Await("the rows", [] { return All("Rank").size() == 25; });
    EXPECT_EQ(Find("Loading"), nullptr);
    PressEscape();
    Open("player");
    EXPECT_EQ(All("Rank").size(), 25u);
    EXPECT_EQ(Requests("Leaderboard_Get").size(), before + 3);
}

TEST_F(Leaderboards, ASeasonThatEndsInViewIsSeenWhenTheyAreAskedAgainAndToldByTheLadder) {
    EnterFrontEnd();
    AwardRankPoints(2700);
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    Await("the season's entry", [&] { return seasons.CurrentSeasonEntry() != nullptr; });
    seasons.SetShouldShowWelcomeToSeasonsTransition(false);
    Open("player");
    Await("the rows", [] { return Find("Foot/Score") != nullptr; });
    EXPECT_EQ(TextAt("Foot/Score"), "2,900");
    Levers().MoveClock(28 * std::int64_t{24 * 3'600'000});
    AwardRankPoints(1);  // any answer tells the time
    Await(
        "the new season", [&] { return seasons.ShouldShowSeasonTransition(); }, 120);
    Tap("GuildsTab");
    Tap("PlayersTab");
    Await("what is left of the points", [] { return Find("Foot/Score") && TextAt("Foot/Score") == "2,750"; });
    EXPECT_EQ(Dialog(), "");
    PressEscape();
    for (const char* const dialog : {"DLG_NewSeasonTransition", ""}) {
        Tap("HomeScreen/Ladder");
        Wait(2);
        EXPECT_EQ(Dialog(), dialog);
        GoHome();
    }
}

class Tournaments : public Leaderboards {
protected:
    static constexpr std::int64_t c_day = 24 * 3'600'000;

    // Whoever wins a match wins the tournament, for nobody else gains anything.
    void EnterOnItsFirstDay() {
        Start();
        Levers().ChangeData("tournaments", [](services::Json& data) { data["mostGainOfResidents"] = 0; });
        const auto first = std::chrono::sys_days(std::chrono::year(2026) / 11 / 6) + std::chrono::hours(12);
        const auto now = std::chrono::floor<std::chrono::milliseconds>(ServerTime::UTCTimeNowOrOfDevice());
        Levers().MoveClock(std::chrono::milliseconds((first - now) % std::chrono::days(7)).count() + 7 * c_day);
        EnterFrontEnd();
        Wait(31);  // home asks for the board, and again only then
    }
    void WinTheTournament(int weekends = 1) {
        EnterOnItsFirstDay();
        for (int weekend = 0; weekend < weekends; ++weekend) {
            if (weekend > 0) Levers().MoveClock(3 * c_day);
            EnterBattle();
            GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
            Await(GameStates::GameResults);
            GoHome();
            Levers().MoveClock(4 * c_day);
            AwardRankPoints(1);  // any answer tells the time
        }
        Await("the result", [] { return FindInReach("Tournament/Over") != nullptr; });
    }
    std::int64_t ServerGold() {
        server::Database database(ServerDatabase());
        return database.First("SELECT amount FROM balances WHERE currency = 'softCurrency'")->Int(0);
    }
    static std::int64_t Gold() { return Me().GetCurrencyCount(CurrencyType::softCurrency); }
};

TEST_F(Tournaments, AreForWhoeverFightsInThem) {
    EnterOnItsFirstDay();
    EXPECT_EQ(Find("Tournament/Running"), nullptr);
    Open("playertournament");
    EXPECT_TRUE(Find("NotEntered"));
    EXPECT_THAT(All("Rank"), ElementsAre());
    GoHome();
    Wait(31);
    EnterBattle();
    GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
    Await(GameStates::GameResults);
    GoHome();
    Await("the own place", [] { return Find("Tournament/Running") != nullptr; });
    EXPECT_EQ(TextAt("Tournament/OwnPlace"), "1st place");
    Tap("Tournament/Running");
    Await("the rows", [] { return All("Rank").size() == 25; });
    Wait(0.5);
    EXPECT_EQ(All("Score").front(), "30");
    EXPECT_EQ(All("Count").front(), "x1,000");
    Levers().MoveClock(3 * c_day);
    Await(
        "its end", [] { return Find("Result/Continue") != nullptr; }, 600);
}

TEST_F(Tournaments, ThePrizeComesOnce) {
    WinTheTournament();
    const std::int64_t gold = Gold();
    Tap("Tournament/Over");
    Tap("Result/Continue");
    Wait(1);
    GameServerBackend::Instance()->RefreshPlayerDetails();  // which hold it already
    Await("the prize", [&] { return Gold() == gold + 1000; });
    EXPECT_TRUE(Find("Result/PrizeGroup")) << "it is still shown";
    Await("the end", [] { return Find("Result") == nullptr; });
    EXPECT_TRUE(Find("NotEntered"));
    GoHome();
    EXPECT_EQ(Find("Tournament/Over"), nullptr);
    Open("playertournament");
    Wait(31);  // a board is kept that long
    PressEscape();
    EXPECT_EQ(Find("Tournament/Over"), nullptr);
    EXPECT_EQ(Gold(), gold + 1000);
}

TEST_F(Tournaments, TwoResultsThatWaitAreShownOneAfterTheOther) {
    for (const bool isLate : {false, true}) {
        SCOPED_TRACE(isLate);
        WinTheTournament(2);
        const std::int64_t gold = Gold();
        Tap("Tournament/Over");
        if (isLate) Levers().DelayNext("ConsumePendingRewards", 5000);
        Tap("Result/Continue");
        if (isLate) {
            Wait(1);
            GoHome();
            Await("the second result", [] { return FindInReach("Tournament/Over") != nullptr; });
            Tap("Tournament/Over");
        }
        Await("the first prize", [&] { return Gold() == gold + 1000; });
        EXPECT_EQ(ServerGold(), gold + 1000);
        Await("the second result", [] { return FindInReach("Result/Continue") != nullptr; });
        Tap("Result/Continue");
        Await("the end", [] { return Find("NotEntered") != nullptr; });
        EXPECT_EQ(Gold(), gold + 2000);
        EXPECT_EQ(ServerGold(), gold + 2000);
        Stop();
    }
}

TEST_F(Tournaments, APrizeIsGivenThoughItIsCutOffOrItsAnswerLost) {
    for (const bool isLost : {false, true}) {
        SCOPED_TRACE(isLost);
        WinTheTournament();
        const std::int64_t gold = Gold();
        Tap("Tournament/Over");
        if (isLost) Levers().LoseNextAnswer("ConsumePendingRewards");
        Tap("Result/Continue");
        Wait(1);
        ScreenManager::Instance()->Show("DeckScreen");
        Await("the prize", [&] { return Gold() == gold + 1000; });
        GoHome();
        Stop();
    }
}

TEST_F(Tournaments, APrizeIsThereThoughTheClientIsKilledWhileItIsShown) {
    WinTheTournament();
    const std::int64_t gold = Gold();
    Tap("Tournament/Over");
    Tap("Result/Continue");
    Wait(1);
    Kill();
    EnterFrontEnd();
    EXPECT_EQ(Gold(), gold + 1000);
    Wait(31);
    EXPECT_EQ(Find("Tournament/Over"), nullptr);
}

TEST_F(Tournaments, APlaceHasAFormOfItsOwn) {
    EnterFrontEnd();
    std::string places;
    for (const int rank : {1, 2, 3, 4, 11, 12, 13, 20, 21, 22, 23, 101, 111, 112})
        places += LeaderboardTournamentDisplay::GetPositionLabelText(rank).substr(0, rank < 10    ? 3
                                                                                     : rank < 100 ? 4
                                                                                                  : 5) +
                  " ";
    EXPECT_EQ(places, "1st 2nd 3rd 4th 11th 12th 13th 20th 21st 22nd 23rd 101st 111th 112th ");
}

TEST_F(Leaderboards, EmblemsFitTheirRowsFromTheirFirstFrameOn) {
    EnterFrontEnd();
    Open("");
    Tap("GuildsTab");
    Await("the guilds", [] { return !All("EntrantName").empty(); });
    Tap("PlayersTab");
    Wait(1);
    const engine::Vec2 tab = MiddleOf(At("GuildsTab"));
    Finger(engine::TouchPhase::Began, tab);
    Finger(engine::TouchPhase::Ended, tab);
    for (int frame = 0; frame < 10; ++frame, Frame()) {
        for (const engine::SceneObject* const look : FindAll("Rows/Look"))
            EXPECT_LT(look->transform().LocalScale().x, 0.5f) << "its emblem is larger than the row";
    }
}

// By their names on a platform, and without asking the backend.
TEST_F(Leaderboards, PeopleOfAPlatformHaveABoard) {
    EnterFrontEnd();
    auto& board =
        *CopyOf("frontend/boards/friends", &At("HomeScreen/Content")).GetComponent<SocialLeaderboardDisplay>();
    board.SetupLeaderboardForDisplay("wins");
    std::vector<QM::SocialPlayer> people;
    for (const char* name : {"Ada", "Bob", "名前", "Dee"}) people.emplace_back(SocialPlatform::SELF, name, name, "");
    for (int rank = 1; QM::SocialPlayer & person : people) {
        person.UpdateHighscores("wins", 5000 - rank, {}, false, false, false);
        board.AddNewEntryForDisplay(&person, rank++, false);
    }
    board.AddNewEntryForDisplay(nullptr, 9, false);
    EXPECT_EQ(board.Entries().size(), 4u) << "three were made at first";
    board.ShowPopulatedEntriesOrMessage(SocialLeaderboardDisplay::UIState::GotData);
    Wait(0.5);
    EXPECT_THAT(All("Rank"), ElementsAre("#1", "#2", "#3", "#4"));
    EXPECT_THAT(All("Score"), ElementsAre("4,999", "4,998", "4,997", "4,996"));
    EXPECT_THAT(All("EntrantName"), ElementsAre("Ada", "Bob", "Dee"));
    EXPECT_THAT(All("PlainName"), ElementsAre("名前")) << "in a font that has these";

    const auto pictureOf = [&](std::size_t row) {
        return board.Entries()[row]->sceneObject().FindChild("Avatar")->GetComponent<engine::Image>()->GetSprite();
    };
    const engine::Sprite* const before = pictureOf(0);
    engine::Texture& picture = engine::Texture::New(4, 4);
    for (const auto& row : board.Entries()) row->AvatarUpdated(&people[1], &picture);
    EXPECT_EQ(pictureOf(0), before);
    EXPECT_EQ(pictureOf(1)->GetTexture(), &picture);
}

}  // namespace
