/*
 * Holds the store's items and merges each catalogue update into them, matching by short code so
 * that an item known already keeps its object and whoever points to it sees the new data. Each
 * update applies tags first, then rewards, the timer and the tier groups, as the last two read the
 * tags. Groups and the cache of primary products share these same objects. The rest answers what
 * one item can't know alone: which of a group is shown, what replaces an id, and which sprites are
 * loaded.
 */
#include "game/meta/store/model/catalogue/store_manager.h"

#include <algorithm>
#include <iterator>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/property_provider.h"

using AssetBundles::AssetBundleManager;

namespace {

// Ten years of 366 days, which makes 87840 hours.
constexpr int c_longestTimer = 24 * 366 * 10;  // hours

// The server knows since when a timer runs; without that it waits until the player sees the item.
void SetUpTimer(StoreItem& item, const StoreTimersList& timers) {
    const std::optional<int> hours = item.HasExpiryDurationTag();
    // Without the tag the timer is left alone, so an end given by SetCustomVisibility survives an
    // update.
    if (!hours) return;
    if (const StoreTimersList::StoreTimer* const running = timers.expiry.Find(item.StoreId()))
        return item.SetupPreviouslyStartedExpiryTimer(running->timerEnd);
    // A negative number of hours becomes 0, and one above the longest is cut to it.
    item.SetTimerUnstarted(std::chrono::hours(std::clamp(*hours, 0, c_longestTimer)));
}

// "x" of the tag "group_tier_x".
std::string TierGroupOf(std::string_view tag) {
    constexpr std::string_view c_start = "group_tier_";
    if (!tag.starts_with(c_start)) return {};
    tag.remove_prefix(c_start.size());
    // "group_tier_gold_3" gives "gold". Without a further underscore, find returns npos and the
    // whole rest is the group.
    return std::string(tag.substr(0, tag.find('_')));
}

}  // namespace

void StoreManager::Describe(engine::TypeBuilder<StoreManager>& type) {
    type.Class<Singleton>("StoreManager");
}

// --- The catalogue

void StoreManager::AddOrUpdateVirtualGoods(const OrderedMap<std::string, VirtualGood>& virtualGoods,
                                           const std::vector<RewardDefinition>& rewards,
                                           const OrderedMap<std::string, int>& previousPurchaseCounts,
                                           const std::optional<StoreTimersList>& timers) {
    // Without the timers, items whose timer runs would be set back to unstarted; without the
    // properties, ranges of tiers couldn't be expanded. The whole update is dropped in either
    // case.
    if (!timers || !PropertyProvider::ArePropertiesLoaded()) return;
    // Has to come before the new counts are stored, since it empties the map they go into.
    ForgetAnotherPlayersPurchases();
    for (const auto& [id, count] : previousPurchaseCounts) m_toldPurchaseCounts[id] = count;
    for (const auto& [id, good] : virtualGoods) {
        if (good.shortCode.empty()) continue;
        StoreItemPtr item = FindStoreItemForStoreId(good.shortCode);
        if (!item) {
            item = m_storeItems.emplace_back(std::make_shared<StoreItem>());
            // The count may have been told in an earlier call, before the item itself arrived.
            if (const int* const count = m_toldPurchaseCounts.Find(good.shortCode))
                item->SetPreviouslyPurchased(*count);
        }
        item->SetVirtualGood(good);
        const auto reward = std::ranges::find(rewards, good.shortCode, &RewardDefinition::rewardId);
        // An item for which no reward is defined gets an empty list, which also clears what it had
        // before.
        item->SetRewardItems(reward != rewards.end() ? reward->rewardItems : std::vector<RewardItem>());
        SetUpTimer(*item, *timers);
        JoinTierGroups(item);
    }
    // Also of what an offer has brought.
    for (const auto& [id, count] : previousPurchaseCounts) {
        // The loop above gives counts only to new items, so those known already get theirs here.
        if (const StoreItemPtr item = FindStoreItemForStoreId(id)) item->SetPreviouslyPurchased(count);
    }
    m_hasStoreDefinitions = true;
}

void StoreManager::ForgetAnotherPlayersPurchases() {
    // The items themselves stay; only counts and timers belong to a player. SetUpTimer then gives
    // timers again to the goods of the current update.
    if (!m_buyer.HasChanged()) return;
    m_toldPurchaseCounts = {};
    for (const StoreItemPtr& item : m_storeItems) {
        item->SetPreviouslyPurchased(0);
        item->CancelTimer();
    }
}

void StoreManager::OnGotTimersUpdateFromServer(const StoreTimersList& timersList) {
    for (const auto& [id, timer] : timersList.expiry) {
        // Replaces the end that StartUnstartedExpiryTimer had only expected. Ids that aren't in
        // the catalogue are skipped.
        if (const StoreItemPtr item = FindStoreItemForStoreId(id))
            item->SetupPreviouslyStartedExpiryTimer(timer.timerEnd);
    }
}

std::vector<StoreItemPtr> StoreManager::ItemsWhere(const std::function<bool(const StoreItem&)>& isMeant) const {
    std::vector<StoreItemPtr> items;
    std::ranges::copy_if(m_storeItems, std::back_inserter(items),
                         [&](const StoreItemPtr& item) { return isMeant(*item); });
    return items;
}

