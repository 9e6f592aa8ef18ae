#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/core/messages/listening.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/quests/ui/page/quest_comet_panel.h"
#include "game/meta/quests/ui/progress/goal_panel_base.h"
#include "game/ui/tweens/kinds/placement.h"
#include "game/widgets/currency/animation_source.h"

// One quest of the page: what to do and what it brings. A complete one is claimed here, and makes room for the next; an
// unfinished one can be exchanged or, on the journey, explains itself.
class DailyQuestPanel : public GoalPanelBase {
public:
    static void Describe(engine::TypeBuilder<DailyQuestPanel>& type);

    void Initialise(engine::Ref<QuestCometPanel> cometPanel) { m_cometPanel = cometPanel; }
    void RefreshContent(const Quest& quest, bool playAnimations);
    void SetButtonStates() const;
    const Quest& CurrentQuest() const { return m_quest; }
    bool IsShowingClaim() const { return m_isShowingClaim; }  // the next quest isn't there yet

    void RequestClaimButtonPressed();
    bool RequestClaim(bool claimAllRewards, int specficRewardBeingClaimed) override;  // false also when it is refused
    void RerollButtonPressed();
    void AnimEventRerollReveal();
    void RequestMoreInfoPopup() const;
    void OnPanelDisabled();  // whoever looked at it has gone

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { OnPanelDisabled(); }

private:
    bool IsSpecial() const;
    void ShowLook(bool special, bool plain) const;
    void ShowTexts() const;
    void ShowRewards();
    void SetAnimatorState() const;
    void TakeInfoOfJourney();

    void OnClaimRequestComplete(bool success);
    void SetupSpewAnimations();
    void StopSpewAnimations() const;
    engine::Routine ClaimComplete();
    bool TakeQuestOfSlot();  // the provider's present one; false: the slot is empty
    void OnCurrencySpewAnimationComplete(CurrencyType currencyType);
    void OnSuccessfulReroll();

    engine::Ref<UIRewardsList> m_rewardsList;
    engine::Ref<engine::SceneObject> m_rerollButton, m_infoButton, m_questClaimButton;
    std::vector<engine::Ref<engine::SceneObject>> m_specialOverlayGradients, m_defaultOverlayGradients;
    engine::Ref<UIText> m_titleInProgressLabel, m_descriptionInProgressLabel;
    engine::Ref<UIText> m_titleClaimableLabel, m_descriptionClaimableLabel;
    engine::Ref<UIText> m_progressText;
    engine::Ref<TweenRectAnchors> m_progressBarTweener;
    std::vector<engine::Ref<CurrencyAnimationSource>> m_rewardCurrencyAnimationSources;
    engine::Ref<engine::Animator> m_animator;
    float m_refreshOnClaimDelay = 2.5f;       // seconds from a claim's answer to its animation
    float m_refreshToClaimStateDelay = 3.0f;  // and from there to the next quest

    std::string m_infoPopupTitleLabel, m_infoPopupDescriptionLabel, m_infoPopupDeeplinkingId;
    std::string m_infoDeeplinkingTitle, m_infoDeeplinkingDescription, m_infoDeeplinkingLocation,
        m_infoDeeplinkingIconId;
    std::string m_infoButtonTagId;
    engine::Ref<QuestCometPanel> m_cometPanel;
    bool m_playAnimsOnEnable = true;
    engine::RoutineHandle m_claimRoutine;
    bool m_isShowingClaim = false;
    bool m_leftScreenBeforeClaimServerResponse = false;
    QM::Listening m_listening;
};
