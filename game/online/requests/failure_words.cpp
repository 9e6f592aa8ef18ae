/*
 * Swaps a dialog's usual words for the not-saved pair when the answer's error is exactly
 * SERVER_ERROR; other answers keep them.
 */
#include "game/online/requests/failure_words.h"

FailureWords FailureWords::Of(const services::BackendAnswer& answer, const FailureWords& usual) {
    return WasNotSaved(answer) ? OfNotSaved() : usual;
}

FailureWords FailureWords::OfNotSaved() {
    return {"STR_DIALOG_NOT_SAVED_TITLE", "STR_DIALOG_NOT_SAVED_BODY"};
}

bool FailureWords::WasNotSaved(const services::BackendAnswer& answer) {
    return answer.Error() == "SERVER_ERROR";
}
