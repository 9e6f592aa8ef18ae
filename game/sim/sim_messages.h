#pragma once

#include "engine/base/math.h"
#include "game/core/messaging.h"

// What the simulation tells everybody.
inline constexpr QM::Message<engine::Vec3> OnExcitingBattlefieldAction{"OnExcitingBattlefieldAction"};
inline constexpr QM::Message<int> OnServerConfirmedWinner{"OnServerConfirmedWinner"};  // the winning player's index
