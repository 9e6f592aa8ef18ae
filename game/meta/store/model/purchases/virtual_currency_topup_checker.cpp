#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"

#include "game/player/model/player_manager.h"
#include "game/widgets/dialogs/store_dialogs.h"

bool VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                                                       bool shouldGetUserConfirmation) {
    if (PlayerManager::Player().CanAfford(currencyType, requiredCurrencyAmount)) return false;
    DisplayTopup(currencyType, requiredCurrencyAmount, shouldGetUserConfirmation);
    return true;
}

void VirtualCurrencyTopupChecker::DisplayTopup(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                                               bool /*shouldGetUserConfirmation*/) {
    DialogDefinition_MiniStore(currencyType, requiredCurrencyAmount, true).EnqueueNow();
}
