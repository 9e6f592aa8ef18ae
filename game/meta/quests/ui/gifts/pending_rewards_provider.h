#pragma once

#include <deque>
#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/player/model/data_owner.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/rewards/pending_rewards.h"

// Hands over what customer service has left for a player, once a run, as soon as home is at rest and the server knows
// that all lessons are learnt. It is told there, too, and the comets among it open one at a time, each when the player
// is back.
class PendingRewardsProvider : public QM::Provider<PendingRewardsProvider> {
public:
    static void Describe(engine::TypeBuilder<PendingRewardsProvider>& type);
    static constexpr const char* c_rewardEntryType = "CSCustomReward";

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override {}
    void OnCreated() override;

private:
    struct Texts {
        std::string messages, rewards;
    };

    void RequestRewards();
    void OnCSCustomRewardRequestComplete(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void Take(const ConsumedRewards::ConsumeResult& gift, Texts& texts);
    void QueueComet(const RewardItem& reward);
    void Tell(Texts texts);
    static std::string Describe(const RewardItem& reward);
    void OnReloadGame() {  // what they held is in the inventory
        m_toTell.reset();
        m_pendingGachaPayloads.clear();
    }

    DataOwner m_asked;
    std::optional<Texts> m_toTell;  // the player had left home before the answer came
    std::deque<CometScreenPayload> m_pendingGachaPayloads;
    QM::Listening m_listening;
};
