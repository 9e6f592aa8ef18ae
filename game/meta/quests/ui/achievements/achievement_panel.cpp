/*
 * Shows one achievement with its progress, state and reward, and lets the player claim it.
 * SetIndices has to come before a claim or a claimed quest, as both use the indices, and SetLocked
 * before PopulateData, which leaves the state of a locked panel alone. A claim goes from
 * RequestClaimDefaultReward through RequestClaim to AchievementClaimProvider, and its answer
 * populates the panel again.
 */
#include "game/meta/quests/ui/achievements/achievement_panel.h"

#include "game/core/text/text.h"
#include "game/meta/quests/model/achievements/achievement_claims.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/ui/achievements/achievement_assets.h"
#include "game/meta/quests/ui/progress/goal_bar.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/parts.h"

void AchievementPanel::StateEnableMapping::Describe(engine::TypeBuilder<StateEnableMapping>& type) {
    type.Record("AchievementPanel.StateEnableMapping");
    ENGINE_FIELDS(targetObject, panelState, enableWhenInState);
}

void AchievementPanel::Describe(engine::TypeBuilder<AchievementPanel>& type) {
    type.Class<GoalPanelBase>("AchievementPanel");
    ENGINE_FIELDS(m_glowObject, m_rewardsList, m_titleText, m_achievementNameText, m_completeColor, m_claimedColor,
                  m_colorizedGraphics, m_claimButton, m_iconImage, m_currencySpewAnimationSource, m_questClaimButton,
                  m_claimButtonTween, m_progressText, m_progressBarTweener, m_objectStateMappings);
    type.Operation("RequestClaimDefaultReward", &AchievementPanel::RequestClaimDefaultReward);
}

void AchievementPanel::OnEnabled() {
    m_listening.To(Messages::OnCurrencySpewAnimationComplete, this, &AchievementPanel::OnCurrencySpewAnimationComplete);
}

// --- What it shows

void AchievementPanel::SetIndices(int tierIndex, int achievementIndex) {
    m_tierIndex = tierIndex;
    m_achievementIndex = achievementIndex;
}

void AchievementPanel::SetLocked(bool isLocked) {
    m_locked = isLocked;
    if (m_claimButton) m_claimButton->SetInteractable(!isLocked);
    // Unlocking doesn't change the state shown; that waits for the next PopulateData.
    if (isLocked) SetPanelState(ProgressState::Locked);
}

void AchievementPanel::PopulateData(const Quest& quest) {
    // OnClaimRequestComplete passes m_quest itself, so the parameter may be this very member; the
    // copy is finished before the member is overwritten.
    m_quest = Quest(quest);
    m_waitingServerResponse = false;
    if (quest.claimed) {
        MarkClaimed();
    } else {
        // A locked panel skips progress, state and button, but still gets its rewards, texts and
        // picture.
        if (!m_locked) {
            SetupProgress(ShownScore(m_quest.currentScore, m_quest.targetScore), m_quest.targetScore);
            SetPanelState(m_quest.IsComplete() ? ProgressState::Claimable : ProgressState::InProgress);
            SetClaimButtonAlive(true);
        }
        SetupRewards(m_quest);
    }
    WriteLabel(m_titleText, m_quest.LocalizedDescription());
    WriteLabel(m_achievementNameText, m_quest.LocalizedTitle());
    if (m_iconImage) m_iconImage->SetSprite(AchievementAssets::GetAchievementSpriteById(m_quest.questId));
}

void AchievementPanel::SetupProgress(int currentScore, int targetScore) const {
    WriteLabel(m_progressText, QM::Format("{0}/{1}", currentScore, targetScore));
    if (!m_progressBarTweener) return;
    m_progressBarTweener->EndTopRight = {GoalFraction(currentScore, targetScore), 1};
    // Comes after the new end is set, so that the bar skips to that one.
    m_progressBarTweener->Skip(ITweenable::Direction::Forward);
}

