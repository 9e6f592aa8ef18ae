#pragma once

#include <algorithm>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/sprite.h"
#include "game/meta/chests/records/gacha_types.h"
#include "game/meta/store/items/expiry_timer.h"
#include "game/meta/store/model/catalogue/virtual_good.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/cost.h"

enum class CometCarouselSortMode { NoSortingPreference, RarityThenTier, TierThenRarity };

// One thing that the store sells: what it gives and costs, and whether this player is shown it. The server says most of
// it by tags.
class StoreItem : public ExpiryTimer, public std::enable_shared_from_this<StoreItem> {
public:
    static constexpr int UNLIMITED_PURCHASES = std::numeric_limits<int>::max();
    enum class ValueFXLevel { Normal = 0, Medium = 2, High = 4, Super = 6 };

    // --- What the catalogue tells of it
    void SetVirtualGood(::VirtualGood good);  // costs that nobody can pay are left out
    void SetRewardItems(std::vector<RewardItem> items) { m_rewardItems = std::move(items); }
    void SetPreviouslyPurchased(int count) { m_previousPurchaseCount = count; }
    void IncrementPreviouslyPurchased() { ++m_previousPurchaseCount; }

    const std::string& StoreId() const { return m_virtualGood.shortCode; }
    const ::VirtualGood& VirtualGood() const { return m_virtualGood; }
    const std::vector<RewardItem>& RewardItems() const { return m_rewardItems; }
    bool HasAllData() const { return !StoreId().empty(); }
    bool ReadyToBuy() const { return HasAllData(); }

    int PurchaseLimit() const { return m_purchaseLimit; }
    bool CanPurchaseUnlimitedTimes() const { return m_purchaseLimit == UNLIMITED_PURCHASES; }
    int PurchasedCount() const { return m_previousPurchaseCount; }
    bool IsPurchaseLimitMet() const { return m_previousPurchaseCount >= m_purchaseLimit; }

    // --- Its kinds
    bool IsPack() const { return HasTag("pack") || HasTag("packs"); }
    bool IsSpecialPack() const { return HasTag("specialpack"); }
    bool IsFeaturedBanner() const { return HasTag("bannerPack"); }
    bool IsStarterPack() const { return HasTag("starterpack"); }
    bool IsTierPack() const { return HasTag("tierpack"); }
    bool IsDailyDeal() const { return HasTag("daily_deal") || StoreId().starts_with("dd_"); }
    bool IsComet() const { return HasTag("comet"); }
    bool IsOfferVirtualGood() const { return HasTag("offer_vg"); }  // on sale only while an offer for it runs
    bool HasCustomVisibility() const { return HasTag("customVisibility"); }
    bool IsVIPPass() const { return HasTag("vipPass"); }
    bool IsInstantGacha() const;  // one chest, which is opened at once
    bool IsCurrencyPack() const;  // nothing but currencies

    bool ShowUpsell_Sale() const { return HasTag("lbl_sale"); }
    bool ShowUpsell_Hot() const { return HasTag("lbl_hot"); }
    bool ShowUpsell_Epic() const { return HasTag("lbl_epic"); }
    bool ShowUpsell_New() const { return HasTag("lbl_new"); }
    std::optional<int> ShouldShowValuePercentage() const;
    std::optional<float> ShouldShowValueMultiple() const;
    std::optional<ValueFXLevel> TryGetValueFXLevel() const;
    std::optional<int> HasExpiryDurationTag() const;  // hours
    bool IsPrimaryProductForCurrency(CurrencyType currencyType) const;

    // --- The cards that a comet's tile shows in turn
    struct StackTypePreferences {
        std::vector<UnitStackType> toIgnore, toPrefer;
    };
    bool IsCometCarouselInMysteryMode() const { return HasTag("comet_carousel_mystery_mode"); }
    CometCarouselSortMode GetCometCarouselSortMode() const;
    std::vector<UnitStackType> GetStackTypesToIncludeInCometCarousel() const;
    StackTypePreferences GetCometCarouselStackTypeDisplayPreferences() const;

    // --- Who is shown it. Tiers count from 1.
    int GetUnlockingTier() const { return m_lowestApplicableTier; }
    bool IsLockedOutInTier(int currentTier) const;  // it names tiers, but not this one
    bool IsRestrictedToTier(int tier) const;
    bool GetShouldHideInStore(bool considerGroups) const;  // of a group only the highest tier's item is shown
    bool ShouldHideInStore() const { return GetShouldHideInStore(true); }
    bool ShouldShowInStore() const { return !ShouldHideInStore(); }
    bool CustomVis_Visible = false;  // of an item with custom visibility; StoreManager sets it

    // Whoever first shows the item starts its timer. False without the server's clock: try again. The callback tells
    // that the server has answered, or didn't: then the timer is unstarted again.
    bool StartUnstartedExpiryTimer(std::function<void()> onAnswered);

    // --- Costs. None for an item without.
    const OrderedMap<std::string, std::int64_t>& CurrencyCosts() const { return m_virtualGood.currencyCosts; }
    UICostPtr GetPrimaryCost() const;
    UICostPtr TryGetOptionalShardCost(bool defaultToFirstAvailableStandardCurrency) const;
    bool HasOptionalShardCost() const;
    UICostPtr GetAffordableShardCostOrFallbackOnPrimary() const;  // what a purchase costs by default
    std::int64_t GetOptionalShardCostAmount(CurrencyType currencyType) const;
    std::int64_t GetPlayerShardsAmount() const;       // -1 without a cost
    std::string GetPlayerShardsAmountString() const;  // "20 / 40"

    // --- How it is shown
    struct LocalisedTexts {
        std::string name, description;
    };
    LocalisedTexts GetLocalisedDisplayData() const;
    void SetupPurchaseCounterUI(UIText& textField) const;
    std::string GetAssetName() const { return StoreId() + "_storePromotionalArt"; }
    std::string GetCTASpriteName() const { return StoreId() + "_cta"; }
    engine::Sprite* LoadPromotionalArt(bool getSmallVersion) const;
    engine::Sprite* GetCTASprite() const;

    std::vector<std::string> VirtualGoodTags;  // with each range of tiers as its tiers

private:
    bool HasTag(std::string_view tag) const { return std::ranges::find(VirtualGoodTags, tag) != VirtualGoodTags.end(); }
    // What stands in the first tag that begins and ends so.
    std::optional<std::string> FindTagContainingData(std::string_view start, std::string_view end = {}) const;
    std::optional<int> FindNumberInTag(std::string_view start, std::string_view end = {}) const;

    void ReadTags();
    void ReplaceTierRanges();
    bool IsSoldInRegion(const std::string& currencyCode) const;

    ::VirtualGood m_virtualGood;
    std::vector<RewardItem> m_rewardItems;
    int m_previousPurchaseCount = 0;
    int m_purchaseLimit = UNLIMITED_PURCHASES;
    int m_lowestApplicableTier = 1;
    std::vector<std::string> m_geographicLimitations;  // codes of regional currencies; none: it is sold everywhere
};
const engine::EnumTable& EnumTableOf(StoreItem::ValueFXLevel);

// It lives as long as the catalogue, which only ever gets more.
using StoreItemPtr = std::shared_ptr<StoreItem>;
