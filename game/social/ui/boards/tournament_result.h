#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/shown/motion/clip_player.h"
#include "game/core/components/cached_component.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/player/model/rewards/pending_rewards.h"
#include "game/social/model/boards/leaderboard_data.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener_group.h"

// The player's place in a tournament that is over. Whoever goes on gets the prize.
class TournamentEndedDisplay : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<TournamentEndedDisplay>& type);

    void Show(LeaderboardEntryPtr localEntryData, const LeaderboardTournamentRecord& tournamentRecord,
              std::vector<std::vector<RewardItem>> tournamentRewardsByPosition);
    // From the tap until it has closed: nobody else may show or hide it.
    bool IsBusy() const { return m_isBusy; }
    std::function<void()> OnClosed;

    // --- For its button and its clip
    void OnContinueClicked();
    void PlayPositionRevealAudio();

    void OnDisabled() override;

private:
    class Prize;

    engine::Routine ShowPrize();
    const std::vector<RewardItem>* RewardsOfPlace() const;

    engine::Ref<engine::ClipPlayer> m_animation;
    engine::Ref<TweenerGroup> m_tweenerGroup;
    std::vector<engine::Ref<engine::SceneObject>> m_groupsByPosition;  // the fourth is for all other places
    std::vector<std::string> m_positionSounds;                         // the last is for all other places
    engine::Ref<UIRewardsList> m_rewardsList;
    engine::Ref<UIText> m_fourthOrLaterLabel;

    LeaderboardEntryPtr m_localEntryData;
    std::int64_t m_tournamentEnd = 0;  // says which one it is
    std::vector<std::vector<RewardItem>> m_rewardsByPosition;
    int m_soundIndex = -1;
    std::shared_ptr<Prize> m_prize;
    int m_claims = 0;  // an answer that is late may belong to an earlier one
    bool m_isBusy = false;
};
