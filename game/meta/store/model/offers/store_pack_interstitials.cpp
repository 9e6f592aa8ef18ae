#include "game/meta/store/model/offers/store_pack_interstitials.h"

#include "game/meta/store/model/catalogue/store_manager.h"

void StorePackInterstitialManager::Describe(engine::TypeBuilder<StorePackInterstitialManager>& type) {
    type.Class<Provider>("StorePackInterstitialManager");
}

bool StorePackInterstitialManager::ShouldRun() const {
    return StoreManager::Instance()->HasAllData();
}

bool StorePackInterstitialManager::ShouldShowInterstitial() const {
    return false;
}
bool StorePackInterstitialManager::IsStarterPackAvailable() const {
    return false;
}
void StorePackInterstitialManager::AttemptShowInterstital_StarterPacks() {}
void StorePackInterstitialManager::AttemptShowInterstital_TierPacks(int /*tier*/) {}
void StorePackInterstitialManager::UpdateMatchResults(MatchResult::Outcome /*outcome*/) {}
