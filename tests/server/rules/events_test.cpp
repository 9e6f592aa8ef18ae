#include "server/rules/events.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "server/play/feature.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;
using testing::UnorderedElementsAre;
using Kind = server::RoomOutcome::Kind;

const char* const kMirror = "mirror@2026-11-30";
const char* const kLanterns = "lanternMarch@2026-11-30";

struct Climber : NewPlayer {
    using NewPlayer::NewPlayer;

    int64_t Balance(std::string_view currency) { return PlayerData()["currencies"][currency].AsInt(); }
    std::vector<std::string> Listed(std::string_view list, std::string_view name) {
        std::vector<std::string> names;
        const Json events = Do("Events_GetEventsData");
        for (const Json& event : events[list].Items()) names.push_back(event[name].AsString());
        return names;
    }
    std::vector<std::string> Running() { return Listed("eventInstances", "eventInstanceId"); }

    static Json Of(std::string_view event, int entry = 1, std::string_view currency = "hardCurrency") {
        return Json::Object({{"eventInstanceId", event}, {"entryNumber", entry}, {"currencyCode", currency}});
    }
    static Json Search(std::string_view event) {
        return Json::Object({{"matchShortCode", "MULTI_1VS1_E"}, {"matchGroup", event}});
    }
    static Json Rung(std::string_view event, int64_t rung, int entry = 1) {
        Json claim = Of(event, entry);
        claim["claimData"]["battleLadder"]["ladderIdx"] = rung;
        return claim;
    }
    void Enter(std::string_view event) { Do("Events_EnrollPlayer", Of(event)); }
    Json Claim(std::string_view event, int64_t rung) {
        return Do("Events_ClaimReward", Rung(event, rung))["result"]["awarded"];
    }
    Json StartAgainstComputer(std::string_view event) {
        const Json start = Do("Matchmaking_StartBotMatch", Json::Object({{"type", 2}, {"eventInstanceId", event}}));
        Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", start["botData"]["botMatchSessionId"]}}));
        return start;
    }
    // The entry's ladder, as the result tells it; null when it tells nothing.
    Json EndAgainstComputer(int winnerIdx) {
        Do("Matchmaking_EndBotMatch",
           Json::Object({{"winnerIdx", winnerIdx}, {"playerScore", 1}, {"opponentScore", 0}}));
        return LadderIn(TakePush("matchResult"));
    }
    Json FightIn(std::string_view event, int winnerIdx) {
        StartAgainstComputer(event);
        return EndAgainstComputer(winnerIdx);
    }
    static Json LadderIn(const Json& told) {
        const Json& states = told["contextAgnosticPayloads"]["playerEventStateUpdate"];
        return states.Size() == 0 ? Json() : states.Members()[0].second["progression"]["battleLadder"];
    }
};

// The server's clock stands on the second day of the cycle.
class Events : public testing::Test {
protected:
    static constexpr int64_t kUntilThursday = 2 * kDay;

    TestServer& HostOfRichPlayers() {
        host.Levers().ChangeData("new_player", [](Json& start) {
            start["currencies"] = J("{'softCurrency': 1000, 'hardCurrency': 500, 'eventShardCNY': 60}");
        });
        return host;
    }

    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    Climber ann{HostOfRichPlayers(), "Ann"};
    Climber bob{host, "Bob"};
};

TEST_F(Events, TellWhatRunsAndWhatIsToCome) {
    EXPECT_THAT(ann.Running(), IsSupersetOf({kMirror, kLanterns}));
    const std::vector<std::string> future = ann.Listed("futureEvents", "eventId");
    EXPECT_THAT(future, IsSupersetOf({"mirror", "doubleTime", "openGate", "oneSpark", "lanternMarch", "frostFair"}));
    EXPECT_THAT(future, Not(Contains("marketDay"))) << "a banner is never announced";
    const Json events = ann.Do("Events_GetEventsData");
    EXPECT_EQ(events["hourStamp"], host.now / kHour);
    EXPECT_EQ(events["eventInstances"].At(0)["endDate"], "2026-12-03T00:00:00Z");
    for (int day = 0; day < 28; ++day) {
        host.Pass(kDay);
        EXPECT_FALSE(ann.Running().empty());
        EXPECT_EQ(ann.Listed("futureEvents", "eventId").size(), future.size());
    }
}

