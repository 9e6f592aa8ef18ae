#include "game/meta/quests/ui/page/daily_quest_panel.h"

#include <algorithm>
#include <string_view>

#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/quests/ui/page/reroll_payment_dialog.h"
#include "game/meta/quests/ui/progress/goal_bar.h"
#include "game/platform/deep_links.h"
#include "game/platform/model/deeplink_tooltip_assets.h"
#include "game/ui/text/tag.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

void DailyQuestPanel::Describe(engine::TypeBuilder<DailyQuestPanel>& type) {
    type.Class<GoalPanelBase>("DailyQuestPanel");
    ENGINE_FIELDS(m_rewardsList, m_rerollButton, m_infoButton, m_questClaimButton, m_specialOverlayGradients,
                  m_defaultOverlayGradients, m_titleInProgressLabel, m_descriptionInProgressLabel,
                  m_titleClaimableLabel, m_descriptionClaimableLabel);
    ENGINE_FIELDS(m_progressText, m_progressBarTweener, m_rewardCurrencyAnimationSources, m_animator,
                  m_refreshOnClaimDelay, m_refreshToClaimStateDelay);
    type.Operation("RequestClaimButtonPressed", &DailyQuestPanel::RequestClaimButtonPressed);
    type.Operation("RerollButtonPressed", &DailyQuestPanel::RerollButtonPressed);
    type.Operation("RequestMoreInfoPopup", &DailyQuestPanel::RequestMoreInfoPopup);
    type.Operation("AnimEventRerollReveal", &DailyQuestPanel::AnimEventRerollReveal);
}

void DailyQuestPanel::OnCreated() {
    m_listening.To(Messages::OnCurrencySpewAnimationComplete, this, &DailyQuestPanel::OnCurrencySpewAnimationComplete);
}

void DailyQuestPanel::OnEnabled() {
    if (m_playAnimsOnEnable) SetAnimatorState();
}

// --- Showing a quest

void DailyQuestPanel::RefreshContent(const Quest& quest, bool playAnimations) {
    if (m_waitingServerResponse && quest.type == m_quest.type && quest.IsOngoing()) return;
    m_quest = Quest(quest);
    m_currentState = quest.claimed        ? ProgressState::Claimed
                     : quest.IsComplete() ? ProgressState::Claimable
                                          : ProgressState::InProgress;
    if (m_currentState == ProgressState::Claimed) {
        QuestsProvider::Instance()->MarkQuestAsClaimed(m_quest.questId, m_quest.slot);
        ShowLook(false, false);
        ShowPart(m_questClaimButton, false);
    } else {
        ShowTexts();
        ShowPart(m_questClaimButton, m_currentState == ProgressState::Claimable);
        ShowLook(IsSpecial(), !IsSpecial());
        if (m_currentState == ProgressState::InProgress)
            ShowGoalProgress(m_quest, m_progressText, m_progressBarTweener);
        ShowRewards();
    }
    if (m_quest.IsJourney()) TakeInfoOfJourney();
    m_playAnimsOnEnable = playAnimations;
    if (playAnimations) SetAnimatorState();
    SetButtonStates();
}

bool DailyQuestPanel::IsSpecial() const {
    return m_quest.difficulty == "hard" || m_quest.IsJourney();
}

void DailyQuestPanel::ShowLook(bool special, bool plain) const {
    for (const auto& part : m_specialOverlayGradients) ShowPart(part, special);
    for (const auto& part : m_defaultOverlayGradients) ShowPart(part, plain);
}

void DailyQuestPanel::ShowTexts() const {
    const bool isClaimable = m_currentState == ProgressState::Claimable;
    WriteLabel(isClaimable ? m_titleClaimableLabel : m_titleInProgressLabel, m_quest.LocalizedTitle());
    WriteLabel(isClaimable ? m_descriptionClaimableLabel : m_descriptionInProgressLabel,
               m_quest.LocalizedDescription());
}

