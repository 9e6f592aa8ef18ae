/*
 * Reads an offer from the server's data and works out what it means for the store. Type and state
 * are kept as strings and looked up at each call, where an unknown name falls back to a default.
 * Percentages come from factors around 1, and costs from the offer's own list by product. Custom
 * items are looked up in the StoreManager, so their goods must have been added there first.
 */
#include "game/meta/store/model/offers/offer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/letter_case.h"
#include "game/core/utilities/enum_utils.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/model/currencies.h"

namespace {

// A half goes to the even neighbour.
int Percentage(float factor) {
    // Keeps the value within the range of int, since casting a float beyond it is undefined.
    constexpr float c_most = 1e6f;
    return static_cast<int>(std::nearbyint(std::clamp(factor * 100, -c_most, c_most)));
}

}  // namespace

// The unnamed parameter only selects the overload; its value is not read.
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
    constexpr int c_mostSteps = 100;  // each is a pip
    // Has to follow the reading above, which would overwrite it: 250 becomes 100, and -3 becomes
    // 0.
    ladderStepsBetweenRewards = std::clamp(ladderStepsBetweenRewards, 0, c_mostSteps);
}

void Offer::Fields(RecordFields& field) {
    field("offerInstanceId", offerInstanceId)("status", status)("endDate", endDate)("config", config);
    field("modifiedRewards", modifiedRewards)("modifiedCosts", modifiedCosts);
    field("customVirtualGoods", customVirtualGoods);
}

// A factor of 0.75 gives 25, and 0.875 gives 12.5, which rounds to 12. A factor above 1 gives a
// negative result.
int Offer::GetDiscountPercentage() const {
    return Percentage(1 - config.discountFactor);
}
// A factor of 1.5 gives 50, and 1 gives 0.
int Offer::GetBonusPercentage() const {
    return Percentage(config.bonusFactor - 1);
}
OfferType Offer::GetOfferType() const {
    return QM::EnumUtils<OfferType>::Named(config.UI.promotionType).value_or(OfferType::Unknown);
}
OfferState Offer::GetOfferStatus() const {
    return QM::EnumUtils<OfferState>::Named(status).value_or(OfferState::Running);
}
void Offer::SetOfferStatus(OfferState state) {
    // Ended is stored as "ended", so the lookup in GetOfferStatus relies on finding names in lower
    // case.
    status = engine::LowerCase(engine::EnumName(state));
}

// None means that the offer has no usable cost for this product. With a base cost of 1000 in one
// currency, and offered costs of 80 in another and 500 in the same one, the 80 is passed over and
// the result is 500 with 1000 passed along as the base amount.
UICostPtr Offer::GetDiscountedCost(const std::string& productId, const UICostPtr& baseCost) const {
    const std::vector<ServerCost>* const costs = modifiedCosts.Find(productId);
    if (!costs) return nullptr;
    for (const ServerCost& cost : *costs) {
        const std::optional<CurrencyType> currency = CurrencyHelper::Find(cost.CurrencyName());
        // A cost of 0 is let through; only negative amounts and unknown currencies are skipped.
        if (!currency || cost.Amount() < 0) continue;
        // Without a base cost there is no currency to match, so the first usable cost wins.
        if (!baseCost) return UICost::FromInGameCurrency(*currency, cost.Amount());
        if (*currency == baseCost->CurrencyType())
            return UICost::FromInGameCurrency(*currency, cost.Amount(), baseCost->CurrencyAmount());
    }
    return nullptr;
}

std::vector<StoreItemPtr> Offer::GetCustomStoreItems() const {
    std::vector<StoreItemPtr> items;
    if (GetOfferType() != OfferType::TimedVirtualGood) return items;
    for (const auto& [storeId, good] : customVirtualGoods) {
        // Goods that the store doesn't know are left out, so the result may be shorter than
        // customVirtualGoods.
        if (StoreItemPtr item = StoreManager::Instance()->GetStoreItem(storeId)) items.push_back(std::move(item));
    }
    return items;
}
