/*
 * Tests the chests of a player through the requests a client sends: free ones that come with time,
 * won ones that lie in four slots until they unlock, and ones opened by promo codes or other
 * features. A test changes the server's data where it needs to, lets a player fight, moves
 * host.now by hand and compares the answers with what the server then tells of inventory and
 * currencies. Time passes only where host.now is set, so limits are checked to the last unit.
 * Disconnecting and restarting the server in between shows that waiting and unlocking follow from
 * stored times.
 */
#include "server/rules/chests.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <utility>

#include "server/rules/store.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using testing::ElementsAre;

// Rules that only a test has: each gives what a feature would.
class Givers {
public:
    Givers() {
        // The server must find these rules when it starts, so a Givers has to exist before the
        // TestServer does.
        server::Features().push_back(
            {.name = "givers", .rules = {{"Test_GivePass", {}, GivePass}, {"Test_GiveLesson", {}, GiveLesson}}});
        // The answerer either refuses or names the kind of chest to open; the ordinary claim does
        // the rest. A claim with slotIndex 0 opens a silver chest as often as it is asked for, any
        // other slot is refused with NOT_DUE.
        server::AnswerChestClaims("TestGift", [](server::Call& call) {
            if (call.Int("slotIndex") != 0) throw server::Refusal("NOT_DUE");
            return std::string("MatchWinSilver");
        });
    }
    // Takes away the last feature of the list, which is this one only as long as nobody adds
    // another after it.
    ~Givers() { server::Features().pop_back(); }

private:
    // Gives the season pass with which a second chest can be queued while one unlocks.
    static Json GivePass(server::Call& call) {
        server::GiveSeasonPass(call, call.player);
        return {};
    }
    // The chest arrives unlocked, so it can be claimed at once without a start or a wait.
    static Json GiveLesson(server::Call& call) {
        server::PutChestIntoFirstSlot(call, call.player, "FTUEBox1", server::ChestState::Unlocked);
        return {};
    }
};

class Chests : public testing::Test {
protected:
    // A player with shortcuts to what the chest tests look at. Each reading asks the server again,
    // so a value kept in a variable stays as it was before the next request.
    struct Owner : NewPlayer {
        using NewPlayer::NewPlayer;

        Json Inventory() { return Do("Player_GetInventory")["playerInventory"]; }
        Json Slot(int slot) { return Inventory()["matchWinGachaBoxList"].At(slot); }
        size_t FreeChests() { return Inventory()["periodicGachaBoxList"].Size(); }
        int64_t Gems() { return PlayerData()["currencies"]["hardCurrency"].AsInt(); }
        // Counts by levelProgress; a card the player doesn't own gives 0. The inventory has a name
        // because the loop walks a list inside it, which must live until the loop ends.
        int Copies(const std::string& unitId) {
            const Json inventory = Inventory();
            for (const Json& card : inventory["unitList"].Items()) {
                if (card["unitId"].AsString() == unitId) return static_cast<int>(card["levelProgress"].AsInt());
            }
            return 0;
        }

        // The slot matters for MatchWin claims and for TestGift, whose answerer reads it too.
        static Json ClaimOf(std::string_view type, int slot = 0) {
            return Json::Object({{"claimType", type}, {"useResponseTracking", 1}, {"slotIndex", slot}});
        }
        static Json At(int slot) { return Json::Object({{"slotIndex", slot}}); }
        // The gems are what the client offers, not what is paid: the server works out its own
        // price, refuses an offer below it and takes no more than the price. Adverts go with an
        // offer of 0.
        static Json RushOf(int slot, int gems, bool isAdvert = false) {
            return Json::Object({{"slotIndex", slot}, {"hardCurrencyProvided", gems}, {"isAdvert", isAdvert ? 1 : 0}});
        }
        static Json PromoOf(std::string_view code) {
            return Json::Object({{"claimType", "Promo"}, {"useResponseTracking", 1}, {"promoCode", code}});
        }
    };

