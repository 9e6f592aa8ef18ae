/*
 * Fills the two tier dialogs, one with comet previews and one with cards. Both keep the views they
 * have spawned and reuse them at the next Fill: the previews are made once and then refreshed for
 * the tier, while the card views grow on demand and the surplus is hidden. Closing the card dialog
 * after a new tier leads on to the store packs for that tier.
 */
#include "game/meta/progression/ui/dialogs/tier_dialogs.h"

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/online/providers/property_provider.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/cards/unit_definitions_provider.h"

// --- Its comets

void UIDialog_TierGachaDetails::Describe(engine::TypeBuilder<UIDialog_TierGachaDetails>& type) {
    type.Class<UIDialog>("UIDialog_TierGachaDetails");
    ENGINE_FIELDS(m_tierView, m_previewTemplate, m_previewRoot);
}

void UIDialog_TierGachaDetails::Fill(const DialogDefinition_TierGachaDetails& definition) {
    const GachaSettings* const settings = PropertyProvider::GachaSettings();
    // Spawns one preview per listed kind, and only while none exist, so a second Fill adds no
    // duplicates. If the settings are missing, nothing is spawned and the next Fill tries again.
    if (m_spawnedCometPreviews.empty() && settings) {
        for (const std::string& kind : settings->tierPreviewGacha) {
            TierGachaContentsPreview& preview = engine::Instantiate(*m_previewTemplate, m_previewRoot.Get());
            preview.sceneObject().SetActive(true);
            // The kind is set once, at spawning; only the tier changes afterwards, through
            // Refresh.
            preview.SetType(kind);
            m_spawnedCometPreviews.emplace_back(&preview);
        }
    }
    if (m_tierView) m_tierView->SetTier(definition.Tier);
    // Also reaches previews from an earlier Fill, which would otherwise keep showing the previous
    // tier.
    for (const engine::Ref<TierGachaContentsPreview>& preview : m_spawnedCometPreviews)
        preview->Refresh(definition.Tier);
}

// --- Its cards

void UIDialog_TierDetail::Describe(engine::TypeBuilder<UIDialog_TierDetail>& type) {
    type.Class<UIDialog>("UIDialog_TierDetail");
    ENGINE_FIELDS(m_cardViewTemplate, m_cardViewRoot, m_tierView, m_maxCardsToShow);
    type.Member("Tier", [](const UIDialog_TierDetail& dialog) { return dialog.m_tier; });
    // m_mode is empty before the first Fill, and an empty optional equals no value, so all three
    // mode members are false until then.
    type.Member("ShowingNewTier",
                [](const UIDialog_TierDetail& dialog) { return dialog.m_mode == TierDisplayMode::NewTier; });
    type.Member("ShowingTierIntro",
                [](const UIDialog_TierDetail& dialog) { return dialog.m_mode == TierDisplayMode::Introduction; });
    type.Member("ShowingTierDetails",
                [](const UIDialog_TierDetail& dialog) { return dialog.m_mode == TierDisplayMode::Details; });
}

// Place may be at most the number of spawned views: equal to it spawns one more, below it reuses
// one. Fill meets this by counting up from 0.
SimpleFrontEndCardView& UIDialog_TierDetail::CardAt(std::size_t place) {
    if (place == m_spawnedCardViews.size()) {
        m_spawnedCardViews.emplace_back(&engine::Instantiate(*m_cardViewTemplate, m_cardViewRoot.Get()));
    }
    return *m_spawnedCardViews[place];
}

void UIDialog_TierDetail::Fill(const DialogDefinition_TierDetail& definition) {
    AssetBundles::AssetBundleManager::LoadAssetBundle(UnitMetaDataIndex::c_cardsBundle);
    m_tier = definition.TierToShow;
    m_mode = definition.DisplayMode;
    std::size_t shown = 0;
    for (const UnitDefinition* const unit : UnitDefinitionsProvider::Instance()->GetAllUnitDefinitions()) {
        if (unit->UnlockedAtTier() != m_tier || !unit->IsCollectable()) continue;
        // Stops only when the limit is reached and every spawned view is in use. With a limit of 5
        // and seven fitting units, the sixth finds five views and five shown, and the loop ends;
        // on a later Fill the same five views are reused from place 0, because shown starts below
        // their number.
        if (std::ssize(m_spawnedCardViews) >= m_maxCardsToShow && shown == m_spawnedCardViews.size()) break;
        SimpleFrontEndCardView& card = CardAt(shown++);
        card.sceneObject().SetActive(true);
        card.Setup(unit, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
        card.RefreshUI(0);
    }
    // After five cards for one tier and three for the next, places 3 and 4 still hold old cards
    // and are hidden here.
    for (std::size_t place = shown; place < m_spawnedCardViews.size(); ++place)
        m_spawnedCardViews[place]->sceneObject().SetActive(false);
    if (m_tierView) m_tierView->SetTier(m_tier);
    // Comes after m_tier and m_mode are set, as the bindings read both.
    DataBinding::MarkChanged(*this);
}

void UIDialog_TierDetail::OnCloseClicked(CloseType /*closeType*/) {
    // The requested close type is dropped in favour of CloseNow, and the base closes the dialog
    // before any store offer is attempted.
    UIDialog::OnCloseClicked(CloseType::CloseNow);
    if (m_mode == TierDisplayMode::NewTier)
        StorePackInterstitialManager::Instance()->AttemptShowInterstital_TierPacks(m_tier);
}
