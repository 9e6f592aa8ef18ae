#include "game/meta/events/model/ladder/battle_ladder_claims.h"

void BattleLadderClaimProvider::Describe(engine::TypeBuilder<BattleLadderClaimProvider>& type) {
    type.Class<Provider>("BattleLadderClaimProvider");
}

std::vector<RewardItem> BattleLadderClaimProvider::GetMostRecentRewardsForPip(int /*pipIndex*/,
                                                                              bool /*removeIfFound*/) {
    return {};
}
