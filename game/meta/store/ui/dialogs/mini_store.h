/*
 * Pairs a bindable view of one store section's bonus with the dialog that uses it. The view holds
 * a section id and the offer last found for it, so what it reports is as fresh as the last call of
 * PopulateBindings.
 */
#pragma once

#include <string>

#include "game/meta/store/model/offers/offer.h"
#include "game/meta/store/ui/tiles/currency_tile.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/dialogs/store_dialogs.h"

// Whether the store gives more of a currency for its price just now.
class MiniStoreDataView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<MiniStoreDataView>& type);

    const std::string& StoreSectionId() const { return m_storeSectionId; }
    // Changes the id alone. The offer of the previous section stays in m_sectionOffer until
    // PopulateBindings runs.
    void SetStoreSectionId(std::string sectionId) { m_storeSectionId = std::move(sectionId); }
    void PopulateBindings();

private:
    bool PrimeTimeActive() const { return m_sectionOffer && m_sectionOffer->GetOfferType() == OfferType::PrimeTime; }
    int PrimeTimeBonusValue() const;

    OfferPtr m_sectionOffer;
    std::string m_storeSectionId;
};

// The packs that best cover what a player lacks of a currency.
class UIDialog_MiniStore : public UIDialogOf<DialogDefinition_MiniStore> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_MiniStore>& type);

private:
    void Fill(const DialogDefinition_MiniStore& shortage) override;
    void AddTile(const std::string& storeId);

    engine::Ref<engine::RectTransform> m_tileParent;
    engine::Ref<JaggedListTile_CurrencyItem> m_tileTemplate;
    engine::Ref<UIText> m_title, m_description;
    // The limit handed to ChooseBestItems. It is among the described fields, so 3 is only its
    // starting value.
    int m_maxDisplayableItems = 3;
    engine::Ref<MiniStoreDataView> m_miniStoreDataView;
    engine::Ref<engine::SceneObject> m_nothingOnOffer;
};
