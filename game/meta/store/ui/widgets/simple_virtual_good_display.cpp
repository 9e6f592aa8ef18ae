/*
 * Shows one store item with its picture, name and price, and passes taps on. Init finds the item
 * by its id, and SetVirtualGood keeps it together with its primary cost. The button and both click
 * handlers read that stored pair, so the details and the purchase message carry the same cost that
 * the button was given.
 */
#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"

#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/widgets/offer_values.h"

void SimpleVirtualGoodDisplay::Describe(engine::TypeBuilder<SimpleVirtualGoodDisplay>& type) {
    type.Class<CachedComponent>("SimpleVirtualGoodDisplay");
    ENGINE_FIELDS(m_titleText, m_tierText, m_buyButton, m_promotionalArt, m_useSmallPromoArt);
    type.Operation("OnClickedInfo", &SimpleVirtualGoodDisplay::OnClickedInfo);
    type.Operation("OnClickedBuy", &SimpleVirtualGoodDisplay::OnClickedBuy);
}

void SimpleVirtualGoodDisplay::Init(const std::string& storeItemId, bool forceSmallArt) {
    // Must be set before SetVirtualGood, which chooses the picture by it.
    m_useSmallPromoArt = forceSmallArt;
    SetVirtualGood(StoreManager::Instance()->GetStoreItem(storeItemId));
}

void SimpleVirtualGoodDisplay::SetVirtualGood(const StoreItemPtr& item) {
    m_storeItem = item;
    sceneObject().SetActive(item != nullptr);
    if (!item) return;

    if (m_promotionalArt) {
        engine::Sprite* const art = item->LoadPromotionalArt(m_useSmallPromoArt);
        m_promotionalArt->SetSprite(art);
        m_promotionalArt->SetEnabled(art != nullptr);  // without a picture it would be a white box
    }
    // Stored before the button is refreshed below, since RefreshButtonAppearance reads it.
    m_displayedCost = item->GetPrimaryCost();
    if (m_titleText) m_titleText->SetText(item->GetLocalisedDisplayData().name);
    if (m_tierText) {
        // The player's tier shows only beside a comet; for other items the text is set but stays
        // hidden.
        m_tierText->sceneObject().SetActive(item->IsInstantGacha());
        m_tierText->SetText(PlayersRealm());
    }
    RefreshButtonAppearance();
}

void SimpleVirtualGoodDisplay::RefreshButtonAppearance() {
    // An item without a cost empties the text, so the price of an earlier item doesn't stay.
    if (m_buyButton) m_buyButton->SetTextManual(m_displayedCost ? m_displayedCost->IconAndNumberString() : "");
}

void SimpleVirtualGoodDisplay::OnClickedInfo() {
    if (m_storeItem) DialogDefinition_StoreItemDetails_Pack(m_storeItem, m_displayedCost, true).EnqueueNow();
}

void SimpleVirtualGoodDisplay::OnClickedBuy() {
    Messaging::Dispatch(Messages::OnShopButtonClicked, m_storeItem, m_displayedCost);
}
