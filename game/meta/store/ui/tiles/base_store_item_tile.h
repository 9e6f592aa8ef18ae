#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "game/core/messages/listening.h"
#include "game/meta/store/model/offers/offer.h"
#include "game/meta/store/ui/widgets/price_button.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"

// A tile for one item of the store, with its price: that of the running offer, or shards, where the player has enough.
class JaggedListTile_BaseStoreItem : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_BaseStoreItem>& type);

    struct TileDimensions {
        static void Describe(engine::TypeBuilder<TileDimensions>& type);
        bool operator==(const TileDimensions&) const = default;

        float width = 0;
        float height = 0;
    };
    struct ValueFXMapping {
        static void Describe(engine::TypeBuilder<ValueFXMapping>& type);

        engine::Ref<engine::SceneObject> ObjectToShow;
        std::vector<StoreItem::ValueFXLevel> LevelsToShowFor;
    };
    static constexpr TileDimensions c_smallArtDimensions{1, 1};

    using AbstractJaggedListTile::InitTile;
    void InitTile(const std::string& tileId) override;        // a store id
    void OverwriteOffer(const std::string& offerInstanceId);  // "": none, whichever runs today
    void ToggleCustomButton(const std::string& stringID, std::function<void()> buttonAction);

    const StoreItemPtr& GetStoreItem() const { return m_storeItem; }
    const UICostPtr& DisplayedCost() const { return m_displayedCost; }
    const OfferPtr& ProductOffer() const { return m_productOffer; }

    void OnPurchaseButtonClicked();
    void OnCustomButtonClicked() const;

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    virtual void RefreshOffersAndCosts();
    virtual void OnOffersRefreshed() { RefreshOffersAndCosts(); }
    virtual void OnPriceChanged() {
        if (m_purchaseButton) ShowPrice(*m_purchaseButton, m_displayedCost);
    }

    void SetStoreItem(const StoreItemPtr& item);
    void ShowValueFX();
    bool UsesSmallArt() const { return m_tileDimensions == c_smallArtDimensions; }
    bool HasDiscount() const { return m_productOffer && m_productOffer->HasDiscount(); }
    bool IsPrimeTime() const { return m_productOffer && m_productOffer->GetOfferType() == OfferType::PrimeTime; }
    UICostPtr PriceWithoutShards() const;  // the offer's, or the item's own
    std::string ActiveOfferId() const { return m_productOffer ? m_productOffer->offerInstanceId : std::string(); }
    void BuyNow() { Buy(m_displayedCost, ActiveOfferId()); }
    void Buy(const UICostPtr& cost, const std::string& offerId);
    QM::Listening& Heard() { return m_listening; }

private:
    void OnOfferExpired(const std::string& offerInstanceId);
    std::string Title() const;

    TileDimensions m_tileDimensions;
    std::vector<engine::Ref<engine::Graphic>> m_tintByValue;
    std::vector<ValueFXMapping> m_showByValue;
    engine::Ref<UIButton_Cor_New> m_purchaseButton, m_customButton;

    StoreItemPtr m_storeItem;
    UICostPtr m_displayedCost;
    OfferPtr m_productOffer;
    std::function<void()> m_customButtonAction;
    std::optional<std::string> m_offerInstanceIdOverride;
    QM::Listening m_listening;
};