    // A chest of that kind in the next slot. The first win of the cycle is bronze.
    void Win(const char* kind) {
        // A cycle with a single kind makes the next win give it, whatever was won before. It stays
        // in force for later fights of the test.
        host.Levers().ChangeData("chests", [&](Json& chests) { chests["winCycle"] = Json::Array({kind}); });
        ann.Fight(0);
    }

    // The order of these three matters: the rules are registered before the server starts and, as
    // members go in reverse order, removed only after the player and the server are gone.
    Givers givers;
    // Adverts give something only in development; without it they are refused with
    // ADVERTS_PAY_NOTHING.
    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    Owner ann{host, "Ann"};
};

TEST_F(Chests, TheFreeOneIsThereAtOnceAndGivesWhatItTells) {
    const int64_t gold = ann.Gold();
    // Emptied so that only a message sent because of the claim could be found in it.
    ann.inbox.clear();
    Json claim = ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"));
    EXPECT_TRUE(ann.inbox.empty()) << "the client adds by itself";
    EXPECT_EQ(claim["gachaDefId"], "PeriodicFree");
    EXPECT_EQ(claim["awarded"]["currencies"], J("{'softCurrency': 40}"));
    EXPECT_EQ(claim["periodicGachaBoxList"], J("[]"));
    EXPECT_EQ(claim["lastPeriodicGachaAward"], host.now);
    ASSERT_EQ(claim["awarded"]["units"].Size(), 1u);
    const Json card = claim["awarded"]["units"].At(0);
    EXPECT_EQ(card["count"], 4);
    EXPECT_EQ(ann.Gold(), gold + 40);
    // At least, not exactly: the card is drawn, and a new player may own copies of it already.
    EXPECT_GE(ann.Copies(card["unitId"].AsString()), 4);
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic")), "NO_FREE_CHEST");

    // The stored answer is the one the client got except for SERVER_TIME, so that goes before the
    // two are compared.
    claim.Erase("SERVER_TIME");
    const std::string id = claim["trackedResponseId"].AsString();
    EXPECT_TRUE(id.starts_with("gacha|"));
    EXPECT_EQ(ann.Do("TrackedResponses_GetPending")["trackedResponses"], Json::Object({{id, claim}}));
}

TEST_F(Chests, FreeOnesComeEveryEightHoursAlsoWhileNobodyIsThereAndThreeWaitAtMost) {
    const int64_t start = host.now;
    // Takes the chest that is there from the beginning, so the count starts at 0 and the eight
    // hours run from start.
    ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"));
    const auto waitingAfter = [&](int64_t time) {
        ann.Disconnect();
        host.now = start + time;
        ann.RestartServer();
        return ann.FreeChests();
    };
    EXPECT_EQ(waitingAfter(8 * kHour - 1), 0u);
    // 17 hours hold two full spans of 8. The hour left over isn't lost: the last award is set to
    // 16 hours, not to 17.
    EXPECT_EQ(waitingAfter(17 * kHour), 2u);
    EXPECT_EQ(ann.Inventory()["lastPeriodicGachaAward"], start + 16 * kHour) << "the next one is due at 24";
    // The third came at 24 hours and then the count stood still; without the limit there would be
    // 12.
    EXPECT_EQ(waitingAfter(100 * kHour), 3u);
    Json claim = ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"));
    EXPECT_EQ(claim["lastPeriodicGachaAward"], start + 100 * kHour) << "no time counts while three wait";
    // The claim at 100 hours started the clock anew, so the next is due at 108 and not at a
    // multiple of 8.
    EXPECT_EQ(waitingAfter(108 * kHour - 1), 2u);
    EXPECT_EQ(waitingAfter(108 * kHour), 3u);
}

