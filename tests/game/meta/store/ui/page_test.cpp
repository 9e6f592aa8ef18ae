#include <variant>

#include "engine/base/work_done.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/page/store_screen.h"
#include "game/meta/store/ui/tiles/daily_deal_tile.h"
#include "game/meta/store/ui/tiles/free_comet.h"
#include "game/meta/store/ui/tiles/free_comet_tile.h"
#include "game/meta/store/ui/tiles/store_item_tile.h"
#include "game/meta/store/ui/widgets/card_rewards_carousel.h"
#include "game/online/providers/property_provider.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;
using Tile = SectionData::TileRowData::TileData;

class StorePage : public FrontEndClient {
protected:
    void Open() {
        EnterFrontEnd();
        Tap("StoreNavButton");
        Await("the layout", [] { return List().IsComplete(); });
        Wait(1.5);
    }
    static JaggedList_GameServer& List() { return The<JaggedList_GameServer>(); }
    static int LayoutsAskedFor() { return GSRequestTracker::GetRequestTrackingData("JaggedList_GetLayout").SentCount; }
    static std::vector<std::string> TileIds(const std::string& sectionId) {
        std::vector<std::string> ids;
        for (const auto& tile : List().FindSection(sectionId)->ShownTiles()) ids.push_back(tile->TileId());
        return ids;
    }
    static SectionData Section(const std::string& id, std::vector<Tile> tiles) {
        SectionData section;
        section.sectionId = id;
        section.sectionNameLoc = "STR_STORE_SECTION_FEATURED";
        section.tileRows.push_back({1, std::move(tiles)});
        return section;
    }
    static JaggedListTile_BaseStoreItem& TileOf(const std::string& storeId) {
        for (JaggedListTile_BaseStoreItem* tile : List().GetTilesOfType<JaggedListTile_BaseStoreItem>()) {
            if (tile->GetStoreItem()->StoreId() == storeId) return *tile;
        }
        throw engine::Error("the page has no " + storeId);
    }
    static float Scrolled() {
        return At("StoreScreen/Items").GetComponent<engine::RectTransform>()->AnchoredPosition().y;
    }
    static void ScrollTo(const std::string& sectionId) {
        Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow, StoreScrollPayload{sectionId});
        Wait(2);
    }
};

// What their own set-up hides must not ask for a new layout.
TEST_F(StorePage, IsBuiltOnceAlsoWithGoodsThatAreHidden) {
    Open();
    EXPECT_TRUE(StoreManager::Instance()->IsPromotionalArtBundleReady()) << "it has waited for its pictures";
    ASSERT_EQ(LayoutsAskedFor(), 1);
    List().InitLayout({Section("test", {{1, "nothing", "currency", {}},
                                        {1, "tierPack6", "currency", {}},
                                        {1, "goldPack1", "currency", {}},
                                        {9, "goldPack2", "currency", {}}}),
                       Section("empty", {{1, "nothing", "comet", {}}})});
    Wait(2);
    EXPECT_EQ(LayoutsAskedFor(), 1);
    EXPECT_THAT(TileIds("test"), ElementsAre("goldPack1"));
    EXPECT_FALSE(List().FindSection("empty")->sceneObject().IsActive());
}

// Once a second a countdown writes, and every two the comets' cards take turns.
TEST_F(StorePage, RestsBetweenTwoSeconds) {
    Open();
    constexpr int c_frames = 180;
    int busyFrames = 0;
    for (int i = 0; i < c_frames; ++i) {
        const engine::WorkDone before = engine::WorkDone::SoFar();
        Frame();
        busyFrames += engine::WorkDone::Since(before) != engine::WorkDone{};
    }
    EXPECT_LE(busyFrames, c_frames / 6);
}

// A guild's donations, among other things, happen elsewhere.
TEST_F(StorePage, ADailyDealKnowsHowManyCopiesThereAreNow) {
    Open();
    PlayerInventory::InventoryItem card =
        Me().GetUnitOrDefault(List().GetTilesOfType<JaggedListTile_DailyDeal>().front()->TileId());
    GoHome();
    card.levelProgress += 1;
    Me().UpdateInventoryItem(card);
    Tap("StoreNavButton");
    Wait(1.5);
    EXPECT_THAT(TextAt("daily_deal/Progress/Amount"), StartsWith(std::to_string(card.levelProgress) + "/"));
}

