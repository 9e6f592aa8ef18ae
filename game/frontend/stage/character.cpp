/*
 * Loads one unit's front-end model and stands it on a stage. BeginAsyncLoad asks the loader for
 * the unit and keeps the reference it gets; Process, called repeatedly, waits until that reference
 * reports its asset loaded, then instantiates the template below the stage transform and places it
 * for the display type. Process uses the stage transform that BeginAsyncLoad stored, so loading
 * has to begin first. Unload takes the model down before it lets go of the reference.
 */
#include "game/frontend/stage/character.h"

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/core/utilities/extension_methods.h"

const engine::EnumTable& EnumTableOf(StageDisplayType) {
    static constexpr engine::EnumMember members[] = {{"Standard", 0}, {"HomeScreen", 1}, {"GachaScreen", 2}};
    static constexpr engine::EnumTable table{"CharacterStage.StageDisplayType", members};
    return table;
}

void CharacterStageCharacter::BeginAsyncLoad(engine::Transform& stageTransform) {
    Unload();
    m_stageTransform = stageTransform;
    const BundleContents::BundledUnit* const unit = BundleContents::Instance()->FindBundleForUnitFrontEnd(m_unitId);
    if (!unit) return;
    // Storage matters only for a bundle that is not cached yet. On a refusal m_reference stays
    // empty, so IsLoaded stays false.
    if (!AssetBundles::AssetBundleManager::IsBundleCached(unit->m_bundleName) &&
        BundledContentManager::Refuses(
            BundledContentManager::Instance()->GetStorageStateForBundle(unit->m_bundleName, false))) {
        return;
    }
    m_reference = FrontEndUnitLoader::Instance()->Request(m_unitId);
}

bool CharacterStageCharacter::IsLoaded() const {
    return m_reference && m_reference->UnitAsset().IsLoaded();
}

UnitContainerFrontEnd* CharacterStageCharacter::FrontEndUnitContainer() const {
    return IsLoaded() ? m_reference->UnitAsset().FrontEndUnitContainer() : nullptr;
}

bool CharacterStageCharacter::Process() {
    if (m_instance || !IsLoaded()) return false;
    const UnitContainerFrontEnd* const unit = FrontEndUnitContainer();
    // Ready without a model still counts as ready, so that the caller can finish the load instead
    // of waiting for ever.
    if (!unit || !unit->m_frontEndTemplate) return true;
    engine::SceneObject& stage = m_stageTransform->sceneObject();
    m_instance = engine::Instantiate(*unit->m_frontEndTemplate, &stage);
    QM::ExtensionMethods::SetLayerRecursively(m_instance.Get(), stage.Layer());
    Place(*unit);
    return true;
}

// Standard only resets the position and keeps the rotation and scale of the instance. The gacha
// screen stores Euler angles and a single factor: a scale of 2 becomes {2, 2, 2}.
void CharacterStageCharacter::Place(const UnitContainerFrontEnd& unit) const {
    engine::Transform& model = m_instance->transform();
    model.SetLocalPosition({});
    if (m_displayType == StageDisplayType::GachaScreen) {
        model.SetLocalPosition(unit.m_gachaScreenPosition);
        model.SetLocalRotation(engine::Quat::Euler(unit.m_gachaScreenRotation));
        model.SetLocalScale(engine::Vec3{1, 1, 1} * unit.m_gachaScreenScale);
    } else if (m_displayType == StageDisplayType::HomeScreen) {
        model.SetLocalPosition(unit.m_homeScreenPosition);
        model.SetLocalRotation(unit.m_homeScreenRotation);
        model.SetLocalScale(unit.m_homeScreenScale);
    }
}

void CharacterStageCharacter::SetRotation(engine::Quat rotation) const {
    if (m_instance) m_instance->transform().SetLocalRotation(rotation);
}

void CharacterStageCharacter::Unload() {
    // The member is emptied first, so a repeated Unload, such as the destructor's after an
    // explicit one, finds no model to destroy.
    if (const engine::Ref<engine::SceneObject> model = std::exchange(m_instance, nullptr)) {
        model->SetActive(false);
        engine::Destroy(model.Get());
    }
    m_reference.reset();
}
