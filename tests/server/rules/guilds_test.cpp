#include <gtest/gtest.h>

#include <algorithm>

#include "server/store/database.h"
#include "tests/server/rules/many_guilds.h"

namespace server_test {
namespace {

enum Role { kMember, kOfficer, kCoLeader, kLeader, kNone };

class Guilds : public testing::Test {
protected:
    struct Person : NewPlayer {
        Person(TestServer& host, const std::string& name) : NewPlayer(host, name) {
            Do("DEV_AwardXP", J("{'xp': 60}"));  // level 3
        }
        Json Guild() { return Do("Guilds_Get", J("{'teamId': ''}"))["guild"]; }
        Json OwnPart() {
            const Json guild = Guild();
            for (const Json& member : guild["members"].Items()) {
                if (member["id"].AsString() == userId) return member["guildChest"];
            }
            return {};
        }
        std::string Join(const std::string& guild) { return ErrorOf("Guilds_Join", Json::Object({{"teamId", guild}})); }
    };
    static Json Config(const std::string& name, const char* isPrivate = "false") {
        return Json::Object(
            {{"guildConfig", J("{'guildName': '" + name + "', 'infoText': 'Hoot', 'isPrivate': " + isPrivate +
                               ", 'minRankPoints': 0, 'emblemConfig': 'V1:020A00101F00'}")}});
    }
    // Ann's guild; its id.
    std::string Found(const char* isPrivate = "false") {
        ann.Do("Guilds_CreateAndJoin", Config("Night Owls", isPrivate));
        return ann.Guild()["teamId"].AsString();
    }
    static Json Target(const std::string& id) { return Json::Object({{"targetPlayerId", id}}); }
    static std::string RoleOf(const Json& guild, const std::string& id) {
        for (const Json& member : guild["members"].Items()) {
            if (member["id"].AsString() == id) return member["role"].ToText();
        }
        return "none";
    }
    void GiveRole(Person& who, int role) {
        ann.Do("Guilds_SetMemberRole", Json::Object({{"targetPlayerId", who.userId}, {"newRole", role}}));
    }

