/*
 * Declares the panel for an achievement, which an AchievementsTierPanel fills in a set order:
 * first the indices, then the lock, then the quest's data if the chapter is active in the
 * hierarchy. A claim starts at one of the request methods, and a private handler takes its success
 * flag. Scene objects can be tied to a ProgressState through a list of mappings.
 */
#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/quests/ui/progress/goal_panel_base.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/tweens/kinds/placement.h"
#include "game/widgets/currency/animation_source.h"

// One achievement of a chapter: how far it is, what it brings, and the button that claims it.
class AchievementPanel : public GoalPanelBase {
public:
    static void Describe(engine::TypeBuilder<AchievementPanel>& type);

    // Shown while the panel is in that state, or in any other.
    struct StateEnableMapping {
        static void Describe(engine::TypeBuilder<StateEnableMapping>& type);

        engine::Ref<engine::SceneObject> targetObject;
        ProgressState panelState = ProgressState::Locked;
        bool enableWhenInState = true;
    };

    void PopulateData(const Quest& quest);
    void SetIndices(int tierIndex, int achievementIndex);
    void SetLocked(bool isLocked);
    // Const only means that the panel's own members stay as they are; what is on screen can still
    // change through the references they hold.
    void SetupProgress(int currentScore, int targetScore) const;
    void SetPanelState(ProgressState newState);
    void SetupRewards(const Quest& quest) const;
    void MarkClaimed();

    void RequestClaimDefaultReward();
    bool RequestClaim(bool claimAllRewards, int specficRewardBeingClaimed) override;  // false also when it is refused

    void OnEnabled() override;
    // Ends what m_listening holds, so a disabled panel no longer reacts to messages through it.
    void OnDisabled() override { m_listening.Stop(); }

private:
    void SetClaimButtonAlive(bool alive) const;
    void OnClaimRequestComplete(bool success);
    void OnCurrencySpewAnimationComplete(CurrencyType currencyType) const;

    engine::Ref<engine::SceneObject> m_glowObject;
    engine::Ref<UIRewardsList> m_rewardsList;
    engine::Ref<UIText> m_titleText, m_achievementNameText;
    engine::Color m_completeColor, m_claimedColor;
    std::vector<engine::Ref<engine::Graphic>> m_colorizedGraphics;
    engine::Ref<UIButton_Cor> m_claimButton;
    engine::Ref<engine::Image> m_iconImage;
    engine::Ref<CurrencyAnimationSource> m_currencySpewAnimationSource;
    engine::Ref<UIButton_Cor> m_questClaimButton;  // may be the same one
    engine::Ref<Tweener> m_claimButtonTween;
    engine::Ref<UIText> m_progressText;
    engine::Ref<TweenRectAnchors> m_progressBarTweener;
    std::vector<StateEnableMapping> m_objectStateMappings;

    // Both stay at -1 until SetIndices runs. The tier panel passes places counted from 0, so the
    // second achievement of the first chapter gets 0 and 1.
    int m_tierIndex = -1;
    int m_achievementIndex = -1;
    QM::Listening m_listening;
};
