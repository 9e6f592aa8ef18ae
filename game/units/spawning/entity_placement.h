#pragma once

#include "game/sim/entities/entity.h"

// Where its parent stands, and facing the same way.
inline void StandWithParent(LockstepEntity& entity, const LockstepEntity* parent) {
    if (!parent) return;
    entity.Position.Init(parent->Position.Current());
    entity.Orientation.Init(parent->Orientation.Current());
    entity.UpdateCurrentlyOccupiedTile();
}

// Draws an entity between its last two simulated frames.
inline void PlaceModel(LockstepEntity& entity) {
    entity.transform().SetLocalPosition(entity.Position.Interpolated());
    entity.transform().SetLocalRotation(entity.Orientation.InterpolatedOrientationAsQuaternion());
}