// Its tile is gone before the answer comes, and the player stays where he was.
TEST_F(StorePage, IsBuiltAnewWhileATileBuys) {
    Open();
    ScrollTo("softCurrency");
    const float place = Scrolled();
    ASSERT_GT(place, 1000);
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Levers().DelayNext("Store_PurchaseItemRequest", 1500);
    const engine::Ref<JaggedListTile_BaseStoreItem> tile = TileOf("goldPack1");
    tile->OnPurchaseButtonClicked();
    Wait(0.5);
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    Wait(0.5);
    EXPECT_FALSE(tile);
    Await("the gold", [&] { return Me().GetCurrencyCount(CurrencyType::softCurrency) > gold; });
    Wait(1);
    EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_Server>());
    EXPECT_NEAR(Scrolled(), place, 1);
    EXPECT_EQ(LayoutsAskedFor(), 2);
}

// As at midnight, when the new deals are still on their way.
TEST_F(StorePage, KeepsItsPlaceWhileWhatItShowsIsFetched) {
    Open();
    ScrollTo("softCurrency");
    const float place = Scrolled();
    Levers().DelayNext("DailyDeals_GetDeals", 1000);
    DailyDealsProvider::Instance()->FetchNow(false, false);
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    Wait(0.5);
    EXPECT_FALSE(List().HasContent());
    Await("the layout", [] { return List().IsComplete(); });
    Wait(0.5);
    EXPECT_NEAR(Scrolled(), place, 1);
}

// As at midnight, when offers begin.
TEST_F(StorePage, KeepsItsPlaceWhenMoreComesAbove) {
    Open();
    ScrollTo("dailyDeals");
    const auto below = [] { return Scrolled() + List().FindSection("dailyDeals")->transform().LocalPosition().y; };
    const float place = Scrolled();
    ASSERT_NEAR(below(), 0, 1);
    for (const bool more : {true, false}) {
        for (const char* const pack : {"lanternPack", "lanternChest"})
            StoreManager::Instance()->SetCustomVisibility(pack, more, std::nullopt, false);
        Messaging::Dispatch(Messages::OnRequestStoreRefresh);
        Wait(1);
        EXPECT_NEAR(below(), 0, 1);
        EXPECT_EQ(Scrolled() > place + 100, more);
    }
}

TEST_F(StorePage, IsBuiltAlsoWhenItWasLeftWhileItWaited) {
    Open();
    Levers().DelayNext("DailyDeals_GetDeals", 1000);
    DailyDealsProvider::Instance()->FetchNow(false, false);
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    Wait(0.2);
    Show("OptionsMenuScreen");
    Show("StoreScreen");
    Await("the layout", [] { return List().IsComplete(); });
}

// A link may lead away just then.
TEST_F(StorePage, EndsWithItsLastSectionAlsoWhenItWasLeftAsThatCame) {
    Open();
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    Await("the new list", [] { return !List().IsComplete(); });
    Await("the layout", [] { return List().IsComplete(); });
    engine::SceneObject& page = At("StoreScreen");
    page.SetActive(false);
    Frame();
    page.SetActive(true);
    Wait(0.5);
    EXPECT_FALSE(Find("StoreScreen/Items/More"));
}

TEST_F(StorePage, LosesPacksWhoseTimeIsUpAndKeepsItsPlace) {
    Open();
    ScrollTo("dailyDeals");
    const auto below = [] { return Scrolled() + List().FindSection("dailyDeals")->transform().LocalPosition().y; };
    const float place = Scrolled();
    for (const char* const pack : {"armyPack", "spellPack"})
        StoreManager::Instance()->GetStoreItem(pack)->SetTimerRunning(ServerTime::UTCTimeNow() +
                                                                      std::chrono::seconds(1));
    Await("their end", [] { return !Find("Tile_StoreItem_armyPack") && !Find("Tile_StoreItem_spellPack"); });
    Await("the layout", [] { return List().IsComplete(); });
    Wait(0.5);
    EXPECT_NEAR(below(), 0, 1);
    EXPECT_LT(Scrolled(), place - 100);
}

TEST_F(StorePage, LeadsToASectionAlsoAfterThePlayerHasScrolled) {
    Open();
    At("StoreScreen/Items").GetComponent<engine::RectTransform>()->SetAnchoredPosition({0, 300});
    ScrollTo("comets");
    EXPECT_NEAR(Scrolled(), -List().FindSection("comets")->transform().LocalPosition().y, 1);
}