    TestServer& RichHost() {
        host.Pass(0);  // what happens by the clock begins with the first tick
        host.Levers().ChangeData("new_player", [](Json& start) { start["currencies"]["softCurrency"] = 1000; });
        return host;
    }

    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    Person ann{RichHost(), "Ann"}, bob{host, "Bob"};
};

TEST_F(Guilds, TwoPeopleFoundOneJoinAndRunIt) {
    const int64_t gold = ann.Gold();
    const std::string id = Found();
    EXPECT_EQ(ann.Gold(), gold - 500);
    EXPECT_EQ(ann.PlayerData()["scriptData"]["guildJoinTime"], host.now);
    const Json found = bob.Do("Guilds_SearchByName", J("{'searchText': 'ht OWL'}"))["matches"];
    ASSERT_EQ(found.Size(), 1u);
    EXPECT_EQ(found.At(0)["leaderDisplayName"], "Ann");
    EXPECT_EQ(bob.Do("Guilds_GetRecommended")["suggestions"].At(0)["teamId"], id) << "one with people comes first";

    ann.inbox.clear();
    EXPECT_EQ(bob.Join(id), "");
    const Json seenByAnn = ann.TakePush("guildUpdate")["guild"], seenByBob = bob.TakePush("guildUpdate")["guild"];
    EXPECT_EQ(seenByAnn["members"].Size(), 2u);
    EXPECT_EQ(seenByBob["profile"], seenByAnn["profile"]);
    EXPECT_EQ(ann.TakePush("FeedEvent")["event"]["payload"]["guildEventType"], "joined");

    GiveRole(bob, kOfficer);
    EXPECT_EQ(RoleOf(bob.TakePush("guildUpdate")["guild"], bob.userId), "1");
    ann.Do("Guilds_Update", Config("Day Owls"));
    EXPECT_EQ(bob.TakePush("guildProfileUpdate")["profile"]["displayName"], "Day Owls");
    ann.RestartServer();
    bob.Connect();
    EXPECT_EQ(bob.Guild()["profile"]["displayName"], "Day Owls");
    ann.Do("Guilds_Kick", Json::Object({{"kickedPlayerId", bob.userId}}));
    EXPECT_FALSE(bob.TakePush("guildMemberRemoved").IsNull());
    EXPECT_TRUE(bob.Guild().IsNull());
}

// Each action by each role, towards each role.
TEST_F(Guilds, ARoleMayDoWhatTheMatrixSaysAndOnlyToLowerOnes) {
    Person cid(host, "Cid"), dan(host, "Dan"), eve(host, "Eve");
    const std::string id = Found("true");
    const auto gather = [&] {     // bob is the co-leader, cid an officer and dan a member; ann has founded the guild
        host.Pass(10 * kSecond);  // nobody may do too much at once
        for (Person* one : {&bob, &cid, &dan}) {
            if (!one->Guild().IsNull()) continue;
            one->Join(id);
            ann.Do("Guilds_AcknowledgeJoinRequest",
                   Json::Object({{"requestingPlayerId", one->userId}, {"approved", 1}}));
        }
        for (const auto& [one, role] : {std::pair{&bob, kCoLeader}, {&cid, kOfficer}, {&dan, kMember}}) {
            GiveRole(*one, role);
        }
    };
    gather();
    Person* const byRole[] = {&dan, &cid, &bob, &ann, &eve};

    const struct {
        const char* key;
        Json attributes;
        const char* refusalByRole[5];  // member, officer, co-leader, leader, and somebody else
    } actions[] = {
        {"Guilds_SendGuildInvite", Target(eve.userId), {"GUILD_NOT_ALLOWED", "", "", "", "GUILD_NOT_IN_ONE"}},
        {"Guilds_AcknowledgeJoinRequest",  // the invitation from above, withdrawn by the first who may
         Json::Object({{"requestingPlayerId", eve.userId}, {"approved", 0}}),
         {"GUILD_NOT_ALLOWED", "", "GUILD_INVITE_GONE", "GUILD_INVITE_GONE", "GUILD_NOT_IN_ONE"}},
        {"Guilds_Update",
         Config("Owls", "true"),
         {"GUILD_NOT_ALLOWED", "GUILD_NOT_ALLOWED", "", "", "GUILD_NOT_IN_ONE"}},
        {"Guilds_Disband",
         Json(),
         {"GUILD_NOT_ALLOWED", "GUILD_NOT_ALLOWED", "GUILD_NOT_ALLOWED", nullptr, "GUILD_NOT_IN_ONE"}},
    };
    for (const auto& action : actions) {
        for (int role = kMember; role <= kNone; ++role) {
            if (!action.refusalByRole[role]) continue;
            host.Pass(kSecond);
            EXPECT_EQ(byRole[role]->ErrorOf(action.key, action.attributes), action.refusalByRole[role])
                << action.key << " by role " << role;
        }
    }
    for (int actor = kMember; actor <= kLeader; ++actor) {
        for (int target = kMember; target <= kLeader; ++target) {
            const bool isLower = actor > target;
            const std::string error =
                byRole[actor]->ErrorOf("Guilds_Kick", Json::Object({{"kickedPlayerId", byRole[target]->userId}}));
            EXPECT_EQ(error, isLower && actor >= kOfficer ? "" : "GUILD_NOT_ALLOWED") << actor << " kicks " << target;
            gather();
            for (int newRole = kMember; newRole <= kLeader; ++newRole) {
                const bool may = isLower && actor >= kCoLeader && newRole <= actor;
                if (may && newRole == kLeader) continue;  // below
                host.Pass(10 * kSecond);
                EXPECT_EQ(byRole[actor]->ErrorOf(
                              "Guilds_SetMemberRole",
                              Json::Object({{"targetPlayerId", byRole[target]->userId}, {"newRole", newRole}})),
                          may ? "" : "GUILD_NOT_ALLOWED")
                    << actor << " makes " << target << " " << newRole;
                if (may) gather();
            }
        }
    }
    // There is one leader, and one co-leader.
    GiveRole(dan, kLeader);
    const Json guild = ann.Guild();
    EXPECT_EQ(RoleOf(guild, dan.userId) + RoleOf(guild, ann.userId) + RoleOf(guild, bob.userId), "321");
    EXPECT_EQ(ann.ErrorOf("Guilds_Disband"), "GUILD_NOT_ALLOWED");
    dan.Do("Guilds_Leave");
    EXPECT_EQ(RoleOf(ann.Guild(), ann.userId), "3") << "the next in role follows";
    bob.inbox.clear();
    ann.Do("Guilds_Disband");
    EXPECT_FALSE(bob.TakePush("guildDisbanded").IsNull());
    EXPECT_TRUE(ann.TakePush("guildDisbanded").IsNull());
    EXPECT_EQ(eve.Join(id), "GUILD_GONE");
}

TEST_F(Guilds, WhoMayNotJoinChangesNothing) {
    const std::string id = Found("true");
    const std::pair<const char*, const char*> refused[] = {
        {"longTable", "GUILD_FULL"}, {"silverCrown", "GUILD_RANK_TOO_LOW"}, {"nowhere", "GUILD_GONE"}};
    for (const auto& [guild, error] : refused) EXPECT_EQ(bob.Join(guild), error);
    EXPECT_EQ(bob.ErrorOf("Guilds_AcknowledgeGuildInvite", Json::Object({{"targetGuildId", id}, {"approved", 1}})),
              "GUILD_INVITE_GONE");
    EXPECT_TRUE(bob.Guild().IsNull());
    EXPECT_EQ(bob.Join("foxes"), "");
    EXPECT_EQ(bob.Join(id), "GUILD_ALREADY_IN_ONE");
    EXPECT_EQ(bob.ErrorOf("Guilds_CreateAndJoin", Config("Mice")), "GUILD_ALREADY_IN_ONE");

    host.Levers().ChangeData("properties",
                             [](Json& data) { data["GuildConfigInfo"]["creationCost"]["amount"] = 1'000'000; });
    bob.Do("Guilds_Leave");
    EXPECT_EQ(bob.ErrorOf("Guilds_CreateAndJoin", Config("Mice")), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(bob.Do("Guilds_SearchByName", J("{'searchText': 'mice'}"))["matches"].Size(), 0u);
}

TEST_F(Guilds, CanBeFoundedWithAllTheGoldThatOneHas) {
    const int64_t all = ann.Gold();
    host.Levers().ChangeData("properties",
                             [=](Json& data) { data["GuildConfigInfo"]["creationCost"]["amount"] = all; });
    Found();
    EXPECT_EQ(ann.Gold(), 0);
}

TEST_F(Guilds, AJoinRequestOutlastsTheTalkAndIsShownToANewLeader) {
    Person cid(host, "Cid");
    const std::string id = Found("true");
    bob.Join(id);
    ann.Do("Guilds_AcknowledgeJoinRequest", Json::Object({{"requestingPlayerId", bob.userId}, {"approved", 1}}));
    cid.Join(id);
    ann.Do("Guilds_SendGuildInvite", Target("dilly"));
    host.Pass(kMinute);
    ann.Do("Guilds_SetMemberRole", Json::Object({{"targetPlayerId", "dilly"}, {"newRole", kCoLeader}}));
    for (int line = 0; line < 101; ++line) {
        host.Pass(kSecond);
        ann.Do("Feeds_PostGuildChat", J("{'message': 'Hoot'}"));
    }
    bob.inbox.clear();
    host.Pass(kSecond);
    ann.Do("Guilds_Leave");
    const auto isShown = [&](const Json& message) {
        const Json& change = message["data"];
        return change["event"]["type"] == "membershipInvite" && change["deleted"] == false &&
               change["event"]["playerId"] == cid.userId;
    };
    EXPECT_EQ(std::ranges::count_if(bob.inbox, isShown), 1);
    EXPECT_EQ(RoleOf(bob.Guild(), bob.userId), "3") << "a person, though a resident was above him";
}

TEST_F(Guilds, OfResidentsLeaveANameToThePlayersWhoHaveTakenIt) {
    ann.Disconnect();
    bob.Disconnect();
    host.server.reset();
    server::Database(host.settings.database).Run("UPDATE guilds SET id = 'players' WHERE id = 'foxes'");
    host.Restart();
    ann.Connect();
    EXPECT_EQ(ann.Do("Guilds_SearchByName", J("{'searchText': 'two foxes'}"))["matches"].Size(), 1u);
}

TEST_F(Guilds, ARequestOrAnInvitationWaitsForTheOtherSidesAnswer) {
    Person cid(host, "Cid");
    const std::string id = Found("true");
    EXPECT_EQ(bob.Do("Guilds_Join", Json::Object({{"teamId", id}}))["requestedToJoinPrivate"], true);
    EXPECT_EQ(bob.ErrorOf("Guilds_AcknowledgeGuildInvite", Json::Object({{"targetGuildId", id}, {"approved", 1}})),
              "GUILD_INVITE_GONE")
        << "nobody lets himself in";
    Json event = ann.TakePush("FeedEvent");
    while (event["event"]["type"] != "membershipInvite") event = ann.TakePush("FeedEvent");
    EXPECT_EQ(event["event"]["playerId"], bob.userId);
    ann.Do("Guilds_AcknowledgeJoinRequest", Json::Object({{"requestingPlayerId", bob.userId}, {"approved", 1}}));
    EXPECT_EQ(bob.TakePush("guildUpdate")["guild"]["teamId"], id);
    EXPECT_EQ(bob.PlayerData()["scriptData"]["guildJoinTime"], host.now);

    const Json approve = Json::Object({{"requestingPlayerId", cid.userId}, {"approved", 1}});
    ann.Do("Guilds_SendGuildInvite", Target(cid.userId));
    EXPECT_EQ(cid.TakePush("FeedEvent")["event"]["payload"]["guildId"], id);
    EXPECT_EQ(ann.ErrorOf("Guilds_AcknowledgeJoinRequest", approve), "GUILD_INVITE_UNANSWERED");
    host.Pass(8 * kDay);
    EXPECT_EQ(cid.TakePush("FeedEvent")["deleted"], true) << "it lay there for a week";
    const Json accept = Json::Object({{"targetGuildId", id}, {"approved", 1}});
    EXPECT_EQ(cid.ErrorOf("Guilds_AcknowledgeGuildInvite", accept), "GUILD_INVITE_GONE");
    ann.Do("Guilds_SendGuildInvite", Target(cid.userId));
    cid.Do("Guilds_AcknowledgeGuildInvite", accept);
    EXPECT_EQ(cid.Guild()["members"].Size(), 3u);
}

TEST_F(Guilds, OfAHundredInvitationsTheOldestGivesWayButNobodyWhoAsks) {
    Person cid(host, "Cid");
    const std::string id = Found("true");
    bob.Join(id);
    ann.Do("Guilds_SendGuildInvite", Target(cid.userId));
    for (int count = 0; count < 100; ++count) {
        EXPECT_TRUE(cid.TakePush("FeedEvent")["deleted"] != true) << count;
        host.Pass(kSecond);
        TestClient invited(host, "elsewhere");
        invited.Register("User " + std::to_string(count));
        ann.Do("Guilds_SendGuildInvite", Target(invited.userId));
    }
    EXPECT_EQ(cid.TakePush("FeedEvent")["deleted"], true);
    const Json feed = ann.Do("Feeds_Get", Json::Object({{"feedId", id}, {"feedType", "guild"}}))["feedData"]["events"];
    const auto waits = [](const Json& event) { return event["type"] == "membershipInvite"; };
    EXPECT_EQ(std::ranges::count_if(feed.Items(), waits), 101);
    ann.Do("Guilds_AcknowledgeJoinRequest", Json::Object({{"requestingPlayerId", bob.userId}, {"approved", 1}}));
}

TEST_F(Guilds, ResidentsLetInWhoeverAsksAndJoinWhoeverInvitesThem) {
    EXPECT_EQ(bob.Do("Guilds_Join", J("{'teamId': 'skylarks'}"))["requestedToJoinPrivate"], true);
    host.Pass(kMinute);
    EXPECT_EQ(bob.TakePush("guildUpdate")["guild"]["teamId"], "skylarks");
    const Json wren = ann.Do("Player_GetSocialProfile", Target("wren"));
    EXPECT_EQ(wren["guildProfile"]["displayName"], "Two Foxes");
    EXPECT_EQ(wren["socialPlayer"]["isMatchmakingCompatible"], false);

    Found();
    ann.Do("Guilds_SendGuildInvite", Target("wren"));   // has one
    ann.Do("Guilds_SendGuildInvite", Target("dilly"));  // has none
    host.Pass(kMinute);
    EXPECT_EQ(RoleOf(ann.Guild(), "dilly") + RoleOf(ann.Guild(), "wren"), "0none");
    ann.Do("Guilds_Leave");
    EXPECT_EQ(bob.Do("Guilds_SearchByName", J("{'searchText': 'night'}"))["matches"].At(0)["leaderDisplayName"],
              "Dilly Brook")
        << "a resident follows, too";
}

TEST_F(Guilds, AResidentWhoTakesOverLetsInWhoHasAsked) {
    const std::string id = Found("true");
    bob.Join(id);
    host.Pass(kMinute);
    EXPECT_TRUE(bob.Guild().IsNull()) << "a person answers himself";
    ann.Do("Guilds_SendGuildInvite", Target("dilly"));
    host.Pass(kMinute);
    ann.Do("Guilds_Leave");
    host.Pass(kMinute);
    EXPECT_EQ(bob.TakePush("guildUpdate")["guild"]["teamId"], id);
}

TEST_F(Guilds, WhoWasSentAwayHasToAskForADay) {
    const std::string id = Found();
    bob.Join(id);
    ann.Do("Guilds_SendGuildInvite", Target("dilly"));
    host.Pass(kMinute);
    ann.Do("Guilds_Kick", Json::Object({{"kickedPlayerId", bob.userId}}));
    EXPECT_EQ(bob.Do("Guilds_Join", Json::Object({{"teamId", id}}))["requestedToJoinPrivate"], true);
    ann.Do("Guilds_Leave");
    host.Pass(23 * kHour);
    EXPECT_TRUE(bob.Guild().IsNull()) << "nor does a resident let him in";
    host.Pass(kHour);
    EXPECT_EQ(bob.Guild()["teamId"], id);
}

TEST_F(Guilds, HearOfALevelAndOfTheirLeadersName) {
    bob.Join(Found());
    bob.inbox.clear();
    ann.Do("DEV_AwardXP", J("{'xp': 1000}"));
    EXPECT_GT(bob.TakePush("socialPlayerUpdate")["player"]["level"].AsInt(), 3);
    Json seen = bob.Do("Player_GetSocialProfile", Target(ann.userId))["socialPlayer"];
    EXPECT_EQ(seen["displayName"].ToText() + seen["hasName"].ToText(), "\"Ann\"true") << "as others know her";
    EXPECT_EQ(ann.Do("Player_GetSocialProfile", Target(ann.userId))["socialPlayer"]["hasName"], false);
    ann.Ask(".changeUserDetails", J("{'displayName': 'Anna'}"));
    EXPECT_EQ(bob.TakePush("guildProfileUpdate")["profile"]["leaderDisplayName"], "Anna");
}

TEST_F(Guilds, AFormTellsWhatThePlayerCanMend) {
    Found();
    const std::tuple<const char*, const char*, const char*> forms[] = {
        {"night owls", "", "['guildName']"},      {"Ow", "", "['guildName']"},
        {"Owls  and", "", "['guildName']"},       {"An owl of many letters", "", "['guildName']"},
        {"Owl<b>", "", "['guildName']"},          {"Nazi Owls", "", "['guildName']"},
        {"Eulen", "What a shit", "['infoText']"}, {"Совы 3", "We hoot.\nYou too?", ""},
    };
    for (const auto& [name, description, badFields] : forms) {
        Json config = Config(name);
        config["guildConfig"]["infoText"] = description;
        const Json error = bob.Ask("Guilds_CreateAndJoin", config)["error"];
        EXPECT_EQ(error["badFields"], *badFields ? J(badFields) : Json()) << name;
    }
    Json config = Config("Owls");
    config["guildConfig"]["emblemConfig"] = "V1:020A00101F01";
    EXPECT_EQ(ann.ErrorOf("Guilds_Update", config), "INVALID_ATTRIBUTE") << "that effect can't be chosen";
}

TEST_F(Guilds, TheCometIsFilledFromTuesdayToSundayAndWaitsForEachWhoHelped) {
    const std::string id = Found();
    bob.Join(id);
    ann.Fight(0);
    bob.Fight(1);
    const Json first = ann.Guild()["chestEvents"];
    const int64_t event = ann.OwnPart()["idx"].AsInt();
    const auto scoreOf = [](const Json& events, int64_t idx) {
        for (const Json& one : events.Items()) {
            if (one["chestIdx"] == idx) return one["score"].AsInt();
        }
        return int64_t{-1};
    };
    EXPECT_EQ(scoreOf(first, event), 4);
    EXPECT_EQ(scoreOf(first, event + 1), 0) << "the next one is always known";
    EXPECT_EQ(ann.OwnPart()["points"], 3);
    const auto contribute = [&](Person& who, int points) {
        who.Do("DEV_ContributeToGuildChest", Json::Object({{"player", ""}, {"points", points}}));
    };
    const Json claim = J("{'claimType': 'GuildChest', 'useResponseTracking': 0, 'slotIndex': 7}");
    contribute(ann, 57);
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", claim), "NO_CHEST_IS_DUE") << "it still runs";

    host.Pass(6 * kDay);  // a Monday
    contribute(bob, 100);
    host.Pass(kDay + kHour);
    contribute(ann, 200);
    EXPECT_EQ(ann.OwnPart()["idx"], event) << "last week's comet still waits";
    EXPECT_EQ(scoreOf(bob.Guild()["chestEvents"], event), 61) << "nothing counts on a Monday";
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", claim)["gachaDefId"], "GuildChestLvl1");
    EXPECT_EQ(ann.OwnPart(),
              Json::Object({{"idx", event + 1}, {"points", 200}, {"lastClaimed", event}, {"eligibleFromIdx", 0}}));
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", claim), "NO_CHEST_IS_DUE");

    // Who has scored for one guild takes part in another's from the next event on.
    ann.Do("Guilds_Leave");
    ann.Join("foxes");
    EXPECT_EQ(ann.OwnPart()["eligibleFromIdx"], event + 2);
    contribute(ann, 50);
    EXPECT_EQ(ann.OwnPart()["points"], 0);
    EXPECT_EQ(scoreOf(bob.Guild()["chestEvents"], event + 1), 200) << "they stay with the guild";
}

TEST_F(Guilds, ResidentsAloneBringTheirCometToTheSecondLevel) {
    ann.Join("kettle");
    host.Pass(13 * kDay);
    const Json guild = ann.Guild();
    for (const Json& event : guild["chestEvents"].Items()) {
        if (event["endTimeStamp"].AsInt() > host.now) continue;
        EXPECT_GE(event["score"].AsInt(), 160);
        EXPECT_LE(event["score"].AsInt(), 200);
    }
}

TEST_F(Guilds, AResidentBringsNothingToACometBeforeHisTime) {
    Found();
    host.Pass(7 * kDay);
    ann.Do("Guilds_SendGuildInvite", Target("morrow"));
    host.Pass(kHour);  // he comes
    host.Pass(3 * kDay);
    const std::vector<Json> events = ann.Guild()["chestEvents"].Items();
    EXPECT_EQ(events.at(0)["score"], 0) << "it was over when he came";
    EXPECT_GT(events.at(1)["score"].AsInt(), 60);
}

TEST_F(Guilds, SendingAResidentAwayBringsTheCometNothing) {
    Found();
    for (const char* resident : {"morrow", "dilly"}) ann.Do("Guilds_SendGuildInvite", Target(resident));
    host.Pass(kMinute);
    host.Pass(3 * kDay);
    const auto score = [&] {
        int64_t all = 0;
        const Json guild = ann.Guild();
        for (const Json& event : guild["chestEvents"].Items()) all += event["score"].AsInt();
        return all;
    };
    const int64_t before = score();
    EXPECT_GT(before, 0);
    ann.Do("Guilds_Kick", J("{'kickedPlayerId': 'morrow'}"));
    EXPECT_EQ(score(), before);
}

TEST_F(Guilds, WhoLooksAtTheMembersHearsWhatTheyDo) {
    bob.Join(Found());
    const auto tell = [&](const char* code) {
        bob.Do("Player_UpdatePresence", Json::Object({{"presenceString", code}}));
        return ann.TakePush("socialPlayerPresence")["presence"];
    };
    EXPECT_EQ(tell("FE"), Json()) << "nobody has asked";
    ann.Do("Player_UpdateMessageListening", J("{'interestedInPresenceUpdates': 1}"));
    EXPECT_EQ(tell("FE"), "FE") << "unchanged, and told all the same";
    host.Pass(61 * kSecond);
    EXPECT_EQ(tell("MM"), Json());
    ann.Do("Player_UpdateMessageListening", J("{'interestedInPresenceUpdates': 1}"));
    bob.Disconnect();
    EXPECT_EQ(ann.TakePush("socialPlayerPresence")["presence"], "OFFLINE");
    const int64_t goneAt = host.now;
    host.Pass(kHour);
    EXPECT_EQ(ann.Do("Player_GetSocialProfile", Target(bob.userId))["socialPlayer"]["lastSeen"], goneAt);
}

TEST_F(Guilds, WhoChangesHisPresenceTooFastIsToldOfOnceMore) {
    bob.Join(Found());
    ann.Do("Player_UpdateMessageListening", J("{'interestedInPresenceUpdates': 1}"));
    std::vector<std::string> heard;
    const auto listen = [&] {
        for (Json push = ann.TakePush("socialPlayerPresence"); !push.IsNull();
             push = ann.TakePush("socialPlayerPresence"))
            heard.push_back(push["presence"].AsString());
    };
    for (int times = 0; times < 100; ++times) {
        bob.Do("Player_UpdatePresence", J(times % 2 ? "{'presenceString': 'MP'}" : "{'presenceString': 'FE'}"));
    }
    listen();
    EXPECT_EQ(heard.size(), 10u);
    for (int second = 0; second < 20; ++second) host.Pass(kSecond);
    listen();
    EXPECT_EQ(heard.size(), 11u);
    EXPECT_EQ(heard.back(), "MP") << "his last word";
}

TEST_F(Guilds, StandOnTheirBoardFromTheFoundingToTheEnd) {
    const auto own = [&](Person& who) {
        return who.Do("Leaderboard_Get",
                      J("{'leaderboardType': 'guild', 'aroundMe': 1, 'entryListSize': 3}"))["localEntry"];
    };
    EXPECT_TRUE(own(ann).IsNull());
    const std::string id = Found();
    EXPECT_EQ(own(ann)["score"], 200);
    bob.Join(id);
    EXPECT_EQ(own(ann)["score"], 400);
    Json config = Config("Owls");
    config["guildConfig"]["minRankPoints"] = 3000;
    ann.Do("Guilds_Update", config);
    EXPECT_EQ(own(ann)["displayName"], "Owls");
    Person cid(host, "Cid");
    const auto isSuggested = [&] {
        return cid.Do("Guilds_GetRecommended")["suggestions"].ToText().find(id) != std::string::npos;
    };
    EXPECT_FALSE(isSuggested()) << "he hasn't the points";
    ann.Do("DEV_AwardRankPoints", J("{'rankPoints': 50}"));
    EXPECT_EQ(own(bob)["score"], 450);
    ann.Do("Guilds_Disband");
    const Json board =
        bob.Do("Leaderboard_Get", J("{'leaderboardType': 'guild', 'aroundMe': 0, 'entryListSize': 100}"));
    EXPECT_EQ(board.ToText().find(id), std::string::npos);
}

TEST_F(Guilds, AreSuggestedFirstWhilePeopleComeBack) {
    const std::string id = Found();
    ann.Do("DEV_AwardRankPoints", J("{'rankPoints': 3000}"));  // otherwise hers would suit him best
    const auto first = [&] { return bob.Do("Guilds_GetRecommended")["suggestions"].At(0)["teamId"].AsString(); };
    for (int visit = 0; visit < 2; ++visit) {
        ann.Disconnect();
        host.Pass(13 * kDay);
        EXPECT_EQ(first(), id);
        ann.Connect();
    }
    ann.Disconnect();
    host.Pass(15 * kDay);
    EXPECT_NE(first(), id);
}

// Counted by the database, since a clock would tell of the machine.
TEST(ManyGuilds, CostHardlyMoreThanFewOnceTheyAreAddedUp) {
    const std::pair<const char*, const char*> requests[] = {
        {"Leaderboard_Get", "{'leaderboardType': 'guild', 'aroundMe': 0, 'entryListSize': 25}"},
        {"Guilds_GetRecommended", "{}"}};
    int64_t steps[2][2];
    for (const int many : {0, 1}) {
        TestServer host(true);
        NewPlayer ann(host, "Ann");
        ann.Disconnect();
        AddGuilds(host, many ? 2000 : 20);
        ann.Connect();
        for (const int request : {0, 1}) {
            const auto& [key, attributes] = requests[request];
            ann.Do(key, J(attributes));
            host.Levers().TakeDatabaseSteps();
            ann.Do(key, J(attributes));
            steps[request][many] = host.Levers().TakeDatabaseSteps();
        }
    }
    for (const int request : {0, 1}) {
        EXPECT_GT(steps[request][0], 100);
        EXPECT_LT(steps[request][1], 2 * steps[request][0]) << requests[request].first;
    }
}

TEST_F(Guilds, AReportIsKeptOnceADayForEachTarget) {
    const Json report =
        J("{'targetId': 'wren', 'reportType': 'Player', 'reportReason': 'name', 'reportDetail': 'Rude\u009b2J'}");
    EXPECT_EQ(ann.ErrorOf("ReportToCS", report), "");
    EXPECT_EQ(server::Database(host.settings.database).First("SELECT detail FROM reports")->Text(0), "Rude 2J")
        << "it steers no terminal";
    EXPECT_EQ(ann.ErrorOf("ReportToCS", report), "ALREADY_REPORTED");
    EXPECT_EQ(bob.ErrorOf("ReportToCS", report), "");
    host.Pass(kDay);
    EXPECT_EQ(ann.ErrorOf("ReportToCS", report), "");

    std::string error;
    for (int times = 0; times < 20; ++times) error = ann.ErrorOf("ReportToCS", report);
    EXPECT_EQ(error, "TOO_MANY_REQUESTS");
}

TEST_F(Guilds, AReportedDescriptionAccusesNobodyElse) {
    Json config = Config("Night Owls");
    config["guildConfig"]["infoText"] = "hi\n2026-12-28|Player|Bob|cheating";
    ann.Do("Guilds_CreateAndJoin", config);
    const Json report = Json::Object(
        {{"targetId", ann.Guild()["teamId"]}, {"reportType", "Guild"}, {"reportReason", "name"}, {"reportDetail", ""}});
    EXPECT_EQ(bob.ErrorOf("ReportToCS", report), "");
    const std::string said = "Night Owls: hi 2026-12-28|Player|Bob|cheating";
    server::Database database(host.settings.database);
    EXPECT_EQ(database.First("SELECT target_said FROM reports")->Text(0), said);

    database.Run("UPDATE reports SET target_said = replace(target_said, 'hi ', 'hi' || char(10))");
    database.Run("UPDATE versions SET version = 1 WHERE feature = 'reports'");
    host.Restart();
    EXPECT_EQ(database.First("SELECT target_said FROM reports")->Text(0), said) << "an older server has kept its lines";
}

}  // namespace
}  // namespace server_test
