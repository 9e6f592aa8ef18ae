#include "game/meta/store/model/offers/offers_provider.h"

#include "game/meta/store/model/catalogue/store_manager.h"

void OffersProvider::PlayerOfferRecord::State::Fields(RecordFields& field) {
    field("finalized", finalized)("progression", progression)("tierLock", tierLock);
    field("claimedRewards", claimedRewards);
}

void OffersProvider::PlayerOfferRecord::Fields(RecordFields& field) {
    field("offerInstanceId", offerInstanceId)("status", status)("timeEnrolled", timeEnrolled)("state", state);
}

void OffersProvider::Describe(engine::TypeBuilder<OffersProvider>& type) {
    type.Class<AutoRefetchProvider>("OffersProvider");
}

bool OffersProvider::ShouldRun() const {
    return AutoRefetchProvider::ShouldRun() && StoreManager::Instance()->HasAllData();
}

void OffersProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    CurrentOffers::Set(this);
}

void OffersProvider::OnDestroyed() {
    if (&CurrentOffers::Get() == this) CurrentOffers::Set(nullptr);
    AutoRefetchProvider::OnDestroyed();
}

std::vector<OfferPtr> OffersProvider::GetAllActiveGlobalOffers() const {
    return {};
}
std::vector<OfferPtr> OffersProvider::GetActiveGlobalOffersOfType(OfferType /*type*/) const {
    return {};
}
OfferPtr OffersProvider::GetActiveOfferByProductId(const std::string& /*productId*/) const {
    return nullptr;
}
OfferPtr OffersProvider::GetActiveOfferByStoreSectionId(const std::string& /*storeSectionId*/,
                                                        OfferType /*offerType*/) const {
    return nullptr;
}
OfferPtr OffersProvider::GetRecentOrActiveOfferFromInstanceId(const std::string& /*offerInstanceId*/) const {
    return nullptr;
}
std::vector<RewardItem> OffersProvider::GetOfferRewardsbyProductId(const std::string& /*productId*/) const {
    return {};
}

const OffersProvider::PlayerOfferRecord* OffersProvider::CurrentOfferRecord() const {
    return nullptr;
}
const OffersProvider::PlayerOfferRecord* OffersProvider::GetOfferRecord(const std::string& /*offerInstanceId*/) const {
    return nullptr;
}
void OffersProvider::EnrollInOffer(const std::string& /*offerInstanceId*/) {}

void OffersProvider::OnAboutToFetch(AutoRefetchProviderFetchReason /*fetchReason*/) {}
void OffersProvider::OnGotFetchData(const std::string& /*responseJSON*/) {}
void OffersProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(BaseRequest("Offers_GetOffers"), std::move(handler));
}