void DailyQuestPanel::ShowRewards() {
    std::vector<RewardItem> rewards = m_quest.AllRewards();
    const std::size_t flying = std::min(rewards.size(), m_rewardCurrencyAnimationSources.size());
    for (std::size_t i = 0; m_currentState == ProgressState::Claimable && i < flying; ++i)
        m_rewardCurrencyAnimationSources[i]->SetCurrencyType(rewards[i].CurrencyType());
    m_rewardsList->ShowGenericRewards(std::move(rewards));
}

void DailyQuestPanel::SetAnimatorState() const {
    for (const char* name : {"Claim", "ReRoll", "InProgress_Idle", "Claimable_Idle", "Claimed_Idle"})
        m_animator->SetBool(name, false);
    if (m_currentState == ProgressState::InProgress) m_animator->SetBool("InProgress_Idle", true);
    if (m_currentState == ProgressState::Claimable) m_animator->SetBool("Claimable_Idle", true);
    if (m_currentState == ProgressState::Claimed) m_animator->SetBool("Claimed_Idle", true);
}

void DailyQuestPanel::SetButtonStates() const {
    const bool isInProgress = m_currentState == ProgressState::InProgress;
    const bool isUnclaimed = isInProgress || m_currentState == ProgressState::Claimable;
    ShowPart(m_rerollButton, isInProgress);
    ShowPart(m_infoButton, isUnclaimed && !m_rerollButton);
}

// --- Claiming it

void DailyQuestPanel::RequestClaimButtonPressed() {
    if (RequestClaim(true, -1)) ShowPart(m_questClaimButton, false);
}

bool DailyQuestPanel::RequestClaim(bool claimAllRewards, int specficRewardBeingClaimed) {
    if (!GoalPanelBase::RequestClaim(claimAllRewards, specficRewardBeingClaimed)) return false;
    m_leftScreenBeforeClaimServerResponse = false;
    if (m_waitingServerResponse) return true;
    const bool isFirstTimeQuest = m_quest.type == Quest::c_fixedFtueQuestType;
    m_waitingServerResponse = QuestClaimProvider::Instance()->StartClaim(
        m_quest.questId, m_quest.slot, specficRewardBeingClaimed, claimAllRewards, isFirstTimeQuest,
        WhileAlive(this, &DailyQuestPanel::OnClaimRequestComplete));
    if (m_waitingServerResponse) Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "QuestClaimed");
    return m_waitingServerResponse;
}

void DailyQuestPanel::OnClaimRequestComplete(bool success) {
    m_waitingServerResponse = false;
    if (!success) {
        QuestsProvider::Instance()->ForceRequestDailyQuests();  // it may have been claimed all the same
        return RefreshContent(Quest(m_quest), false);
    }
    m_quest = QuestsProvider::Instance()->GetQuest(m_quest.questId, m_quest.slot);
    if (!m_leftScreenBeforeClaimServerResponse && sceneObject().IsActiveInHierarchy()) {
        SetupSpewAnimations();
        m_isShowingClaim = true;
        m_claimRoutine = StartRoutine(ClaimComplete());
        return;
    }
    RefreshContent(Quest(m_quest), true);  // nobody looks: the new state stands there at once
    if (m_cometPanel) m_cometPanel->RefreshProgressOnClaim();
    m_leftScreenBeforeClaimServerResponse = false;
}

void DailyQuestPanel::SetupSpewAnimations() {
    const auto& shown = m_rewardsList->InstantiatedRewards();
    for (std::size_t i = 0; i < std::min(shown.size(), m_rewardCurrencyAnimationSources.size()); ++i) {
        if (!shown[i]) continue;
        engine::SceneObject& source = m_rewardCurrencyAnimationSources[i]->sceneObject();
        source.transform().SetPosition(shown[i]->transform().Position());
        source.SetActive(true);
    }
}

void DailyQuestPanel::StopSpewAnimations() const {
    for (const auto& source : m_rewardCurrencyAnimationSources) ShowPart(source, false);
}

bool DailyQuestPanel::TakeQuestOfSlot() {
    const std::vector<Quest>& quests = QuestsProvider::Instance()->CurrentQuests();
    const auto found = std::ranges::find(quests, m_quest.slot, &Quest::slot);
    if (found == quests.end()) return false;
    m_quest = *found;
    return true;
}

