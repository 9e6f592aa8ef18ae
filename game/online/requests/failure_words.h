#pragma once

#include <string>

#include "services/backend/messages.h"

// What a dialog says of a failed request, as ids of texts.
struct FailureWords {
    // These, unless the server had no room to write the result: then waiting and trying again wouldn't help.
    static FailureWords Of(const services::BackendAnswer& answer, const FailureWords& usual);
    static FailureWords OfNotSaved();
    static bool WasNotSaved(const services::BackendAnswer& answer);

    std::string title, body;
};
