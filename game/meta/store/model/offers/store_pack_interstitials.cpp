#include "game/meta/store/model/offers/store_pack_interstitials.h"

#include <algorithm>
#include <utility>

#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/providers/game_configuration_provider.h"

void StorePackInterstitialManager::Describe(engine::TypeBuilder<StorePackInterstitialManager>& type) {
    type.Class<Provider>("StorePackInterstitialManager");
}

void StorePackInterstitialManager::OnCreated() {
    Provider::OnCreated();
    m_listening.To(Messages::OnVirtualGoodsRecievedFromServer, this,
                   &StorePackInterstitialManager::OnCatalogueReceived);
}

// Another player has seen nothing yet, and may have other packs.
void StorePackInterstitialManager::OnCatalogueReceived() {
    if (!m_owner.HasChanged()) return;
    m_matchLosses = 0;
    if (ShouldRun()) BeginPerformOperation();
}

bool StorePackInterstitialManager::ShouldRun() const {
    return StoreManager::Instance()->HasAllData();
}

void StorePackInterstitialManager::BeginPerformOperation() {
    SetInterstitialSeenThisSession(false);
    m_cachedStarterPacks = StoreManager::Instance()->ItemsWhere(
        [](const StoreItem& item) { return item.IsStarterPack() && item.HasAllData(); });
}

void StorePackInterstitialManager::SetInterstitialSeenThisSession(bool seen) {
    m_interstitialSeenThisSession = seen;
    m_enqueued = nullptr;
}

bool StorePackInterstitialManager::IsStarterPackAvailable() const {
    return std::ranges::any_of(m_cachedStarterPacks, [](const StoreItemPtr& pack) {
        return !pack->GetShouldHideInStore(true) && pack->IsExpiryTimerRunningOrPending();
    });
}

bool StorePackInterstitialManager::ShouldShowInterstitial() const {
    if (m_enqueued.IsOpen() || !IsStarterPackAvailable()) return false;
    return !m_interstitialSeenThisSession || m_matchLosses >= c_matchLossDisplayCount;
}

void StorePackInterstitialManager::UpdateMatchResults(MatchResult::Outcome outcome) {
    m_matchLosses = outcome == MatchResult::Outcome::Loss ? m_matchLosses + 1 : 0;
}

void StorePackInterstitialManager::AttemptShowInterstital_StarterPacks() {
    if (!IsStarterPackAvailable()) return;
    Enqueue(m_cachedStarterPacks, "STR_STORE_SECTION_STARTER");
    m_matchLosses = 0;
}

void StorePackInterstitialManager::AttemptShowInterstital_TierPacks(int tier) {
    if (!ShouldRun()) return;
    std::vector<StoreItemPtr> packs = StoreManager::Instance()->ItemsWhere([tier](const StoreItem& item) {
        return item.IsTierPack() && !item.IsPurchaseLimitMet() && item.GetUnlockingTier() == tier;
    });
    // The dialog leaves out those that aren't on sale: it would be empty.
    const bool isAnyOnSale = std::ranges::any_of(packs, [](const auto& pack) { return pack->ShouldShowInStore(); });
    if (isAnyOnSale) Enqueue(std::move(packs), "STR_STORE_HEADER_TIERPACKS");
}

void StorePackInterstitialManager::Enqueue(std::vector<StoreItemPtr> packs, const std::string& title) {
    m_enqueued = DialogDefinition_FullScreenStorePack(std::move(packs), false, title).EnqueueNow();
}
