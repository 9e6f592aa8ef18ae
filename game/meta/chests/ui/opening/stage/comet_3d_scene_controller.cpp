/*
 * Finds out how a chest of a given look opens and builds its model on the stage. A look, or its
 * name, leads through the mappings to a setup; InstantiateAndSetupGachaBox clears the stage, shows
 * the scene for the setup's style, loads the model from the bundle and hands it the look for its
 * sound and the event's theme. That look comes by another way: PrewarmSceneForGachaType has to
 * announce it beforehand, in state that belongs to the process and not to a controller.
 */
#include "game/meta/chests/ui/opening/stage/comet_3d_scene_controller.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/utilities/extension_methods.h"
#include "game/meta/chests/ui/opening/stage/gacha_chest_audio.h"
#include "game/widgets/display/effects/generic_event_ui.h"
#include "game/widgets/parts.h"

namespace {

struct AnnouncedGacha {
    std::optional<GachaVisualType> type;
};

}  // namespace

void Comet3DSceneController::OpenableGachaMapping::Describe(engine::TypeBuilder<OpenableGachaMapping>& type) {
    type.Record("Comet3DSceneController.OpenableGachaMapping");
    ENGINE_FIELDS(GachaTypes, GachaOpeningDef);
}

void Comet3DSceneController::Describe(engine::TypeBuilder<Comet3DSceneController>& type) {
    type.Class<engine::Component>("Comet3DSceneController");
    ENGINE_FIELDS(m_cometLocator, m_nonCometLocator, m_comet3dScene, m_nonComet3dScene,
                  m_openableGachaDefinitionMappings, m_defaultFallbackOpeningSetup);
}

void Comet3DSceneController::PrewarmSceneForGachaType(std::optional<GachaVisualType> gachaType) {
    engine::ProcessState<AnnouncedGacha>().type = gachaType;
}

const Gacha3DOpeningSetup& Comet3DSceneController::LookupGachaOpeningSetup(GachaVisualType gachaType) const {
    // The order of the mappings counts: a look listed in two of them takes the setup of the
    // earlier one. The result refers into this component, so it mustn't be kept for longer than
    // the component lives.
    for (const OpenableGachaMapping& mapping : m_openableGachaDefinitionMappings) {
        if (std::ranges::count(mapping.GachaTypes, gachaType) > 0) return mapping.GachaOpeningDef;
    }
    return m_defaultFallbackOpeningSetup;
}

// A name that can't be parsed becomes Unknown, which is looked up like any other look and may have
// a mapping of its own.
const Gacha3DOpeningSetup& Comet3DSceneController::LookupGachaOpeningSetup(const std::string& visualTypeName) const {
    return LookupGachaOpeningSetup(
        GachaVisualTypeParser::TryParseGachaVisualTypeString(visualTypeName, GachaVisualType::Unknown));
}

engine::SceneObject* Comet3DSceneController::InstantiateAndSetupGachaBox(const Gacha3DOpeningSetup& setup,
                                                                         const CometScreenPayload& payload) {
    const bool isChest = setup.OpeningStyle == GachaOpeningStyle::Chest;
    // Both holders are emptied, whatever the style, since the last chest may have had the other
    // one. This has to come before the new model is put under its holder, or that would go as
    // well. Both locators must be set, even though only one gets the model.
    for (const engine::Ref<engine::Transform>& locator : {m_cometLocator, m_nonCometLocator})
        QM::ExtensionMethods::DestroyChildren(&locator->sceneObject());
    ShowPart(m_comet3dScene, !isChest);
    ShowPart(m_nonComet3dScene, isChest);

    engine::SceneObject* const model =
        InstantiateGachaFromBundle(setup.AssetName, isChest ? *m_nonCometLocator : *m_cometLocator);
    // By now the old model is gone and the scene is switched, so a missing asset leaves an empty
    // stage.
    if (!model) return nullptr;
    model->SetActive(true);
    auto* const audio = model->GetComponent<GachaChestAudioParent>();
    if (audio && setup.UsesGachaChestAudioComponent) {
        const std::optional<GachaVisualType> announced = engine::ProcessState<AnnouncedGacha>().type;
        audio->Setup(announced ? std::string(engine::EnumName(*announced)) : std::string());
    }
    auto* const themed = model->GetComponent<GenericEventUIView>();
    if (themed && payload.EventUI) themed->SetEventUI(payload.EventUI);
    return model;
}

engine::SceneObject* Comet3DSceneController::InstantiateGachaFromBundle(const std::string& assetName,
                                                                        engine::Transform& holder) {
    const auto* const original =
        AssetBundles::AssetBundleManager::LoadAssetSync<engine::SceneObject>(BundleNames::UIGachaBoxes, assetName);
    return original ? &engine::Instantiate(*original, &holder.sceneObject()) : nullptr;
}