TEST_F(Chests, EachWinBringsTheNextOfTheCycleForAsLongAsThereIsRoom) {
    host.Levers().ChangeData("chests",
                             [](Json& chests) { chests["winCycle"] = J("['MatchWinBronze', 'MatchWinGold']"); });
    // A lost fight brings no chest and doesn't move the cycle on: the first win after it still
    // gives the bronze one.
    EXPECT_EQ(ann.Fight(1)["rewardWonId"], "");
    for (const char* kind : {"MatchWinBronze", "MatchWinGold", "MatchWinBronze", "MatchWinGold"}) {
        const Json told = ann.Fight(0)["rewardWonId"];
        const Json claim = Json::Object({{"rewardEntryType", told}, {"useTrackedResponses", 1}});
        const Json inventory = ann.Inventory();
        // Asked twice with the same id, as a client may repeat itself: both answers name the same
        // chest and slot, and neither adds one.
        for (int time = 0; time < 2; ++time) {
            Json answer = ann.Do("ConsumePendingRewards", claim);
            const Json reward = answer["results"].At(0)["rewardItems"].At(0);
            EXPECT_EQ(reward["gachaBoxType"], kind);
            EXPECT_EQ(answer["playerInventory"], inventory) << "the chest lies in its slot already";
            EXPECT_EQ(inventory["matchWinGachaBoxList"].At(reward["gachaBoxAwardedSlotIndex"].AsInt())["gachaBoxType"],
                      kind);
        }
    }
    const Json full = ann.Inventory();
    // All four slots are taken, so a fifth win tells of no reward and leaves the inventory as it
    // is.
    EXPECT_EQ(ann.Fight(0)["rewardWonId"], "");
    EXPECT_EQ(ann.Inventory(), full);
}

TEST_F(Chests, AWonOneUnlocksWhileNobodyIsThereAndKeepsItsTier) {
    Win("MatchWinSilver");
    ann.Do("Gacha_MarkNewMatchWinBoxSeen", Owner::At(0));
    // A won chest doesn't unlock by itself; before its start it is as closed as during the wait.
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin")), "CHEST_IS_LOCKED");
    Json slots = ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(0))["matchWinGachaBoxList"];
    EXPECT_EQ(slots.At(0)["isUnlocking"], true);
    EXPECT_EQ(slots.At(0)["isNew"], false);
    EXPECT_EQ(slots.At(0)["unlockStartTime"], host.now);
    EXPECT_EQ(slots.At(0)["gachaGuaranteedContents"]["gachaTier"], 1);

    // The rank rises between the win and the claim, yet the chest must give what its stored tier 1
    // promised.
    ann.Do("DEV_AwardRankPoints", J("{'rankPoints': 3500}"));
    ann.Disconnect();
    // A silver chest takes 3 hours. One unit of time before the end it is still locked, and the
    // restart has neither shortened nor lengthened the wait.
    host.now += 3 * kHour - 1;
    ann.RestartServer();
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin")), "CHEST_IS_LOCKED");
    host.now += 1;
    Json claim = ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin"));
    EXPECT_EQ(claim["awarded"]["currencies"], J("{'softCurrency': 120, 'hardCurrency': 2}"));
    // A claimed slot stays in the list as an empty one, so the other chests keep their indexes.
    EXPECT_EQ(claim["matchWinGachaBoxList"].At(0), J("{'gachaBoxType': ''}"));
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin")), "SLOT_IS_EMPTY");
}

