/*
 * Turns the catalogue's record of a product into answers for the store: its limits, tiers, costs,
 * texts and pictures, and whether this player sees it. SetVirtualGood drops unusable costs and has
 * the tags read into a purchase limit, regions and a lowest tier; questions such as those about
 * value or the carousel search the expanded tags each time. Visibility joins all this with the
 * debug switches, the timer, the player's tier and the StoreManager's currency and tier groups.
 * Starting a timer assumes success at once, and the server's answer later corrects or undoes it.
 */
#include "game/meta/store/model/catalogue/store_item.h"

#include <array>
#include <cmath>

#include "engine/base/letter_case.h"
#include "game/core/pools/non_alloc_utils.h"
#include "game/core/settings/debug_values.h"
#include "game/core/text/text.h"
#include "game/core/utilities/enum_utils.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/currencies.h"
#include "game/player/model/for_asker.h"

namespace {

struct Store_StartProductTimerRequest : BaseRequest {
    Store_StartProductTimerRequest(const std::string& shortCode, const std::string& timerType)
        : BaseRequest("Store_StartProductTimer") {
        SetEventAttribute("shortCode", shortCode);
        SetEventAttribute("timerType", timerType);
    }
};
struct StartedTimers {
    void Fields(RecordFields& field) { field("storeTimers", storeTimers); }
    // Optional, so that an answer without timers can be told from one that brings a list.
    std::optional<StoreTimersList> storeTimers;
};

constexpr std::string_view c_tierTag = "tier_";

std::optional<int> ParseInt(std::string_view text) {
    int number = 0;
    if (!QM::NonAllocUtils::TryParseInt(text, 0, number)) return std::nullopt;
    return number;
}

// "tier_4" gives 4, while "tierpack" and "tiers_3+" don't begin with the tag and give nothing.
std::optional<int> TierOf(std::string_view tag) {
    return tag.starts_with(c_tierTag) ? ParseInt(tag.substr(c_tierTag.size())) : std::nullopt;
}

void RemoveEach(std::string& text, std::string_view part) {
    // An empty part would be found at the same place again and again, and the loop would never
    // end.
    if (part.empty()) return;
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at))
        text.erase(at, part.size());
}

int NumTiers() {
    // Without settings the count is 0, and a range of tiers then expands to none.
    const ProgressionSettings* const settings = PropertyProvider::ProgressionSettings();
    return settings ? settings->NumTiers() : 0;
}

// Both spellings count here, whereas GetPrimaryCost passes over only the lower-case one.
bool NamesShards(std::string_view currencyCode) {
    return currencyCode.find("shard") != std::string_view::npos || currencyCode.find("Shard") != std::string_view::npos;
}

// In the order in which tags are asked for them.
constexpr std::array c_stackTypes = {UnitStackType::common,    UnitStackType::rare,         UnitStackType::epic,
                                     UnitStackType::legendary, UnitStackType::specificUnit, UnitStackType::general};

}  // namespace

// The names and numbers repeat those of the enum in the header, so the two have to change
// together.
const engine::EnumTable& EnumTableOf(StoreItem::ValueFXLevel) {
    static constexpr engine::EnumMember members[] = {{"Normal", 0}, {"Medium", 2}, {"High", 4}, {"Super", 6}};
    static constexpr engine::EnumTable table{"StoreItem.ValueFXLevel", members};
    return table;
}

// --- What the catalogue tells of it

void StoreItem::SetVirtualGood(::VirtualGood good) {
    m_virtualGood = std::move(good);
    OrderedMap<std::string, std::int64_t> payable;
    for (const auto& [currency, amount] : m_virtualGood.currencyCosts) {
        // A cost of 0 is kept; a negative amount or an unknown currency is dropped. If none
        // remains, the getters of costs return null.
        if (amount >= 0 && CurrencyHelper::IsValidCurrencyTypeString(currency)) payable[currency] = amount;
    }
    m_virtualGood.currencyCosts = std::move(payable);
    ReadTags();
}

