#include "game/core/messages/application_messages.h"
#include "game/core/settings/debug_values.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/deals/deal_purchases.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/widgets/currency/cost.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

constexpr const char* c_purchase = "Store_PurchaseItemRequest";

// A new player has 400 gold and 50 gems.
class BuyingFromDialogs : public FrontEndClient {
protected:
    static constexpr std::int64_t c_aDay = 24 * 3'600'000;

    void SetUp() override { EnterFrontEnd(); }

    static StoreItemPtr Sold(const std::string& storeId) { return StoreManager::Instance()->GetStoreItem(storeId); }
    static std::int64_t Gold() { return Me().GetCurrencyCount(CurrencyType::softCurrency); }
    static std::int64_t Gems() { return Me().GetCurrencyCount(CurrencyType::hardCurrency); }
    static std::string Held(std::int64_t gold = Gold(), std::int64_t gems = Gems()) {
        return std::to_string(gold) + " gold, " + std::to_string(gems) + " gems";
    }
    static void GetGems(int amount) {
        const std::int64_t before = Gems();
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, amount);
        Await("gems", [=] { return Gems() == before + amount; });
    }
    static void ShowPack(const std::string& storeId) {
        DialogDefinition_StoreItemDetails_Pack(Sold(storeId), Sold(storeId)->GetPrimaryCost()).EnqueueNow();
    }
    static void AwaitDialog(const std::string& name) {
        Await(name, [&] { return Dialog() == name; });
    }
    static void ExpectToHoldWhatTheServerSays() {
        const std::string held = Held();
        bool isFetched = false;
        PlayerInventoryProvider::FetchAgain([&] { isFetched = true; });
        Await("the server's balance", [&] { return isFetched; });
        EXPECT_EQ(Held(), held);
    }
};

TEST_F(BuyingFromDialogs, WhoIsShortGetsMoreFirstAndComesBack) {
    GetGems(20);  // 10 are missing
    GachaManager::Dev_AwardCurrency(CurrencyType::softCurrency, 1000);
    Await("gold", [] { return Gold() == 1400; });
    ShowPack("armyPack");
    Tap("DLG_StoreItemDetails_Pack/Buy");
    AwaitDialog("DLG_MiniStore");
    EXPECT_EQ(TextAt("DLG_MiniStore/Title"), "More Gems");
    Tap("Tile_StoreItem_gemPack1/Buy");
    AwaitDialog("DLG_PurchaseSuccess");
    EXPECT_EQ(Held(), Held(1000, 80));
    Tap("DLG_PurchaseSuccess/Return");

    AwaitDialog("DLG_StoreItemDetails_Pack");
    Tap("DLG_StoreItemDetails_Pack/Buy");
    AwaitDialog("DLG_PurchaseSuccess");
    EXPECT_EQ(Held(), Held(1500, 0));
    EXPECT_EQ(Sold("armyPack")->PurchasedCount(), 1);
    PressEscape();
    EXPECT_EQ(Dialog(), "");
    ExpectToHoldWhatTheServerSays();
}

