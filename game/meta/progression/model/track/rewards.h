#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/services/provider.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/online/requests/base_request.h"
#include "game/online/requests/retry_timer.h"
#include "game/player/model/data_owner.h"
#include "game/player/model/rewards/reward_item.h"

namespace Messages {
inline constexpr QM::Message<> OnRovorodRewardsDataReceived{"OnRovorodRewardsDataReceived"};
}

enum class RovorodRewardType { Currency, KnownUnit, RandomUnit };

// One reward along the ladder.
struct RovorodRewardItem {
    void Fields(RecordFields& field);

    // Both raise an error for one that is of no kind.
    RovorodRewardType GetRovorodRewardType() const;
    RewardItem ToRewardItem() const;

    std::string rewardId;
    int rankPointsRequired = 0;
    int amountToGive = 0;
    std::string currencyType;
    std::string unitId;
    int randomUnitRarity = -1;
};

// The rewards of one tier or league, the nearest first.
struct RovorodRewardsDefinitions {
    void Fields(RecordFields& field) { field("tierIndex", tierIndex)("rewardSetId", rewardSetId)("rewards", rewards); }

    int tierIndex = 0;
    std::optional<std::string> rewardSetId;  // of a league's only
    std::vector<RovorodRewardItem> rewards;
};

// Knows the rewards along the ladder and which of them the player has claimed. What it hands out lasts until the next
// answer of the backend; before both have come, there is no reward.
class RovorodRewardsProgressProvider : public QM::Provider<RovorodRewardsProgressProvider> {
public:
    static void Describe(engine::TypeBuilder<RovorodRewardsProgressProvider>& type);

    using Progress = std::vector<::PlayerRovorodRewardsProgressData>;

    bool IsReady() const { return m_progressRecieved && m_definitionsRecieved; }
    bool ClaimingReward() const { return m_claimingReward; }
    const Progress& PlayerRovorodRewardsProgressData() const { return m_playerProgressData; }
    void SetPlayerRovorodRewardsProgressData(Progress progress);
    const std::vector<::RovorodRewardsDefinitions>& RovorodRewardsDefinitions() const { return m_definitions; }
    int DefinitionSeasonIndex() const { return m_definitionSeasonIndex; }
    void InvalidateAndRefresh();

    // What unlocks rewards: a realm's the most that the player has ever had, a league's the most of this season. -1
    // until the player has entered that.
    int HighestRankPoints(bool ofLeague) const;
    std::optional<bool> IsRewardAlreadyClaimed(const std::string& rewardId) const;  // none: not in the progress
    const ::RovorodRewardsDefinitions* GetRovorodRewardsDefinition(int tier) const;

    const RovorodRewardItem* GetNextRewardItem() const;
    int GetPointsUntilNextReward() const;  // its requirement; -1 without one
    const RovorodRewardItem* GetPreviousRewardItem() const;
    int GetPointsForLastClaimableReward() const;  // its requirement; 0 without one
    const RovorodRewardItem* RewardReadyToClaim() const;
    const RovorodRewardItem* HasRewardBecomeAvailable() const;  // by the last match

    // The callback runs when a claim that was started has ended; for one that is refused here, never.
    using ClaimCallback = std::function<void(bool success)>;
    void ClaimRovorodReward(const std::string& rewardId, int rankPointsRequired, ClaimCallback claimCallback, int tier,
                            bool isLeagueReward);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    void RequestProgress();
    void RequestDefinitions();
    void OnProgressAnswered(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void OnDefinitionsAnswered(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    bool IsUnclaimed(const ::RovorodRewardsDefinitions& set, const RovorodRewardItem& reward) const;
    bool StartRealmClaim(const std::string& rewardId);
    bool StartLeagueClaim(const std::string& rewardId, int tier);
    void OnClaimEnded(const std::string& rewardId, bool success);

    DataOwner m_owner;
    Progress m_playerProgressData;
    std::vector<::RovorodRewardsDefinitions> m_definitions;
    int m_definitionSeasonIndex = -1;
    std::map<std::string, ClaimCallback> m_uiClaimCallbackMap;  // by reward
    bool m_claimingReward = false;
    bool m_progressRecieved = false;
    bool m_definitionsRecieved = false;
    RetryTimer m_progressRetry, m_definitionsRetry;
};
