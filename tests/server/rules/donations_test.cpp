#include <gtest/gtest.h>

#include <set>

#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

// Two people in a guild of residents, for two hours. It is a Tuesday.
class Donations : public testing::Test {
protected:
    Donations() {
        host.Pass(0);  // what happens by the clock begins with the first tick
        for (NewPlayer* one : {&ann, &bob}) one->Do("Guilds_Join", J("{'teamId': 'foxes'}"));
        host.Pass(2 * kHour);
    }
    static std::string AskFor(NewPlayer& who, const char* unitId) {
        return who.ErrorOf("CardDonation_OpenNewRequest", Json::Object({{"unitId", unitId}}));
    }
    static Json Give(NewPlayer& giver, const std::string& to, int cards, const char* unitId = c_card) {
        return giver.Do("CardDonation_MakeDonation",
                        Json::Object({{"targetPlayerId", to}, {"unitId", unitId}, {"numberToDonate", cards}}));
    }
    static int64_t Copies(NewPlayer& who, const std::string& unitId = c_card) {
        const Json inventory = who.Do("Player_GetInventory")["playerInventory"];
        for (const Json& card : inventory["unitList"].Items()) {
            if (card["unitId"].AsString() == unitId) return card["levelProgress"].AsInt();
        }
        return 0;
    }
    static Json Requests(NewPlayer& who) {
        const Json feed = who.Do("Feeds_Get", J("{'feedId': 'foxes', 'feedType': 'guild'}"))["feedData"]["events"];
        Json requests = Json::Array();
        for (const Json& event : feed.Items()) {
            if (event["type"].AsString() == "cardDonationRequest") requests.Add(event);
        }
        return requests;
    }
    // The residents keep their cards.
    TestServer& HostOfPeople() {
        host.Levers().ChangeData("feeds", [](Json& feeds) { feeds["fromResidents"] = J("[0, 0, 0]"); });
        host.Levers().ChangeData("new_player", [](Json& start) { start["copiesByRarity"] = J("[10, 10, 10, 10]"); });
        return host;
    }

    static constexpr const char* c_card = "uFootman";
    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    NewPlayer ann{HostOfPeople(), "Ann"}, bob{host, "Bob"};
};

TEST_F(Donations, CardsChangeHandsAndNoneIsLostOrDoubled) {
    EXPECT_EQ(AskFor(ann, c_card), "");
    const int64_t all = Copies(ann) + Copies(bob), gold = bob.Gold();
    ann.inbox.clear();
    const Json given = Give(bob, ann.userId, 3);
    EXPECT_EQ(given["receivedCount"], 3);
    EXPECT_EQ(given["rewardItems"], J("[{'currencyType': 'softCurrency', 'amountToGive': 6}]"));
    EXPECT_TRUE(given["trackedResponseId"].AsString().starts_with("cardDonations_makeDonation|"));
    EXPECT_EQ(ann.TakePush("specificInventoryUnitUpdate")["inventoryItem"]["levelProgress"], Copies(ann));
    EXPECT_EQ(Copies(ann) + Copies(bob), all);
    EXPECT_EQ(bob.Gold(), gold + 6);
    EXPECT_EQ(Requests(ann).At(0)["payload"]["donators"][bob.userId], J("{'displayName': 'Bob', 'countDonated': 3}"));

    EXPECT_EQ(Give(bob, ann.userId, 1)["userErrorLocCode"], "DONATION_SHARE_REACHED");
    EXPECT_EQ(Give(ann, ann.userId, 1)["userErrorLocCode"], "DONATION_REQUEST_OVER") << "it is her own";
    EXPECT_EQ(Give(ann, bob.userId, 1)["userErrorLocCode"], "DONATION_REQUEST_OVER") << "he asks for nothing";
    EXPECT_EQ(Copies(ann) + Copies(bob), all);

    const Json finished = Json::Object({{"receivedCount", 3}, {"requestedCount", 8}});
    EXPECT_FALSE(ann.Do("CardDonation_TryCleanupDonationRequest").Has("unitId")) << "it is still open";
    host.Pass(8 * kHour);
    const Json told = ann.Do("CardDonation_TryCleanupDonationRequest");
    EXPECT_EQ(told["receivedCount"], 3);
    EXPECT_EQ(told["finalDonators"].Size(), 1u);
    EXPECT_FALSE(ann.Do("CardDonation_TryCleanupDonationRequest").Has("unitId")) << "told once";
}

TEST_F(Donations, WhatNobodyMayAskForIsRefused) {
    const std::pair<const char*, const char*> cards[] = {
        {"generalBrugnarr", "DONATION_REQUEST_CARD"}, {"nobody", "DONATION_REQUEST_CARD"},
        {"uDrake", "DONATION_REQUEST_WEEKEND"},       {c_card, ""},
        {"uArcher", "DONATION_REQUEST_WAIT"},
    };
    for (const auto& [card, error] : cards) EXPECT_EQ(AskFor(ann, card), error) << card;
    NewPlayer eve(host, "Eve");
    EXPECT_EQ(AskFor(eve, c_card), "GUILD_NOT_IN_ONE");
    EXPECT_EQ(Give(eve, ann.userId, 1)["userErrorLocCode"], "DONATION_REQUEST_OVER");
    eve.Do("Guilds_Join", J("{'teamId': 'foxes'}"));
    EXPECT_EQ(AskFor(eve, c_card), "DONATION_REQUEST_GUILD_MEMBER_DURATION_TOO_SHORT");
    EXPECT_EQ(Give(eve, ann.userId, 1)["userErrorLocCode"], "DONATION_GUILD_MEMBER_DURATION_TOO_SHORT");
    host.Pass(4 * kDay);
    EXPECT_EQ(AskFor(ann, "uDrake"), "") << "a Saturday";
}

