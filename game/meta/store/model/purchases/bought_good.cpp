#include "game/meta/store/model/purchases/bought_good.h"

void BuyVirtualGoodResponseIntercepted::BuyResult::Fields(RecordFields& field) {
    field("virtualGoodCode", virtualGoodCode)("rewardItems", rewardItems)("offerInstanceId", offerInstanceId);
    field("currencyShortCode", currencyShortCode)("currencyConsumed", currencyConsumed);
}
