#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <memory>

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

// Two people in a guild of residents.
class Feeds : public testing::Test {
protected:
    Feeds() {
        host.Levers().ChangeData("properties", [](Json& properties) {  // no resident asks for cards in between
            properties["CardDonationSettings"]["requestLimits"] = Json::Array();
        });
        host.Pass(0);  // what happens by the clock begins with the first tick
        for (NewPlayer* one : {&ann, &bob}) one->Do("Guilds_Join", J("{'teamId': 'foxes'}"));
        host.Pass(kSecond);
        ann.inbox.clear();
    }
    static Json FeedOf(NewPlayer& reader, const std::string& type, const std::string& id) {
        return reader.Do("Feeds_Get", Json::Object({{"feedId", id}, {"feedType", type}}))["feedData"]["events"];
    }
    static Json GuildFeed(NewPlayer& reader) { return FeedOf(reader, "guild", "foxes"); }
    static std::string Say(NewPlayer& who, const std::string& line) {
        return who.ErrorOf("Feeds_PostGuildChat", Json::Object({{"message", line}}));
    }
    static Json LastOf(const Json& events, const char* type) {
        Json last;
        for (const Json& event : events.Items()) {
            if (event["type"].AsString() == type) last = event;
        }
        return last;
    }

    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    NewPlayer ann{host, "Ann"}, bob{host, "Bob"};
};

TEST_F(Feeds, ALineIsTidiedAndReachesTheWholeGuild) {
    const std::tuple<std::string, const char*, const char*> lines[] = {
        {"  Hello\n<b>owls\t", "", "Hello <b>owls"},      {" \n ", "INVALID_ATTRIBUTE", ""},
        {"\u200b\u3164", "INVALID_ATTRIBUTE", ""},        {"a\u200db", "", "a\u200db"},
        {std::string(201, 'a'), "INVALID_ATTRIBUTE", ""}, {"こんにちは", "", "こんにちは"},
    };
    for (const auto& [line, error, told] : lines) {
        EXPECT_EQ(Say(bob, line), error);
        EXPECT_EQ(ann.TakePush("FeedEvent")["event"]["payload"]["msg"].AsString(), told);
    }
    EXPECT_EQ(LastOf(GuildFeed(ann), "chat")["playerName"], "Bob");
    for (int line = 3; line < 10; ++line) EXPECT_EQ(Say(bob, "spam"), "");
    EXPECT_EQ(Say(bob, "spam"), "GUILD_TOO_FAST");
    host.Pass(kSecond);
    EXPECT_EQ(Say(bob, "spam"), "");
    EXPECT_EQ(Say(bob, "spam"), "GUILD_TOO_FAST");
}

TEST_F(Feeds, OnlyTheNewestHundredStayForAWeekAndTheFoundingForGood) {
    for (int line = 0; line < 120; ++line) {
        host.Pass(kSecond);
        Say(bob, std::to_string(line));
    }
    EXPECT_TRUE([&] {
        for (Json push = ann.TakePush("FeedEvent"); !push.IsNull(); push = ann.TakePush("FeedEvent")) {
            if (push["deleted"].AsBool()) return true;
        }
        return false;
    }()) << "a badge counts them";
    const Json events = GuildFeed(ann);
    EXPECT_EQ(events.Size(), 103u);
    EXPECT_EQ(events.At(0)["payload"]["guildEventType"], "created");
    EXPECT_EQ(events.At(2)["payload"]["guildEventType"], "joined") << "lines push out no news";
    EXPECT_EQ(events.At(3)["payload"]["msg"], "20");
    host.Pass(8 * kDay);
    EXPECT_EQ(GuildFeed(ann).Size(), 1u);
}

TEST_F(Feeds, NobodyFloodsTheGuild) {
    for (int battle = 0; battle < 30; ++battle) bob.Fight(0);
    std::vector<std::pair<std::string, Json>> changes = {{"Feeds_PostGuildChat", J("{'message': 'spam'}")},
                                                         {"Guilds_Leave", {}},
                                                         {"Guilds_Join", J("{'teamId': 'foxes'}")},
                                                         {".changeUserDetails", J("{'displayName': 'Robert'}")}};
    const Json own = FeedOf(bob, "player", bob.userId);
    for (const Json& event : own.Items()) {
        if (event["type"].AsString() != "match") continue;
        changes.emplace_back("Feeds_ShareReplay", Json::Object({{"feedEventId", event["id"]}}));
    }
    EXPECT_GT(changes.size(), 30u);
    ann.inbox.clear();
    for (int second = 0; second < 60; ++second) {
        std::ranges::rotate(changes, changes.begin() + 1);  // each has its turn as the first
        for (const auto& [key, attributes] : changes) bob.Ask(key, attributes);
        host.Pass(kSecond);
    }
    std::map<std::string, int> heard;
    int all = 0;
    for (Json push = ann.TakePush("FeedEvent"); !push.IsNull(); push = ann.TakePush("FeedEvent")) {
        if (push["deleted"].AsBool()) continue;
        ++heard[push["event"]["type"].AsString()];
        ++all;
    }
    EXPECT_GE(all, 50);
    EXPECT_LE(all, 70);
    for (const char* kind : {"chat", "match", "guild"}) EXPECT_GT(heard[kind], 0) << kind;
}

