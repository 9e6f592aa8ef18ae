/*
 * Steers the proxy marker of a local match with the gestures that the base class recognises.
 * Movement and turning go to ARLocalMultiplayerManager instead of the AR controller, and scaling
 * changes the room and then puts the marker back. A drag that leaves the surfaces goes on at the
 * height of the last one.
 */
#include "game/ar/model/touch/ar_map_placement_controls.h"

#include <algorithm>

#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"

void ARMapPlacementControls::Describe(engine::TypeBuilder<ARMapPlacementControls>& type) {
    type.Class<ARTouchControls>("ARMapPlacementControls");
}

void ARMapPlacementControls::OnEnabled() {
    ARTouchControls::OnEnabled();
    m_lastPlaneHit = nullptr;
    engine::Transform* const marker =
        ARModeManager::IsInstanceCreated() ? ARModeManager::Instance()->GetSelectedWorldPivotProxy() : nullptr;
    // Without a marker, the controlled object and the collider stay as they were.
    if (!marker) return;
    m_controlledObject = &marker->sceneObject();
    m_objectCollider = marker->GetComponent<engine::SphereCollider>();
}

void ARMapPlacementControls::DragMove(engine::Vec2 screenTouchPosition) {
    if (const auto surface = SurfaceUnder(screenTouchPosition)) {
        // The transform is kept, not its height, so that line of movement follows a surface that
        // has moved or been scaled since.
        m_lastPlaneHit = &surface->collider->transform();
        m_lastHit = surface->point;
        m_lastDragScreenPosition = screenTouchPosition;
        SetPosition(m_lastHit);
    } else if (m_lastPlaneHit) {
        if (const auto point = PointAtHeight(screenTouchPosition, m_lastPlaneHit->Position().y)) SetPosition(*point);
    }
}

void ARMapPlacementControls::SetRotation(float turnAmount) {
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->SetProxyRotation({0, 1, 0}, turnAmount);
}

// The room grows around the marker, which stays under the finger.
void ARMapPlacementControls::SetScale(float pinchAmount) {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local || !ARModeManager::IsInstanceCreated()) return;
    // The result is not needed: the call fills m_objectTouchOffset if that is still zero.
    SurfaceUnder(m_lastDragScreenPosition);  // keeps how far from there the marker is, before it moves with the room
    m_normalisedScale = std::clamp(m_normalisedScale + pinchAmount, 0.0f, 1.0f);
    local->SetSelectedCameraScale(ARModeManager::Instance()->SetScale(m_normalisedScale));
    // The same screen point now meets the scaled room elsewhere, so the marker has to be placed
    // again.
    DragMove(m_lastDragScreenPosition);
}

void ARMapPlacementControls::SetPosition(engine::Vec3 position) {
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->SetProxyPosition(position);
}

bool ARMapPlacementControls::ShouldBlockInput() const {
    return ARTouchControls::ShouldBlockInput() || !ARModeManager::IsInstanceCreated() ||
           ARModeManager::Instance()->PlacementState() != ARModeManager::ARState::ItemPlaced;
}
