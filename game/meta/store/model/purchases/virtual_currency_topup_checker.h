#pragma once

#include <cstdint>

#include "game/player/catalogue/currency_type.h"

// Whoever spends a currency asks here first: a player who is short is shown where to get more.
class VirtualCurrencyTopupChecker {
public:
    // True: the player is short, and a dialog tells so. The caller stops.
    static bool DisplayTopupIfNeeded(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                                     bool shouldGetUserConfirmation);
    static void DisplayTopup(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                             bool shouldGetUserConfirmation);
};