StoreItemPtr StoreManager::GetStoreItem(const std::string& storeId) const {
    return storeId.empty() ? nullptr : FindStoreItemForStoreId(storeId);
}

StoreItemPtr StoreManager::FindStoreItemForStoreId(const std::string& storeId) const {
    const auto found = std::ranges::find(m_storeItems, storeId, &StoreItem::StoreId);
    return found != m_storeItems.end() ? *found : nullptr;
}

StoreItemPtr StoreManager::GetPrimaryStoreItemForCurrency(CurrencyType currencyType) {
    if (const auto cached = m_cachedPrimaryVGsForCurrency.find(currencyType);
        cached != m_cachedPrimaryVGsForCurrency.end())
        return cached->second;
    const auto sells = [currencyType](const StoreItemPtr& item) {
        return item->IsPrimaryProductForCurrency(currencyType);
    };
    const auto found = std::ranges::find_if(m_storeItems, sells);
    // Only a hit is cached, so a currency without a product is looked for again once the catalogue
    // has grown.
    if (found == m_storeItems.end()) return nullptr;
    return m_cachedPrimaryVGsForCurrency[currencyType] = *found;
}

// --- Tier groups

void StoreManager::JoinTierGroups(const StoreItemPtr& item) {
    for (const std::string& tag : item->VirtualGoodTags) {
        const std::string group = TierGroupOf(tag);
        if (group.empty()) continue;
        std::vector<StoreItemPtr>& members = m_storeItemGroups_showHighestTier[group];
        // Each update runs through here again, so an item that is a member already must not be
        // added twice.
        if (std::ranges::find(members, item) == members.end()) members.push_back(item);
    }
}

bool StoreManager::ShouldHideBasedOnTierGroup(const StoreItem& storeItem) const {
    for (const auto& [group, members] : m_storeItemGroups_showHighestTier) {
        // The first group found to contain the item decides; further groups aren't looked at.
        if (std::ranges::find(members, &storeItem, &StoreItemPtr::get) == members.end()) continue;
        const StoreItem* best = nullptr;
        for (const StoreItemPtr& member : members) {
            // Members hidden for reasons of their own don't compete. Of two with lowest tiers 2
            // and 5 the second is shown, but once it is sold out the first takes its place.
            if (member->GetShouldHideInStore(false)) continue;
            // At equal tiers the member that joined earlier stays the best.
            if (!best || member->GetUnlockingTier() > best->GetUnlockingTier()) best = member.get();
        }
        // If no member can be shown, best is null and the group hides nothing.
        return best && best != &storeItem;
    }
    return false;
}

// --- What events change

void StoreManager::SetCustomVisibility(const std::string& storeId, bool visible,
                                       std::optional<QM::DateTime> uiExpiryTime, bool refreshStore) {
    const StoreItemPtr item = GetStoreItem(storeId);
    if (!item || !item->HasCustomVisibility()) return;
    // exchange returns the old value, so a refresh is asked for only when the visibility really
    // changes.
    if (std::exchange(item->CustomVis_Visible, visible) != visible && refreshStore)
        Messaging::Dispatch(Messages::OnRequestStoreRefresh);
    // A call without an end time takes away the timer that the item had.
    uiExpiryTime ? item->SetTimerRunning(*uiExpiryTime) : item->CancelTimer();
}

void StoreManager::SetReplacementStoreId(const std::string& storeId, const std::string& replacementStoreId) {
    m_activeStoreItemReplacements[storeId] = replacementStoreId;
}

void StoreManager::ClearReplacementStoreId(const std::string& storeId) {
    m_activeStoreItemReplacements.Remove(storeId);
}

std::optional<std::string> StoreManager::CheckForReplacementStoreId(const std::string& storeId) const {
    // Goes one step only: with a replaced by b and b by c, asking for a gives b.
    const std::string* const replacement = m_activeStoreItemReplacements.Find(storeId);
    return replacement ? std::optional(*replacement) : std::nullopt;
}

// --- Pictures

engine::Sprite* StoreManager::GetOrLoadSprite(const std::string& assetName) {
    if (assetName.empty()) return nullptr;
    // An entry that no longer holds a sprite counts as missing and is loaded again.
    if (const auto* const cached = m_cachedStoreArt.Find(assetName); cached && *cached) return cached->Get();
    const std::string bundle =
        BundleContents::Instance() ? BundleContents::Instance()->GetShopArtBundleFromAsset(assetName) : "";
    if (bundle.empty()) return nullptr;
    auto* const sprite = AssetBundleManager::LoadAssetSync<engine::Sprite>(bundle, assetName);
    // A failed load isn't remembered, so the next call tries again.
    if (sprite) m_cachedStoreArt[assetName] = sprite;
    return sprite;
}

void StoreManager::ClearCachedImages() {
    m_cachedStoreArt.Clear();  // whoever leaves the front end then has all that is unused unloaded
}

bool StoreManager::IsPromotionalArtBundleReady() const {
    return AssetBundleManager::IsAssetBundleLoaded(c_storeArtAssetBundle);
}