TEST_F(BuyingFromDialogs, GemsOrShardsOpenAComet) {
    const auto shards = [] { return Me().GetCurrencyCount(CurrencyType::shopShard1); };
    GetGems(50);
    GachaManager::Dev_AwardCurrency(CurrencyType::shopShard1, 45);
    Await("shards", [&] { return shards() == 45; });
    const StoreItemPtr comet = Sold("shopComet1");
    const struct {
        const char* button;
        UICostPtr cost;
        std::int64_t gemsLeft, shardsLeft;
    } ways[] = {{"Buy", comet->GetPrimaryCost(), 40, 45}, {"Claim", comet->TryGetOptionalShardCost(false), 40, 5}};
    for (const auto& way : ways) {
        DialogDefinition_StoreItemDetails_Comet(comet, way.cost).EnqueueNow();
        Tap(std::string("DLG_StoreItemDetails_Comet/") + way.button);
        Await("the comet", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
        EXPECT_EQ(Dialog(), "");
        EXPECT_EQ(Gems(), way.gemsLeft) << way.button;
        EXPECT_EQ(shards(), way.shardsLeft) << way.button;
        GoHome();
    }
}

TEST_F(BuyingFromDialogs, TodaysDealBringsItsCardsToTheCollection) {
    const auto isInCollection = [](const DailyDeal& deal) { return !Me().IsCardEquipped(deal.unitId); };
    const DailyDealsProvider& today = *DailyDealsProvider::Instance();
    while (std::ranges::none_of(today.Deals(), isInCollection)) {  // all are in the deck: so tomorrow's
        const QM::DateTime midnight = today.CurrentDealsExpiryTimeUTC();
        Levers().MoveClock(c_aDay);
        GetGems(1);  // any answer tells the time
        Await("other deals", [&] { return today.CurrentDealsExpiryTimeUTC() != midnight; });
    }
    const DailyDeal deal = *std::ranges::find_if(today.Deals(), isInCollection);
    const int copies = Me().GetUnitOrDefault(deal.unitId).levelProgress;
    const std::int64_t gold = Gold();

    auto item = std::make_shared<StoreItem>();
    VirtualGood good;
    good.shortCode = "dd_" + deal.unitId;
    item->SetVirtualGood(good);
    item->SetRewardItems(deal.rewards);
    Messaging::Dispatch(Messages::OnShopButtonClicked, item,
                        UICost::FromInGameCurrency(deal.cost->CurrencyType(), deal.cost->Amount()));
    Tap("DLG_StoreItemDetails_Deal/Buy");
    AwaitDialog("DLG_PurchaseSuccess_DailyDeal");
    PressEscape();
    Wait(1);
    EXPECT_EQ(Dialog(), "");
    EXPECT_EQ(Gold(), gold - deal.cost->Amount());
    EXPECT_TRUE(DailyDealsProvider::Instance()->GetDailyDealBySlotID(deal.dealReference)->alreadyBought);
    ExpectToHoldWhatTheServerSays();

    Tap("DeckNavButton");
    AwaitInReach("DeckScreen/Sort");
    EXPECT_TRUE(Find("Collection/Card-" + deal.unitId));
    EXPECT_EQ(Me().GetUnitOrDefault(deal.unitId).levelProgress, copies + deal.rewards.front().AmountToGive());
}

TEST_F(BuyingFromDialogs, ARefusalClosesTheDialogAndSaysSo) {
    GetGems(100);
    const std::string before = Held();
    Levers().FailNext(c_purchase, services::Json("OFFER_EXPIRED_OR_UNKNOWN"));
    ShowPack("armyPack");
    Tap("DLG_StoreItemDetails_Pack/Buy");
    AwaitDialog("DLG_General");
    Tap("DLG_General/First");
    Wait(1);
    EXPECT_EQ(Dialog(), "");
    EXPECT_EQ(Held(), before);
    ExpectToHoldWhatTheServerSays();
}

TEST_F(BuyingFromDialogs, WhatEndsAPurchaseClosesNoOtherDialog) {
    GetGems(200);
    Levers().DelayNext(c_purchase, 2000);
    ShowPack("armyPack");
    Tap("DLG_StoreItemDetails_Pack/Buy");
    Wait(0.5);
    UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);  // as a tap beside it does
    const DialogInstancePtr other = DialogDefinition_PurchaseSuccess_VipPass("").EnqueueNow();
    Await("the end", [] { return !PurchaseProvider::Instance()->IsPurchaseInProgress(); });
    Wait(0.5);
    EXPECT_FALSE(other->IsCompleted());
    GoOn();
}

