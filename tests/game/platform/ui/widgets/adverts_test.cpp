#include "services/adverts.h"
#include "engine/device/stored_settings.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/player/model/rewards/advert_requests.h"
#include "game/widgets/dialogs/advert_dialogs.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

struct AdvertNetwork : services::Adverts {
    bool IsSupported() const override { return true; }
    bool IsReady(const std::string&) const override { return true; }
    bool Show(const std::string&, const std::string& playerId, std::function<void(Result)> closed) override {
        player = playerId;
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
    EXPECT_FALSE(adverts.IsAdReady("") || adverts.IsAdReady("elsewhere"));
    ASSERT_TRUE(adverts.IsAdReady("cometTimer"));
    std::vector<AdvertisingProvider::ShowResult> results;
    while (adverts.ShowAdvert("cometTimer", [&](auto result) { results.push_back(result); })) Frame();
    EXPECT_EQ(results.size(), 2u) << "two an hour, although they were skipped";
    EXPECT_EQ(network.player, GameServerBackend::Instance()->UserId());
    EXPECT_EQ(engine::StoredSettings::GetInt("Advertising.cometTimer.DailyWatched"), 2);
}

TEST_F(AdvertsOffered, ShowTheCometThatTheyHurry) {
    GoHome();
    std::vector<std::string> choices;
    for (const char* const look : {"MatchWinGold", "StoreEpic", "no comet"}) {
        DialogDefinition_WatchAdvert(true, "Faster?", "Watch a short film, and your Golden comet is ready sooner.",
                                     "25%", look)
            .EnqueueNow([&](const DialogChoice& choice) { choices.push_back(choice.value_or("none")); });
        Wait(1);
        EXPECT_EQ(Find("DLG_WatchAdvert/Comet")->ChildCount(), std::string(look) == "no comet" ? 0 : 1);
        Step("advert offer");
        Tap(choices.empty() ? "DLG_WatchAdvert/Yes" : "DLG_WatchAdvert/No");
    }
    EXPECT_THAT(choices, testing::ElementsAre("yes", "no", "no"));
}

TEST_F(AdvertsOffered, AfterAMatchPayNothingYet) {
    GoHome();
    Tolerate("Advert_GiveBonusMatchReward");
    std::optional<bool> refused;
    GSRequestTracker::Send(Advert_GiveBonusMatchRewardRequest(),
                           [&](const services::BackendAnswer& answer) { refused = answer.HasErrors(); });
    Await("the answer", [&] { return refused.has_value(); });
    EXPECT_TRUE(*refused);
    const auto paid = ReadRecord<BonusMatchReward>(
        *services::Json::Parse(R"({"rewardItem": {"currencyType": "softCurrency", "amountToGive": 50}})"));
    ASSERT_TRUE(paid.rewardItem);
    EXPECT_EQ(paid.rewardItem->AmountToGive(), 50);
}

}  // namespace