TEST_F(StorePage, AFreeCometIsCountedOutOfSightAndLeftAloneByALesson) {
    Start();
    GoToTheBusiestDay();  // at noon: the page is built anew at midnight, which is out of reach
    Open();
    const auto& tile = The<JaggedListTile_FreeComet>();
    auto& inner = The<FreeCometTile>();
    const int before = tile.GetNotificationCount();
    ASSERT_GT(before, 0);
    Messaging::Dispatch(Messages::OnFTUE_LockStoreToTile, "store", "goldPack2");
    inner.OnClicked();
    Wait(1);
    EXPECT_EQ(tile.GetNotificationCount(), before);
    Messaging::Dispatch(Messages::OnFTUE_UnlockStoreTiles, "store");
    for (int left = before; left > 0; --left) {
        inner.OnClicked();
        Await("the comet", [] { return Shown() == "CometScreen"; });
        GoHome();
    }
    ASSERT_EQ(tile.GetNotificationCount(), 0);
    const auto interval = std::chrono::seconds(PropertyProvider::GachaSettings()->periodicGachaBoxTimer + 1);
    ServerTime::SetServerTime(ServerTime::UnixMillisecondsNow() + std::chrono::milliseconds(interval).count());
    Frame();
    EXPECT_EQ(tile.GetNotificationCount(), 1);
}

TEST_F(StorePage, BeginsWhereALinkLeads) {
    EnterFrontEnd();
    Levers().DelayNext("JaggedList_GetLayout", 3000);
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    Wait(0.2);
    ScreenManager::Instance()->Show("StoreScreen",
                                    std::map<std::string, std::string>{{"section", "COMETS"}, {"row", "x"}});
    Await("the layout", [] { return List().IsComplete(); });
    Wait(2);
    EXPECT_GT(Scrolled(), 1000);
    EXPECT_NEAR(Scrolled(), -List().FindSection("comets")->transform().LocalPosition().y, 1);
}

TEST_F(StorePage, AsksAgainForALayoutThatFailed) {
    EnterFrontEnd();
    Levers().FailNext("JaggedList_GetLayout", "TROUBLE");
    Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    Wait(0.2);
    Tap("StoreNavButton");
    Await("the layout", [] { return List().IsComplete(); });
    EXPECT_THAT(TileIds("comets"), testing::Contains("shopComet1"));
}

// What no layout of ours has yet.
TEST_F(StorePage, ShowsTextsAndCountdownsBetweenItsGoods) {
    Open();
    List().InitLayout({Section("test", {{4, "DailyDeals", "timerHeader", {}},
                                        {4, "dailydeals", "text", {}},
                                        {1, "an id", "log", {}},
                                        {2, "any", "featuredFiller", {}}})});
    Wait(0.5);
    EXPECT_EQ(TextAt("timer_header/Title"), "Today's cards");
    EXPECT_THAT(TextAt("timer_header/Timer"), testing::MatchesRegex("[0-9:hms ]+"));
    EXPECT_EQ(TextAt("text/Title"), "Today's cards");
    EXPECT_EQ(TextAt("log/Data"), "an id");
    EXPECT_TRUE(At("filler/Picture").GetComponent<engine::Image>()->GetSprite());
}

// There the time left stands beside the price, too: no single tap spends 300 gems.
TEST_F(StorePage, SendsWhoTapsTheSeasonsPassOrItsPriceToItsRewards) {
    Open();
    Me().ApplyCurrencyDelta("hardCurrency", 1000);
    List().InitLayout({Section("test", {{4, "vipPass", "seasonPassTile", {}}})});
    Wait(0.5);
    const std::string tile = TileOf("vipPass").Name();
    EXPECT_THAT(TextAt(tile + "/SeasonEnd"), testing::MatchesRegex(".*[0-9].*"));
    for (const char* const part : {"", "/Buy"}) {
        Tap(tile + part);
        Await("the rewards", [] { return Shown() == "VictoryRewardProgressionScreen"; });
        Tap("VictoryRewardProgressionScreen/Back");
        Await("the store", [] { return Shown() == "StoreScreen"; });
    }
    EXPECT_EQ(GSRequestTracker::GetRequestTrackingData("Store_PurchaseItemRequest").SentCount, 0);
}

TEST_F(StorePage, GivesACometForShards) {
    const auto shards = [] { return Me().GetCurrencyCount(CurrencyType::shopShard1); };
    Open();
    GachaManager::Dev_AwardCurrency(CurrencyType::shopShard1, 45);
    Await("the shards", [&] { return shards() == 45; });
    ScrollTo("comets");
    const JaggedListTile_BaseStoreItem& tile = TileOf("shopComet1");
    EXPECT_THAT(std::get<std::string>(tile.Type().FindMember("CurrentCost")->read(tile)), testing::StartsWith("60<"))
        << "gems would do as well";
    Tap(tile.Name() + "/Claim");
    Await("the comet", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
    EXPECT_EQ(shards(), 5);
}

TEST_F(StorePage, QuickTapsOnAPriceBuyOnce) {
    Open();
    GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 200);
    ScrollTo("softCurrency");
    const engine::Vec2 price = MiddleOf(AwaitInReach(TileOf("goldPack1").Name() + "/Buy"));
    TapQuickly(price, 3, 0.2);
    Wait(1);
    EXPECT_EQ(Dialog(), "DLG_PurchaseSuccess") << "nobody has seen it yet";
    EXPECT_EQ(GSRequestTracker::GetRequestTrackingData("Store_PurchaseItemRequest").SentCount, 1);
}