TEST_F(BuyingFromDialogs, StarterPacksFillTheScreenOnceAndAfterTwoDefeats) {
    PurchaseProvider::Instance()->StartPurchase("goldPack1", nullptr);
    AwaitDialog("DLG_PurchaseSuccess");
    PressEscape();
    Await("the dialog closes", [] { return Dialog().empty(); });
    StorePackInterstitialManager& packs = *StorePackInterstitialManager::Instance();
    ASSERT_TRUE(packs.ShouldShowInterstitial());
    packs.AttemptShowInterstital_StarterPacks();
    EXPECT_FALSE(packs.ShouldShowInterstitial()) << "it is queued";
    AwaitDialog("DLG_FullScreenStorePack");
    EXPECT_TRUE(Sold("starterPack")->IsExpiryTimerRunning());

    Tap("DLG_FullScreenStorePack/Buy");  // all gems have gone for gold
    AwaitDialog("DLG_MiniStore");
    PressEscape();
    AwaitDialog("DLG_FullScreenStorePack");
    Tap("DLG_FullScreenStorePack/Close");
    Wait(1);
    EXPECT_FALSE(packs.ShouldShowInterstitial());

    using enum MatchResult::Outcome;
    for (const auto& [outcome, isDue] : {std::pair{Loss, false}, {Win, false}, {Loss, false}, {Loss, true}}) {
        packs.UpdateMatchResults(outcome);
        EXPECT_EQ(packs.ShouldShowInterstitial(), isDue);
    }
    GetGems(45);
    packs.AttemptShowInterstital_StarterPacks();
    Tap("DLG_FullScreenStorePack/Buy");
    AwaitDialog("DLG_PurchaseSuccess");
    EXPECT_FALSE(packs.IsStarterPackAvailable());

    GameServerBackend::Instance()->LogOut();
    Messaging::Dispatch(Messages::OnRequestReloadGame, "settings_logout");
    Await(GameStates::Login);
    EnterFrontEnd();
    EXPECT_TRUE(packs.ShouldShowInterstitial()) << "the next player has seen none";
}

TEST_F(BuyingFromDialogs, SeveralPacksAreLeafedThrough) {
    DialogDefinition_FullScreenStorePack({Sold("starterPack"), Sold("spellPack")}, false, "STR_STORE_SECTION_STARTER")
        .EnqueueNow();
    AwaitDialog("DLG_FullScreenStorePack");
    const auto pageInReach = [] {
        const std::vector<engine::SceneObject*> buttons = FindAll("DLG_FullScreenStorePack/Buy");
        return std::ranges::find_if(buttons, [](const auto* button) { return IsInReach(*button); }) - buttons.begin();
    };
    const std::tuple<const char*, const char*, int> turns[] = {{"Next", "Previous", 1}, {"Previous", "Next", 0}};
    for (const auto& [forth, back, page] : turns) {
        EXPECT_FALSE(Find(std::string("DLG_FullScreenStorePack/") + back));
        Tap(std::string("DLG_FullScreenStorePack/") + forth);
        Wait(1);
        EXPECT_EQ(pageInReach(), page);
    }
}

