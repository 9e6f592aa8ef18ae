/*
 * Switches the listed objects on or off in Init, by whether each stands inside the grid's valid
 * area. ForceObjectVisibility sets them all alike, whatever the ground.
 */
#include "game/match/placement/toggle_object_for_valid_position.h"

#include "engine/objects/scene_object.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/grid/env_grid.h"

void ToggleObjectForValidPosition::Describe(engine::TypeBuilder<ToggleObjectForValidPosition>& type) {
    type.Class<engine::Component>("ToggleObjectForValidPosition");
    ENGINE_FIELDS(m_transformsToCheckPositionOf);
}

void ToggleObjectForValidPosition::Init() {
    const GameManager& match = *GameManager::Instance();
    const EnvGrid* ground = match.GetEnvGrid();
    // Without ground the objects keep the state they had.
    if (!ground) return;
    for (const engine::Ref<engine::Transform>& place : m_transformsToCheckPositionOf) {
        if (!place) continue;
        // The grid counts in gameplay space, so the world position is converted first.
        const FixedVec3 position = FixedVec3::CreateFromFloat(match.WorldSpaceToGameplaySpace(place->Position()));
        place->sceneObject().SetActive(ground->IsCoordInsideGridValidArea(position));
    }
}

void ToggleObjectForValidPosition::ForceObjectVisibility(bool visible) {
    for (const engine::Ref<engine::Transform>& place : m_transformsToCheckPositionOf) {
        if (place) place->sceneObject().SetActive(visible);
    }
}
