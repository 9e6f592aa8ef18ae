#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/time/routine.h"
#include "game/match/flow/match_result.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/meta/quests/match_rewards.h"
#include "game/player/model/player_data.h"
#include "game/player/model/rewards/pending_rewards.h"
#include "game/player/model/rewards/reward_item.h"

// What the server decided about a match: it waits for the result, claims the rewards, and gives both to the player.
// Where nobody is signed in it only reads the result.
class MatchSettlement : public std::enable_shared_from_this<MatchSettlement> {
public:
    static constexpr float c_serverRequestTimeout = 5;

    enum class State { Waiting, Settled, ClaimFailed };

    static PlayerData* SignedInPlayer();  // or none
    static bool IsOfLesson();             // a learner may also fight for rank points
    static engine::Routine Run(std::shared_ptr<MatchSettlement> settlement, bool won);
    void HandOver();  // as the results are left

    State state = State::Waiting;
    std::optional<MatchResult> result;  // none came in time
    std::optional<RewardItem> currencyReward;
    std::optional<int> gachaBoxSlot;  // where the chest lies that was won
    MatchRewardsContainer rewards;    // for the front end to reveal

private:
    using Take = void (MatchSettlement::*)(const ConsumedRewards&);

    engine::Routine Claim(std::string rewardId, Take take);
    void TakePlayedReward(const ConsumedRewards& answer);
    void TakeWonReward(const ConsumedRewards& answer);
    void ApplyProgress(PlayerData& player) const;

    bool m_awaitingClaim = false;
    QM::QMDataObjectPtr m_playerDataUpdate;
};