// The old front end still stands when its answer comes, behind the loading screen.
TEST_F(BuyingFromDialogs, ACometThatAReloadOvertakesOpensAtHome) {
    GetGems(50);
    const StoreItemPtr comet = Sold("shopComet1");
    Levers().DelayNext(c_purchase, 3000);
    DialogDefinition_StoreItemDetails_Comet(comet, comet->GetPrimaryCost()).EnqueueNow();
    Tap("DLG_StoreItemDetails_Comet/Buy");
    Messaging::Dispatch(Messages::OnRequestReloadGame, "server_requested_reboot");
    AwaitDialog("DLG_Info");
    Tap("DLG_Info/Button");
    Await("the comet", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
    GoHome();
    const std::int64_t shown = Me().GetApparentCurrencyCount(CurrencyType::softCurrency);
    EXPECT_EQ(shown, Gold());
    ExpectToHoldWhatTheServerSays();
}

// The server has sold it, and the client never heard of it.
TEST_F(BuyingFromDialogs, AClientThatIsKilledDuringAPurchaseShowsTheDealLater) {
    GachaManager::Dev_AwardCurrency(CurrencyType::softCurrency, 10'000);
    Await("gold", [] { return Gold() == 10'400; });
    const DailyDeal deal = DailyDealsProvider::Instance()->Deals().at(0);
    const auto copies = [&] { return Me().GetUnitOrDefault(deal.unitId).levelProgress; };
    const int before = copies();
    static constexpr const char* c_buyDeal = "DailyDeals_PurchaseDeal";
    Levers().LoseNextAnswer(c_buyDeal);
    ASSERT_TRUE(DailyDealsPurchaseProvider::Instance()->StartPurchase(
        deal.unitId, UICost::FromInGameCurrency(deal.cost->CurrencyType(), deal.cost->Amount()), {}));
    Await("the sale", [this] {
        return std::ranges::count(Levers().RequestsSeen(), c_buyDeal, &server::Levers::SeenRequest::key) == 1;
    });
    Kill();
    EnterFrontEnd();
    AwaitDialog("DLG_PurchaseSuccess_DailyDeal");
    GoHome();
    EXPECT_EQ(copies(), before + deal.rewards.front().AmountToGive());
    ExpectToHoldWhatTheServerSays();
}

// It is Sunday, when gold packs hold more than on other days. Thursdays have a market.
TEST_F(BuyingFromDialogs, WhatIsShownOnAnotherDayIsWhatWasGranted) {
    const struct {
        const char* good;
        int daysAfterSunday;
        const char* amount;
    } cases[] = {{"goldPack1", 0, "750"}, {"marketGold", 4, "1,800"}};
    GetGems(500);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.good);
        Levers().MoveClock(one.daysAfterSunday * c_aDay);
        GetGems(1);
        const std::int64_t gold = Gold();
        Levers().LoseNextAnswer(c_purchase);
        const OfferPtr offer = OffersProvider::Instance()->GetActiveOfferByProductId(one.good);
        ASSERT_TRUE(PurchaseProvider::Instance()->StartPurchase(one.good, nullptr, offer ? offer->offerInstanceId : "",
                                                                nullptr));
        Wait(2);
        Levers().MoveClock(c_aDay);
        GachaManager::Dev_AwardCurrency(CurrencyType::shopShard1, 1);  // the server keeps the time of what it writes
        Wait(1);
        const auto day = std::chrono::floor<std::chrono::days>(ServerTime::UTCTimeNow());
        Kill();
        Start();
        Await("what was bought", [] {
            GoOn();
            return Dialog() == "DLG_PurchaseSuccess";
        });
        ASSERT_EQ(std::chrono::floor<std::chrono::days>(ServerTime::UTCTimeNow()), day);
        Wait(1);
        Step(std::string("bought the day before: ") + one.good);
        EXPECT_THAT(TextAt("DLG_PurchaseSuccess/Amount"), testing::EndsWith(one.amount));
        EXPECT_GT(Gold(), gold);
        Tap("DLG_PurchaseSuccess/Return");
        Await("the end", [] { return Dialog().empty(); });
        ExpectToHoldWhatTheServerSays();
    }
}

TEST_F(BuyingFromDialogs, PacksThatAreGoneLeaveAnEmptyScreenThatCloses) {
    const StoreItemPtr pack = Sold("starterPack");
    pack->SetPreviouslyPurchased(1);
    DialogDefinition_FullScreenStorePack({pack}, false, "STR_STORE_SECTION_STARTER").EnqueueNow();
    AwaitDialog("DLG_FullScreenStorePack");
    EXPECT_EQ(Find("DLG_FullScreenStorePack/Buy"), nullptr);
    EXPECT_EQ(At("DLG_FullScreenStorePack/Pips").Children().size(), 0u);
    Tap("DLG_FullScreenStorePack/Close");
    Wait(1);
    EXPECT_EQ(Dialog(), "");
}

TEST_F(BuyingFromDialogs, StarterPacksThatAReloadHasDroppedAreDueAgain) {
    StorePackInterstitialManager& packs = *StorePackInterstitialManager::Instance();
    packs.AttemptShowInterstital_StarterPacks();
    ASSERT_FALSE(packs.ShouldShowInterstitial());
    Messaging::Dispatch(Messages::OnReloadGame);
    EXPECT_TRUE(packs.ShouldShowInterstitial());
}

TEST_F(BuyingFromDialogs, ATiersPacksAreThoseOfItsRealmAlone) {
    StorePackInterstitialManager::Instance()->AttemptShowInterstital_TierPacks(3);
    EXPECT_EQ(UIDialogManager::Instance()->PeekDialog(), nullptr) << "they aren't on sale in the first realm";
    DebugValues::Set(&DebugValues::ShowAllTierPacksInStore, true);
    StorePackInterstitialManager::Instance()->AttemptShowInterstital_TierPacks(7);
    EXPECT_EQ(UIDialogManager::Instance()->PeekDialog(), nullptr);
    StorePackInterstitialManager::Instance()->AttemptShowInterstital_TierPacks(3);
    const auto dialog =
        std::dynamic_pointer_cast<DialogInstance_FullScreenStorePack>(UIDialogManager::Instance()->PeekDialog());
    ASSERT_TRUE(dialog);
    ASSERT_EQ(dialog->Definition()->StoreItems.size(), 1u);
    EXPECT_EQ(dialog->Definition()->StoreItems.front()->StoreId(), "tierPack3");
}

}  // namespace