TEST_F(Events, AnEntryClimbsToItsCometAndEachRungPaysOnce) {
    EXPECT_EQ(ann.ErrorOf("Matchmaking_StartBotMatch", J("{'type': 2, 'eventInstanceId': 'mirror@2026-11-30'}")),
              "NO_ENTRY_TO_FIGHT_WITH");
    const Json enrolled = ann.Do("Events_EnrollPlayer", Climber::Of(kMirror));
    EXPECT_FALSE(enrolled.Has("costPaid")) << "the first is free";
    EXPECT_EQ(ann.Do("Events_EnrollPlayer", Climber::Of(kMirror))["newEnrollment"], enrolled["newEnrollment"]);

    const Json start = ann.StartAgainstComputer(kMirror);
    const Json& deck = start["gameSettings"]["deckOverride"];
    EXPECT_EQ(start["botData"]["botDeck"], deck) << "both play the same";
    EXPECT_EQ(start["gameSettings"]["arenaEnvOverride"], "marsh");
    EXPECT_EQ(ann.EndAgainstComputer(-1), Json()) << "a draw counts nothing";

    for (int wins = 1; wins <= 6; ++wins) {
        EXPECT_EQ(ann.FightIn(kMirror, 0)["wins"], wins);
        EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH")
            << "a rung waits to be claimed";
        EXPECT_EQ(ann.ErrorOf("Events_ClaimReward", Climber::Rung(kMirror, wins)), "RUNG_NOT_REACHED");
        const Json awarded = ann.Claim(kMirror, wins - 1);
        const Json after = ann.PlayerData();
        EXPECT_EQ(ann.Claim(kMirror, wins - 1), awarded);
        EXPECT_EQ(ann.PlayerData(), after) << "the second answer gave nothing";
        if (wins == 2) {
            EXPECT_EQ(awarded, J("[{'currencyType': 'softCurrency', 'amountToGive': 300}]"));
        }
        if (wins == 6) {
            EXPECT_EQ(awarded.At(0)["gachaAwarded"]["currencies"]["hardCurrency"], 8);
        }
    }
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH");
    EXPECT_EQ(ann.PlayerData()["won"], 0) << "no rank";
    EXPECT_EQ(ann.Do("ConsumePendingRewards", J("{'context': 'MatchPlayed'}"))["results"].At(0)["rewardItems"].At(
                  0)["amountToGive"],
              7 * 20);

    ann.Do("Events_UpdateEntryState",
           J("{'eventInstanceId': 'mirror@2026-11-30', 'entryNumber': 1, 'markFinalized': 1}"));
    const int64_t gems = ann.Balance("hardCurrency");
    EXPECT_EQ(ann.ErrorOf("Events_EnrollPlayer", Climber::Of(kMirror, 1, "softCurrency")), "WRONG_CURRENCY");
    const Json second = ann.Do("Events_EnrollPlayer", Climber::Of(kMirror));
    EXPECT_EQ(second["costPaid"], J("{'currencyType': 'hardCurrency', 'amount': 20}"));
    EXPECT_EQ(second["newEnrollment"]["entryNumber"], 2);
    EXPECT_EQ(ann.Balance("hardCurrency"), gems - 20);
}

TEST_F(Events, ABoughtLifeIsTheNextToGo) {
    ann.Enter(kMirror);
    ann.FightIn(kMirror, 0);
    ann.Claim(kMirror, 0);
    EXPECT_EQ(ann.ErrorOf("Events_PurchaseLife", Climber::Of(kMirror)), "NO_LIFE_NEEDED");
    for (int losses = 1; losses <= 3; ++losses) EXPECT_EQ(ann.FightIn(kMirror, 1)["losses"], losses);
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH");

    const Json life = ann.Do("Events_PurchaseLife", Climber::Of(kMirror));
    EXPECT_EQ(life["costPaid"], 10);
    EXPECT_EQ(ann.Balance("hardCurrency"), 490);
    EXPECT_EQ(life["newState"]["progression"]["battleLadder"]["purchasedLives"], 1);
    EXPECT_EQ(ann.FightIn(kMirror, 1), J("{'wins': 1, 'losses': 3, 'claimedRewards': [0], 'purchasedLives': 0}"));
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH");
}

TEST_F(Events, WhoLeavesHasLostAlsoWhenTheServerDied) {
    ann.Enter(kMirror);
    ann.StartAgainstComputer(kMirror);
    ann.RestartServer();
    ann.Do("MatchMonitor_ResolveMatchState");
    const Json entry = ann.Do("Events_GetEventsData")["playerEntries"].At(0);
    EXPECT_EQ(entry["state"]["progression"]["battleLadder"]["losses"], 1);
}

