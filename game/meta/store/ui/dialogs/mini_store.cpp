/*
 * Fills a dialog for a player who lacks some of a currency. Fill fetches the popup contents for
 * that currency, writes the texts, points the data view at the matching store section and builds
 * one tile for each item chosen. The data view looks up a running PrimeTime offer for its section
 * and exposes the result to bindings. A click on a tile's button closes the dialog.
 */
#include "game/meta/store/ui/dialogs/mini_store.h"

#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/player/model/currencies.h"
#include "game/widgets/parts.h"

void MiniStoreDataView::Describe(engine::TypeBuilder<MiniStoreDataView>& type) {
    type.Class<DataBindingView>("MiniStoreDataView");
    type.Member("PrimeTimeActive", &MiniStoreDataView::PrimeTimeActive);
    type.Member("PrimeTimeBonusValue", &MiniStoreDataView::PrimeTimeBonusValue);
    type.Member("StoreSectionId", &MiniStoreDataView::StoreSectionId, &MiniStoreDataView::SetStoreSectionId);
}

// The offer is looked up before RefreshBindings because the bound getters read m_sectionOffer. An
// empty section id skips the lookup and clears an offer found earlier.
void MiniStoreDataView::PopulateBindings() {
    m_sectionOffer = m_storeSectionId.empty() ? nullptr
                                              : OffersProvider::Instance()->GetActiveOfferByStoreSectionId(
                                                    m_storeSectionId, OfferType::PrimeTime);
    RefreshBindings();
}

int MiniStoreDataView::PrimeTimeBonusValue() const {
    return m_sectionOffer ? m_sectionOffer->GetBonusPercentage() : c_noOfferPercentage;
}

// --- The dialog

void UIDialog_MiniStore::Describe(engine::TypeBuilder<UIDialog_MiniStore>& type) {
    type.Class<UIDialog>("UIDialog_MiniStore");
    ENGINE_FIELDS(m_tileParent, m_tileTemplate, m_title, m_description, m_maxDisplayableItems, m_miniStoreDataView,
                  m_nothingOnOffer);
}

void UIDialog_MiniStore::Fill(const DialogDefinition_MiniStore& shortage) {
    const CurrencyPopup* const popup = VirtualCurrencyTopupChecker::GetPopupContentsForCurrency(shortage.CurrencyMode);
    // Without contents for the currency nothing below runs, so texts and tiles stay as they were.
    if (!popup) return;
    const std::string title = QM::Text::Get(popup->titleLocId);
    // The long form wraps the plain title: the same text goes in as the argument of the "get more"
    // sentence.
    m_title->SetText(
        shortage.ShowGetMoreTitle ? QM::Text::GetFormatted("STR_STORE_BUYCURRENCY_TITLE_GETMOREPREFIX", title) : title);
    m_description->SetText(QM::Text::Get(popup->descLocId));
    // The id has to be set first, as PopulateBindings reads it. The other way round, the bonus
    // shown would be that of the section set before.
    m_miniStoreDataView->SetStoreSectionId(CurrencyHelper::GetStringFromCurrencyType(shortage.CurrencyMode));
    m_miniStoreDataView->PopulateBindings();

    // AddTile only ever adds, so the tiles of an earlier fill must go first.
    QM::ExtensionMethods::DestroyActiveChildren(&m_tileParent->sceneObject());
    const std::vector<std::string> chosen = VirtualCurrencyTopupChecker::ChooseBestItems(
        *popup, shortage.CurrencyMode, shortage.RequiredCurrencyAmount, m_maxDisplayableItems);
    for (const std::string& storeId : chosen) AddTile(storeId);
    // Either tiles or the notice: two chosen ids give two tiles and a hidden notice, no ids give
    // the notice alone.
    ShowPart(m_nothingOnOffer, chosen.empty());
}

void UIDialog_MiniStore::AddTile(const std::string& storeId) {
    JaggedListTile_CurrencyItem& tile = engine::Instantiate(*m_tileTemplate, &m_tileParent->sceneObject());
    tile.InitTile(storeId);
    // Covers every styled button below the tile, not just one. The handler holds its own copy of
    // the dialog instance, so it closes the one that was shown when the tile was made.
    for (StyledButton* const button : tile.sceneObject().GetComponentsBelow<StyledButton>())
        button->onClick_Any().Add([dialog = m_displayedInstance] { dialog->CloseNow(); });
}