TEST_F(StorePage, ATapOnTheGoodsCountsAsOneOnTheirPrice) {
    Open();
    ScrollTo("featured");
    Tap(TileOf("spellPack").Name() + "/AdditionalClickArea");
    Await("its details", [] { return Dialog() == "DLG_StoreItemDetails_Pack"; });
}

// Half a minute more or less is the same to it: then the tile that stands first counts.
TEST_F(StorePage, ASectionOfPacksCountsDownToTheFirstThatLeaves) {
    using std::chrono::seconds;
    Open();
    const QM::DateTime now = ServerTime::UTCTimeNow();
    const auto leave = [now](const char* pack, seconds in) {
        StoreManager::Instance()->GetStoreItem(pack)->SetTimerRunning(now + in);
    };
    leave("armyPack", seconds(9000));
    leave("spellPack", seconds(7200));
    SectionData section = Section("test", {{2, "armyPack", "pack", {}}, {2, "spellPack", "pack", {}}});
    section.embelishmentType = "timer";
    List().InitLayout({section});
    Wait(0.2);
    const auto* const timer = List().FindSection("test")->sceneObject().GetComponentBelow<AutoExpireTimer>();
    ASSERT_TRUE(timer);
    const auto end = [&] {
        return std::chrono::round<seconds>(ServerTime::UTCTimeNow() + timer->m_timer->RemainingTime() - now);
    };
    EXPECT_EQ(end(), seconds(7200));
    for (const auto& [armyLeaves, shown] : {std::pair(7220, 7220), {7240, 7200}}) {
        leave("armyPack", seconds(armyLeaves));
        Messaging::Dispatch(Messages::OnStoreItExpTimerStart, StoreManager::Instance()->GetStoreItem("armyPack"));
        Wait(0.2);
        EXPECT_EQ(end(), seconds(shown));
    }
}

// For a place that tells the time by itself.
TEST_F(StorePage, HasTilesThatCanHideTheirCountdown) {
    Open();
    constexpr const char* c_countdown = "Tile_StoreItem_starterPack/Expiry/Shown";
    ASSERT_TRUE(Find(c_countdown));
    dynamic_cast<JaggedListTile_StoreItem&>(TileOf("starterPack")).InitStoreItemTile("starterPack", true);
    EXPECT_FALSE(Find(c_countdown));
}

TEST_F(StorePage, LeavesOneTileToALesson) {
    Open();
    Messaging::Dispatch(Messages::OnFTUE_LockStoreToTile, "another list", "goldPack2");
    EXPECT_FALSE(TileOf("goldPack1").InputDisabled());
    Messaging::Dispatch(Messages::OnFTUE_LockStoreToTile, "store", "goldPack2");
    EXPECT_FALSE(TileOf("goldPack2").InputDisabled());
    EXPECT_TRUE(TileOf("goldPack1").InputDisabled());
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    TileOf("goldPack1").OnPurchaseButtonClicked();
    Wait(1);
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems);
    Messaging::Dispatch(Messages::OnFTUE_UnlockStoreTiles, "store");
    EXPECT_FALSE(TileOf("goldPack1").InputDisabled());
}

TEST_F(StorePage, ShowsThreeListsOfCardsInTurn) {
    EnterFrontEnd();
    auto& carousel = *CopyOf("frontend/store/carousel", Find("HomeScreen")).GetComponent<CardRewardsCarousel>();
    const auto shown = [&](const std::vector<std::string>& ids) {
        carousel.SetFeaturedUnitsAndRaritiesList(ids);
        std::string cards;
        for (const auto* card : carousel.sceneObject().GetComponentsBelow<SimpleFrontEndCardView>())
            cards += card->IsActiveAndEnabled() ? card->UnitID() + " " : "";
        return cards;
    };
    EXPECT_EQ(shown({"uFootman"}), "uFootman ");
    EXPECT_EQ(shown({"uFootman", "uArcher", "uDrake", "uLancer", "nobody", "epic"}), "uDrake uArcher uFootman ");
    EXPECT_EQ(carousel.FeaturedRewards().size(), 5U);
    Wait(7);  // each has taken its next one
    EXPECT_EQ(shown({"uGunner", "uMedic"}), "uMedic uGunner ");
}

}  // namespace
