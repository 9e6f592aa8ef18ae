#pragma once

#include <functional>
#include <string>

#include "engine/types/enum_table.h"

// Why the server gives nothing for a promo code. The names are also those of the entry's messages.
enum class PromoCodeFailureCodes { CODE_NOT_RECOGNIZED, CODE_EXPIRED, CODE_NOT_VALID_YET, CODE_ALREADY_CLAIMED };
const engine::EnumTable& EnumTableOf(PromoCodeFailureCodes);

// What the entry of a code shows of its answer.
struct PromoCodeFeedback {
    std::string messageId;
    bool isGood = false;
};

// Claims the chest of a code. A good one is announced by a dialog, and opens when that closes, however it does. The
// entry hears of it where there is anything to show. False: refused, and nothing more happens.
bool ClaimPromoCode(const std::string& code, std::function<void(const PromoCodeFeedback&)> onAnswer);
