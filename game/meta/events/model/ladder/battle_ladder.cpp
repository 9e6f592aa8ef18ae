/*
 * Answers what a ladder gives, what more lives cost, and which rungs and strikes are claimed, lost
 * or still to be shown. The config methods bound the rungs and prices; the progress methods
 * combine them with the server's counts and with what the player has seen. Out-of-range rungs
 * yield empty rewards, so callers need no check of their own.
 */
#include "game/meta/events/model/ladder/battle_ladder.h"

#include <algorithm>

#include "game/core/utilities/saturated.h"

void LadderPurchaseLifeItem::Fields(RecordFields& field) {
    field("currencyType", currencyType)("cost", cost)("lifeCount", lifeCount)("purchasesAllowed", purchasesAllowed);
}

void BattleLadderConfig::Fields(RecordFields& field) {
    field("maxWins", MaxWins)("lives", Lives)("rewards", Rewards)("purchaseLives", PurchaseLives);
}

void BattleLadderState::Fields(RecordFields& field) {
    constexpr int c_most = 1'000'000;
    field("wins", wins)("losses", losses)("claimedRewards", claimedRewards)("purchasedLives", purchasedLives);
    // Whatever the fields brought, these three counts end between 0 and 1,000,000; the claimed
    // rungs aren't checked.
    for (int* const count : {&wins, &losses, &purchasedLives}) *count = std::clamp(*count, 0, c_most);
}

const RewardItem* FindInstantChest(const std::vector<RewardItem>& rewards) {
    const auto found =
        std::ranges::find_if(rewards, [](const RewardItem& r) { return !r.InstantGachaBoxId().empty(); });
    return found == rewards.end() ? nullptr : &*found;
}

// --- The ladder

int BattleLadderConfig::RungCount() const {
    // A MaxWins of 12 with 10 reward lists gives 10 rungs; a negative one gives 0.
    return std::clamp(MaxWins, 0, static_cast<int>(Rewards.size()));
}

const std::vector<RewardItem>& BattleLadderConfig::RewardsOf(int ladderIdx) const {
    static const std::vector<RewardItem> none;
    return ladderIdx >= 0 && ladderIdx < RungCount() ? Rewards[static_cast<std::size_t>(ladderIdx)] : none;
}

BattleLadderConfig::NextRewards BattleLadderConfig::GetNextRewards(int wins) const {
    // Since rungs count from 0, 3 wins start the search at rung 3, which the fourth win reaches.
    for (int rung = std::max(wins, 0); rung < RungCount(); ++rung) {
        if (!RewardsOf(rung).empty()) return {RewardsOf(rung), rung == RungCount() - 1};
    }
    return {};
}

std::vector<RewardItem> BattleLadderConfig::GetFinalRewards() const {
    return RewardsOf(RungCount() - 1);
}

const LadderPurchaseLifeItem* BattleLadderConfig::GetLifePrice(int wins) const {
    if (PurchaseLives.empty()) return nullptr;
    // With MaxWins 5 and 8 prices the last index is 4, so a fifth win still pays price 4. Taking
    // MaxWins as at least 1 keeps the index from falling below 0.
    const int last = std::min(std::max(MaxWins, 1), static_cast<int>(PurchaseLives.size())) - 1;
    const LadderPurchaseLifeItem& price = PurchaseLives[static_cast<std::size_t>(std::clamp(wins, 0, last))];
    return price.cost >= 0 && price.lifeCount > 0 ? &price : nullptr;
}

// --- The way up

BattleLadderEventProgress::BattleLadderEventProgress(const BattleLadderConfig& config, const BattleLadderState& state)
    : m_config(config), m_state(state), m_revealedWins{state.wins}, m_revealedStrikes{state.losses} {}

bool BattleLadderEventProgress::IsClaimed(int ladderIdx) const {
    return std::ranges::find(m_state.claimedRewards, ladderIdx) != m_state.claimedRewards.end();
}

bool BattleLadderEventProgress::IsStruck(int strikeIdx) const {
    // With 3 lives, 3 losses and 1 bought life left, strikes 0 and 1 stand and strike 2 is taken
    // away.
    return strikeIdx < m_state.losses && strikeIdx < QM::SaturatedDifference(m_config.Lives, m_state.purchasedLives);
}

std::optional<BattleLadderEventProgress::PendingRewards> BattleLadderEventProgress::HasPendingRewards() const {
    for (int rung = 0; rung < std::min(m_config.RungCount(), m_state.wins); ++rung) {
        if (!IsClaimed(rung)) return PendingRewards{rung, m_config.RewardsOf(rung)};
    }
    return std::nullopt;
}

bool BattleLadderEventProgress::HasPendingWinReveal(int ladderIdx) const {
    // If rungs 0 and 1 are empty, rung 2 is already pending at 1 win, through rung 0. Once rung 0
    // is seen the walk stops at rung 1, which waits for the second win.
    int first = ladderIdx;
    while (first > 0 && m_config.RewardsOf(first - 1).empty() && !m_revealedWins.Has(first - 1)) --first;
    return first < m_state.wins && !m_revealedWins.Has(first);
}

bool BattleLadderEventProgress::HasPendingStrikeReveal(int strikeIdx) const {
    return strikeIdx < m_state.losses && !m_revealedStrikes.Has(strikeIdx);
}
