#pragma once

#include "game/core/messages/messaging.h"

// What the ladder and the victory rewards tell. A new season and new rewards along the ladder: beside their providers.
namespace Messages {
inline constexpr QM::Message<> OnEnterTierProgressionScreen{"OnEnterTierProgressionScreen"};
inline constexpr QM::Message<> OnFTUETierRevealAnimationComplete{
    "OnFTUETierRevealAnimationComplete"};  // after any change of tier, also outside the tutorial
inline constexpr QM::Message<> OnVictoryChestResponseReceived{"OnVictoryChestResponseReceived"};
}  // namespace Messages
