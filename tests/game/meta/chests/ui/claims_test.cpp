#include "game/core/messages/application_messages.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/claims/promo_codes.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

constexpr const char* c_claim = "Gacha_ClaimBoxContents";

// At home, with the free chest that everybody begins with. It holds 40 gold and a card.
class ClaimedChest : public FrontEndClient {
protected:
    static std::int64_t Gold() { return Me().GetApparentCurrencyCount(CurrencyType::softCurrency); }
    static int Cards() {  // all copies
        int copies = 0;
        for (const auto& card : Me().Inventory()->unitList) copies += card.levelProgress;
        return copies;
    }
    static void AwaitOpening() {
        Await("the chest", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
    }
    static void LookThrough() {
        AwaitOpening();
        Await("the summary", [] {
            The<GachaTapSequence>().SkipTapSequence();
            return CometScreen::Instance()->CurrentScreenState() == CometScreen::ScreenState::Summary;
        });
        Tap("Done");
        Await("home", [] { return IsAtHome(); });
    }
    // What the client has reckoned, then what the server says.
    static std::pair<std::int64_t, std::int64_t> GoldHereAndThere() {
        const std::int64_t here = Gold();
        bool isFetched = false;
        PlayerInventoryProvider::FetchAgain([&] { isFetched = true; });
        Await("the server's balance", [&] { return isFetched; });
        return {here, Gold()};
    }
};

}  // namespace

TEST_F(ClaimedChest, OpensAlsoWhenItsAnswerWasLostAndCountsOnce) {
    EnterFrontEnd();
    const std::int64_t before = Gold();
    Levers().LoseNextAnswer(c_claim);
    ASSERT_TRUE(GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic));
    LookThrough();
    EXPECT_TRUE(QuestsProvider::Instance()->GetQuest("ftueComet").value().IsComplete());
    EXPECT_EQ(GoldHereAndThere(), std::pair(before + 40, before + 40));
    EXPECT_EQ(Me().Inventory()->GetPeriodicCometCount(), 0);
}

TEST_F(ClaimedChest, CountsOnceAlsoWhenTheServerTellsItsContentsOnTheWayToIt) {
    EnterFrontEnd();
    const std::int64_t before = Gold();
    ASSERT_TRUE(GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic));
    Await("the way", [] { return ScreenManager::Instance()->IsActiveTransition(); });
    EXPECT_EQ(GoldHereAndThere(), std::pair(before, before + 40));
    const int cards = Cards();
    ASSERT_FALSE(engine::Scenes::FindFirst<GachaTapSequence>()) << "the opening has begun";
    LookThrough();
    EXPECT_EQ(Cards(), cards);
    EXPECT_EQ(GoldHereAndThere(), std::pair(before + 40, before + 40));
}

TEST_F(ClaimedChest, ComesBackAtHomeWhenTheWayToItLedElsewhere) {
    EnterFrontEnd();
    Wait(3);  // nothing else is left over
    const std::int64_t before = Gold();
    ASSERT_TRUE(GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic));
    Await("the way", [] { return ScreenManager::Instance()->IsActiveTransition(); });
    ScreenManager::Instance()->Show("OptionsMenuScreen", {}, StackInteraction::Reset);
    Await("another screen", [] { return Shown() == "OptionsMenuScreen"; });
    EXPECT_FALSE(engine::Scenes::FindFirst<GachaTapSequence>());
    Wait(1);
    ScreenManager::Instance()->Show("HomeScreen", {}, StackInteraction::Reset);
    Await("the delayed chest", [] {
        GoOn();
        return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr;
    });
    LookThrough();
    EXPECT_EQ(GoldHereAndThere(), std::pair(before + 40, before + 40));
}

TEST_F(ClaimedChest, ComesBackAtHomeWhenItWasLeftInTheMiddle) {
    EnterFrontEnd();
    Wait(3);  // nothing else is left over
    const std::int64_t before = Gold();
    ASSERT_TRUE(GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic));
    AwaitOpening();
    Wait(1);
    ScreenManager::Instance()->Show("HomeScreen", {}, StackInteraction::Reset);
    Await("home", [] { return IsAtHome(); });
    EXPECT_EQ(Gold(), before + 40);
    Await("the delayed chest", [] {
        GoOn();
        return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr;
    });
    LookThrough();
    EXPECT_EQ(GoldHereAndThere(), std::pair(before + 40, before + 40));
}

TEST_F(ClaimedChest, ComesBackAtHomeWhenTheClientDiesBeforeItWasSeen) {
    EnterFrontEnd();
    const std::int64_t before = Gold();
    ASSERT_TRUE(GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic));
    AwaitOpening();
    Kill();
    EnterFrontEnd();
    Await("the delayed chest", [] {
        GoOn();
        return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr;
    });
    LookThrough();
    EXPECT_EQ(GoldHereAndThere(), std::pair(before + 40, before + 40));
    Restart();
    EnterFrontEnd();
    Wait(3);
    EXPECT_TRUE(IsAtHome()) << "it was seen";
}

TEST_F(ClaimedChest, ComesBackAtHomeWhenAReloadClosesTheNewsOfIt) {
    EnterFrontEnd();
    const std::int64_t before = Gold();
    ASSERT_TRUE(ClaimPromoCode("FIRSTCOMET", [](const auto&) {}));
    Await("the news", [] { return Dialog() == "DLG_Info"; });
    Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
    Await("the reload", [] { return State() != GameStates::FrontEnd; });
    Await("the delayed chest", [] {
        GoOn();
        return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr;
    });
    LookThrough();
    const auto [here, there] = GoldHereAndThere();
    EXPECT_EQ(here, there);
    EXPECT_GT(here, before);
}

TEST_F(ClaimedChest, TellsBeforehandWhatAKindHoldsForThePlayer) {
    EnterFrontEnd();
    std::optional<GuaranteedGachaContents> told;
    GSRequestTracker::Send(Gacha_GetGuaranteedContentsRequest("MatchWinGold"),
                           [&](const auto& answer) { told = ScriptDataOf<GuaranteedGachaContents>(answer); });
    Await("its contents", [&] { return told && told->gachaGuaranteedContents; });
    EXPECT_EQ(told->gachaBoxType, "MatchWinGold");
    EXPECT_EQ(told->gachaGuaranteedContents->GachaTier, Me().ActualTier());
    EXPECT_EQ(told->gachaGuaranteedContents->GetCurrencyDropData(CurrencyType::hardCurrency).MinDrop(), 8);
}
