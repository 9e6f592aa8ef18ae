#pragma once

#include <functional>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/events/ui/ladder/ladder_pip.h"
#include "game/meta/events/ui/ladder/ladder_view.h"

// The ladder across the screen: a pip for each rung that pays something. What the player hasn't seen yet is animated.
class BattleLadderDisplay : public BaseBattleLadderProgressDisplay {
public:
    static void Describe(engine::TypeBuilder<BattleLadderDisplay>& type);

    void RefreshUI() override;
    void AnimateAllPendingLadderProgress(const std::function<void()>& onFinished);  // called once, after the last
    void AnimateIndividualRewardClaimed(int ladderIdx);
    float AnimateRegressVisibleProgressToZero();  // how many seconds it takes
    float GetNormalisedProgressAlongMajorPip(std::size_t majorPipArrayIndex, int winCount) const;
    void SetExtraLivesBeingOffered(bool offered);

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void DrawPip(std::size_t place, int ladderIdx, int minorsBefore);
    void RegressFrom(std::size_t pip);
    void ShowCardsWon(const std::vector<RewardItem>& rewards) const;

    void OnRewardsClaimed(int ladderIdx, const std::vector<RewardItem>& rewards, bool force);
    void OnEntryFinalized(const std::string& /*eventId*/, int /*entryNumber*/) { SetExtraLivesBeingOffered(false); }
    void OnLivesOffered() { SetExtraLivesBeingOffered(true); }
    void OnLivesPurchased(int /*bought*/) { SetExtraLivesBeingOffered(false); }

    engine::Ref<engine::SceneObject> m_pipContainer;
    engine::Ref<BattleLadderPip> m_pipTemplateInScene;
    bool m_useFullLengthMinors = false;
    AudioID m_audioOnEmptied;

    std::vector<engine::Ref<BattleLadderPip>> m_pips;
    bool m_areExtraLivesCurrentlyBeingOffered = false;
    QM::Listening m_listening;
};
