#include "game/meta/store/model/catalogue/store_manager.h"

void StoreManager::Describe(engine::TypeBuilder<StoreManager>& type) {
    type.Class<Singleton>("StoreManager");
}

void StoreManager::AddOrUpdateVirtualGoods(const OrderedMap<std::string, VirtualGood>& /*virtualGoods*/,
                                           const std::vector<RewardDefinition>& /*rewards*/,
                                           const OrderedMap<std::string, int>& /*previousPurchaseCounts*/,
                                           const std::optional<StoreTimersList>& /*timers*/) {}
void StoreManager::OnGotTimersUpdateFromServer(const StoreTimersList& /*timersList*/) {}

StoreItemPtr StoreManager::GetStoreItem(const std::string& /*storeId*/) const {
    return nullptr;
}
StoreItemPtr StoreManager::GetPrimaryStoreItemForCurrency(CurrencyType /*currencyType*/) {
    return nullptr;
}
bool StoreManager::ShouldHideBasedOnTierGroup(const StoreItem& /*storeItem*/) const {
    return false;
}

void StoreManager::SetCustomVisibility(const std::string& /*storeId*/, bool /*visible*/,
                                       std::optional<QM::DateTime> /*uiExpiryTime*/, bool /*refreshStore*/) {}
void StoreManager::SetReplacementStoreId(const std::string& /*storeId*/, const std::string& /*replacementStoreId*/) {}
void StoreManager::ClearReplacementStoreId(const std::string& /*storeId*/) {}
std::optional<std::string> StoreManager::CheckForReplacementStoreId(const std::string& /*storeId*/) const {
    return std::nullopt;
}

engine::Sprite* StoreManager::GetOrLoadSprite(const std::string& /*assetName*/) {
    return nullptr;
}
void StoreManager::ClearCachedImages() {}
bool StoreManager::IsPromotionalArtBundleReady() const {
    return false;
}