void AchievementPanel::SetPanelState(ProgressState newState) {
    const bool isReached = newState == ProgressState::Claimable || newState == ProgressState::Claimed;
    ShowPart(m_glowObject, isReached);
    // With enableWhenInState false the part shows in all states but the given one: for Locked, it
    // is hidden while locked and shown otherwise.
    for (const StateEnableMapping& mapping : m_objectStateMappings)
        ShowPart(mapping.targetObject, (newState == mapping.panelState) == mapping.enableWhenInState);
    m_currentState = newState;
    sceneObject().SetActive(true);
    // Other states keep the colours that the graphics have at that moment.
    if (!isReached) return;
    const engine::Color& color = newState == ProgressState::Claimed ? m_claimedColor : m_completeColor;
    for (const auto& graphic : m_colorizedGraphics) {
        // Each graphic keeps its own alpha, so the state changes only the hue of faded ones.
        if (graphic) graphic->SetColor({color.r, color.g, color.b, graphic->GetColor().a});
    }
}

void AchievementPanel::SetupRewards(const Quest& quest) const {
    // Shows a single reward, the first of the first option that has any: {}, {A, B}, {C} shows A.
    for (const auto& option : quest.rewardOptions) {
        if (!option.empty()) return m_rewardsList->ShowGenericRewards({option.front()});
    }
    // Clears what an earlier quest may have left in the list.
    m_rewardsList->ShowGenericRewards({});
}

void AchievementPanel::MarkClaimed() {
    // If the provider doesn't accept the mark, the panel keeps its former state.
    if (AchievementsProvider::Instance()->MarkAchievementAsClaimed(m_tierIndex, m_achievementIndex))
        SetPanelState(ProgressState::Claimed);
}

// --- Claiming it

void AchievementPanel::RequestClaimDefaultReward() {
    // The button stays dead until PopulateData finds the quest unclaimed and the panel unlocked.
    if (RequestClaim(true, -1)) SetClaimButtonAlive(false);
}

void AchievementPanel::SetClaimButtonAlive(bool alive) const {
    if (m_questClaimButton) m_questClaimButton->SetInteractable(alive);
    if (m_claimButtonTween) m_claimButtonTween->SetEnabled(alive);
}

bool AchievementPanel::RequestClaim(bool claimAllRewards, int specficRewardBeingClaimed) {
    if (!GoalPanelBase::RequestClaim(claimAllRewards, specficRewardBeingClaimed)) return false;
    // A claim under way counts as requested, so a second press starts no other one.
    if (m_waitingServerResponse) return true;
    // Looks at the first option alone, unlike SetupRewards: if that is empty, no currency flies
    // even though a later option has a reward.
    if (m_currencySpewAnimationSource && !m_quest.rewardOptions.empty() && !m_quest.rewardOptions.front().empty()) {
        m_currencySpewAnimationSource->SetCurrencyType(m_quest.rewardOptions.front().front().CurrencyType());
        ShowPart(m_currencySpewAnimationSource, true);
    }
    m_waitingServerResponse = AchievementClaimProvider::Instance()->StartClaim(
        m_tierIndex, m_achievementIndex, WhileAlive(this, &AchievementPanel::OnClaimRequestComplete));
    // No answer will come for a claim that didn't start, so the animation is stopped here.
    if (!m_waitingServerResponse) ShowPart(m_currencySpewAnimationSource, false);
    return m_waitingServerResponse;
}

// After a good claim this panel shows the claimed achievement already, since all were announced anew.
void AchievementPanel::OnClaimRequestComplete(bool success) {
    if (!success) ShowPart(m_currencySpewAnimationSource, false);
    // Ends the waiting; after a failure it also makes the button usable again, so the player can
    // retry.
    PopulateData(m_quest);
}

void AchievementPanel::OnCurrencySpewAnimationComplete(CurrencyType /*currencyType*/) const {
    // The currency isn't compared, so another animation's end gets here too. Until the quest is
    // claimed the part stays shown, even if the animation ends before the answer.
    if (m_quest.claimed) ShowPart(m_currencySpewAnimationSource, false);
}
