#pragma once

#include "game/core/messages/messaging.h"

// What the battle's toolbar asks of augmented reality, and the answers: the new values.
namespace Messages {
inline constexpr QM::Message<> OnARFullEnvironmentToggle{"OnARFullEnvironmentToggle"};
inline constexpr QM::Message<bool> OnARFullEnvironmentToggleResult{
    "OnARFullEnvironmentToggleResult"};  // normal is shown
inline constexpr QM::Message<> OnARToggleReplayUI{"OnARToggleReplayUI"};
inline constexpr QM::Message<bool> OnARToggleReplayUIResult{"OnARToggleReplayUIResult"};  // it is shown
}  // namespace Messages