TEST_F(Chests, AVipsQueueGoesOnWhileNobodyIsThere) {
    const int64_t start = host.now;
    for (const char* kind : {"MatchWinBronze", "MatchWinSilver", "MatchWinBronze"}) Win(kind);
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(0));
    const Json refused = ann.Ask("Gacha_StartMatchWinBoxUnlock", Owner::At(1));
    EXPECT_EQ(refused["error"]["error"], "ANOTHER_CHEST_IS_UNLOCKING");
    EXPECT_EQ(refused["scriptData"]["matchWinGachaBoxList"].Size(), 4u) << "with it the client mends its own";

    ann.Do("Test_GivePass");
    host.now += kMinute;
    // Slot 2 is asked for before slot 1, so that the order of asking differs from the order of the
    // slots.
    EXPECT_EQ(ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(2))["matchWinGachaBoxList"].At(2)["isQueued"], true);
    host.now += kMinute;
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(1));
    ann.Disconnect();
    host.now = start + 4 * kHour;
    ann.RestartServer();
    std::vector<int64_t> starts;
    const Json slots = ann.Do("Gacha_ProcessQueuedMatchWinBox")["matchWinGachaBoxList"];
    for (const Json& slot : slots.Items()) starts.push_back((slot["unlockStartTime"].AsInt() - start) / kHour);
    EXPECT_EQ(slots.At(1)["isQueued"], false);
    // The fourth slot is empty and has no start worth comparing.
    starts.pop_back();
    // Hours after start, by slot: the bronze in 0 runs from 0 to 1, the bronze in 2 from 1 to 2,
    // and the silver in 1 from 2 to 5. At 4 hours it is therefore no longer queued but still
    // unlocking.
    EXPECT_THAT(starts, ElementsAre(0, 2, 1));

    host.now = start + 30 * kDay;
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 1))["gachaDefId"], "MatchWinSilver");
}

TEST_F(Chests, RushingCostsByTheTimeLeft) {
    // Set before Bob is created, as it is what a new player begins with. Ann exists already, so
    // the test needs a second player.
    host.Levers().ChangeData("new_player", [](Json& start) { start["currencies"]["hardCurrency"] = 60; });
    Owner bob(host, "Bob");
    host.Levers().ChangeData("chests", [](Json& chests) { chests["winCycle"] = J("['MatchWinSilver']"); });
    bob.Fight(0);
    bob.Fight(0);
    bob.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(0));
    host.now += 119 * kMinute;  // 61 are left: 13 steps of 5
    EXPECT_EQ(bob.ErrorOf("Gacha_RushMatchWinBox", Owner::RushOf(0, 12)), "PRICE_IS_HIGHER");
    host.now += kMinute;
    bob.inbox.clear();
    // 60 minutes are left now, 12 steps of 5. The offer of 13 is enough, but only 12 are taken: 60
    // - 12 = 48 gems.
    Json rushed = bob.Do("Gacha_RushMatchWinBox", Owner::RushOf(0, 13));
    EXPECT_TRUE(bob.inbox.empty());
    EXPECT_EQ(rushed["currencyConsumed"], 12);
    EXPECT_EQ(rushed["currencyShortCode"], "hardCurrency");
    EXPECT_EQ(bob.Do("Gacha_RushMatchWinBox", Owner::RushOf(0, 13))["currencyConsumed"], 0) << "it is open already";
    EXPECT_EQ(bob.Gems(), 48);

    // A chest that was never started costs its whole time: 180 minutes / 5 = 36. That leaves 12
    // gems, too few for the same price on the next silver one.
    EXPECT_EQ(bob.Do("Gacha_RushMatchWinBox", Owner::RushOf(1, 36))["currencyConsumed"], 36) << "one only stored";
    bob.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 0));
    bob.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 1));
    bob.Fight(0);
    const Json before = bob.Inventory();
    EXPECT_EQ(bob.ErrorOf("Gacha_RushMatchWinBox", Owner::RushOf(0, 36)), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(bob.Inventory(), before);
}