void StoreItem::ReadTags() {
    constexpr std::string_view c_regionTag = "geolimit_";
    // Starts again from the tags as they came, since ReplaceTierRanges changes this copy. A
    // repeated SetVirtualGood thus keeps nothing of the earlier tags.
    VirtualGoodTags = m_virtualGood.tags;

    m_geographicLimitations.clear();
    for (const std::string& tag : VirtualGoodTags) {
        if (tag.starts_with(c_regionTag))
            m_geographicLimitations.push_back(engine::UpperCase(tag.substr(c_regionTag.size())));
    }
    // "buyonce" wins over "buymulti_5". A "buymulti_" tag whose number can't be read leaves the
    // purchases unlimited.
    m_purchaseLimit = HasTag("buyonce") ? 1 : FindNumberInTag("buymulti_").value_or(UNLIMITED_PURCHASES);

    // Has to come before the search for the lowest tier, because TierOf can't read a range. With
    // "tiers_3+" and "tier_5" in a game of five tiers the lowest is 3.
    ReplaceTierRanges();
    std::optional<int> lowest;
    for (const std::string& tag : VirtualGoodTags) {
        if (const auto tier = TierOf(tag)) lowest = std::min(lowest.value_or(*tier), *tier);
    }
    m_lowestApplicableTier = lowest.value_or(1);
}

// "tiers_3+" stands for the third and all that follow.
void StoreItem::ReplaceTierRanges() {
    // The new tags are gathered apart because erase_if is still walking the list, and growing it
    // then could invalidate the iterators. With five tiers, "tiers_3+" goes and "tier_3", "tier_4"
    // and "tier_5" are appended.
    std::vector<std::string> tiers;
    std::erase_if(VirtualGoodTags, [&](const std::string& tag) {
        if (!tag.starts_with("tiers_") || !tag.ends_with('+')) return false;
        std::string first = tag;
        RemoveEach(first, "tiers_");
        RemoveEach(first, "+");
        if (const auto from = ParseInt(first)) {
            // "tiers_0+" begins at 1, and a start beyond the last tier adds nothing.
            for (int tier = std::max(*from, 1); tier <= NumTiers(); ++tier)
                tiers.push_back(std::string(c_tierTag) + std::to_string(tier));
        }
        // The range goes even if its number couldn't be read.
        return true;
    });
    VirtualGoodTags.insert(VirtualGoodTags.end(), tiers.begin(), tiers.end());
}

std::optional<std::string> StoreItem::FindTagContainingData(std::string_view start, std::string_view end) const {
    // Only the first match is used, even if a caller then can't parse its data.
    // "expiry_timer_24h", asked for with "expiry_timer_" and "h", gives "24".
    const auto found = std::ranges::find_if(
        VirtualGoodTags, [&](const std::string& tag) { return tag.starts_with(start) && tag.ends_with(end); });
    if (found == VirtualGoodTags.end()) return std::nullopt;
    std::string data = *found;
    // Takes out every occurrence, not just those at the two ends, so the data itself can't contain
    // either part.
    RemoveEach(data, start);
    RemoveEach(data, end);
    return data;
}

std::optional<int> StoreItem::FindNumberInTag(std::string_view start, std::string_view end) const {
    const auto data = FindTagContainingData(start, end);
    return data ? ParseInt(*data) : std::nullopt;
}

// --- Its kinds

bool StoreItem::IsInstantGacha() const {
    return m_rewardItems.size() == 1 &&
           m_rewardItems.front().GetRewardType() == RewardItem::RewardType::GachaImmediate &&
           m_rewardItems.front().GetGachaGuaranteedContents().GachaTier != -1;
}

bool StoreItem::IsCurrencyPack() const {
    const auto isCurrency = [](const RewardItem& item) {
        return CurrencyHelper::IsValidCurrencyTypeString(item.CurrencyType());
    };
    // all_of is true for an empty list, so an item without rewards has to be ruled out separately.
    return !IsTierPack() && !m_rewardItems.empty() && std::ranges::all_of(m_rewardItems, isCurrency);
}

