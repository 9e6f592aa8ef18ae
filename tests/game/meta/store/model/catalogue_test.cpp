/*
 * Checks how the store turns the server's goods, rewards, purchase counts and timers into items,
 * and what the player then gets to see. Receive builds a catalogue from JSON and passes it to
 * Purchases, after which the tests ask StoreManager for the items by id. Calls of Receive add to
 * what is known, so their order within a test matters: counts may come before goods, and a logout
 * clears them. Later tests script the server's answers to cover timers and the fetching of the
 * catalogue, and the last two cover the choice of packs for a player who is short of a currency.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "tests/game/client/online/test_client.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The realms are eight, and a new player is in the first.
class StoreCatalogue : public testing::Test, public TestClient {
protected:
    // Every test begins signed in; one that has to watch the first fetch must stop and start the
    // client again.
    StoreCatalogue() { SignIn(); }

    // Goods as the server lists them, their rewards and what else its answer says.
    static void Receive(const std::string& goods, const std::string& rewards = "[]",
                        const OrderedMap<std::string, int>& bought = {}, const std::string& timers = "{}") {
        // The goods stay empty here and are filled in below, while rewards, counts and timers go
        // in as parsed.
        Purchases::Catalogue catalogue{{}, ParseJson(rewards), bought, ParseJson(timers)};
        const services::Json list = ParseJson(goods);
        // Goods are keyed by their short code, so of two with the same code in one list the later
        // one stays.
        for (const services::Json& good : list.Items()) catalogue.virtualGoods[good["shortCode"].AsString()] = good;
        Purchases::Get().AddOrUpdateVirtualGoods(catalogue);
    }
    static StoreItemPtr Item(const std::string& id) { return StoreManager::Instance()->GetStoreItem(id); }
    // Takes the inside of a JSON array, so each tag brings its own quotes. The id is the same at
    // each call, so an item should be looked at before the next call.
    static StoreItemPtr Tagged(const std::string& tags, const std::string& costs = "{}") {
        Receive(R"([{"shortCode": "good", "tags": [)" + tags + R"(], "currencyCosts": )" + costs + "}]");
        return Item("good");
    }
    // A missing cost becomes "none", which lets the price table compare plain text without a null
    // check in each row.
    static std::string CostText(const UICostPtr& cost) {
        if (!cost) return "none";
        return std::string(engine::EnumName(cost->CurrencyType())) + " " + std::to_string(*cost->CurrencyAmount());
    }
};

}  // namespace

TEST_F(StoreCatalogue, AnItemIsWhatItsTagsSay) {
    using Level = StoreItem::ValueFXLevel;
    // Where tags compete, the rows fix the winner: "buyonce" beats "buymulti_5" and gives a limit
    // of 1, 5 holds beside 2, and "buymulti_x", having no number, sets no limit. For a player in
    // the first realm "tier_2" hides a pack but not a comet.
    const struct {
        const char* tags;
        std::function<bool(const StoreItem&)> holds;
    } cases[] = {
        {"",
         [](const StoreItem& item) {
             return item.CanPurchaseUnlimitedTimes() && item.GetUnlockingTier() == 1 && !item.IsLockedOutInTier(7) &&
                    item.ShouldShowInStore() && !item.IsPack() && !item.HasExpiryDurationTag();
         }},
        {R"("buyonce", "buymulti_5")", [](const StoreItem& item) { return item.PurchaseLimit() == 1; }},
        {R"("buymulti_5", "buymulti_2")", [](const StoreItem& item) { return item.PurchaseLimit() == 5; }},
        {R"("buymulti_x")", [](const StoreItem& item) { return item.CanPurchaseUnlimitedTimes(); }},
        {R"("tiers_6+")",
         [](const StoreItem& item) {
             // An open range is spelled out up to the last realm: "tiers_6+" becomes tiers 6, 7
             // and 8, and the lowest of them is the unlocking tier. The original tag is not kept.
             return item.VirtualGoodTags == std::vector<std::string>{"tier_6", "tier_7", "tier_8"} &&
                    item.GetUnlockingTier() == 6 && item.IsLockedOutInTier(5) && item.IsRestrictedToTier(8);
         }},
        {R"("tiers_9+", "tiers_x+")",
         [](const StoreItem& item) {
             // Nothing is left of a range that starts beyond realm 8 or has no number, so the item
             // is open from tier 1. In the next row a huge negative start must not run wild
             // either: the unlocking tier is 1 even with "tier_2" beside it.
             return item.VirtualGoodTags.empty() && !item.IsLockedOutInTier(1) && item.GetUnlockingTier() == 1;
         }},
        {R"("tiers_-2147483648+", "tier_3x", "tier_2")",
         [](const StoreItem& item) { return item.GetUnlockingTier() == 1 && !item.IsRestrictedToTier(3 + 8); }},
        {R"("geolimit_gbp", "geolimit_???")", [](const StoreItem& item) { return item.ShouldShowInStore(); }},
        {R"("geolimit_gbp")", [](const StoreItem& item) { return item.ShouldHideInStore(); }},
        {R"("packs", "tier_2")", [](const StoreItem& item) { return item.IsPack() && item.ShouldHideInStore(); }},
        {R"("comet", "tier_2")", [](const StoreItem& item) { return item.IsComet() && item.ShouldShowInStore(); }},
        {R"("customVisibility")", [](const StoreItem& item) { return item.ShouldHideInStore(); }},
        {R"("offer_vg")", [](const StoreItem& item) { return item.ShouldHideInStore(); }},
        {R"("value_+25%", "expiry_timer_48h")",
         [](const StoreItem& item) {
             // The percentage and the multiple are separate values, so "value_+25%" must not be
             // read as a multiple as well.
             return item.ShouldShowValuePercentage() == 25 && item.HasExpiryDurationTag() == 48 &&
                    !item.ShouldShowValueMultiple();
         }},
        {R"("value_+x%", "value_x2.5", "valueFX_sUPER")",
         [](const StoreItem& item) {
             // The unreadable percentage is skipped without spoiling the multiple next to it.
             // Comparing floats with == works because 2.5 has an exact binary form.
             return !item.ShouldShowValuePercentage() && item.ShouldShowValueMultiple() == 2.5f &&
                    item.TryGetValueFXLevel() == Level::Super;
         }},
        {R"("valueFX_2", "primary_HARDcurrency")",
         [](const StoreItem& item) {
             // The level may be given as a number as well as by name, and the currency's name is
             // matched whatever its case.
             return item.TryGetValueFXLevel() == Level::Medium &&
                    item.IsPrimaryProductForCurrency(CurrencyType::hardCurrency) &&
                    !item.IsPrimaryProductForCurrency(CurrencyType::softCurrency);
         }},
        {R"("comet_carousel_sort_tier_first", "comet_carousel_incude_general", "comet_carousel_incude_rare",
             "comet_carousel_string_ignore_epic", "comet_carousel_string_prefer_epic",
             "comet_carousel_string_prefer_specificUnit")",
         [](const StoreItem& item) {
             // Epic is tagged both to ignore and to prefer, and ignoring wins: it must be missing
             // from toPrefer.
             const auto preferences = item.GetCometCarouselStackTypeDisplayPreferences();
             // The result doesn't follow the order of the tags: general is tagged first, yet rare
             // comes first in the list.
             return item.GetCometCarouselSortMode() == CometCarouselSortMode::TierThenRarity &&
                    item.GetStackTypesToIncludeInCometCarousel() ==
                        std::vector{UnitStackType::rare, UnitStackType::general} &&
                    preferences.toIgnore == std::vector{UnitStackType::epic} &&
                    preferences.toPrefer == std::vector{UnitStackType::specificUnit};
         }},
    };
    // The pointer that Tagged returns lives until the end of this expression, long enough for the
    // check. The tags are printed on failure, as the checks themselves have no names.
    for (const auto& [tags, holds] : cases) EXPECT_TRUE(holds(*Tagged(tags))) << tags;
}

TEST_F(StoreCatalogue, AnItemKnowsItsPrices) {
    // Seven epic shards are enough for the price of 5 below, while no shopShard1 is held, so both
    // outcomes of the affordable choice occur.
    PlayerManager::Player().ApplyCurrencyDelta(CurrencyType::shardEpic, 7);
    const struct {
        // The columns are the primary cost, the shard cost, the one to use and the text "held /
        // needed". In the first row none of the 40 shards are held, so the cost to use falls back
        // on hardCurrency 60. In the third, 7 shards cover 5, so the shards are used although
        // hardCurrency is primary. Amounts below zero and "pebbles" are passed over, which leaves
        // runes 3 in the fifth row and nothing in the sixth.
        const char *costs, *primary, *shards, *usual, *held;
    } cases[] = {
        {R"({"hardCurrency": 60, "shopShard1": 40})", "hardCurrency 60", "shopShard1 40", "hardCurrency 60", "0 / 40"},
        {R"({"shopShard1": 10, "hardCurrency": 50})", "shopShard1 10", "shopShard1 10", "shopShard1 10", "0 / 10"},
        {R"({"shardEpic": 5, "hardCurrency": 50})", "hardCurrency 50", "shardEpic 5", "shardEpic 5", "7 / 5"},
        {R"({"shardEpic": 0})", "shardEpic 0", "shardEpic 0", "shardEpic 0", "7 / 0"},
        {R"({"pebbles": 1, "softCurrency": -5, "runes": 3})", "runes 3", "none", "runes 3", "0 / 3"},
        {R"({"pebbles": 1, "hardCurrency": -9000000000000000000})", "none", "none", "none", ""},
        {"{}", "none", "none", "none", ""},
    };
    for (const auto& [costs, primary, shards, usual, held] : cases) {
        SCOPED_TRACE(costs);
        const StoreItemPtr item = Tagged("", costs);
        EXPECT_EQ(CostText(item->GetPrimaryCost()), primary);
        EXPECT_EQ(CostText(item->TryGetOptionalShardCost(false)), shards);
        EXPECT_EQ(CostText(item->GetAffordableShardCostOrFallbackOnPrimary()), usual);
        EXPECT_EQ(item->GetPlayerShardsAmountString(), held);
    }
}

TEST_F(StoreCatalogue, ABrokenGoodCostsOnlyItself) {
    // Tags that aren't a list, an empty code, a bare number and a price in words each lose their
    // own good. Missing tags, or tags that are null, do no harm, so b and d stay.
    Receive(R"([{"shortCode": "a", "tags": 7}, {"shortCode": "b"}, {"shortCode": ""}, 9,
                {"shortCode": "c", "currencyCosts": {"softCurrency": "much"}}, {"shortCode": "d", "tags": null}])",
            R"([{"rewardId": "b", "rewardItems": {}}, 3,
                {"rewardId": "d", "rewardItems": [{"currencyType": "softCurrency", "amountToGive": 500}]}])");
    // Each id leaves itself or a dash, so one string shows which goods are known: "-b-d-" means
    // that a, c and the empty id are not.
    std::string known;
    for (const char* id : {"a", "b", "c", "d", ""}) known += Item(id) ? id : "-";
    EXPECT_EQ(known, "-b-d-");
    // The stray 3 among the rewards doesn't keep d from getting its own. The rewards of b are an
    // object instead of a list, so b remains on sale but without contents.
    EXPECT_TRUE(Item("d")->IsCurrencyPack());
    EXPECT_FALSE(Item("b")->IsCurrencyPack()) << "it gives nothing";
}

TEST_F(StoreCatalogue, OfATierGroupTheHighestOnSaleIsShown) {
    const char* const c_goods = R"([{"shortCode": "low", "tags": ["group_tier_x", "tier_1"]},
                                    {"shortCode": "high", "tags": ["group_tier_x", "tier_3", "buyonce"]},
                                    {"shortCode": "late", "tags": ["group_tier_x", "tier_3", "group_other_x"]},
                                    {"shortCode": "alone", "tags": ["group_other_x", "group_"]}])";
    const auto shown = [&] {
        // A dash stands for a hidden item: "-high-alone" means that low and late are hidden.
        std::string ids;
        for (const char* id : {"low", "high", "late", "alone"}) ids += Item(id)->ShouldShowInStore() ? id : "-";
        return ids;
    };
    Receive(c_goods);
    // Both high and late are of tier 3, and the tie goes to high, which is listed first. Sharing
    // "group_other_x" with late doesn't hide alone.
    EXPECT_EQ(shown(), "-high-alone");
    // One purchase uses up "buyonce", so high leaves the sale and late, of the same tier, takes
    // its place.
    Item("high")->IncrementPreviouslyPurchased();
    EXPECT_EQ(shown(), "--latealone");
    Receive(c_goods);
    EXPECT_EQ(Item("high")->PurchasedCount(), 1) << "nothing new was said about it";
    // A count of 0 that is stated differs from no count at all: it overwrites the purchase noted
    // here and puts high back on sale.
    Receive(c_goods, "[]", [] {
        OrderedMap<std::string, int> none;
        none["high"] = 0;
        return none;
    }());
    EXPECT_EQ(shown(), "-high-alone");

    // Without this purchase the count would be 0 anyway, and the check after the logout would
    // prove nothing.
    Item("high")->IncrementPreviouslyPurchased();
    Messaging::Dispatch(Messages::OnLogout);
    Receive(c_goods);
    EXPECT_EQ(Item("high")->PurchasedCount(), 0) << "somebody else has bought nothing yet";
}

// An offer brings its goods by itself, before or after the catalogue that tells what was bought.
TEST_F(StoreCatalogue, KnowsHowOftenAnOffersGoodsWereBought) {
    const auto bought = [](int count) {
        OrderedMap<std::string, int> counts;
        counts["offered"] = count;
        return counts;
    };
    // The count comes while no such good is known and has to be kept until the good arrives.
    Receive("[]", "[]", bought(2));
    Receive(R"([{"shortCode": "offered"}])");
    EXPECT_EQ(Item("offered")->PurchasedCount(), 2);
    // An empty list of goods removes nothing: the offered item stays and takes the new count.
    Receive("[]", "[]", bought(3));
    EXPECT_EQ(Item("offered")->PurchasedCount(), 3);
}

TEST_F(StoreCatalogue, AnItemsTimerBeginsWhenItIsFirstSeenAndKeepsItOnSale) {
    constexpr std::int64_t c_hour = 3'600'000;
    const std::string goods = R"([{"shortCode": "pack", "tags": ["pack", "tier_2", "expiry_timer_24h"]}])";
    using State = StoreItem::TimerState;
    Receive(goods);
    const StoreItemPtr pack = Item("pack");
    EXPECT_EQ(pack->GetExpiryTimerState(), State::UnstartedTimer);
    EXPECT_TRUE(pack->ShouldHideInStore()) << "it is for another realm";

    // The timer counts as running as soon as it is asked for, before any answer. When the request
    // fails it goes back to unstarted, so that it can be started again.
    Levers().FailNext("Store_StartProductTimer", "busy");
    EXPECT_TRUE(pack->StartUnstartedExpiryTimer({}));
    EXPECT_EQ(pack->GetExpiryTimerState(), State::TimerRunning);
    EXPECT_TRUE(RunUntil([&] { return pack->GetExpiryTimerState() == State::UnstartedTimer; })) << "it is asked anew";

    // Two hours, unlike the 24 of the tag, so the check below can tell that the server's end is
    // the one used.
    const std::int64_t end = ServerTime::UnixMillisecondsNow() + 2 * c_hour;
    // The answer also names a timer for a good that isn't known, which must not disturb the one
    // for the pack.
    Levers().AnswerNextWith("Store_StartProductTimer", R"({"scriptData": {"storeTimers": {"expiry": {
        "pack": {"timerEnd": )" + std::to_string(end) + R"(}, "unknown": {"timerEnd": 5}}}}})");
    bool isStarted = false;
    EXPECT_TRUE(pack->StartUnstartedExpiryTimer([&] { isStarted = true; }));
    EXPECT_EQ(pack->GetExpiryTimerState(), State::TimerRunning);
    // A running timer outweighs the realm: the same pack was hidden before because of "tier_2".
    EXPECT_TRUE(pack->ShouldShowInStore());
    EXPECT_TRUE(RunUntil([&] { return isStarted; }));
    EXPECT_EQ(QM::DateTimeHelper::ToUnixTime_Milliseconds(*pack->GetExpiryTimeIfTimerIsActive()),
              static_cast<double>(end));
    // Starting a running timer again reports success but sends nothing. The two requests seen are
    // the one that failed and the one that was answered.
    EXPECT_TRUE(pack->StartUnstartedExpiryTimer({}));
    EXPECT_EQ(RequestsSeen("Store_StartProductTimer").size(), 2u);

    // Three hours go past the end, which was two hours away, and the pack is hidden again.
    PassTime(3 * c_hour);
    EXPECT_EQ(pack->GetExpiryTimerState(), State::TimerExpired);
    EXPECT_TRUE(pack->ShouldHideInStore());
    // With the server's time forgotten, sending the goods again must not make the timer startable.
    ServerTime::Forget();
    Receive(goods);
    EXPECT_FALSE(pack->StartUnstartedExpiryTimer({}));
}

TEST_F(StoreCatalogue, EventsShowHiddenGoodsAndPutOthersInTheirPlace) {
    // The struct has no name, so the listener has to be registered through decltype.
    struct : QM::MessageTarget {
        void OnRefresh() { ++refreshes; }
        int refreshes = 0;
    } page;
    Messaging::AddListener(Messages::OnRequestStoreRefresh, &page, &decltype(page)::OnRefresh);
    Receive(R"([{"shortCode": "hidden", "tags": ["customVisibility"]}, {"shortCode": "plain"}])");
    const engine::Ref<StoreManager> store = StoreManager::Instance();
    const QM::DateTime end = ServerTime::UTCTimeNow() + std::chrono::hours(1);

    // Four calls give one refresh: the second changes nothing, plain lacks the "customVisibility"
    // tag and the last id isn't known.
    store->SetCustomVisibility("hidden", true, end, true);
    store->SetCustomVisibility("hidden", true, end, true);
    store->SetCustomVisibility("plain", true, end, true);
    store->SetCustomVisibility("unknown", true, end, true);
    EXPECT_EQ(page.refreshes, 1);
    EXPECT_TRUE(Item("hidden")->ShouldShowInStore());
    // The event's end serves as the item's expiry, though the item has no timer tag of its own.
    EXPECT_EQ(Item("hidden")->GetExpiryTimeIfTimerIsActive(), end);
    EXPECT_FALSE(Item("plain")->IsExpiryTimerRunning());
    // The event ends with false as the last argument, and no further refresh is asked for.
    store->SetCustomVisibility("hidden", false, std::nullopt, false);
    EXPECT_EQ(page.refreshes, 1);
    EXPECT_FALSE(Item("hidden")->IsExpiryTimerRunning());

    // The replacement is kept as a bare id; "better" isn't among the goods received.
    store->SetReplacementStoreId("plain", "better");
    EXPECT_EQ(store->CheckForReplacementStoreId("plain"), "better");
    store->ClearReplacementStoreId("plain");
    EXPECT_EQ(store->CheckForReplacementStoreId("plain"), std::nullopt);
}

TEST_F(StoreCatalogue, IsAskedForUntilItHasCome) {
    constexpr const char* c_fetch = "Store_GetVirtualGoodsRequest";
    // The fixture has already signed in, so the client is started afresh and the mishaps are set
    // up before the next sign-in sends its fetch.
    Stop();
    Start();
    Levers().LoseNextAnswer(c_fetch);
    Levers().FailNext(c_fetch, "SERVER_ERROR");
    SignIn();
    EXPECT_FALSE(StoreManager::Instance()->HasAllData());
    EXPECT_TRUE(RunUntil([] { return StoreManager::Instance()->HasAllData(); }));
    const std::size_t requests = RequestsSeen(c_fetch).size();
    // One request has its answer lost, one is refused and the third succeeds. The 20 seconds that
    // follow show that the asking then stops.
    EXPECT_EQ(requests, 3u);
    RunFor(20);
    EXPECT_EQ(RequestsSeen(c_fetch).size(), requests);
}

TEST_F(StoreCatalogue, AMiniStoreOffersThePacksThatCoverWhatIsMissing) {
    std::string goods, rewards;
    CurrencyPopup popup;
    for (const char* amount : {"100", "300", "550", "1200", "2500"}) {
        const std::string id = std::string("gems") + amount;
        popup.filterableStoreIds.push_back(id);
        // The inner parentheses are needed: they join the literal to a std::string first, as two
        // character arrays can't be added.
        goods += (goods.empty() ? "" : ",") + (R"({"shortCode": ")" + id + "\"}");
        rewards += (rewards.empty() ? "" : ",") +
                   (R"({"rewardId": ")" + id +
                    R"(", "rewardItems": [{"currencyType": "hardCurrency", "amountToGive": )" + amount + "}]}");
    }
    Receive("[" + goods + "]", "[" + rewards + "]");
    const std::int64_t held = PlayerManager::Player().GetCurrencyCount(CurrencyType::hardCurrency);
    const auto choose = [&](std::int64_t missing, int most = 3) {
        std::string chosen;
        // The checker wants the total the player must have, not the gap, so what is held is added.
        // Zero is passed on as it is and stands for no particular need.
        const std::int64_t required = missing == 0 ? 0 : held + missing;
        for (const std::string& id :
             VirtualCurrencyTopupChecker::ChooseBestItems(popup, CurrencyType::hardCurrency, required, most))
            chosen += id.substr(4) + " ";
        return chosen;
    };
    // The smallest pack that covers 380 is 550, and the larger ones follow it. If none is enough,
    // as for 9000, the largest are offered. For 2000 only 2500 will do, and the list isn't filled
    // up with packs that are too small.
    EXPECT_EQ(choose(380), "550 1200 2500 ");
    EXPECT_EQ(choose(10), "100 300 550 ");
    EXPECT_EQ(choose(9000), "550 1200 2500 ");
    EXPECT_EQ(choose(2000), "2500 ");
    EXPECT_EQ(choose(0), "100 300 550 ");
    EXPECT_EQ(choose(9000, 5), "100 300 550 1200 2500 ");
    // Ids in storeIds are offered without filtering: "gemsX" comes back although no such good was
    // received.
    popup.storeIds = {"gemsX"};
    popup.filterableStoreIds.clear();
    EXPECT_EQ(choose(10), "X ");
}

TEST_F(StoreCatalogue, WhoeverIsShortIsToldWhereToGetMore) {
    using Checker = VirtualCurrencyTopupChecker;
    EXPECT_FALSE(Checker::DisplayTopupIfNeeded(CurrencyType::softCurrency, 1, true));
    EXPECT_FALSE(HasDialog());

    EXPECT_TRUE(Checker::DisplayTopupIfNeeded(CurrencyType::shardEpic, 1, true));
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    // The first letter is left out so that the text may begin the word with a capital or not.
    EXPECT_THAT(ShownDialog<DialogDefinition_General>()->BodyText, testing::HasSubstr("pic shards"));
    AnswerDialog("button0");
    RunFor(1);
    EXPECT_FALSE(HasDialog());

    std::string goods;
    // Puts on sale the very packs that the popup lists, so that the mini store has something to
    // offer.
    for (const std::string& id : Checker::GetPopupContentsForCurrency(CurrencyType::hardCurrency)->filterableStoreIds)
        goods += (goods.empty() ? "" : ",") + (R"({"shortCode": ")" + id + "\"}");
    Receive("[" + goods + "]");
    EXPECT_TRUE(Checker::DisplayTopupIfNeeded(CurrencyType::hardCurrency, 1'000'000, true));
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    AnswerDialog("button1");
    const auto* const miniStore = AwaitDialog<DialogDefinition_MiniStore>();
    ASSERT_TRUE(miniStore);
    // The dialog carries the whole amount required, not what is missing after counting what the
    // player holds.
    EXPECT_EQ(miniStore->RequiredCurrencyAmount, 1'000'000);
}