TEST_F(Events, TheLastLifeIsLostWithAMatchThatWasLeft) {
    ann.Enter(kMirror);
    for (int losses = 1; losses <= 2; ++losses) ann.FightIn(kMirror, 1);
    ann.StartAgainstComputer(kMirror);
    const Json again = ann.Do("Matchmaking_StartBotMatch", J("{'type': 2, 'eventInstanceId': 'mirror@2026-11-30'}"));
    EXPECT_FALSE(again.Has("botData"));
    EXPECT_EQ(again["contextAgnosticPayloads"]["invalidateTimedEvents"], true);
    const Json entry = ann.Do("Events_GetEventsData")["playerEntries"].At(0);
    EXPECT_EQ(entry["state"]["progression"]["battleLadder"]["losses"], 3);
}

TEST_F(Events, WhatBeganBeforeTheEndStillCountsAndCanBeClaimedLater) {
    ann.Enter(kMirror);
    ann.StartAgainstComputer(kMirror);
    host.Pass(kUntilThursday);
    EXPECT_EQ(ann.EndAgainstComputer(0)["wins"], 1);
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH");
    EXPECT_EQ(ann.ErrorOf("Events_EnrollPlayer", Climber::Of(kMirror)), "EVENT_NOT_RUNNING");
    EXPECT_THAT(bob.Running(), Not(Contains(kMirror)));

    host.Pass(40 * kDay);
    EXPECT_THAT(ann.Running(), Contains(kMirror)) << "its entry isn't finished";
    ann.Claim(kMirror, 0);
    ann.Do("Events_UpdateEntryState",
           J("{'eventInstanceId': 'mirror@2026-11-30', 'entryNumber': 1, 'markFinalized': 1}"));
    EXPECT_THAT(ann.Running(), Not(Contains(kMirror)));
    EXPECT_EQ(ann.Claim(kMirror, 0), J("[]"));
}

TEST_F(Events, PeopleMeetWithinOneEventAndFightByItsRules) {
    for (const char* event : {kMirror, kLanterns}) {
        ann.Enter(event);
        bob.Enter(event);
    }
    ann.Do("Matchmaking_Search", Climber::Search(kMirror));
    bob.Do("Matchmaking_Search", Climber::Search(kLanterns));
    EXPECT_TRUE(host.rooms.empty());
    bob.Do("Matchmaking_Search", Climber::Search(kMirror));
    ASSERT_EQ(host.rooms.size(), 1u);
    const server::RoomOrder& room = host.rooms.back();
    const Json settings = Json::Parse(room.gameSettingsJson).value();
    EXPECT_EQ(room.matchType, 2);
    EXPECT_EQ(settings["structureLevelOverride"], 3);
    for (const auto& participant : room.participants) {
        EXPECT_EQ(Json::Parse(participant.playerJson).value()["deck"], settings["deckOverride"]);
    }
    host.EndLastRoom({Kind::Decided, 1, {false, true}, "", {1, 0}});
    EXPECT_EQ(Climber::LadderIn(ann.TakePush("matchResult"))["wins"], 1);
    const Json entries = bob.Do("Events_GetEventsData")["playerEntries"];
    EXPECT_EQ(entries.At(0)["state"]["progression"]["battleLadder"]["losses"], 1) << "he has left";

    ann.Do("Matchmaking_Search", Climber::Search(kLanterns));
    bob.Do("Matchmaking_Search", Climber::Search(kLanterns));
    ASSERT_EQ(host.rooms.size(), 2u);
    EXPECT_FALSE(Json::Parse(host.rooms.back().gameSettingsJson)->Has("deckOverride")) << "each plays his own deck";
    host.EndLastRoom({Kind::Void, -1, {}, ""});
    EXPECT_EQ(Climber::LadderIn(ann.TakePush("matchResult")), Json()) << "a void match counts nothing";
}

TEST_F(Events, GoodsAreSoldOnlyWhileAnEventShowsThem) {
    const auto buy = [&](const char* good, const char* currency, int price) {
        return ann.ErrorOf(
            "Store_PurchaseItemRequest",
            Json::Object(
                {{"shortCode", good}, {"quantity", 1}, {"currencyShortCode", currency}, {"currencyToSpend", price}}));
    };
    EXPECT_EQ(buy("lanternPack", "eventShardCNY", 50), "");
    EXPECT_EQ(ann.Balance("eventShardCNY"), 10);
    EXPECT_EQ(buy("marketGold", "hardCurrency", 120), "NOT_ON_SALE");
    host.Pass(kUntilThursday);
    EXPECT_EQ(buy("marketGold", "hardCurrency", 120), "");
    host.Pass(kDay);
    EXPECT_EQ(buy("marketGold", "hardCurrency", 120), "NOT_ON_SALE");
}

