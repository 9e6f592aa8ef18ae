/*
 * Follows adverts from the limits on showing them, through the dialog that offers them, to the
 * gold they bring after a match. The first test uses a fake network that is ready for any
 * placement and reports its films as skipped, so what gets refused or counted there is decided by
 * the game. The other tests go through the client's dialogs, requests and records. The fixture
 * seeds the run in its constructor, before a test body begins.
 */
#include "services/adverts.h"
#include "engine/device/stored_settings.h"
#include "game/match/flow/game_manager.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/player/model/rewards/advert_requests.h"
#include "game/widgets/dialogs/advert_dialogs.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/journeys/card_player.h"

namespace {

struct AdvertNetwork : services::Adverts {
    bool IsSupported() const override { return true; }
    bool IsReady(const std::string&) const override { return true; }
    bool Show(const std::string&, const std::string& playerId, std::function<void(Result)> closed) override {
        player = playerId;
        // closed is copied into the lambda, since it is handed to the loop and not called from
        // here. True goes back to the caller whatever the result will be.
        engine::Loop::Deliver([closed] { closed(Result::Skipped); });
        return true;
    }
    std::string player;
};

class AdvertsOffered : public FrontEndClient {
protected:
    AdvertsOffered() { Seed(7); }  // the limits follow the date
};

TEST_F(AdvertsOffered, CountWhenTheyBeginAndOnlyWhereTheServerNamesThePlace) {
    AdvertNetwork network;
    beforeFirstFrame = [&] { services::Adverts::Set(&network); };
    GoHome();
    AdvertisingProvider& adverts = *AdvertisingProvider::Instance();
    // The network would say yes to both names, so these refusals come from the provider itself.
    EXPECT_FALSE(adverts.IsAdReady("") || adverts.IsAdReady("elsewhere"));
    ASSERT_TRUE(adverts.IsAdReady("cometTimer"));
    // The loop stops at the first ShowAdvert that returns false, and the frame after each accepted
    // one lets its result come in. Two are accepted and the third is refused, which leaves two
    // results and a stored count of 2.
    std::vector<AdvertisingProvider::ShowResult> results;
    while (adverts.ShowAdvert("cometTimer", [&](auto result) { results.push_back(result); })) Frame();
    EXPECT_EQ(results.size(), 2u) << "two an hour, although they were skipped";
    EXPECT_EQ(network.player, GameServerBackend::Instance()->UserId());
    EXPECT_EQ(engine::StoredSettings::GetInt("Advertising.cometTimer.DailyWatched"), 2);
}

TEST_F(AdvertsOffered, ShowTheCometThatTheyHurry) {
    GoHome();
    std::vector<std::string> choices;
    // The first two looks put one child below Comet. The last is unknown and leaves it empty, but
    // the dialog must still open and take an answer.
    for (const char* const look : {"MatchWinGold", "StoreEpic", "no comet"}) {
        DialogDefinition_WatchAdvert(true, "Faster?", "Watch a short film, and your Golden comet is ready sooner.",
                                     "25%", look)
            .EnqueueNow([&](const DialogChoice& choice) { choices.push_back(choice.value_or("none")); });
        Wait(1);
        EXPECT_EQ(Find("DLG_WatchAdvert/Comet")->ChildCount(), std::string(look) == "no comet" ? 0 : 1);
        Step("advert offer");
        // choices is empty only in the first round, so that one is answered with Yes and the two
        // after it with No.
        Tap(choices.empty() ? "DLG_WatchAdvert/Yes" : "DLG_WatchAdvert/No");
    }
    EXPECT_THAT(choices, testing::ElementsAre("yes", "no", "no"));
}

TEST_F(AdvertsOffered, AfterAMatchPayItsGoldOnceMore) {
    GoHome();
    Tolerate("NO_BONUS");
    // Sends the request and runs the client until the answer is there. The callback writes into a
    // local variable by reference, so the lambda mustn't return before Await has seen it filled.
    const auto ask = [] {
        std::optional<services::BackendAnswer> answer;
        GSRequestTracker::Send(Advert_GiveBonusMatchRewardRequest(),
                               [&](const services::BackendAnswer& given) { answer = given; });
        Await("the answer", [&] { return answer.has_value(); });
        return *answer;
    };
    EXPECT_TRUE(ask().HasErrors()) << "before the first match";
    EnterBattle();
    CardPlayer player;
    while (GameManager::Instance()->IsInGameplayState()) player.TakeATurn();
    GoHome();
    // The match just played is what makes this request succeed. It pays 20 of the soft currency,
    // and asking again without another match is an error.
    const services::BackendAnswer answer = ask();
    ASSERT_FALSE(answer.HasErrors()) << answer.ErrorJson();
    const auto paid = ReadRecord<BonusMatchReward>(answer.ScriptData());
    ASSERT_TRUE(paid.rewardItem && paid.playerInventory);
    EXPECT_EQ(paid.rewardItem->CurrencyType(), "softCurrency");
    EXPECT_EQ(paid.rewardItem->AmountToGive(), 20);
    EXPECT_TRUE(ask().HasErrors());
}

// A reward can name the advert that makes more of it.
TEST_F(AdvertsOffered, ArePartOfAReward) {
    const auto reward = ReadRecord<RewardItem>(*services::Json::Parse(
        R"({"currencyType": "softCurrency", "amountToGive": 50,
            "advertRewardSettings": {"placementId": "freeComet", "rewardMultiplier": 3}})"));
    // The settings are tested before they are read through the pointer syntax below, so a reward
    // read without them fails here.
    ASSERT_TRUE(reward.AdvertRewardSettings());
    EXPECT_EQ(reward.AdvertRewardSettings()->placementId, "freeComet");
    EXPECT_EQ(reward.AdvertRewardSettings()->rewardMultiplier, 3);
}

}  // namespace
