/*
 * Checks the summary at the end of a chest: how the cards are laid out, the title of an event, the
 * bonus for an advert, and the offer of another chest that is free or costs gems or shards. Tests
 * either show a made-up payload with GoToSummary or start a real claim or purchase and then call
 * AwaitSummary, which skips through the rewards. Tests about payment compare the balances from
 * before and after.
 */
#include <algorithm>
#include <cmath>

#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/ui/input/buttons/styled_button.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/frontend/watched_adverts.h"

namespace {

class ChestSummary : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    static GachaAwarded Contents(std::vector<UnitAward> units) {
        GachaAwarded awarded;
        awarded.currencies[CurrencyType::softCurrency] = 1200;
        awarded.currencies[CurrencyType::hardCurrency] = 8;
        awarded.units = std::move(units);
        return awarded;
    }
    // Gives up to kinds owned units with amounts 2, 3, 4 and so on, so no two cards have the same
    // number. A player who owns fewer units gets a shorter list, and tests that count cards need
    // enough of them.
    static std::vector<UnitAward> Owned(std::size_t kinds) {
        std::vector<UnitAward> units;
        for (const std::string& id : Me().GetOwnedUnits(nullptr, CardSortMode::Tier)) {
            if (units.size() < kinds) units.emplace_back(id, static_cast<int>(units.size()) + 2);
        }
        return units;
    }
    static void GoToSummary(const CometScreenPayload& payload) {
        CometScreenPayload::ShowWithScreenManager(payload);
        AwaitSummary();
    }
    static void AwaitSummary() {
        // Waiting for the sequence first matters when another chest is opened from a summary: the
        // old summary would otherwise satisfy the second wait at once. It also ensures that a
        // screen exists for Instance().
        Await("the chest", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
        Await("the summary", [] {  // a skip ends at each new card
            TapIfInReach("Skip");
            return CometScreen::Instance()->CurrentScreenState() == CometScreen::ScreenState::Summary;
        });
        Wait(1.5);
    }
    void TakePicture(const std::string& name) const {
        if (!pictureFolder.empty()) SavePicture(pictureFolder / (name + ".png"));
    }
};

TEST_F(ChestSummary, FewCardsLieInARowAndManyPassBy) {
    std::vector<UnitAward> four = Owned(4);
    // A fifth entry that no unit matches. It must not become a card, so four are expected below.
    four.emplace_back("noSuchUnit", 3);
    GoToSummary({"MatchWinGold", GachaVisualType::MatchWinGold, Contents(four), "", false});
    TakePicture("flat");
    for (const char* const button : {"CurrencyOverlay/Options", "Soft/Buy", "Hard/Buy"})
        EXPECT_FALSE(At(button).GetComponent<StyledButton>()->Interactable()) << button << " does nothing here";
    auto& cards = The<CometSummaryCardView>();
    EXPECT_EQ(cards.GetViewType(), CometSummaryCardView::ViewType::Flat);
    EXPECT_EQ(cards.CardObjects().size(), 4u);
    Tap("Done");
    Await("home", [] { return IsAtHome(); });
    // The overlay's buttons were switched off for the summary and have to work again at home.
    EXPECT_TRUE(FindInReach("CurrencyOverlay/Options")->GetComponent<StyledButton>()->Interactable());

    GoToSummary({"MatchWinGold", GachaVisualType::MatchWinGold, Contents(Owned(9)), "", false});
    TakePicture("carousel");
    auto& carousel = The<CometSummaryCardView>();
    EXPECT_EQ(carousel.GetViewType(), CometSummaryCardView::ViewType::Carousel);

    Wait(1);  // the first touches don't count

    // They follow a finger, also one that takes hold of a card.
    const auto placeOf = [](const auto& card) { return MiddleOf(*card); };
    // Takes a card within 150 of 640, the middle across, so that it has room to be dragged 200 to
    // the right.
    const auto isInTheMiddle = [&](const auto& card) { return std::abs(placeOf(card).x - 640) < 150; };
    const auto held = std::ranges::find_if(carousel.CardObjects(), isInTheMiddle);
    ASSERT_NE(held, carousel.CardObjects().end());
    const engine::Vec2 start = placeOf(*held);
    Finger(engine::TouchPhase::Began, start);
    // Ten moves of 20 each, as a finger makes them, instead of one jump. The card may end up to 30
    // away from the finger's 200.
    for (int way = 20; way <= 200; way += 20) Finger(engine::TouchPhase::Moved, start + engine::Vec2(way, 0));
    Frame();
    EXPECT_NEAR(placeOf(*held).x, start.x + 200, 30);
    Finger(engine::TouchPhase::Ended, start + engine::Vec2(200, 0));
}

TEST_F(ChestSummary, TellsOfTheEventThatGaveIt) {
    struct Event : IGenericEventUI {
        TimedEventUIType UIType() const override { return TimedEventUIType::Generic; }
        const GenericEventUIConfig* GenericEventUIDescription() const override { return &theme; }

        // A member and not a temporary, because the getter above returns its address. It has to
        // live as long as the event, which the payload shares.
        GenericEventUIConfig theme =
            ReadRecord<GenericEventUIConfig>(ParseJson(R"({"strings": {"title": "STR_EVENTS_DOUBLE_TIME_TITLE"}})"));
    };
    // The last argument asks for the summary to be skipped, but with an event to tell of it is
    // shown all the same.
    GoToSummary({"", GachaVisualType::None, Contents(Owned(2)), "", true, "", std::make_shared<Event>(), {}, true});
    TakePicture("event");
    EXPECT_EQ(TextAt("Summary/Event"), QM::Text::Get("STR_EVENTS_DOUBLE_TIME_TITLE"));
}

TEST_F(ChestSummary, AFreeChestOffersTheNextOneAndABonusForAnAdvert) {
    WatchedAdverts::OfferAt("freeComet");
    Levers().MoveClock(std::chrono::milliseconds(std::chrono::hours(9)).count());
    PlayerInventoryProvider::FetchAgain();
    Await("a second one", [] { return Me().Inventory()->GetPeriodicCometCount() == 2; });

    // Noted before the claim, so that found is whatever gold this chest gave and the test needn't
    // know its contents.
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic);
    AwaitSummary();
    const std::int64_t found = Me().GetCurrencyCount(CurrencyType::softCurrency) - gold;
    TakePicture("free");
    EXPECT_EQ(TextAt("GetAnother/Badge/Amount"), "1");
    // The answer to the bonus request gets lost on its way. The client must still get the bonus,
    // without showing an error message.
    Levers().LoseNextAnswer("Advert_GiveBonusGachaReward");
    Tap("Currencies/Advert");
    EXPECT_FALSE(Find("AdvertMessage"));
    // Waits for at least twice the find, then gives a repeated request 2 s to do harm. The exact
    // comparison afterwards would catch a second payment, which would make it three times the
    // find.
    Await("the bonus", [&] { return Me().GetCurrencyCount(CurrencyType::softCurrency) >= gold + 2 * found; });
    Wait(2);
    TakePicture("bonus");
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 2 * found);
    EXPECT_EQ(TextAt("Currencies/Number"), "+" + std::to_string(2 * found));
    Tap("GetAnother");
    AwaitSummary();
    // That was the second and last free chest, so no further one is offered.
    EXPECT_FALSE(Find("GetAnother"));
    // This time the server refuses the bonus instead of losing its answer, and the player has to
    // be told in a dialog.
    Levers().FailNext("Advert_GiveBonusGachaReward", "SERVER_ERROR");
    Tap("Currencies/Advert");
    Await("the excuse",
          [] { return DialogText().find(QM::Text::Get("STR_DIALOG_NOT_SAVED_BODY")) != std::string::npos; });
}

