/*
 * Feeds a store item, its displayed price and any active offer to the named bindings of a details
 * dialog. SetupData just stores the item and the price; PopulateBindings then looks up offer,
 * texts and sprite for that item and refreshes the bindings, so it has to come second. The getters
 * work from these stored members and allow for a missing offer or price.
 */
#include "game/meta/store/ui/dialogs/store_item_details_data_view.h"

#include <utility>

#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/player/model/currencies.h"

void StoreItemDetailsDataView::Describe(engine::TypeBuilder<StoreItemDetailsDataView>& type) {
    using View = StoreItemDetailsDataView;
    type.Class<DataBindingView>("StoreItemDetailsDataView");
    type.Member("TimedOfferActive", [](const View& view) { return view.m_productOffer != nullptr; });
    type.Member("PrimeTimeActive", [](const View& view) {
        return view.m_productOffer && view.m_productOffer->GetOfferType() == OfferType::PrimeTime;
    });
    type.Member("PrimeTimeBonusValue", &View::PrimeTimeBonusValue);
    type.Member("DiscountActive", &View::DiscountActive);
    type.Member("DiscountPercentage", &View::DiscountPercentage);
    type.Member("OfferDateTime", [](const View& view) { return OfferEndOrNow(view.m_productOffer); });
    type.Member("CurrentCost", [](const View& view) { return PriceOf(view.m_displayedCost); });
    type.Member("PreviousCost", [](const View& view) { return PriceBeforeOffer(view.m_displayedCost); });
    type.Member("DiscountDifferenceValue",
                [](const View& view) { return view.m_displayedCost ? view.m_displayedCost->OfferSavingString() : ""; });
    type.Member("PurchasingWithShards", &View::PurchasingWithShards);
    type.Member("ShowWhenOfferActiveButNotClaimable",
                [](const View& view) {  // a quest's comet costs nothing here
                    return view.DiscountActive() && view.m_displayedCost && !view.PurchasingWithShards();
                });
    type.Member("StoreItemName", [](const View& view) { return view.m_localised.name; });
    type.Member("StoreItemDescription", [](const View& view) { return view.m_localised.description; });
    type.Member("StoreItemKeyArt", &View::StoreItemKeyArt);
    type.Member("CurrentRealm", [](const View& /*view*/) { return PlayersRealm(); });
}

void StoreItemDetailsDataView::SetupData(StoreItemPtr storeItem, UICostPtr displayedCost) {
    m_storeItem = std::move(storeItem);
    m_displayedCost = std::move(displayedCost);
}

void StoreItemDetailsDataView::PopulateBindings() {
    // Without an item there is no id to look up, so nothing is loaded and the bindings aren't
    // refreshed.
    if (!m_storeItem) return;
    m_productOffer = OffersProvider::Instance()->GetActiveOfferByProductId(m_storeItem->StoreId());
    m_localised = m_storeItem->GetLocalisedDisplayData();
    // The sprite's name is the store id plus a suffix: an item "abc" looks for "abc_static".
    // StoreItemKeyArt prefers this sprite to the item's promotional art.
    m_spriteOverride = StoreManager::Instance()->GetOrLoadSprite(m_storeItem->StoreId() + "_static");
    RefreshBindings();
}

int StoreItemDetailsDataView::PrimeTimeBonusValue() const {
    return m_productOffer ? m_productOffer->GetBonusPercentage() : c_noOfferPercentage;
}

// Gives the offer's percentage whether or not it has a discount; DiscountActive tells if there is
// one to show.
int StoreItemDetailsDataView::DiscountPercentage() const {
    return m_productOffer ? m_productOffer->GetDiscountPercentage() : c_noOfferPercentage;
}

bool StoreItemDetailsDataView::PurchasingWithShards() const {
    // The null test comes first, so a missing price counts as not being in shards.
    return m_displayedCost && CurrencyHelper::IsShardTypeCurrency(m_displayedCost->CurrencyType());
}

engine::Ref<engine::Sprite> StoreItemDetailsDataView::StoreItemKeyArt() const {
    // One return serves two cases: the override where there is one, and an empty Ref where there
    // is no item to ask either.
    if (m_spriteOverride || !m_storeItem) return m_spriteOverride;
    return m_storeItem->LoadPromotionalArt(false);
}
