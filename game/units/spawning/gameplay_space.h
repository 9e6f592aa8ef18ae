#pragma once

#include "engine/base/math.h"

// Simulated places and places in the world: the arena's view lies between them, turned or mirrored for one of the
// players, scaled on a table. Only for what is shown.
engine::Matrix4 GameplayToWorldMatrix();
engine::Vec3 GameplaySpaceToWorldSpace(engine::Vec3 place);
engine::Vec3 WorldSpaceToGameplaySpace(engine::Vec3 place);