TEST_F(ChestSummary, AnotherOneOfTheStoreIsPaidAgain) {
    const auto gems = [] { return Me().GetCurrencyCount(CurrencyType::hardCurrency); };
    const std::int64_t before = gems();
    // The two purchases below are paid from this, so the balance must cover the price twice.
    GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 500);
    Await("the gems", [&] { return gems() == before + 500; });
    // Read from the store, so the test holds at whatever price the chest has.
    const std::int64_t price =
        *StoreManager::Instance()->GetStoreItem("shopComet1")->GetPrimaryCost()->CurrencyAmount();
    ASSERT_TRUE(PurchaseProvider::Instance()->StartPurchase("shopComet1", {}));
    AwaitSummary();
    EXPECT_EQ(gems(), before + 500 - price);
    Tap("GetAnother");
    AwaitSummary();
    EXPECT_EQ(gems(), before + 500 - 2 * price);
}

// Quests give comets of realms to come, and shards for them.
TEST_F(ChestSummary, ShardsBuyAnotherOneOnlyWhereTheStoreSellsIt) {
    for (const auto& [shard, comet, isSold] :
         {std::tuple{CurrencyType::shopShard1, "shopComet1", true}, {CurrencyType::shopShard5, "shopComet5", false}}) {
        GachaManager::Dev_AwardCurrency(shard, 100);
        Await("the shards", [shard = shard] { return Me().GetCurrencyCount(shard) >= 100; });
        GoToSummary({"MatchWinGold", GachaVisualType::MatchWinGold, Contents(Owned(1)), "", false, comet});
        // The player has 100 of the fitting shards in both cases, so the button depends on whether
        // the store sells the chest, not on what the player can pay.
        EXPECT_EQ(Find("GetAnother") != nullptr, isSold) << comet;
        Tap("Done");
        Await("home", [] { return IsAtHome(); });
    }
}

TEST_F(ChestSummary, AnotherOneOfTheStoreShowsItsPriceLater) {
    GoToSummary({"MatchWinGold", GachaVisualType::MatchWinGold, Contents(Owned(1)), "", false});
    auto& ways = The<CometSummaryNavigationButtons>();
    const auto gems = [](int amount) { return UICost::FromInGameCurrency(CurrencyType::hardCurrency, amount); };
    const auto buy = [] { return At("Ways/GetAnother").GetComponent<UIButton_Cor>(); };
    // The payload names no chest of the store, so the button is switched on by hand before the
    // offer is put on it.
    At("Ways").FindChild("GetAnother")->SetActive(true);
    ways.OfferStoreChest({gems(100), gems(100), gems(80)});
    // The line above the button isn't there right after the offer is made. It comes within the
    // next 1.2 s, together with the earlier price of 100 beside the offer of 80.
    EXPECT_FALSE(Find("AboveGetAnother"));
    Wait(1.2);
    EXPECT_TRUE(buy()->Interactable());
    TakePicture("offer");
    EXPECT_EQ(TextAt("PriceBefore"), "100");
    EXPECT_EQ(TextAt("AboveGetAnother"), "Open another");
}

}  // namespace
