#include "game/ar/model/ar_mode_manager.h"

#include "game/ar/model/ar_unit_details.h"
#include "game/ar/model/bone_controller.h"
#include "game/ar/model/world_map_manager.h"
#include "game/match/flow/game_manager.h"

void ARModeManager::Describe(engine::TypeBuilder<ARModeManager>& type) {
    type.Class<QM::SceneSingleton<ARModeManager>>("ARModeManager");
    type.Field("m_shareFooterTextureName", &ARModeManager::m_shareFooterTextureName);
    type.Field("m_arController", &ARModeManager::m_arController);
    type.Field("m_arWorldMapManager", &ARModeManager::m_arWorldMapManager);
}

void ARModeManager::SetArActive(bool /*active*/, ARState /*startState*/) {}

bool ARModeManager::IsPlacing() const {
    return m_arState == ARState::SearchingForPlane || m_arState == ARState::HoveringOnPlane ||
           m_arState == ARState::PlaneSelected;
}

void ARModeManager::SetARModeSettings(ARModeSettings settings) {
    m_sceneSettings = std::move(settings);
    ARView::Instance().normalCamera = m_sceneSettings->m_normalCamera;
}

void ARModeManager::StartArMocap(bool value) {
    m_mocapEnabled = value;
    OnARMocapActivationChange.Raise(value);
}

BoneController* ARModeManager::GetCurrentCharacterARMocapBoneController() const {
    const ARUnitDetails* const details = ARUnitDetails::Current();
    return details ? details->GetCurrentCharacterARMocapBoneController() : nullptr;
}

bool ARModeManager::IsFtueMatch() {
    return false;
}
