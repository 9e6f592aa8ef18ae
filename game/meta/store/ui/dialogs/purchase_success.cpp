/*
 * Confirms a purchase by showing what it brought. For an item, Fill clears the parent, copies the
 * currency or the store tile and turns its button into one that closes the dialog; the copy is
 * destroyed once the panel has gone. For a deal, Fill sets up a card view and writes the unit's
 * name and the amount.
 */
#include "game/meta/store/ui/dialogs/purchase_success.h"

#include "game/core/utilities/extension_methods.h"
#include "game/online/providers/game_configuration_provider.h"

// --- An item

void UIDialog_PurchaseSuccess::Describe(engine::TypeBuilder<UIDialog_PurchaseSuccess>& type) {
    type.Class<UIDialog>("UIDialog_PurchaseSuccess");
    ENGINE_FIELDS(m_tileParent, m_storeItemTemplate, m_currencyItemTemplate);
}

void UIDialog_PurchaseSuccess::Fill(const DialogDefinition_PurchaseSuccess& purchase) {
    QM::ExtensionMethods::DestroyActiveChildren(&m_tileParent->sceneObject());
    // Checked after the clearing, so a definition without an item leaves the dialog empty rather
    // than showing the last purchase.
    if (!purchase.StoreItem) return;
    if (purchase.StoreItem->IsCurrencyPack()) {
        ShowCurrencyPack(purchase);
    } else {
        ShowItem(purchase.StoreItem);
    }
}

void UIDialog_PurchaseSuccess::ShowCurrencyPack(const DialogDefinition_PurchaseSuccess& purchase) {
    JaggedListTile_CurrencyItem& tile = MakeTile(m_currencyItemTemplate);
    tile.ShowBought(purchase.StoreItem, purchase.Granted, purchase.OfferInstanceId);
    tile.ToggleCustomButton("STR_BACK", Closing());
}

void UIDialog_PurchaseSuccess::ShowItem(const StoreItemPtr& item) {
    JaggedListTile_StoreItem& tile = MakeTile(m_storeItemTemplate);
    tile.ManuallyInitStoreTile(item->LoadPromotionalArt(true), JaggedListTile_StoreItem::StoreItemContext::Return,
                               item);
    // This is the tile that sells the item, so its button is given the closing action here.
    tile.SetButtonOnClick(Closing());
}

// The copy is switched on explicitly, so it shows even if the template is inactive. It is
// remembered in m_instantiatedTile, which holds one tile: enough, as each Fill makes one at most.
template <class Tile>
Tile& UIDialog_PurchaseSuccess::MakeTile(const engine::Ref<Tile>& original) {
    Tile& tile = engine::Instantiate(*original, &m_tileParent->sceneObject());
    tile.sceneObject().SetActive(true);
    m_instantiatedTile = &tile;
    return tile;
}

std::function<void()> UIDialog_PurchaseSuccess::Closing() const {
    // Captures the dialog instance and not this object, so the button goes on meaning the dialog
    // it was made for.
    return [dialog = m_displayedInstance] { dialog->CloseNow(); };
}

void UIDialog_PurchaseSuccess::OnPanelTransitionOutFinished() {
    // Waits until the panel has moved out, so the tile stays in view during the transition. There
    // is none if Fill had no item to show.
    if (m_instantiatedTile) engine::Destroy(&m_instantiatedTile->sceneObject());
    UIDialog::OnPanelTransitionOutFinished();
}

// --- The cards of a deal

void UIDialog_PurchaseSuccess_DailyDeal::Describe(engine::TypeBuilder<UIDialog_PurchaseSuccess_DailyDeal>& type) {
    type.Class<UIDialog>("UIDialog_PurchaseSuccess_DailyDeal");
    ENGINE_FIELDS(m_cardView, m_unitNameText, m_cardAmountText);
}

void UIDialog_PurchaseSuccess_DailyDeal::Fill(const DialogDefinition_PurchaseSuccess_DailyDeal& purchase) {
    const std::string unitId = purchase.Reward.UnitId();
    SetupCardView(*m_cardView, unitId);
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(unitId);
    // A unit missing from the configuration gets a blank name, which also removes the name of an
    // earlier purchase.
    m_unitNameText->SetText(unit ? unit->UnitName() : "");
    m_cardAmountText->SetText(std::to_string(purchase.Reward.AmountToGive()));
}

void UIDialog_PurchaseSuccess_DailyDeal::SetupCardView(SimpleFrontEndCardView& cardView, const std::string& unitId) {
    // The switches are set between Setup and RefreshUI, so that the refresh already finds them.
    // New card, upgrade, progress and border are on; level, cost, not found and locked are off.
    cardView.Setup(unitId, SimpleFrontEndCardView::DisplayContext::DailyDeals);
    cardView.ShowCurrentLevelContent = cardView.ShowResourceCostContent = false;
    cardView.ShowNewCardContent = cardView.ShowUpgradeAvailableContent = cardView.ShowLevelProgressContent = true;
    cardView.ShowGeneralBorder = true;
    cardView.ShowNotFoundContent = cardView.ShowLockedContent = false;
    cardView.RefreshUI(0);
}
