#include "game/meta/store/model/offers/offer.h"

const engine::EnumTable& EnumTableOf(OfferType) {
    static constexpr engine::EnumMember members[] = {
        {"Unknown", 0}, {"PrimeTime", 1}, {"Standard", 2}, {"TimedVirtualGood", 3}};
    static constexpr engine::EnumTable table{"OfferType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(OfferState) {
    static constexpr engine::EnumMember members[] = {{"Running", 0}, {"Paused", 1}, {"Ended", 2}};
    static constexpr engine::EnumTable table{"OfferState", members};
    return table;
}

void Offer::OfferConfig::Fields(RecordFields& field) {
    field("targetItems", targetItems)("UI", UI)("bonusFactor", bonusFactor)("discountFactor", discountFactor);
    field("hasProgression", hasProgression)("ladderStepsBetweenRewards", ladderStepsBetweenRewards);
    field("ladderRewards", ladderRewards);
}

void Offer::Fields(RecordFields& field) {
    field("offerInstanceId", offerInstanceId)("status", status)("endDate", endDate)("config", config);
    field("modifiedRewards", modifiedRewards)("modifiedCosts", modifiedCosts);
    field("customVirtualGoods", customVirtualGoods);
}

int Offer::GetDiscountPercentage() const {
    return 0;
}
int Offer::GetBonusPercentage() const {
    return 0;
}
OfferType Offer::GetOfferType() const {
    return OfferType::Unknown;
}
OfferState Offer::GetOfferStatus() const {
    return OfferState::Ended;
}
void Offer::SetOfferStatus(OfferState /*state*/) {}
UICostPtr Offer::GetDiscountedCost(const std::string& /*productId*/, const UICostPtr& /*baseCost*/) const {
    return nullptr;
}
std::vector<StoreItemPtr> Offer::GetCustomStoreItems() const {
    return {};
}
