/*
 * Shows a row of pips for the training battles and plays the change of the newest one. Two lists
 * of set names run parallel to the pips, and the last complete set in each gives an index;
 * OnEnabled draws the row from these two. A step comes in through ShowProgress or ShowCompletion,
 * which start a routine on the enabled widget and enter it among what is on for the step's set.
 * The routine completes the step when its animation is over.
 */
#include "game/tutorial/ui/looks/battle_progress_widget.h"

#include <algorithm>

#include "game/core/services/tutorial_progress.h"
#include "game/tutorial/model/data/tutorial_set.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/overlays/screen_fade.h"

namespace {

using enum ITweenable::Direction;

// Searches from the back, so an incomplete set before the last complete one makes no difference.
// If the third of four names is the last complete one, rend() - last is 3 and the result 2; if
// none is complete, last equals rend() and the result is -1.
int LastComplete(const std::vector<std::string>& setNames) {
    const auto isComplete = [](const std::string& set) { return TutorialProgress::Get().IsSetComplete(set); };
    const auto last = std::ranges::find_if(setNames.rbegin(), setNames.rend(), isComplete);
    return static_cast<int>(setNames.rend() - last) - 1;
}

}  // namespace

void FTUE_BattleProgressWidget::Describe(engine::TypeBuilder<FTUE_BattleProgressWidget>& type) {
    type.Class<engine::Component>("FTUE_BattleProgressWidget");
    ENGINE_FIELDS(m_widgetRoot, m_progressStateTween, m_backgroundBlocker, m_progressElements, m_progressPipImages,
                  m_completedPipSprite, m_incompletePipSprite, m_delayBeforeAnimation, m_tutorialBattleSetNames,
                  m_setsWhereBattleCompletionIsAcknowledged);
}

int FTUE_BattleProgressWidget::GetIndexOfLastTutorialBattle() const {
    return LastComplete(m_tutorialBattleSetNames);
}
int FTUE_BattleProgressWidget::GetIndexOfLastAcknowledgedTutorialBattle() const {
    return LastComplete(m_setsWhereBattleCompletionIsAcknowledged);
}

void FTUE_BattleProgressWidget::OnCreated() {
    sceneObject().SetActive(false);  // its owner activates it
}
void FTUE_BattleProgressWidget::OnEnabled() {
    s_activeInstance = this;
    m_backgroundBlocker->SetActive(false);
    // Skipped, not played, so that a widget that was disabled halfway through Acknowledge starts
    // again from the resting state.
    m_progressStateTween->Skip(Reverse);
    const bool isOver = TutorialProgress::Get().IsLastSetComplete();
    m_widgetRoot->Skip(isOver ? Reverse : Forward);
    if (isOver) return;
    m_listening.To(Messages::OnTutorialSetComplete, this, &FTUE_BattleProgressWidget::OnSetComplete);
    const int won = GetIndexOfLastTutorialBattle();
    const int told = GetIndexOfLastAcknowledgedTutorialBattle();
    // The images are indexed along with the elements, so m_progressPipImages must be at least as
    // long as m_progressElements. With won = 1 and told = 0, elements 0 and 1 count as won but
    // only pip 0 gets the completed sprite; pip 1 is left for Acknowledge to change.
    for (int pip = 0; pip < std::ssize(m_progressElements); ++pip) {
        m_progressElements[pip]->PlayOrSkip(pip <= won, true);
        m_progressPipImages[pip]->SetSprite(pip <= told ? m_completedPipSprite : m_incompletePipSprite);
    }
}

void FTUE_BattleProgressWidget::OnSetComplete(const TutorialSet* /*set*/) {
    if (TutorialProgress::Get().IsLastSetComplete()) m_widgetRoot->Play(Reverse);
}

FTUE_BattleProgressWidget* FTUE_BattleProgressWidget::InSight() {
    // Disabling the widget doesn't clear s_activeInstance, so the look at the hierarchy is what
    // rules out a hidden one.
    return s_activeInstance && s_activeInstance->sceneObject().IsActiveInHierarchy() ? s_activeInstance.Get() : nullptr;
}
void FTUE_BattleProgressWidget::ShowProgress(TutorialStep& step) {
    FTUE_BattleProgressWidget* const widget = InSight();
    // Acknowledge uses this index for its arrays, so -1 has to be turned away here.
    if (!widget || widget->GetIndexOfLastTutorialBattle() < 0) return step.MarkStepCompleteIfDefault();
    step.ContainingSet().WhatIsOn().Add("battle progress", widget->StartRoutine(widget->Acknowledge(step)));
}
void FTUE_BattleProgressWidget::ShowCompletion(TutorialStep& step) {
    FTUE_BattleProgressWidget* const widget = InSight();
    if (!widget) return step.MarkStepCompleteIfDefault();
    step.ContainingSet().WhatIsOn().Add("battle progress", widget->StartRoutine(widget->Leave(step)));
}

engine::Routine FTUE_BattleProgressWidget::Acknowledge(TutorialStep& step) {
    // Read once at the start: a set that completes during the animation doesn't change which pip
    // is being played.
    const auto battle = static_cast<std::size_t>(GetIndexOfLastTutorialBattle());
    Tweener& element = *m_progressElements[battle];
    const auto hasStopped = [&element] { return !element.IsTweening(); };
    const auto hasChanged = [this] { return !m_progressStateTween->IsTweening(); };
    m_backgroundBlocker->SetActive(true);
    // Waits out a faded screen, behind which the animation would go unseen.
    co_await engine::Until([] { return !ScreenFade::Instance()->IsFadedOut(); });
    co_await engine::Seconds{m_delayBeforeAnimation};
    m_progressStateTween->Play(Forward);
    co_await engine::Until(hasChanged);
    // The element plays back, gets its new sprite while it is at rest, and plays forward again.
    // Each wait keeps the next part from cutting into the one before.
    element.Play(Reverse);
    co_await engine::Until(hasStopped);
    m_progressPipImages[battle]->SetSprite(m_completedPipSprite);
    element.Play(Forward);
    co_await engine::Until(hasStopped);
    // The blocker goes before the closing tween, but the step completes only after it.
    m_backgroundBlocker->SetActive(false);
    m_progressStateTween->Play(Reverse);
    co_await engine::Until(hasChanged);
    step.MarkStepCompleteIfDefault();
}
engine::Routine FTUE_BattleProgressWidget::Leave(TutorialStep& step) {
    m_widgetRoot->Play(Reverse);
    co_await engine::Until([this] { return !m_widgetRoot->IsTweening(); });
    step.MarkStepCompleteIfDefault();
}
