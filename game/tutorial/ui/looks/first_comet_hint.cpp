/*
 * The end of training makes the hint due, and ShouldRun then asks for home at rest and no pending
 * save. The time at rest counts from the begin of each run; once it is over, or the tag is gone,
 * the hint is no longer due.
 */
#include "game/tutorial/ui/looks/first_comet_hint.h"

#include "engine/content/content.h"
#include "engine/time/clock.h"
#include "game/core/services/tutorial_progress.h"
#include "game/frontend/home/home_screen.h"
#include "game/frontend/pages/messages.h"
#include "game/tutorial/ui/looks/button_highlight.h"

void FirstCometHint::Describe(engine::TypeBuilder<FirstCometHint>& type) {
    type.Class<Provider>("FirstCometHint");
}

void FirstCometHint::OnCreated() {
    Provider::OnCreated();
    m_listening.To(Messages::OnFTUE_Completed, this, &FirstCometHint::OnTrainingCompleted);
}

bool FirstCometHint::ShouldRun() const {
    return m_isDue && HomeScreen::IsAtRest() && !TutorialProgress::Get().IsSavePending();
}

void FirstCometHint::BeginPerformOperation() {
    m_atRestSince = engine::Clock::SinceStart();
}

void FirstCometHint::PerformOperation() {
    constexpr float c_begin = 2, c_end = 10;  // seconds at rest
    const float atRest = engine::Clock::SinceStart() - m_atRestSince;
    // The tag is first looked for after this wait: at 1.9 seconds nothing happens, at 2 the hand
    // may come.
    if (atRest < c_begin) return;
    if (atRest > c_end || !UITag::Find(c_tag)) {
        m_isDue = false;
        return;
    }
    // Later calls in the same run find the hand and leave it as it is.
    if (m_hand) return;
    m_hand = engine::Instantiate(
        *engine::Resources::Load<FTUE_ButtonHighlight>(FTUE_ButtonHighlightManager::c_tapTemplatePath));
    m_hand->Initialise(c_tag, false);
}

void FirstCometHint::TakeHandAway() {
    if (m_hand) m_hand->Cleanup();
    m_hand = nullptr;
}
