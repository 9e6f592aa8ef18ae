#include <gmock/gmock.h>

#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/ladder_reward_claims.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "tests/game/client/frontend/front_end_client.h"

using testing::ElementsAre;

namespace {

// Answers when the test says so.
struct TestClaims : OffersLadderRewardClaimProvider {
    static void Describe(engine::TypeBuilder<TestClaims>& type) {
        type.Class<OffersLadderRewardClaimProvider>("TestClaims");
    }

    bool IsBusy() const override { return callback != nullptr; }
    bool StartRewardClaim(const std::string& /*offer*/, int rewardIndex, ClaimedRewardHandler onClaimed) override {
        if (IsBusy()) return false;
        asked.push_back(rewardIndex);
        callback = std::move(onClaimed);
        return true;
    }
    void Answer(const RewardItem& reward) {  // it is free again only when the callback has returned
        callback(reward, "tracked", ToldHoldings());
        callback = nullptr;
    }

    std::vector<int> asked;
    ClaimedRewardHandler callback;
};

class Ladder : public FrontEndClient {
protected:
    void SetUp() override {
        EnterFrontEnd();
        claims = engine::SceneObject::New("Claims").AddComponent<TestClaims>();  // it takes the real one's place
        for (const auto& [currency, unit] : {std::pair{"softCurrency", ""}, {"", "uArcher"}, {"hardCurrency", ""}}) {
            RewardItem reward;
            reward.SetCurrencyType(currency);
            reward.SetUnitId(unit);
            reward.SetAmountToGive(5);
            rewards.push_back(reward);
        }
        offer.offerInstanceId = "offer";
        offer.config.ladderStepsBetweenRewards = 2;
        offer.config.ladderRewards = {rewards};
    }

    static StepUpCometLadder& Build() {
        engine::SceneObject& root = CopyOf("frontend/chests/ladder/ladder", Find("HomeScreen"));
        return *root.GetComponentBelow<StepUpCometLadder>();
    }
    void Show(StepUpCometLadder& ladder, int progression, std::vector<int> claimed, bool unlocking) {
        record.state.progression = progression;
        record.state.claimedRewards = std::move(claimed);
        ladder.SetRewardsAndProgress(offer, &record, 0, unlocking);
    }
    // "==*" are full, newest and empty steps; "$" rewards that are claimed, next, or neither.
    static std::string Told(const StepUpCometLadder& ladder) {
        std::string told;
        int reward = 0;
        for (const auto pip : ladder.LadderPips()) {
            if (pip < StepUpCometLadder::LadderPipType::CurrencyRewardPip) {
                told += "-+="[static_cast<int>(pip)];
                continue;
            }
            const StepUpCometRewardPip& shown = *ladder.RewardPip(reward++);
            const bool isNext = shown.sceneObject().FindChild("Next")->IsActive();
            told += shown.IsClaimed() ? "(claimed)" : isNext ? "(next)" : "(later)";
        }
        return told;
    }

    engine::Ref<TestClaims> claims;
    std::vector<RewardItem> rewards;
    Offer offer;
    OffersProvider::PlayerOfferRecord record;
};

TEST_F(Ladder, ShowsTheStepsAndWhatComesNext) {
    StepUpCometLadder& ladder = Build();
    Show(ladder, 3, {0}, true);
    Wait(0.5);
    if (!pictureFolder.empty()) SavePicture(pictureFolder / "ladder.png");
    EXPECT_EQ(Told(ladder), "==(claimed)+-(next)--(later)");
    EXPECT_THAT(claims->asked, ElementsAre());
    ladder.SetRewardsAndProgress(offer, nullptr, 0, false);
    EXPECT_EQ(Told(ladder), "--(next)--(later)--(later)");
    offer.config.ladderStepsBetweenRewards = 0;
    ladder.SetRewardsAndProgress(offer, nullptr, 0, false);
    EXPECT_EQ(Told(ladder), "");
}

TEST_F(Ladder, ThreeDueRewardsComeOneAfterTheOtherAlsoWhenTheStoreIsRebuilt) {
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    const int archers = Me().GetUnitOrDefault("uArcher").levelProgress;
    StepUpCometLadder& first = Build();
    Show(first, 6, {}, false);
    EXPECT_THAT(claims->asked, ElementsAre());
    Show(first, 6, {}, true);
    EXPECT_THAT(claims->asked, ElementsAre(0));

    engine::Destroy(&first.sceneObject());
    StepUpCometLadder& second = Build();
    Show(second, 6, {}, true);
    EXPECT_THAT(claims->asked, ElementsAre(0)) << "it is on its way";
    claims->Answer(rewards[0]);
    Await("the next claim", [&] { return claims->asked.size() == 2; });
    EXPECT_EQ(Told(second), "==(claimed)==(next)=+(later)");
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 5);
    const auto& coins = *second.RewardPip(0)->GetComponent<CurrencyAnimationSource>();
    EXPECT_TRUE(coins.Enabled());
    Await("the coins", [&] { return !coins.Enabled(); });