TEST_F(Chests, AnAdvertTakesAQuarterOfTheWholeTime) {
    Win("MatchWinSilver");
    Win("MatchWinSilver");
    ann.Do("Advert_MatchWinBoxHasAsked", Owner::At(0));
    EXPECT_EQ(ann.ErrorOf("Gacha_RushMatchWinBox", Owner::RushOf(0, 0, true)), "NO_ADVERT_NOW") << "it doesn't unlock";
    const int64_t start = host.now;
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(0));
    ann.Do("Test_GivePass");
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(1));
    // The first chest is unlocking and the second only queued; an advert counts for both.
    for (const int slot : {0, 1}) ann.Do("Gacha_RushMatchWinBox", Owner::RushOf(slot, 0, true));
    Json first = ann.Slot(0);
    // A quarter of 180 minutes is 45. The start moves back by that much, so the chest opens at 135
    // minutes instead of 180.
    EXPECT_EQ(first["unlockStartTime"], start - 45 * kMinute);
    EXPECT_EQ(Json::Array({first["advertsWatched"], first["askedForAdvert"]}), J("[1, true]"));
    EXPECT_EQ(ann.Slot(1)["isQueued"], true);

    host.now = start + 116 * kMinute;
    EXPECT_EQ(ann.ErrorOf("Gacha_RushMatchWinBox", Owner::RushOf(0, 0, true)), "NO_ADVERT_NOW") << "19 minutes left";
    host.now = start + 135 * kMinute;
    // The first ends at 135 minutes and the second begins there, less the 45 of the advert watched
    // while it was queued: 135 - 45 = 90.
    EXPECT_EQ(ann.Slot(1)["unlockStartTime"], start + 90 * kMinute) << "its own counts once it begins";
    // This second advert moves the start to 45 minutes and the end to 225. With 90 minutes left,
    // it is the number of adverts that refuses the next one, not the time.
    ann.Do("Gacha_RushMatchWinBox", Owner::RushOf(1, 0, true));
    EXPECT_EQ(ann.ErrorOf("Gacha_RushMatchWinBox", Owner::RushOf(1, 0, true)), "NO_ADVERT_NOW") << "two at the most";
}

TEST_F(Chests, AnAdvertMultipliesOneRewardOfAFreeOne) {
    host.Levers().ChangeData("properties", [](Json& properties) {
        properties["AdvertSettings"]["periodicMultiplierSettings"] = J("{'units': 3, 'softCurrency': 2}");
    });
    const auto bonusFor = [](std::string_view type, std::string_view id) {
        return Json::Object({{"rewardType", type}, {"rewardId", id}});
    };
    const Json gold = bonusFor("currencies", "softCurrency");
    EXPECT_EQ(ann.ErrorOf("Advert_GiveBonusGachaReward", gold), "NO_BONUS");
    Json claim = ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"));
    const std::string card = claim["awarded"]["units"].At(0)["unitId"].AsString();
    // None of these refusals may use up the bonus: the valid request after them still gets it.
    for (const Json& other :
         {bonusFor("currencies", "hardCurrency"), bonusFor("units", "uDrake"), bonusFor("x", "y")}) {
        EXPECT_EQ(ann.ErrorOf("Advert_GiveBonusGachaReward", other), "NO_BONUS") << other.ToText();
    }
    const int copies = ann.Copies(card);
    // The chest gave 4 copies already, so a multiplier of 3 adds 4 * (3 - 1) = 8 and makes 12 in
    // all.
    EXPECT_EQ(ann.Do("Advert_GiveBonusGachaReward", bonusFor("units", card))["amountGiven"], 8);
    EXPECT_EQ(ann.Copies(card), copies + 8);
    EXPECT_EQ(ann.ErrorOf("Advert_GiveBonusGachaReward", gold), "NO_BONUS") << "one a chest";
}

TEST_F(Chests, WithoutDevelopmentNoAdvertPays) {
    const auto isTold = [&] {
        return ann.Ask(".propertySet", J("{'shortCode': 'Client'}"))["propertySet"].Has("AdvertSettings");
    };
    EXPECT_TRUE(isTold());
    host.settings.development = false;
    // The changed setting is looked at after a restart; from then on the client isn't even told of
    // the advert settings.
    ann.RestartServer();
    EXPECT_FALSE(isTold());
    // A chest that unlocks and a free one just claimed are there, so the refusals below can't come
    // from having nothing to hurry or multiply.
    Win("MatchWinGold");
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(0));
    ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"));
    EXPECT_EQ(ann.ErrorOf("Gacha_RushMatchWinBox", Owner::RushOf(0, 0, true)), "ADVERTS_PAY_NOTHING");
    EXPECT_EQ(ann.ErrorOf("Advert_GiveBonusGachaReward", J("{'rewardType': 'units', 'rewardId': 'uArcher'}")),
              "ADVERTS_PAY_NOTHING");
}

