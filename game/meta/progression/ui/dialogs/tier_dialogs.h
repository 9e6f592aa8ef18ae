/*
 * Declares the dialogs that show a tier's comets and a tier's cards. Each is given its templates
 * and roots as described fields, takes the tier from its definition in Fill, and keeps the views
 * spawned from the template for the next time.
 */
#pragma once

#include <vector>

#include "game/frontend/cards/card_view.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/ui/dialogs/dialog.h"

// The comets that battles bring in a tier, side by side.
class UIDialog_TierGachaDetails : public UIDialogOf<DialogDefinition_TierGachaDetails> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_TierGachaDetails>& type);

    void OnCloseClicked(CloseType /*closeType*/) override { UIDialog::OnCloseClicked(CloseType::CloseNow); }

private:
    void Fill(const DialogDefinition_TierGachaDetails& definition) override;

    engine::Ref<TierView> m_tierView;
    engine::Ref<TierGachaContentsPreview> m_previewTemplate;
    engine::Ref<engine::SceneObject> m_previewRoot;

    // One per kind in the gacha settings, in their order; filled once.
    std::vector<engine::Ref<TierGachaContentsPreview>> m_spawnedCometPreviews;
};

// A tier with the cards that it brings.
class UIDialog_TierDetail : public UIDialogOf<DialogDefinition_TierDetail> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_TierDetail>& type);

    void OnCloseClicked(CloseType closeType) override;

private:
    void Fill(const DialogDefinition_TierDetail& definition) override;
    SimpleFrontEndCardView& CardAt(std::size_t place);

    engine::Ref<SimpleFrontEndCardView> m_cardViewTemplate;
    engine::Ref<engine::SceneObject> m_cardViewRoot;
    engine::Ref<TierView> m_tierView;
    // Caps the spawned views and thereby the cards shown; 0 shows none.
    int m_maxCardsToShow = 5;

    int m_tier = 1;
    std::optional<TierDisplayMode> m_mode;
    // Never shrinks: views that a tier doesn't need stay here, inactive.
    std::vector<engine::Ref<SimpleFrontEndCardView>> m_spawnedCardViews;
};
