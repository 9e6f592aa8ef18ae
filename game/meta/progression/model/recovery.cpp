#include "game/meta/progression/model/recovery.h"

#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/player/model/cards/inventory_provider.h"

void FetchRanksAgain() {
    PlayerInventoryProvider::FetchAgain();
    RovorodRewardsProgressProvider::Instance()->InvalidateAndRefresh();
    SeasonsProvider::Instance()->FetchNow(true, true);
}