std::optional<int> StoreItem::ShouldShowValuePercentage() const {
    return FindNumberInTag("value_+", "%");
}

std::optional<float> StoreItem::ShouldShowValueMultiple() const {
    // "value_x2.5" gives 2.5. A number that isn't finite as a float counts as no multiple.
    const auto data = FindTagContainingData("value_x");
    const auto multiple = data ? QM::ParseNumber(*data) : std::nullopt;
    if (!multiple || !std::isfinite(static_cast<float>(*multiple))) return std::nullopt;
    return static_cast<float>(*multiple);
}

std::optional<StoreItem::ValueFXLevel> StoreItem::TryGetValueFXLevel() const {
    const auto data = FindTagContainingData("valueFX_");
    ValueFXLevel level{};
    if (!data || !QM::EnumUtils<ValueFXLevel>::TryParse(*data, level, true)) return std::nullopt;
    return level;
}

std::optional<int> StoreItem::HasExpiryDurationTag() const {
    return FindNumberInTag("expiry_timer_", "h");
}

bool StoreItem::IsPrimaryProductForCurrency(CurrencyType currencyType) const {
    // Only the first "primary_" tag is read, so an item is the primary product of at most one
    // currency.
    const auto data = FindTagContainingData("primary_");
    CurrencyType named{};
    return data && QM::EnumUtils<CurrencyType>::TryParse(*data, named, true) && named == currencyType;
}

// --- The cards that a comet's tile shows in turn

CometCarouselSortMode StoreItem::GetCometCarouselSortMode() const {
    if (HasTag("comet_carousel_sort_rarity_first")) return CometCarouselSortMode::RarityThenTier;
    if (HasTag("comet_carousel_sort_tier_first")) return CometCarouselSortMode::TierThenRarity;
    return CometCarouselSortMode::NoSortingPreference;
}

std::vector<UnitStackType> StoreItem::GetStackTypesToIncludeInCometCarousel() const {
    std::vector<UnitStackType> included;
    // The result follows the order of c_stackTypes, whatever the order of the tags.
    for (const UnitStackType type : c_stackTypes) {
        if (HasTag("comet_carousel_incude_" + std::string(engine::EnumName(type)))) included.push_back(type);
    }
    return included;
}

StoreItem::StackTypePreferences StoreItem::GetCometCarouselStackTypeDisplayPreferences() const {
    StackTypePreferences preferences;
    for (const UnitStackType type : c_stackTypes) {
        const std::string name(engine::EnumName(type));
        // A type with both tags is ignored, not preferred.
        if (HasTag("comet_carousel_string_ignore_" + name)) {
            preferences.toIgnore.push_back(type);
        } else if (HasTag("comet_carousel_string_prefer_" + name)) {
            preferences.toPrefer.push_back(type);
        }
    }
    return preferences;
}

// --- Who is shown it

bool StoreItem::IsRestrictedToTier(int tier) const {
    // A tag that names no tier gives an empty optional, which equals no number.
    return std::ranges::any_of(VirtualGoodTags, [tier](const std::string& tag) { return TierOf(tag) == tier; });
}

bool StoreItem::IsLockedOutInTier(int currentTier) const {
    const auto namesTier = [](const std::string& tag) { return TierOf(tag).has_value(); };
    // An item without tier tags is locked out nowhere. With "tier_2" and "tier_3" it is locked out
    // in tier 4 but not in tier 2.
    return std::ranges::any_of(VirtualGoodTags, namesTier) && !IsRestrictedToTier(currentTier);
}

bool StoreItem::IsSoldInRegion(const std::string& currencyCode) const {
    return m_geographicLimitations.empty() ||
           std::ranges::find(m_geographicLimitations, engine::UpperCase(currencyCode)) != m_geographicLimitations.end();
}

