#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/online/requests/properties/store_settings.h"
#include "game/player/catalogue/currency_type.h"

class StoreItem;

// Whoever spends a currency asks here first: a player who is short is shown where to get more.
class VirtualCurrencyTopupChecker {
public:
    // True: the player is short, and a dialog tells so. The caller stops.
    static bool DisplayTopupIfNeeded(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                                     bool shouldGetUserConfirmation);
    static void DisplayTopup(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                             bool shouldGetUserConfirmation);

    // --- What the mini store offers
    static const CurrencyPopup* GetPopupContentsForCurrency(CurrencyType currency);  // none for what can't be bought
    static bool CurrencyIsBuyable(CurrencyType currency);
    // The packs that cover what the player lacks, at most so many; without any, the largest. An amount of 0 asks for
    // nothing in particular.
    static std::vector<std::string> ChooseBestItems(const CurrencyPopup& popup, CurrencyType currency,
                                                    std::int64_t requiredCurrencyAmount, int maxDisplayableItems);
    static std::int64_t GetRewardAmount(const StoreItem* item, CurrencyType currency);  // 0 without an item
};