TEST_F(Chests, PromoCodesOpenOneInTheirTime) {
    host.Levers().ChangeData("promo_codes", [](Json& codes) {
        codes["codes"] =
            J("[{'code': 'DECEMBER', 'chest': 'MatchWinGold', 'from': '2026-12-01', 'until': '2026-12-31'},"
              "{'code': 'JANUARY', 'chest': 'MatchWinGold', 'from': '2027-01-01', 'until': '2027-01-31'},"
              "{'code': 'AUTUMN', 'chest': 'MatchWinGold', 'from': '2026-09-01', 'until': '2026-11-30'}]");
    });
    // The code is stored in capitals and found in small letters too. That it opens a chest also
    // shows that the clock of the test stands in December 2026.
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", Owner::PromoOf("december"))["gachaDefId"], "MatchWinGold");
    const Json pending = ann.Do("TrackedResponses_GetPending")["trackedResponses"];
    const std::pair<const char*, const char*> refusals[] = {{"DECEMBER", "CODE_ALREADY_CLAIMED"},
                                                            {"JANUARY", "CODE_NOT_VALID_YET"},
                                                            {"AUTUMN", "CODE_EXPIRED"},
                                                            {"", "CODE_NOT_RECOGNIZED"}};
    for (const auto& [code, failure] : refusals) {
        // A refused code is an ordinary answer with a promoFailureCode, not an error, so it is
        // read with Do and not with ErrorOf.
        Json answer = ann.Do("Gacha_ClaimBoxContents", Owner::PromoOf(code));
        EXPECT_EQ(answer["promoFailureCode"], failure);
        EXPECT_FALSE(answer.Has("awarded"));
    }
    EXPECT_EQ(ann.Do("TrackedResponses_GetPending")["trackedResponses"], pending) << "nobody would resolve a refusal";
}

TEST_F(Chests, AHostileClientOpensNothingBeforeItsTimeAndNothingTwice) {
    Win("MatchWinBronze");
    Win("MatchWinGold");
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(1));
    ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"));
    // All that a wrongly accepted request could change: currencies, cards, slots and pending
    // answers. The clock stands still in this test, so a difference can come only from one of the
    // requests.
    const auto everything = [&] {
        return Json::Array({ann.PlayerData(), ann.Inventory(), ann.Do("TrackedResponses_GetPending")}).ToText();
    };
    const std::string before = everything();
    // Slot 0 holds a chest that was never started, slot 1 one that is unlocking, and the others
    // are empty. The free chest is claimed already.
    const std::tuple<const char*, Json, const char*> cases[] = {
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 0), "CHEST_IS_LOCKED"},
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 1), "CHEST_IS_LOCKED"},
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 2), "SLOT_IS_EMPTY"},
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin", 4), "SLOT_IS_EMPTY"},
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("Periodic"), "NO_FREE_CHEST"},
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("TestGift", 1), "NOT_DUE"},
        {"Gacha_ClaimBoxContents", Owner::ClaimOf("VictoryChest"), "UNKNOWN_CLAIM_TYPE"},
        {"Gacha_StartMatchWinBoxUnlock", Owner::At(1), "CHEST_IS_UNLOCKING"},
        {"Gacha_StartMatchWinBoxUnlock", Owner::At(3), "SLOT_IS_EMPTY"},
        {"Gacha_StartMatchWinBoxUnlock", Owner::At(-1), "INVALID_ATTRIBUTE"},
        {"Gacha_RushMatchWinBox", Owner::RushOf(1, 95), "PRICE_IS_HIGHER"},
        {"Gacha_RushMatchWinBox", Owner::RushOf(1, -1), "INVALID_ATTRIBUTE"},
        {"Gacha_RushMatchWinBox", Owner::RushOf(1, 1000), "NOT_ENOUGH_CURRENCY"},
        {"Gacha_MarkNewMatchWinBoxSeen", Owner::At(2), "SLOT_IS_EMPTY"},
        {"Gacha_GetGuaranteedContents", J("{'gachaBoxType': 'StoreEpic'}"), "UNKNOWN_CHEST"},
    };
    for (const auto& [key, attributes, error] : cases) {
        EXPECT_EQ(ann.ErrorOf(key, attributes), error) << key << attributes.ToText();
    }
    EXPECT_EQ(everything(), before);
}

