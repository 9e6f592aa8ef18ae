#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/objects/object.h"
#include "engine/time/routine.h"
#include "game/player/model/player_data.h"
#include "game/player/model/rewards/reward_item.h"

class StepUpCometLadder;
class StepUpCometRewardPip;

// Claims the rewards of one offer's ladder, one after the other. It goes on when the store rebuilds the ladder or is
// left: then nothing is shown of it, but the player gets all the same.
class LadderClaims {
public:
    static LadderClaims& Instance();

    // The ladder shows the claims of this offer from now on.
    void ShowOn(StepUpCometLadder& ladder, const std::string& offerInstanceId);
    // Rewards by their places. One that is on its way isn't asked for again.
    void Claim(const std::set<int>& due, int stepsBetweenRewards);
    // The server has given them, also where the player's record doesn't say so yet.
    const std::set<int>& Claimed() const { return m_claimed; }

private:
    struct Claimant {
        bool IsShown() const;  // the ladder of its offer is the one that is shown
        StepUpCometRewardPip* Pip(int index) const;

        std::weak_ptr<PlayerData> player;
        std::string offerInstanceId;
        int rewardIndex;
        int cometsRequired;
    };
    bool IsBusy() const;
    void ClaimNext();
    static engine::Routine Settle(Claimant claimant, RewardItem reward, std::string trackedResponseId,
                                  ToldHoldings told);
    static void Show(const Claimant& claimant, const RewardItem& reward, const std::string& trackedResponseId);

    std::weak_ptr<PlayerData> m_player;
    std::string m_offerInstanceId;
    int m_stepsBetweenRewards = 1;
    std::deque<int> m_due;
    std::optional<int> m_rewardIndexToClaim;
    bool m_isSettling = false;  // the answer has come, and its reward is being shown
    std::set<int> m_claimed;
    engine::Ref<StepUpCometLadder> m_ladder;
};