bool StoreItem::GetShouldHideInStore(bool considerGroups) const {
    // The first check that decides wins, so their order matters. ShowEverythingInStore overrules
    // all the others, while ShowAllTierPacksInStore overrules only those below it: a tier pack
    // that is sold out, expired or foreign stays hidden unless the switch for that case is on.
    const DebugValues& shown = DebugValues::Get();
    if (shown.ShowEverythingInStore) return false;
    if (IsPurchaseLimitMet() && !shown.ShowPurchasedItemsInStore) return true;
    if (GetExpiryTimerState() == TimerState::TimerExpired && !shown.ShowExpiredItemsInStore) return true;
    const engine::Ref<StoreManager> store = StoreManager::Instance();
    if (!IsSoldInRegion(store->CurrentCurrencyCode()) && !shown.ShowForeignItemsInStore) return true;
    if (IsTierPack() && shown.ShowAllTierPacksInStore) return false;
    // A running timer keeps a pack on sale when the player has moved on to another tier.
    const bool isAnyPack = IsPack() || IsSpecialPack();
    if (isAnyPack && IsLockedOutInTier(PlayerManager::Player().ActualTier()) && !IsExpiryTimerRunning()) return true;
    if (HasCustomVisibility() && !CustomVis_Visible) return true;
    // StoreManager passes false when it compares the members of a group. With true, the two
    // methods would call each other without end.
    if (considerGroups && store->ShouldHideBasedOnTierGroup(*this)) return true;
    if (!IsOfferVirtualGood()) return false;
    // Without a provider there can be no active offer, so the item is hidden then too.
    return !OffersProvider::HasInstance() || !OffersProvider::Instance()->GetActiveOfferByProductId(StoreId());
}

bool StoreItem::StartUnstartedExpiryTimer(std::function<void()> onAnswered) {
    if (!ServerTime::IsServerTimeValid()) return false;
    // An item with no timer at all also gets true here. In both cases no request is sent and
    // onAnswered isn't called.
    if (!ExpiryDuration()) return true;  // it runs already
    constexpr std::chrono::seconds c_developersWait{15};
    const bool isShort = DebugValues::Get().ForceShortExpiryTimersOnStoreItems;
    // Copied before SetTimerRunning clears the member that ExpiryDuration refers to; the answer
    // may have to put it back.
    const std::chrono::seconds duration = *ExpiryDuration();
    const QM::DateTime expectedEnd = ServerTime::UTCTimeNow() + (isShort ? c_developersWait : duration);
    // From here on the item counts as running, so a second call before the answer sends no second
    // request.
    SetTimerRunning(expectedEnd);
    Messaging::Dispatch(Messages::OnStoreItExpTimerStart, shared_from_this());

    // The callback shares ownership of the item, which keeps it alive until the answer.
    // shared_from_this needs an item that a shared_ptr already owns, as those made by StoreManager
    // are.
    const auto onAnswer = [=, item = shared_from_this()](const PlayerDataPtr& asker,
                                                         const services::BackendAnswer& answer) {
        if (!asker) return;
        const auto timers = ScriptDataOf<StartedTimers>(answer);
        if (timers && timers->storeTimers) {
            StoreManager::Instance()->OnGotTimersUpdateFromServer(*timers->storeTimers);
            Messaging::Dispatch(Messages::OnGotTimersUpdateFromServer);
        } else if (item->GetExpiryTimeIfTimerIsActive() == expectedEnd) {
            // Undone only while the end is still the one set above: a timer that was set anew,
            // cancelled or has run out meanwhile stays as it is. The full duration returns, even
            // if the short one was running.
            item->SetTimerUnstarted(duration);
        }
        if (onAnswered) onAnswered();
    };
    GSRequestTracker::Send(Store_StartProductTimerRequest(StoreId(), "expiry"), ForAsker(onAnswer));
    return true;
}

// --- Costs

// The shop's own shards are spelt with a capital, and count as an ordinary price.
UICostPtr StoreItem::GetPrimaryCost() const {
    const auto& costs = CurrencyCosts();
    for (const auto& cost : costs) {
        // With "shard_a" at 20 and "gold" at 300 the price is 300 gold. If every code contains
        // "shard", the first cost is taken after all.
        if (cost.first.find("shard") == std::string::npos) return UICost::FromKVP(cost.first, cost.second);
    }
    return costs.IsEmpty() ? nullptr : UICost::FromKVP((*costs.begin()).first, (*costs.begin()).second);
}

