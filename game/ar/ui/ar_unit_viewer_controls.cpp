/*
 * Binds touch controls to the character on a stage. Each report of a loaded character leads back
 * to the stage, whose present model becomes the controlled object with a sphere to touch. Turning
 * then goes to the inherited content rotation, while moving goes through the AR controller.
 */
#include "game/ar/ui/ar_unit_viewer_controls.h"

#include "game/ar/model/ar_mode_manager.h"
#include "game/core/messages/screen_messages.h"
#include "game/player/catalogue/unit_container_front_end.h"
#include "game/ui/dialogs/dialog_manager.h"

void ARUnitViewerControls::Describe(engine::TypeBuilder<ARUnitViewerControls>& type) {
    type.Class<ARTouchControls>("ARUnitViewerControls");
    ENGINE_FIELDS(m_characterStage);
}

void ARUnitViewerControls::OnStarted() {
    // Listens first, then calls the handler by hand, so that a character already on the stage is
    // taken up too.
    m_listening.To(Messages::OnCharacterStageLoaded, this, &ARUnitViewerControls::OnCharacterStageLoaded);
    OnCharacterStageLoaded(nullptr);
}

// A model without a sphere to touch gets one.
void ARUnitViewerControls::OnCharacterStageLoaded(UnitContainerFrontEnd* /*container*/) {
    engine::SceneObject* const model = m_characterStage ? m_characterStage->GetStagedCharacter() : nullptr;
    if (!model) return;
    m_controlledObject = model;
    auto* sphere = model->GetComponent<engine::SphereCollider>();
    if (!sphere) {
        const UnitContainerFrontEnd* const unit = m_characterStage->GetLoadedUnitContainer();
        sphere = &model->AddComponent<engine::SphereCollider>();
        // Zero counts as not set: a container radius of 0.8 is used as it is, while 0 or a missing
        // container gives the default.
        sphere->radius = unit && unit->m_sphereRadius != 0 ? unit->m_sphereRadius : m_defaultColliderRadius;
        sphere->center = {0, unit && unit->m_sphereYOffset != 0 ? unit->m_sphereYOffset : m_defaultColliderYOffset, 0};
        sphere->isTrigger = true;
    }
    m_objectCollider = sphere;
    // A sphere that the model brought along sets the minimum by its own radius.
    m_minimumColliderRadius = sphere->radius;
}

void ARUnitViewerControls::SetRotation(float turnAmount) {
    if (m_characterStage) TurnContent(turnAmount);
}

void ARUnitViewerControls::SetPosition(engine::Vec3 position) {
    ARController* const controller = ARModeManager::Controller();
    if (!controller || !m_controlledObject) return;
    // The point must be the model's present position before it is aligned with the wanted one.
    controller->SetPointOfIntrest(m_controlledObject->transform().Position());
    controller->AlignWithPointOfInterest(position);
}

bool ARUnitViewerControls::ShouldBlockInput() const {
    return ARTouchControls::ShouldBlockInput() || UIDialogManager::Instance()->IsDialogActiveOrQueued();
}
