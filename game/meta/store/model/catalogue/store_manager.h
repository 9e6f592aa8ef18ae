#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/player/model/data_owner.h"

// Knows all that the store sells, and what events and offers change in it.
class StoreManager : public QM::Singleton<StoreManager> {
public:
    static void Describe(engine::TypeBuilder<StoreManager>& type);
    static constexpr const char* UNKNOWN_CURRENCY_CODE = "???";
    static constexpr const char* c_storeArtAssetBundle = "shop_art";

    // Goods that are known already are brought up to date. Without timers nothing is taken.
    void AddOrUpdateVirtualGoods(const OrderedMap<std::string, VirtualGood>& virtualGoods,
                                 const std::vector<RewardDefinition>& rewards,
                                 const OrderedMap<std::string, int>& previousPurchaseCounts,
                                 const std::optional<StoreTimersList>& timers);
    void OnGotTimersUpdateFromServer(const StoreTimersList& timersList);

    bool HasStoreDefinitions() const { return m_hasStoreDefinitions; }
    bool HasAllData() const { return m_hasStoreDefinitions; }
    const std::vector<StoreItemPtr>& StoreItems() const { return m_storeItems; }  // in the order of their arrival
    std::vector<StoreItemPtr> ItemsWhere(const std::function<bool(const StoreItem&)>& isMeant) const;
    virtual StoreItemPtr GetStoreItem(const std::string& storeId) const;     // none for an unknown one
    StoreItemPtr GetPrimaryStoreItemForCurrency(CurrencyType currencyType);  // to get more of it
    bool ShouldHideBasedOnTierGroup(const StoreItem& storeItem) const;
    const std::string& CurrentCurrencyCode() const { return m_currentCurrencyCode; }  // of the player's region

    // Of an item with custom visibility. Without a time it has no countdown.
    void SetCustomVisibility(const std::string& storeId, bool visible, std::optional<QM::DateTime> uiExpiryTime,
                             bool refreshStore);
    // Another item is shown in the place of this one.
    void SetReplacementStoreId(const std::string& storeId, const std::string& replacementStoreId);
    void ClearReplacementStoreId(const std::string& storeId);
    std::optional<std::string> CheckForReplacementStoreId(const std::string& storeId) const;

    // --- Pictures, which stay loaded until the front end is left
    engine::Sprite* GetOrLoadSprite(const std::string& assetName);
    void ClearCachedImages();
    bool IsPromotionalArtBundleReady() const;

private:
    StoreItemPtr FindStoreItemForStoreId(const std::string& storeId) const;  // in the catalogue itself
    void JoinTierGroups(const StoreItemPtr& item);
    void ForgetAnotherPlayersPurchases();

    std::vector<StoreItemPtr> m_storeItems;
    OrderedMap<std::string, std::vector<StoreItemPtr>> m_storeItemGroups_showHighestTier;
    OrderedMap<std::string, std::string> m_activeStoreItemReplacements;
    CurrencyMap<StoreItemPtr> m_cachedPrimaryVGsForCurrency;
    OrderedMap<std::string, engine::Ref<engine::Sprite>> m_cachedStoreArt;
    DataOwner m_buyer;                                  // whose purchases and timers the items tell
    OrderedMap<std::string, int> m_toldPurchaseCounts;  // by store id; offers bring some goods later
    bool m_hasStoreDefinitions = false;
    std::string m_currentCurrencyCode = UNKNOWN_CURRENCY_CODE;
};
