#pragma once

#include <string>

#include "game/core/messages/messaging.h"

// What the parts of the front end tell each other, and what the tutorial tells them.
namespace Messages {
inline constexpr QM::Message<> OnLeaveHomeScreen{"OnLeaveHomeScreen"};
// While true, a match's rewards are revealed: toasts and lessons wait.
inline constexpr QM::Message<bool> OnResultsDisplayOnHomeScreen{"OnResultsDisplayOnHomeScreen"};
inline constexpr QM::Message<> OnVictoryPointsGained{"OnVictoryPointsGained"};

inline constexpr QM::Message<std::string> OnFTUE_Completed{"OnFTUE_Completed"};
inline constexpr QM::Message<> OnFTUE_HideHomeScreenGachaPanel{"OnFTUE_HideHomeScreenGachaPanel"};
inline constexpr QM::Message<> OnFTUE_ShowHomeScreenGachaPanel{"OnFTUE_ShowHomeScreenGachaPanel"};
}  // namespace Messages
