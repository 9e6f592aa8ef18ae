/*
 * Fills an advert offer into the dialog, adds a 3D model that suits it and closes with the
 * player's answer. The offer's visual id is turned into an asset name through the configured
 * pairs, and that asset is loaded from a bundle and placed under the holder. The model lives from
 * the filling to the dismissal, which destroys it.
 */
#include "game/platform/ui/widgets/watch_advert_dialog.h"

#include <utility>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/text/ui_text.h"

void UIDialog_WatchAdvert::Describe(engine::TypeBuilder<UIDialog_WatchAdvert>& type) {
    type.Class<UIDialog>("UIDialog_WatchAdvert");
    ENGINE_FIELDS(m_title, m_body, m_timerReduction, m_cometHolder, m_cometBundlePairs, m_defaultCometAssetName);
    type.Operation("OnPositivePressed", &UIDialog_WatchAdvert::OnPositivePressed);
    type.Operation("OnNegativePressed", &UIDialog_WatchAdvert::OnNegativePressed);
}

void UIDialog_WatchAdvert::CometBundlePair::Describe(engine::TypeBuilder<CometBundlePair>& type) {
    type.Record("UIDialog_WatchAdvert.CometBundlePair");
    ENGINE_FIELDS(assetNameInBundle, gachaType);
}

void UIDialog_WatchAdvert::Fill(const DialogDefinition_WatchAdvert& offer) {
    m_title->SetText(Localize(offer.Title));
    m_body->SetText(Localize(offer.Body));
    m_timerReduction->SetText(Localize(offer.ReductionAmount));
    // Without this reset, a dialog that is filled again would ignore both buttons.
    m_hasMadeChoice = false;
    // An empty name leaves the dialog with its texts alone.
    if (const std::string model = ModelOf(offer.GachaVisualId); !model.empty()) Show3DComet(model);
}

// An id that names no GachaVisualType gives an empty name, and a known type without a pair gives
// the default. The loop doesn't stop at a match, so the last of several pairs for one type wins.
std::string UIDialog_WatchAdvert::ModelOf(const std::string& gachaVisualId) const {
    const std::optional<GachaVisualType> wanted = engine::EnumFromName<GachaVisualType>(gachaVisualId);
    if (!wanted) return {};
    std::string model = m_defaultCometAssetName;
    for (const auto& [assetName, gachaType] : m_cometBundlePairs) {
        if (gachaType == *wanted) model = assetName;
    }
    return model;
}

void UIDialog_WatchAdvert::Show3DComet(const std::string& assetName) {
    const auto* const model =
        AssetBundles::AssetBundleManager::LoadAssetSync<engine::SceneObject>(BundleNames::UIGachaBoxes, assetName);
    if (!model) return;
    m_3DComet = &engine::Instantiate(*model, m_cometHolder.Get());
    QM::ExtensionMethods::SetLayerRecursively(m_3DComet.Get(), m_cometHolder->Layer());
}

void UIDialog_WatchAdvert::Choose(const char* choice) {
    // The exchange sets the flag and returns its former value: the first press gets false and
    // closes the dialog, a second gets true and does nothing.
    if (!std::exchange(m_hasMadeChoice, true)) CloseSelfIfVisible(choice);
}

void UIDialog_WatchAdvert::OnDismiss() {
    UIDialog::OnDismiss();
    engine::Destroy(m_3DComet.Get());
}
