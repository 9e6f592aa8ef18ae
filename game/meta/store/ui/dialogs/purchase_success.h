/*
 * Declares the dialogs that follow a successful purchase. The one for an item and the one for a
 * deal fill themselves from their definitions, while the one for the pass adds nothing to the base
 * dialog but its registration. The item dialog also owns the tile it makes and overrides the end
 * of the transition to remove it.
 */
#pragma once

#include <functional>
#include <string>

#include "game/frontend/cards/card_view.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/ui/tiles/currency_tile.h"
#include "game/meta/store/ui/tiles/store_item_tile.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/ui_text.h"

// What was bought, on the tile that sells it.
class UIDialog_PurchaseSuccess : public UIDialogOf<DialogDefinition_PurchaseSuccess> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PurchaseSuccess>& type);

private:
    void Fill(const DialogDefinition_PurchaseSuccess& purchase) override;
    void OnPanelTransitionOutFinished() override;
    void ShowCurrencyPack(const DialogDefinition_PurchaseSuccess& purchase);
    void ShowItem(const StoreItemPtr& item);
    // Defined in the source file, so it can only be instantiated there, where both tile kinds use
    // it.
    template <class Tile>
    Tile& MakeTile(const engine::Ref<Tile>& original);
    std::function<void()> Closing() const;

    engine::Ref<engine::RectTransform> m_tileParent;
    engine::Ref<JaggedListTile_StoreItem> m_storeItemTemplate;
    engine::Ref<JaggedListTile_CurrencyItem> m_currencyItemTemplate;

    // Typed as the common base of both tiles, so one field serves either. MakeTile sets it, and
    // OnPanelTransitionOutFinished destroys what it refers to.
    engine::Ref<JaggedListTile_BaseStoreItem> m_instantiatedTile;
};

// The cards of a deal.
class UIDialog_PurchaseSuccess_DailyDeal : public UIDialogOf<DialogDefinition_PurchaseSuccess_DailyDeal> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PurchaseSuccess_DailyDeal>& type);

private:
    void Fill(const DialogDefinition_PurchaseSuccess_DailyDeal& purchase) override;
    // Static, as it works on nothing but the view and the unit id it is given.
    static void SetupCardView(SimpleFrontEndCardView& cardView, const std::string& unitId);

    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<UIText> m_unitNameText, m_cardAmountText;
};

// The season's pass. All that it shows is in its template.
class UIDialog_PurchaseSuccess_VipPass : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PurchaseSuccess_VipPass>& type) {
        type.Class<UIDialog>("UIDialog_PurchaseSuccess_VipPass");
    }
};