UICostPtr StoreItem::TryGetOptionalShardCost(bool defaultToFirstAvailableStandardCurrency) const {
    const auto& costs = CurrencyCosts();
    for (const auto& cost : costs) {
        if (NamesShards(cost.first)) return UICost::FromKVP(cost.first, cost.second);
    }
    if (!defaultToFirstAvailableStandardCurrency || costs.IsEmpty()) return nullptr;
    return UICost::FromKVP((*costs.begin()).first, (*costs.begin()).second);
}

bool StoreItem::HasOptionalShardCost() const {
    return TryGetOptionalShardCost(false) != nullptr;
}

UICostPtr StoreItem::GetAffordableShardCostOrFallbackOnPrimary() const {
    const UICostPtr shards = TryGetOptionalShardCost(false);
    return shards && shards->PlayerCanAffordThis() ? shards : GetPrimaryCost();
}

std::int64_t StoreItem::GetOptionalShardCostAmount(CurrencyType currencyType) const {
    // Looks up whichever currency is asked for, shards or not. 0 means either no such cost or a
    // cost of 0.
    const std::int64_t* const amount = CurrencyCosts().Find(CurrencyHelper::GetStringFromCurrencyType(currencyType));
    return amount ? *amount : 0;
}

std::int64_t StoreItem::GetPlayerShardsAmount() const {
    // Because of the true, an item without a shard cost yields the player's amount of its first
    // cost's currency.
    const UICostPtr cost = TryGetOptionalShardCost(true);
    return cost ? PlayerManager::Player().GetCurrencyCount(cost->CurrencyType()) : -1;
}

std::string StoreItem::GetPlayerShardsAmountString() const {
    const UICostPtr cost = TryGetOptionalShardCost(true);
    if (!cost) return {};
    return std::to_string(GetPlayerShardsAmount()) + " / " + std::to_string(*cost->CurrencyAmount());
}

// --- How it is shown

StoreItem::LocalisedTexts StoreItem::GetLocalisedDisplayData() const {
    // The id "pack_a" asks for "STR_STORE_TITLE_PACK_A" and "STR_STORE_DESC_PACK_A".
    const auto text = [id = engine::UpperCase(StoreId())](const char* what) {
        return QM::Text::Get(std::string("STR_STORE_") + what + "_" + id);
    };
    return {text("TITLE"), text("DESC")};
}

void StoreItem::SetupPurchaseCounterUI(UIText& textField) const {
    // A limit of 5 with 2 bought shows 3 and 5. Unlimited and single purchases have no counter.
    const bool isCounted = !CanPurchaseUnlimitedTimes() && m_purchaseLimit != 1;
    if (isCounted) {
        const int remaining = m_purchaseLimit - m_previousPurchaseCount;
        textField.SetText(QM::Text::GetFormatted("STR_STORE_PURCHASE_AMOUNT", remaining, m_purchaseLimit));
    }
    // Set in both cases, so a field that was hidden for one item comes back for another.
    textField.sceneObject().SetActive(isCounted);
}

engine::Sprite* StoreItem::LoadPromotionalArt(bool getSmallVersion) const {
    const engine::Ref<StoreManager> store = StoreManager::Instance();
    if (getSmallVersion) {
        // Without a small version the full-size picture below is used.
        if (engine::Sprite* const small = store->GetOrLoadSprite(GetAssetName() + "_small")) return small;
    }
    return store->GetOrLoadSprite(GetAssetName());
}

engine::Sprite* StoreItem::GetCTASprite() const {
    engine::Sprite* const sprite = StoreManager::Instance()->GetOrLoadSprite(GetCTASpriteName());
    // Tries the item's own sprite, then the small art, then the full-size art; null if there is
    // none of them.
    return sprite ? sprite : LoadPromotionalArt(true);
}
