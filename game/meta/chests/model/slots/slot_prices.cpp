#include "game/meta/chests/model/slots/slot_prices.h"

int GetNowHardCurrencyCost(const MatchWinGachaBox& /*chest*/) {
    return 0;
}

bool AdvertValid(const MatchWinGachaBox& /*chest*/) {
    return false;
}
