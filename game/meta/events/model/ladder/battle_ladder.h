#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/player/model/rewards/reward_item.h"

// The price of more lives, at one number of wins.
struct LadderPurchaseLifeItem {
    void Fields(RecordFields& field);

    std::string currencyType;
    int cost = 0;
    int lifeCount = 1;
    bool purchasesAllowed = false;
};

// The chest among them that is opened at once; none without one.
const RewardItem* FindInstantChest(const std::vector<RewardItem>& rewards);

// The ladder of an event: each win is a rung, each loss costs a life. Rungs count from 0, and the first win reaches
// rung 0.
struct BattleLadderConfig {
    struct NextRewards {
        std::vector<RewardItem> rewards;  // none: no rung above has any
        bool isLastReward = false;
    };
    void Fields(RecordFields& field);

    NextRewards GetNextRewards(int wins) const;       // of the first rung from there on that has any
    std::vector<RewardItem> GetFinalRewards() const;  // of the last rung
    const std::vector<RewardItem>& RewardsOf(int ladderIdx) const;
    // What the price list says at this number of wins. None without a list, or for a price that makes no sense.
    const LadderPurchaseLifeItem* GetLifePrice(int wins) const;
    int RungCount() const;  // with a list of rewards; their wins are all that counts

    int MaxWins = 0;
    int Lives = 0;
    std::vector<std::vector<RewardItem>> Rewards;  // by rung; many have none
    std::vector<LadderPurchaseLifeItem> PurchaseLives;
};

// How far an entry has come, as the server counts it.
struct BattleLadderState {
    void Fields(RecordFields& field);

    int wins = 0;
    int losses = 0;
    std::vector<int> claimedRewards = {};  // rungs
    int purchasedLives = 0;                // those that are left
};

// The same for the screens, which also remember what the player has seen of it.
class BattleLadderEventProgress {
public:
    struct PendingRewards {
        int nextLadderIdxToClaim = -1;
        std::vector<RewardItem> rewards;  // may be empty: such rungs are claimed, too
    };

    // All that has happened so far counts as seen. What comes by an update is still to be shown to the player.
    BattleLadderEventProgress(const BattleLadderConfig& config, const BattleLadderState& state);
    static BattleLadderEventProgress CreateDefaultFromConfig(const BattleLadderConfig& config) { return {config, {}}; }
    void UpdateWithNewConfig(const BattleLadderConfig& config) { m_config = config; }
    void UpdateWithNewState(const BattleLadderState& state) { m_state = state; }

    const BattleLadderConfig& Config() const { return m_config; }
    int MaxWins() const { return m_config.MaxWins; }
    int Lives() const { return m_config.Lives; }
    int CurrentWins() const { return m_state.wins; }
    int CurrentLosses() const { return m_state.losses; }
    int PurchasedLives() const { return m_state.purchasedLives; }
    bool ExtraLifeActive() const { return m_state.purchasedLives > 0; }
    const std::vector<int>& ClaimedRewards() const { return m_state.claimedRewards; }

    bool IsInPlay() const { return m_state.losses < m_config.Lives || ExtraLifeActive(); }  // or won
    bool IsWon() const { return m_state.wins >= m_config.MaxWins; }
    bool IsClaimed(int ladderIdx) const;
    bool IsStruck(int strikeIdx) const;  // lost, and not bought back; bought lives take strikes away from the end

    std::optional<PendingRewards> HasPendingRewards() const;  // the lowest rung that was reached and not claimed

    // Whether the player has still to see that this rung was reached. The rungs without rewards that lead up to it
    // belong to it.
    bool HasPendingWinReveal(int ladderIdx) const;
    void SetSeenWinReveal(int ladderIdx) { m_revealedWins.Add(ladderIdx); }
    bool HasPendingStrikeReveal(int strikeIdx) const;
    void SetSeenStrikeReveal(int strikeIdx) { m_revealedStrikes.Add(strikeIdx); }

private:
    // All below a number, and some more.
    struct Seen {
        void Add(int index) { more.insert(index); }
        bool Has(int index) const { return index < below || more.contains(index); }

        int below = 0;
        std::set<int> more = {};
    };

    BattleLadderConfig m_config;
    BattleLadderState m_state;
    Seen m_revealedWins, m_revealedStrikes;
};
