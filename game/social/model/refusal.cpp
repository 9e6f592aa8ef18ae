/*
 * Shows a refused request to the player in a dialog with a single button.
 */
#include "game/social/model/refusal.h"

#include "game/online/requests/base_request.h"
#include "game/online/requests/failure_words.h"
#include "game/ui/standard_dialogs/ask.h"

void TellWhyNot(const services::BackendAnswer& answer) {
    const LogEventError error = LogEventError::Of(answer);
    // Stays silent unless the error has words for players or the answer means that something was
    // not saved.
    if (!error.HasUserFacingError() && !FailureWords::WasNotSaved(answer)) return;
    const FailureWords words = FailureWords::Of(answer, {"STR_ERROR", error.GetUserErrorStringId()});
    Ask({.title = words.title, .body = words.body, .buttons = {Yes("STR_OK")}});
}
