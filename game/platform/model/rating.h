#pragma once

#include <cstdint>
#include <vector>

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

using DialogInstance_ReviewGame = DialogInstance<class UIDialog_ReviewGame, class DialogDefinition_ReviewGame>;

// Asks for a rating. Its panel lies with the platform's ui.
class DialogDefinition_ReviewGame : public DialogDefinition_Base<DialogInstance_ReviewGame> {};

// The game's rating in the store that it came from. The player is asked once for each release, and three times in any
// year at the most.
class Rating {
public:
    static void RequestUserRating();
    static bool CanRequestRating();
    static void RecordRatingRequest();
    static std::vector<std::int64_t> GetRatingRequests();  // of the last year, as file times

    static void ShowInGameReviewPrompt();
    static void ShowPlatformRatingPrompt() { ShowInGameReviewPrompt(); }
    static void GoToReviewPage();
    static void GoToPlatformReviewPage() { GoToReviewPage(); }
};