TEST_F(Feeds, FourteenOthersLeaveSomebodyHisLastSixLines) {
    host.Levers().ChangeData("properties", [](Json& data) { data["GuildConfigInfo"]["maxSize"] = 30; });
    for (int line = 0; line < 7; ++line) Say(ann, "Ann's " + std::to_string(line));
    std::vector<std::unique_ptr<NewPlayer>> others;
    for (int other = 0; other < 14; ++other) {
        others.push_back(std::make_unique<NewPlayer>(host, "Other " + std::to_string(other)));
        others.back()->Do("Guilds_Join", J("{'teamId': 'foxes'}"));
        for (int times = 0; times < 4; ++times) {
            others.back()->Do("Guilds_Leave");
            others.back()->Do("Guilds_Join", J("{'teamId': 'foxes'}"));
        }
    }
    const auto linesLike = [&](const std::string& words) {
        const Json events = GuildFeed(ann);
        return std::ranges::count_if(events.Items(), [&](const Json& event) {
            return event["payload"]["msg"].AsString().find(words) != std::string::npos;
        });
    };
    EXPECT_EQ(linesLike("Ann's"), 7) << "they come and go in vain";
    for (int line = 0; line < 20; ++line) {
        for (const auto& other : others) Say(*other, "spam");
        host.Pass(kSecond);
    }
    EXPECT_EQ(linesLike("Ann's"), 6);
    EXPECT_EQ(linesLike("spam"), 94);
    EXPECT_EQ(linesLike("Ann's 0"), 0) << "the oldest has gone";
    for (const auto& other : others) other->Do("Guilds_Leave");
    for (int line = 0; line < 30; ++line) {
        Say(ann, "Alone");
        host.Pass(kSecond);
    }
    EXPECT_EQ(linesLike("Ann's") + linesLike("Alone"), 36) << "what former members have said goes first";
}

TEST_F(Feeds, NobodyReadsAnothersFeed) {
    NewPlayer eve(host, "Eve");
    const std::pair<const char*, std::string> foreign[] = {{"player", ann.userId}, {"guild", "foxes"}, {"guild", ""}};
    for (const auto& [type, id] : foreign) {
        EXPECT_EQ(eve.ErrorOf("Feeds_Get", Json::Object({{"feedId", id}, {"feedType", type}})), "NOT_ALLOWED");
    }
    EXPECT_EQ(Say(eve, "Let me in"), "GUILD_NOT_IN_ONE");
}

TEST_F(Feeds, ABattleCanBeWatchedAgainSharedAndCounted) {
    const Json replay = J("{'replayData': {'matchId': 'TEST match'}}");
    ann.Fight(0);
    const std::string named = ann.Do("Replay_PostClientReplay", replay)["sessionId"].AsString();
    EXPECT_NE(ann.Do("Replay_PostClientReplay", replay)["sessionId"], named) << "a test battle's is nobody's";
    const Json battle = LastOf(FeedOf(ann, "player", ann.userId), "match");
    EXPECT_EQ(battle["payload"]["sessionId"], named);
    EXPECT_EQ(battle["payload"]["players"], Json::Array({ann.userId, "NPC"}));
    EXPECT_EQ(battle["payload"]["playerGuildNames"].At(0), "Two Foxes");
    EXPECT_EQ(battle["payload"]["winnerIndex"], 0);

    const Json own = Json::Object({{"feedEventId", battle["id"]}});
    EXPECT_EQ(bob.ErrorOf("Feeds_ShareReplay", own), "BATTLE_GONE") << "it is hers";
    ann.Do("Feeds_ShareReplay", own);
    EXPECT_EQ(ann.ErrorOf("Feeds_ShareReplay", own), "BATTLE_ALREADY_SHARED");
    EXPECT_EQ(LastOf(FeedOf(ann, "player", ann.userId), "match")["payload"]["shared"], true);
    const Json shared = LastOf(GuildFeed(bob), "match");
    EXPECT_NE(shared["id"], battle["id"]);
    bob.Do("Feeds_MarkReplayAsViewed", Json::Object({{"guildFeedId", "foxes"}, {"feedEventId", shared["id"]}}));
    EXPECT_EQ(LastOf(GuildFeed(ann), "match")["payload"]["views"], 1);
    for (int more = 0; more < 25; ++more) ann.Do("Replay_PostClientReplay", replay);
    EXPECT_EQ(bob.ErrorOf("Replay_RequestData", Json::Object({{"sessionId", named}})), "") << "an event names it";
}

TEST_F(Feeds, WhatExpiresTogetherGoesBitByBit) {
    for (int line = 0; line < 40; ++line) {
        host.Pass(kSecond);
        Say(bob, "Owls!");
    }
    const auto kept = [&] {
        server::Database database(host.settings.database);
        return database.First("SELECT count(*) FROM feed_events WHERE type = 'chat'")->Int(0);
    };
    host.Pass(8 * kDay);
    EXPECT_GT(kept(), 0) << "after a night without a server everybody would wait";
    for (int second = 0; second < 5; ++second) host.Pass(kSecond);
    EXPECT_EQ(kept(), 0);
}

TEST_F(Feeds, AReplayGoesWithTheLastEventThatNamesIt) {
    ann.Fight(0);
    const Json replay = ann.Do("Replay_PostClientReplay", J("{'replayData': {}}"));
    const Json asked = Json::Object({{"sessionId", replay["sessionId"]}});
    host.Pass(4 * kDay);
    const Json battle = LastOf(FeedOf(ann, "player", ann.userId), "match");
    ann.Do("Feeds_ShareReplay", Json::Object({{"feedEventId", battle["id"]}}));
    host.Pass(4 * kDay);
    EXPECT_EQ(bob.ErrorOf("Replay_RequestData", asked), "") << "it is in the guild's feed";
    host.Pass(4 * kDay);
    EXPECT_EQ(bob.ErrorOf("Replay_RequestData", asked), "UNKNOWN_REPLAY");
}

}  // namespace
}  // namespace server_test
