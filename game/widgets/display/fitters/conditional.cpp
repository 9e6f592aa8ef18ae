#include "game/widgets/display/fitters/conditional.h"

#include <utility>

#include "engine/base/math.h"
#include "game/ar/session/ar_controller.h"
#include "game/core/services/tutorial_progress.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/parts.h"

void ConditionalEnableOrientation::Describe(engine::TypeBuilder<ConditionalEnableOrientation>& type) {
    type.Class<engine::Component>("ConditionalEnableOrientation");
    ENGINE_FIELDS(m_horizontalRoot, m_verticalRoot);
}

void ConditionalEnableOrientation::OnEnabled() {
    m_latestNativeOrientation = engine::Device::Current().orientation;
    Show(AROrientation::GetArDeviceOrientation());
}

void ConditionalEnableOrientation::OnUpdate() {
    const engine::ScreenOrientation now = engine::Device::Current().orientation;
    const bool isLandscape =
        now == engine::ScreenOrientation::LandscapeLeft || now == engine::ScreenOrientation::LandscapeRight;
    const bool turnedOver = isLandscape && std::exchange(m_latestNativeOrientation, now) != now;
    const AROrientation::Holding holding = AROrientation::GetArDeviceOrientation();
    if (turnedOver || holding != m_holding) Show(holding);
}

void ConditionalEnableOrientation::Show(AROrientation::Holding holding) {
    m_holding = holding;
    ShowPart(m_horizontalRoot, holding.isHorizontal);
    ShowPart(m_verticalRoot, !holding.isHorizontal);
    if (holding.isHorizontal || !m_verticalRoot) return;
    m_verticalRoot->SetLocalRotation(holding.clockwise ? engine::Quat{} : engine::Quat::Euler({0, 0, 180}));
}

void ConditionalObjectDisable::Describe(engine::TypeBuilder<ConditionalObjectDisable>& type) {
    type.Class<engine::Component>("ConditionalObjectDisable");
    ENGINE_FIELDS(m_objectsToDisable, m_disableWhenDialogActive, m_disableDuringFtue, m_disableIfNotArSupported);
}

bool ConditionalObjectDisable::ShouldHide() const {
    if (m_disableWhenDialogActive && UIDialogManager::IsInstanceValid() &&
        UIDialogManager::Instance()->IsDialogActive())
        return true;
    if (m_disableDuringFtue && !TutorialProgress::Get().IsLastSetComplete()) return true;
    if (m_disableIfNotArSupported && !ARController::IsSupported()) return true;
    return UILoadingScreens::Get().IsGeneralPurposeFullyVisible();
}

void ConditionalObjectDisable::OnUpdate() {
    const bool shown = !ShouldHide();
    for (const engine::Ref<engine::SceneObject>& object : m_objectsToDisable) ShowPart(object, shown);
}

void AssetContainer::Describe(engine::TypeBuilder<AssetContainer>& type) {
    type.Class<engine::Component>("AssetContainer");
    ENGINE_FIELDS(m_assetList);
    type.Operation("EnableAssets", &AssetContainer::EnableAssets);
    type.Operation("DisableAssets", &AssetContainer::DisableAssets);
}

void AssetContainer::SetAssetsActive(bool active) {
    for (const engine::Ref<engine::SceneObject>& object : m_assetList) ShowPart(object, active);
}