TEST_F(Chests, TheCardThatItShowsLargeIsFoundOnceAndLast) {
    host.Levers().ChangeData("chests", [](Json& chests) {
        // The kinds are taken out and put back one by one, as the loop changes copies. The silver
        // one is changed because TestGift opens it, without a fight or a slot.
        const Json kinds = std::exchange(chests["kinds"], Json::Array());
        for (Json kind : kinds.Items()) {
            if (kind["gachaBoxType"] == "MatchWinSilver") {
                kind["dropByTier"] =
                    J("[{'currencies': {}, 'cardDropSets': {'any': [{'rarity': 'general', 'guaranteed': 1, "
                      "'probability': 1}]}, 'specificUnitChance': "
                      "{'unitId': 'generalLordArgentor', 'amount': 2, 'chance': 1}}]");
            }
            chests["kinds"].Add(kind);
        }
    });
    // The other card is drawn at random; several rounds make it likelier that a draw of the same
    // general would show.
    for (int time = 0; time < 8; ++time) {
        const Json units = ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("TestGift"))["awarded"]["units"];
        ASSERT_EQ(units.Size(), 2u);
        EXPECT_NE(units.At(0)["unitId"], "generalLordArgentor") << "the others differ from it";
        EXPECT_EQ(units.At(1), J("{'unitId': 'generalLordArgentor', 'count': 2}"));
    }
}

TEST_F(Chests, OtherFeaturesAnswerClaimsAndFillTheFirstSlot) {
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("TestGift"))["gachaDefId"], "MatchWinSilver");
    Win("MatchWinGold");
    // The first slot is taken by the gold chest, which moves on to slot 1 to make room and isn't
    // replaced.
    ann.Do("Test_GiveLesson");
    EXPECT_EQ(ann.Slot(1)["gachaBoxType"], "MatchWinGold");
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin"))["awarded"]["units"],
              J("[{'unitId': 'uSquad', 'count': 1}]"));

    // The claim above emptied slot 0, so the silver one lands there and the gold ones fill slots 2
    // and 3.
    Win("MatchWinSilver");
    for (int slot = 2; slot < 4; ++slot) Win("MatchWinGold");
    // With no slot free the lesson's chest isn't put in. The silver one in the first slot opens
    // instead: the claim below succeeds though it was never started.
    ann.Do("Test_GiveLesson");
    EXPECT_EQ(ann.Slot(0)["gachaBoxType"], "MatchWinSilver") << "no chest is lost where all slots are full";
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin"))["gachaDefId"], "MatchWinSilver");
}

TEST_F(Chests, DevelopersAwardAndHurryThem) {
    const Json award =
        J("{'hardCurrency': 7, 'awardMatchWinBox': 1, 'awardEveryUnit': 3, 'unitFilter': {'rarity': 3}}");
    Json answer = ann.Do("DEV_AwardToInventory", award);
    EXPECT_EQ(answer["gachaBoxIndex"], J("{'slotIndex': 0, 'gachaBoxType': 'MatchWinBronze'}"));
    // 57 is the 50 gems of a new player and the 7 awarded.
    EXPECT_EQ(answer["playerData"]["currencies"]["hardCurrency"], 57);
    // The filter lets only cards of rarity 3 through: hCaller gets three copies, while uDrake
    // stays at one.
    EXPECT_EQ(Json::Array({ann.Copies("hCaller"), ann.Copies("uDrake")}), J("[3, 1]"));
    ann.Do("Gacha_StartMatchWinBoxUnlock", Owner::At(0));
    // Ends the wait of the started chest while host.now stays where it is.
    ann.Do("DEV_SpeedUpComets");
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", Owner::ClaimOf("MatchWin"))["gachaDefId"], "MatchWinBronze");
}

}  // namespace
}  // namespace server_test
