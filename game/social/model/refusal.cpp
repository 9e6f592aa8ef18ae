#include "game/social/model/refusal.h"

#include "game/online/requests/base_request.h"
#include "game/ui/standard_dialogs/ask.h"

void TellWhyNot(const services::BackendAnswer& answer) {
    const LogEventError error = LogEventError::Of(answer);
    if (!error.HasUserFacingError()) return;
    Ask({.title = "STR_ERROR", .body = error.GetUserErrorStringId(), .buttons = {Yes("STR_OK")}});
}