TEST_F(Donations, AWaitCostsWhatIsLeftOfItAndAnAdvertTakesHalf) {
    const auto rush = [&](int viaAdvert) {
        return ann.Ask("CardDonation_RushRequestBlockTimer", Json::Object({{"viaAdvert", viaAdvert}}));
    };
    const auto gems = [&] { return ann.PlayerData()["currencies"]["hardCurrency"].AsInt(); };
    AskFor(ann, c_card);
    const int64_t before = gems(), start = host.now;
    EXPECT_EQ(ann.PlayerData()["scriptData"]["cardRequestBlockData"]["endTime"], start + 8 * kHour);
    EXPECT_EQ(rush(1)["scriptData"]["newBlockData"]["endTime"], start + 4 * kHour);
    EXPECT_EQ(rush(1)["error"]["error"], "NOT_ALLOWED") << "once";
    host.Pass(kMinute);
    const Json paid = rush(0)["scriptData"];
    EXPECT_EQ(paid["paid"], J("{'currencyType': 'hardCurrency', 'amount': 10}"));
    EXPECT_EQ(paid["newBlockData"], J("{'rushedWithAdvert': true, 'rushedWithCurrency': true}"));
    EXPECT_EQ(gems(), before - 10);
    const auto kept = [&] { return ann.Do("TrackedResponses_GetPending")["trackedResponses"].Members().size(); };
    const size_t rushes = kept();
    EXPECT_FALSE(rush(0)["scriptData"].Has("paid")) << "it is over";
    EXPECT_EQ(kept(), rushes);
    EXPECT_EQ(AskFor(ann, c_card), "DONATION_REQUEST_TWICE");
    EXPECT_EQ(AskFor(ann, "uArcher"), "");
}

TEST_F(Donations, WhoLeavesKeepsWhatCameAndEndsHisRequests) {
    AskFor(ann, c_card);
    Give(bob, ann.userId, 1);
    ann.Do("Guilds_Leave");
    EXPECT_EQ(Give(bob, ann.userId, 1)["userErrorLocCode"], "DONATION_REQUEST_OVER");
    EXPECT_EQ(ann.Do("CardDonation_TryCleanupDonationRequest")["receivedCount"], 1);
}

// --- Alone among residents

TEST_F(Donations, WhoWakesAfterHoursIsToldOfAllThatFellDue) {
    host.Levers().ChangeData("feeds", [](Json& feeds) { feeds["fromResidents"] = J("[0.5, 0.5, 0.33]"); });
    const int64_t before = Copies(ann);
    AskFor(ann, c_card);
    host.now += 9 * kHour;  // he asks before the server has looked at its clock
    EXPECT_EQ(ann.Do("CardDonation_TryCleanupDonationRequest")["receivedCount"], 4);
    EXPECT_EQ(Copies(ann), before + 4);
}

TEST_F(Donations, WhoHasGivenHisShareFindsAnotherRequestWithinTwoHours) {
    ann.Do("Guilds_Leave");
    host.Pass(kMinute);
    std::set<std::string> askedFor;
    int mostAtOnce = 0;
    for (int minute = 0; minute < 120; ++minute) {
        const Json requests = Requests(bob);
        mostAtOnce = std::max(mostAtOnce, static_cast<int>(requests.Size()));
        for (const Json& request : requests.Items()) {
            const std::string unitId = request["payload"]["unitId"].AsString();
            while (Give(bob, request["playerId"].AsString(), 1, unitId.c_str()).Has("receivedCount")) {
                askedFor.insert(request["id"].AsString());
            }
        }
        host.Pass(kMinute);
    }
    EXPECT_EQ(askedFor.size(), 2u);
    EXPECT_EQ(mostAtOnce, 1);
    EXPECT_EQ(Requests(bob).Size(), 0u) << "for an hour";

    // Who leaves as soon as he has given begins the hour, too.
    host.Pass(kHour);
    const Json request = Requests(bob).At(0);
    const std::string unitId = request["payload"]["unitId"].AsString();
    while (Give(bob, request["playerId"].AsString(), 1, unitId.c_str()).Has("receivedCount")) {
    }
    bob.Disconnect();
    host.Pass(kHour);
    bob.Connect();
    host.Pass(kMinute);
    EXPECT_EQ(Requests(bob).Size(), 1u);
}

TEST_F(Donations, ResidentsGiveAlsoWhileNobodyIsThereAndAskForWhatOneHas) {
    host.Levers().ChangeData("feeds", [](Json& feeds) { feeds["fromResidents"] = J("[0.5, 0.5, 0.33]"); });
    const int64_t before = Copies(ann);
    AskFor(ann, c_card);
    host.Pass(50 * kSecond);
    EXPECT_EQ(Copies(ann), before + 1) << "the first comes at once";
    ann.Disconnect();
    host.now += 9 * kHour;
    ann.RestartServer();
    host.Pass(0);
    host.Pass(kMinute);
    EXPECT_EQ(Copies(ann), before + 4) << "about half in the end";
    host.Pass(kMinute);

    const auto asked = [&] {
        const Json requests = Requests(ann);
        for (const Json& request : requests.Items()) {
            if (request["playerId"].AsString().size() < 10) return request;
        }
        return Json();
    };
    const Json request = asked();
    const std::string unitId = request["payload"]["unitId"].AsString();
    EXPECT_GT(Copies(ann, unitId), 0);
    EXPECT_EQ(Give(ann, request["playerId"].AsString(), 1, unitId.c_str())["receivedCount"], 1);
}

}  // namespace
}  // namespace server_test
