#pragma once

#include "engine/base/math.h"
#include "game/core/messages/messaging.h"

// What the simulation tells everybody.
namespace Messages {

inline constexpr QM::Message<engine::Vec3> OnExcitingBattlefieldAction{"OnExcitingBattlefieldAction"};  // where
inline constexpr QM::Message<int> OnServerConfirmedWinner{"OnServerConfirmedWinner"};  // the winning player's index

}  // namespace Messages