    engine::Destroy(&second.sceneObject());  // the store is left
    claims->Answer(rewards[1]);
    Await("the last claim", [&] { return claims->asked.size() == 3; });
    EXPECT_EQ(Me().GetUnitOrDefault("uArcher").levelProgress, archers + 5);
    Wait(1);
    EXPECT_EQ(TextAt("DLG_RewardSuccess/Subtitle"), "You have opened 4 comets.");
    Tap("DLG_RewardSuccess/Button");
    claims->Answer(rewards[2]);
    Await("the gems", [&] { return Me().GetCurrencyCount(CurrencyType::hardCurrency) == gems + 5; });
    EXPECT_THAT(claims->asked, ElementsAre(0, 1, 2));
}

TEST_F(Ladder, WhatWasEarnedBeforeItWasMadeIsClaimedAsWell) {
    StepUpCometLadder& ladder = Build();
    Show(ladder, 6, {0, 1}, false);
    EXPECT_THAT(claims->asked, ElementsAre());
    Await("the server's state", [] { return TrackedResponsesProvider::Instance()->IsServerStateKnown(); });
    for (int opened = 0; opened < 2; ++opened) ladder.ClaimWhatIsDue(offer, record);
    EXPECT_THAT(claims->asked, ElementsAre(2));
}

TEST_F(Ladder, TheStoreShowsItsCometThroughTheCameraThatFitsTheOffer) {
    struct Store : StoreManager {
        static void Describe(engine::TypeBuilder<Store>& type) { type.Class<StoreManager>("TestStore"); }
        StoreItemPtr GetStoreItem(const std::string& /*storeId*/) const override {
            return std::make_shared<StoreItem>();
        }
    };
    struct Offers : OffersProvider {
        static void Describe(engine::TypeBuilder<Offers>& type) { type.Class<OffersProvider>("TestOffers"); }
        std::vector<OfferPtr> GetActiveGlobalOffersOfType(OfferType /*type*/) const override { return running; }
        std::vector<OfferPtr> running;
    };
    engine::DestroyNow(&StoreManager::Instance()->sceneObject());
    engine::SceneObject::New("Store").AddComponent<Store>();
    auto& offers = engine::SceneObject::New("Offers").AddComponent<Offers>();
    engine::SceneObject& group = *CopyOf("ui/gacha_boxes/step_up_group").FindChild("Group");
    const auto shown = [&] {
        Tap("StoreNavButton");
        Wait(1);
        const std::string cameras = std::string(group.FindChild("Regular")->IsActive() ? "regular" : "") +
                                    (group.FindChild("Wide")->IsActive() ? "wide" : "");
        const bool isShown = group.IsActive();
        Tap("HomeNavButton");
        Wait(1);
        EXPECT_FALSE(group.IsActive());
        return isShown ? cameras : "nothing";
    };
    EXPECT_EQ(shown(), "nothing");
    offer.config.targetItems = {"comet"};
    offer.config.hasProgression = true;
    offers.running = {std::make_shared<Offer>(offer)};
    Messaging::Dispatch(Messages::OnOffersRefreshed);
    EXPECT_EQ(shown(), "wide");
    offers.running.front()->config.ladderRewards.clear();
    Messaging::Dispatch(Messages::OnOffersRefreshed);
    EXPECT_EQ(shown(), "regular");
    Tap("StoreNavButton");
    Wait(1);
    offers.running.front()->config.ladderRewards = offer.config.ladderRewards;
    Messaging::Dispatch(Messages::OnOffersRefreshed);
    EXPECT_TRUE(group.FindChild("Wide")->IsActive()) << "at once, with the page open";
}

}  // namespace
