#pragma once

#include <string>

#include "engine/canvas/sprite.h"
#include "game/meta/store/model/offers/offer.h"
#include "game/ui/text/data_binding.h"

// Offers an item of the store, its price and the offer for it to the bindings of a details dialog.
class StoreItemDetailsDataView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<StoreItemDetailsDataView>& type);

    void SetupData(StoreItemPtr storeItem, UICostPtr displayedCost);
    void PopulateBindings();

    const OfferPtr& ProductOffer() const { return m_productOffer; }  // none where no offer applies

private:
    int PrimeTimeBonusValue() const;
    int DiscountPercentage() const;
    bool DiscountActive() const { return m_productOffer && m_productOffer->HasDiscount(); }
    bool PurchasingWithShards() const;
    engine::Ref<engine::Sprite> StoreItemKeyArt() const;

    OfferPtr m_productOffer;
    StoreItem::LocalisedTexts m_localised;
    engine::Ref<engine::Sprite> m_spriteOverride;
    StoreItemPtr m_storeItem;
    UICostPtr m_displayedCost;
};
