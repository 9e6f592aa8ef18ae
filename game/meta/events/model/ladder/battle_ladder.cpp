#include "game/meta/events/model/ladder/battle_ladder.h"

void LadderPurchaseLifeItem::Fields(RecordFields& field) {
    field("currencyType", currencyType)("cost", cost)("lifeCount", lifeCount)("purchasesAllowed", purchasesAllowed);
}

void BattleLadderConfig::Fields(RecordFields& field) {
    field("maxWins", MaxWins)("lives", Lives)("rewards", Rewards)("purchaseLives", PurchaseLives);
}

void BattleLadderState::Fields(RecordFields& field) {
    field("wins", wins)("losses", losses)("claimedRewards", claimedRewards)("purchasedLives", purchasedLives);
}

BattleLadderConfig::NextRewards BattleLadderConfig::GetNextRewards(int /*wins*/) const {
    return {};
}
std::vector<RewardItem> BattleLadderConfig::GetFinalRewards() const {
    return {};
}
const LadderPurchaseLifeItem* BattleLadderConfig::GetLifePrice(int /*wins*/) const {
    return nullptr;
}

BattleLadderEventProgress::BattleLadderEventProgress(const BattleLadderConfig& config, const BattleLadderState& state)
    : m_config(config), m_state(state) {}

std::optional<BattleLadderEventProgress::PendingRewards> BattleLadderEventProgress::HasPendingRewards() const {
    return std::nullopt;
}

bool BattleLadderEventProgress::HasPendingWinReveal(int /*ladderIdx*/) const {
    return false;
}
void BattleLadderEventProgress::SetSeenWinReveal(int /*ladderIdx*/) {}
bool BattleLadderEventProgress::HasPendingStrikeReveal(int /*strikeIdx*/) const {
    return false;
}
void BattleLadderEventProgress::SetSeenStrikeReveal(int /*strikeIdx*/) {}