engine::Routine DailyQuestPanel::ClaimComplete() {
    const bool hasQuest = TakeQuestOfSlot();
    co_await engine::Seconds{m_refreshOnClaimDelay};
    if (hasQuest) {
        ShowPart(m_infoButton, false);
        ShowPart(m_rerollButton, false);
        m_animator->SetBool("Claim", true);
        co_await engine::Seconds{m_refreshToClaimStateDelay};
        RefreshContent(Quest(m_quest), true);
    }
    StopSpewAnimations();
    m_isShowingClaim = false;
}

void DailyQuestPanel::OnCurrencySpewAnimationComplete(CurrencyType currencyType) {
    if (currencyType == CurrencyType::questPoints && m_cometPanel) m_cometPanel->RefreshProgressOnClaim();
}

void DailyQuestPanel::OnPanelDisabled() {
    if (m_waitingServerResponse) {
        m_leftScreenBeforeClaimServerResponse = true;
        return;
    }
    if (!std::exchange(m_isShowingClaim, false)) return;
    StopRoutine(m_claimRoutine);
    RefreshContent(Quest(m_quest), true);
    if (m_cometPanel) m_cometPanel->RefreshProgressOnClaim();
    if (MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find())
        timelines->CompleteTimeline(ConveyTimelineOf(CurrencyType::questPoints), true);
    StopSpewAnimations();
}

// --- Another quest

void DailyQuestPanel::RerollButtonPressed() {
    if (m_waitingServerResponse || m_currentState != ProgressState::InProgress) return;
    DialogDefinition_DailyQuestRerollPayment(m_quest, WhileAlive(this, &DailyQuestPanel::OnSuccessfulReroll))
        .EnqueueNow();
}

void DailyQuestPanel::OnSuccessfulReroll() {
    if (TakeQuestOfSlot()) m_animator->SetBool("ReRoll", true);
    Messaging::Dispatch(Messages::OnQuestProgressWidgetRefresh);
}

void DailyQuestPanel::AnimEventRerollReveal() {
    RefreshContent(Quest(m_quest), false);
    m_animator->SetBool("ReRoll", false);
    m_animator->SetTrigger("ReRollReveal");
}

// --- What it explains

void DailyQuestPanel::TakeInfoOfJourney() {
    m_infoPopupTitleLabel = m_quest.infoNameLocId;
    m_infoPopupDescriptionLabel = m_quest.infoDescriptionLocId;
    m_infoPopupDeeplinkingId = m_quest.infoDeeplinkId;
    m_infoDeeplinkingTitle = m_quest.infoDeeplinkTitle;
    m_infoDeeplinkingDescription = m_quest.infoDeeplinkDescription;
    m_infoDeeplinkingLocation = m_quest.infoDeeplinkLocation;
    m_infoDeeplinkingIconId = m_quest.infoDeeplinkIconId;
    UITag* const tag = m_infoButton ? m_infoButton->GetComponent<UITag>() : nullptr;
    if (!tag) return;
    m_infoButtonTagId = m_quest.infoNameLocId + m_quest.infoDeeplinkLocation;
    tag->SetTagName(m_infoButtonTagId);
}

void DailyQuestPanel::RequestMoreInfoPopup() const {
    if (!CorvaneTooltip::Instance()) return;
    const UITag* const button = m_infoButtonTagId.empty() ? nullptr : UITag::Find(m_infoButtonTagId);
    const auto follow = [id = m_infoPopupDeeplinkingId, title = m_infoDeeplinkingTitle,
                         description = m_infoDeeplinkingDescription, location = m_infoDeeplinkingLocation,
                         icon = m_infoDeeplinkingIconId] {
        DeepLinks::Get().JumpToDeepLinkWithID(id, title, description, location, icon);
    };
    CorvaneTooltip::Instance()->ShowExtendedMode(
        m_infoPopupTitleLabel, m_infoPopupDescriptionLabel,
        DeeplinkTooltipAssets::GetTooltipSpriteById(m_infoDeeplinkingIconId),
        button ? engine::RectTransform::Of(button->sceneObject()) : nullptr,
        m_infoPopupDeeplinkingId.empty() ? "" : "STR_QUESTS_JOURNEY_QUESTS_INFO_GO_TO", follow);
}
