/*
 * Declares the pip that a ladder display makes from a template and uses again for other rungs.
 * Each drawing calls SetupForDisplay, Init and SetPrecedingMinors in that order; reveals,
 * regressions and claims then work on what these left. The progress bar and the rewards list are
 * used without a null check, while the tag, the currency source and the toast may be unset.
 */
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "game/audio/playback/audio_id.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/events/ui/list/event_toasts.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/text/tag.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/currency/animation_source.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"

// A rung that pays something, with the bar that leads up to it.
class BattleLadderPip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BattleLadderPip>& type);

    void SetupForDisplay(int index);
    // One with several rewards is hidden: it has room for one.
    void Init(float normalisedProgress, bool claimed, bool justReached, bool isNext,
              const std::vector<RewardItem>& rewards);
    void SetIsNext(bool isNext);
    // The rungs without a reward before it are marks on its bar.
    void SetPrecedingMinors(int count, bool minorsAffectPreferredWidth, bool hideFirstMinor);
    void SetToastFlipped(bool flipped);
    int PipIndex() const { return m_pipIndex; }  // the rung
    // Also filled for a pip that Init has hidden.
    const std::vector<RewardItem>& Rewards() const { return m_rewards; }

    // --- Animations. Nothing can be pressed while the bar moves.
    void RevealProgress(float normalisedProgress, bool showBarFill, std::function<void()> onFinished);
    void RegressProgress(bool showBarFill, std::function<void()> onFinished);
    void ShowRewardsClaimed(bool claimed, bool allowAnimation);
    void PlayAtRiskTweeners(bool atRisk);
    // Asks for the target, so a bar still on its way counts as having arrived.
    bool HasAnyProgress() const { return m_progressBar->CurrentTarget() > 0; }
    float BarFillDuration() const { return m_progressBar->TransitionTime(); }

    void OnRewardDisplayButtonClicked();
    void TriggerRemainingWinsToast();

    void OnUpdate() override;
    // A pip that goes away in mid-movement must not leave input blocked.
    void OnDisabled() override { m_inputBlock.reset(); }

private:
    void ShowAsBeforeTheClaim() const;
    void MoveBar(float target, bool showBarFill, std::function<void()> onFinished);

    engine::Ref<engine::SceneObject> m_claimedState, m_ladderRewardState;
    engine::Ref<engine::SceneObject> m_futureRewardStaticBackground, m_nextRewardStaticBackground;
    std::vector<engine::Ref<engine::SceneObject>> m_enableWhenNext;
    engine::Ref<SmoothFillBar> m_progressBar;
    UITweenGroup m_atRiskTweens;
    engine::Ref<UIRewardsList> m_rewardsList;
    engine::Ref<UITag> m_uiTag;
    engine::Ref<CurrencyAnimationSource> m_currencyAnimationSource;
    engine::Ref<EventsRewardLadderNotificationToast> m_rewardPipToast;
    // No marks are drawn unless both are set.
    engine::Ref<engine::SceneObject> m_minorPipParent, m_minorPipTemplate;
    std::vector<engine::Ref<engine::SceneObject>> m_minorPips;
    AudioID m_audioOnReached;

    // Stays -1 until SetupForDisplay has given it a rung.
    int m_pipIndex = -1;
    std::vector<RewardItem> m_rewards;
    bool m_gotInstantGacha = false;
    double m_playableRemainingTime = 0;  // seconds until it looks claimed
    // Holds a value only while a visible bar moves; dropping it gives input back.
    std::optional<InputBlock> m_inputBlock;
};