TEST_F(Events, AKillSwitchOrACalledOffEventStopsAllButClaims) {
    ann.Enter(kMirror);
    ann.FightIn(kMirror, 0);
    host.server->Tick();
    ann.inbox.clear();
    const auto change = [&](const char* name, const Json& value) {
        host.Levers().ChangeData("events", [&](Json& events) { events[name] = value; });
        host.server->Tick();
    };
    change("killSwitch", true);
    EXPECT_EQ(ann.TakePush("TimedEventsKS_Activated")["killSwitchMsg"], "BackSoon");
    EXPECT_EQ(ann.Do("Events_GetEventsData")["declined"], true);
    EXPECT_EQ(bob.ErrorOf("Events_EnrollPlayer", Climber::Of(kMirror)), "EVENT_NOT_RUNNING");
    ann.Claim(kMirror, 0);
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH");
    change("killSwitch", false);
    EXPECT_FALSE(ann.TakePush("TimedEventsKS_Deactivated").IsNull());
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "");

    change("calledOff", Json::Array({kMirror}));
    EXPECT_FALSE(ann.TakePush("TimedEvents_ForceRefresh").IsNull());
    EXPECT_THAT(bob.Running(), ElementsAre(kLanterns));
    EXPECT_THAT(ann.Running(), ElementsAre(kLanterns, kMirror));
    EXPECT_EQ(ann.Do("Events_GetEventsData")["eventInstances"].At(1)["status"], "ended");
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", Climber::Search(kMirror)), "NO_ENTRY_TO_FIGHT_WITH");
}

TEST_F(Events, AHostileClientGainsNothing) {
    bob.Enter(kMirror);
    bob.FightIn(kMirror, 0);
    const std::tuple<const char*, Json, const char*> cases[] = {
        {"Events_EnrollPlayer", Climber::Of("doubleTime@2026-12-03"), "EVENT_NOT_RUNNING"},  // to come
        {"Events_EnrollPlayer", Climber::Of("mirror@2026-11-16"), "EVENT_NOT_RUNNING"},      // over
        {"Events_EnrollPlayer", Climber::Of("nonsense"), "EVENT_NOT_RUNNING"},
        {"Events_ClaimReward", Climber::Rung(kMirror, 0), "NO_SUCH_ENTRY"},  // Bob's
        {"Events_PurchaseLife", Climber::Of(kMirror), "NO_SUCH_ENTRY"},
        {"Events_UpdateEntryState", Climber::Of(kMirror), "NO_SUCH_ENTRY"},
        {"Matchmaking_Search", Climber::Search(kMirror), "NO_ENTRY_TO_FIGHT_WITH"},
        {"Matchmaking_Search", Climber::Search(""), "NO_ENTRY_TO_FIGHT_WITH"},
        {"Matchmaking_StartBotMatch", J("{'type': 2}"), "NO_ENTRY_TO_FIGHT_WITH"},
    };
    const Json before = ann.PlayerData();
    for (const auto& [key, attributes, error] : cases) {
        EXPECT_EQ(ann.ErrorOf(key, attributes), error) << key << attributes.ToText();
    }
    ann.Enter(kMirror);
    for (const int64_t rung : {int64_t{0}, int64_t{-1}, int64_t{1} << 40}) {
        EXPECT_NE(ann.ErrorOf("Events_ClaimReward", Climber::Rung(kMirror, rung)), "") << rung;
    }
    EXPECT_EQ(ann.Do("Matchmaking_EndBotMatch", J("{'winnerIdx': 0, 'playerScore': 1, 'opponentScore': 0}"))["success"],
              false);
    EXPECT_EQ(ann.PlayerData(), before);
}

TEST_F(Events, DevelopersMakeProgressAndBeginAnew) {
    ann.Enter(kMirror);
    Json progress = Climber::Of(kMirror);
    progress["progressEventCode"] = "BATTLE_COMPLETE";
    progress["progressData"] = R"({"battleResult":"WIN"})";
    EXPECT_EQ(Climber::LadderIn(ann.Do("DEV_EventsFakeProgress", progress))["wins"], 1);
    ann.Do("DEV_EventWipePlayerEnrollments");
    EXPECT_EQ(ann.Do("Events_GetEventsData")["playerEntries"], J("[]"));
}

}  // namespace
}  // namespace server_test
