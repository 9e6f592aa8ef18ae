#pragma once

#include <string>

#include "game/core/messages/messaging.h"

class TutorialSet;

// What the lessons tell everybody. "OnTutorialDrivenEvent", which battles hear, stands in
// game/match/flow/match_messages.h; "OnRequestTriggerTutorial" and "OnInterruptFTUE", which they hear themselves, stand
// in game/core/services/tutorial_progress.h; what one screen alone hears stands with that screen.
namespace Messages {

inline constexpr QM::Message<> OnTutorialProgressInitialized{"OnTutorialProgressInitialized"};  // it was loaded
inline constexpr QM::Message<int> OnTutorialAdvance{"OnTutorialAdvance"};  // a step has ended: its set's id
inline constexpr QM::Message<const TutorialSet*> OnTutorialSetComplete{"OnTutorialSetComplete"};
inline constexpr QM::Message<std::string> OnTutorial_TriggerVolumeHit{"OnTutorial_TriggerVolumeHit"};  // its id

// --- What they hear
// The name of the unit's type, as in "OnPlayerUsedCard".
inline constexpr QM::Message<std::string> OnTutorial_PlayerUnitWasKilled{"OnTutorial_PlayerUnitWasKilled"};
inline constexpr QM::Message<std::string> OnFECarouselBecomesSettled{"OnFECarouselBecomesSettled"};  // on this page
inline constexpr QM::Message<std::string> OnDailyQuestClaimed{"OnDailyQuestClaimed"};  // its id; nobody tells it yet

// --- What they show. Texts are text ids.
inline constexpr QM::Message<std::string> OnFTUE_ShowTooltip{"OnFTUE_ShowTooltip"};  // beside a card
inline constexpr QM::Message<> OnFTUE_HideTooltip{"OnFTUE_HideTooltip"};
inline constexpr QM::Message<std::string> OnFTUE_ShowTooltip_Large{"OnFTUE_ShowTooltip_Large"};  // a line
inline constexpr QM::Message<> OnFTUE_HideTooltip_Large{"OnFTUE_HideTooltip_Large"};
inline constexpr QM::Message<std::string> OnRequestShowTutorialPopup{"OnRequestShowTutorialPopup"};  // its id
inline constexpr QM::Message<std::string> OnRequestHideTutorialPopup{"OnRequestHideTutorialPopup"};
// A speech in slow motion: its id. Steps send the first as their data says, and the second comes with their set's end.
inline constexpr QM::Message<std::string> OnRequestShowBattleTutorialDialog{"OnRequestShowBattleTutorialDialog"};
inline constexpr QM::Message<std::string> OnRequestHideBattleTutorialDialog{"OnRequestHideBattleTutorialDialog"};
// Nobody shows these yet.
inline constexpr QM::Message<std::string> OnRequestShowHUDTooltip{"OnRequestShowHUDTooltip"};
inline constexpr QM::Message<std::string> OnRequestHideHUDTooltip{"OnRequestHideHUDTooltip"};
inline constexpr QM::Message<std::string> OnRequestShowQuickBattleTutorialMessage{
    "OnRequestShowQuickBattleTutorialMessage"};

// --- What they change in the battle's HUD
inline constexpr QM::Message<bool> OnOverrideHealthBarVisibility{"OnOverrideHealthBarVisibility"};
inline constexpr QM::Message<bool> OnFTUE_VictoryPointExtraHighlighting{"OnFTUE_VictoryPointExtraHighlighting"};

}  // namespace Messages
