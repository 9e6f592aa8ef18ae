#include "game/meta/progression/model/recovery.h"

#include "game/meta/progression/model/track/rewards.h"
#include "game/player/model/cards/inventory_provider.h"

void FetchRanksAgain() {
    PlayerInventoryProvider::FetchAgain();
    RovorodRewardsProgressProvider::Instance()->InvalidateAndRefresh();
}
