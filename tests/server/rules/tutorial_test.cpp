/*
 * Plays a new player through the lessons against a test server and checks what is recorded, given
 * and refused. The fixture starts a server with teaching switched on and one player, Ann, whose
 * helpers send a stage and return either the answer or the error text. Progress lives on the
 * server, so some tests restart it between sending a stage and asking again. The last test goes
 * without the fixture, because it has to change the server's feature list before any server is
 * started.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "server/play/feature.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

class ServerLessons : public testing::Test {
protected:
    struct Learner : NewPlayer {
        using NewPlayer::NewPlayer;

        static Json Stage(int64_t id) { return Json::Object({{"stageIndex", id}}); }
        Json Learn(int id) { return Do("FTUE_SetProgress", Stage(id)); }
        std::string ErrorOfLearning(int64_t id) { return ErrorOf("FTUE_SetProgress", Stage(id)); }
        Json Progress() { return Do("FTUE_GetProgress")["progressRecord"]; }
    };
    // Adds a bar after each slot, filled or not, so the text also tells how many slots there are:
    // "FTUEBox1||||" is one box followed by three empty slots.
    static std::string SlotsOf(const Json& answer) {
        std::string kinds;
        for (const Json& slot : answer["matchWinGachaBoxList"].Items()) kinds += slot["gachaBoxType"].AsString() + "|";
        return kinds;
    }

    // The host has to stay declared before Ann, who is built from it and must be gone before it
    // is.
    TestServer host{true, [](server::Settings& settings) { settings.teachesNewPlayers = true; }};
    Learner ann{host, "Ann"};
};

TEST_F(ServerLessons, ALearnerHasFewCardsAndNoRank) {
    EXPECT_EQ(ann.Progress(), J("{'stageArray': [], 'isComplete': false}"));
    EXPECT_EQ(ann.PlayerData()["currencies"]["softCurrency"], 100);
    EXPECT_EQ(ann.PlayerData()["rankPoints"], 0);
    const Json cards = ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
    EXPECT_EQ(cards.Size(), 8u);
    for (const Json& card : cards.Items()) EXPECT_EQ(card["levelProgress"], card["unitId"] == "uFootman" ? 2 : 0);
    const Json decks = ann.Do("Player_GetDecks");
    for (const Json& deck : decks["decks"].Items()) EXPECT_EQ(deck["units"].Size(), 7u);
}

TEST_F(ServerLessons, WhatHomeHasToldOfIsKept) {
    const auto told = [&] { return ann.Do("FTUE_GetWidgetProgress")["progressRecord"]; };
    EXPECT_EQ(told(), J("{'stageArray': [], 'isComplete': false}"));
    EXPECT_EQ(ann.ErrorOf("FTUE_SetWidgetProgress", Learner::Stage(1)), "EARLIER_STAGE_IS_MISSING");
    EXPECT_EQ(ann.ErrorOf("FTUE_SetWidgetProgress", Learner::Stage(99)), "UNKNOWN_STAGE");
    // Home may only be told of a stage that has been learned, which is why the same call was
    // refused two lines up. Sending it twice then must leave a single entry.
    ann.Learn(1);
    for (int times = 0; times < 2; ++times) ann.Do("FTUE_SetWidgetProgress", Learner::Stage(1));
    EXPECT_EQ(told(), J("{'stageArray': [1], 'isComplete': false}"));
}

TEST_F(ServerLessons, EachSetGivesOnceWhatItSays) {
    // The stages sent here skip some numbers: 5 is accepted straight after 1, and 9 after 6. The
    // rank points in the answers aren't amounts to add up, since 20 + 60 + 200 would make 280 and
    // the player ends with 200.
    const Json first = ann.Learn(1);
    EXPECT_EQ(first["rankPoints"], 20);
    EXPECT_EQ(first["rewardItems"].Size(), 0u);
    EXPECT_EQ(SlotsOf(first), "FTUEBox1||||");
    EXPECT_EQ(first["matchWinGachaBoxList"].At(0)["isUnlocking"], true);
    EXPECT_EQ(first["victoryRewardsSlots"].Size(), 30u);
    EXPECT_EQ(ann.Learn(5)["rankPoints"], 60);
    EXPECT_EQ(ann.Learn(6)["rankPoints"], 0);
    EXPECT_EQ(SlotsOf(ann.Learn(9)), "FTUEBox3|FTUEBox1|FTUEBox2||");
    EXPECT_EQ(ann.Learn(10)["rankPoints"], 200);
    ann.Learn(11);
    EXPECT_FALSE(ann.Progress()["isComplete"].AsBool());
    // Empties the inbox so that a push found below could only come from stage 12.
    ann.inbox.clear();
    EXPECT_EQ(ann.Learn(12)["rewardItems"], J("[{'currencyType': 'softCurrency', 'amountToGive': 200}]"));
    EXPECT_TRUE(ann.TakePush("playerData").IsNull());  // the client adds it
    // The 100 a learner starts with and the 200 from the last stage.
    EXPECT_EQ(ann.Gold(), 300);
    EXPECT_TRUE(ann.Progress()["isComplete"].AsBool());

    // After the restart the refusals must come from what was stored, and a repeated stage must not
    // pay its gold again.
    ann.RestartServer();
    for (const int again : {1, 2, 12})
        EXPECT_THAT(ann.ErrorOfLearning(again), testing::HasSubstr("has already been recorded")) << again;
    EXPECT_EQ(ann.Gold(), 300);
    EXPECT_EQ(ann.PlayerData()["rankPoints"], 200);
}

TEST_F(ServerLessons, OutOfOrderNothingIsGiven) {
    // Compared as a whole afterwards, so a refused stage that still changed anything in the player
    // data would show.
    const Json before = ann.PlayerData();
    for (const int64_t id : {2, 5, 9, 12}) EXPECT_EQ(ann.ErrorOfLearning(id), "EARLIER_STAGE_IS_MISSING") << id;
    for (const int64_t id : {0, 99, 2147483647}) EXPECT_EQ(ann.ErrorOfLearning(id), "UNKNOWN_STAGE") << id;
    EXPECT_EQ(ann.PlayerData(), before);
    EXPECT_EQ(ann.Progress()["stageArray"].Size(), 0u);
}

TEST_F(ServerLessons, WhoIsNotTaughtKnowsAllFromTheStart) {
    // Ann was made while teaching was on, so the test needs Bob, who joins after the restart.
    host.settings.teachesNewPlayers = false;
    host.Restart();
    Learner bob(host, "Bob");
    EXPECT_EQ(bob.Progress(), J("{'stageArray': [], 'isComplete': true}"));
    EXPECT_THAT(bob.ErrorOfLearning(1), testing::HasSubstr("has already been recorded"));
}

TEST(OldDatabase, HasOnlyPlayersWhoKnowAll) {
    std::vector<server::Feature>& features = server::Features();
    const auto tutorial = std::ranges::find(features, "tutorial", &server::Feature::name);
    // A copy, because the next lines change the shared entry in place. It has to be put back
    // before the restart below, which is to meet the old database with today's feature.
    const server::Feature today = *tutorial;
    // Keeps only the first table, so the database is made without the later ones and Ann joins
    // without the feature's step for new players.
    tutorial->tables.erase(tutorial->tables.begin() + 1, tutorial->tables.end());
    tutorial->onNewPlayer = nullptr;
    TestServer host(true);
    NewPlayer ann(host, "Ann");

    *tutorial = today;
    host.settings.teachesNewPlayers = true;
    ann.RestartServer();
    EXPECT_TRUE(ann.Do("FTUE_GetProgress")["progressRecord"]["isComplete"].AsBool());
}

}  // namespace
}  // namespace server_test
