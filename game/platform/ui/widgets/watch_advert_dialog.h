/*
 * A dialog with two answers, "yes" and "no", which both pass through one guarded method before it
 * closes. Filling it resets the guard and may create a model, which the dialog keeps until it is
 * dismissed.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/meta/chests/records/gacha_types.h"
#include "game/ui/dialogs/dialog.h"
#include "game/widgets/dialogs/advert_dialogs.h"

// Offers an advert, and shows the comet that it makes open sooner.
class UIDialog_WatchAdvert : public UIDialogOf<DialogDefinition_WatchAdvert> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_WatchAdvert>& type);

    struct CometBundlePair {
        static void Describe(engine::TypeBuilder<CometBundlePair>& type);

        std::string assetNameInBundle;
        GachaVisualType gachaType = GachaVisualType::None;
    };

    // Only the first choice counts.
    void OnPositivePressed() { Choose("yes"); }
    void OnNegativePressed() { Choose("no"); }

    void OnDismiss() override;

private:
    void Fill(const DialogDefinition_WatchAdvert& offer) override;
    void Choose(const char* choice);
    std::string ModelOf(const std::string& gachaVisualId) const;  // empty: none
    void Show3DComet(const std::string& assetName);

    engine::Ref<UIText> m_title, m_body, m_timerReduction;
    engine::Ref<engine::SceneObject> m_cometHolder;
    // Searched in full for each offer; a type that is absent here falls back to
    // m_defaultCometAssetName.
    std::vector<CometBundlePair> m_cometBundlePairs;
    std::string m_defaultCometAssetName;

    // Set only once a model has been loaded and instantiated; OnDismiss destroys it.
    engine::Ref<engine::SceneObject> m_3DComet;
    bool m_hasMadeChoice = false;
};
