/*
 * Brings a panel in and out, at once or by playing its tweens, and tells listeners about it.
 * Showing and hiding go through Begin, whose number marks the transition; tween callbacks and the
 * watching routine carry that number and do nothing once a newer transition has begun. PlayTweens
 * starts the tweens, CountFinished ticks each off once, whether its callback or WatchTweens
 * reports it, and the last one ends the transition.
 */
#include "game/ui/panels/panel.h"

#include "engine/base/guard.h"
#include "engine/objects/scene_object.h"
#include "engine/time/routine.h"

void UIPanel::Describe(engine::TypeBuilder<UIPanel>& type) {
    type.Class<QM::CachedComponent>("UIPanel");
    ENGINE_FIELDS(m_panelId, m_tweeners);
    type.Operation("TweenPanelIn", &UIPanel::TweenPanelIn);
    type.Operation("TweenPanelOut", &UIPanel::TweenPanelOut);
}

void UIPanel::OnCreated() {
    // A panel placed active in its scene counts as shown, though no message says so.
    // m_hasToldShown stays false.
    if (m_panelState == PanelState::Hidden && sceneObject().IsActiveInHierarchy()) m_panelState = PanelState::Shown;
}

void UIPanel::OnDestroyed() {
    // A panel destroyed while shown still tells listeners that it has gone.
    if (m_hasToldShown) TellGone();
}

void UIPanel::TellShown() {
    // Set before the message goes out: a listener that hides the panel at once then finds it true,
    // and the matching message that it has gone is sent.
    m_hasToldShown = true;
    Messaging::Dispatch(Messages::OnFEPanelShown, m_panelId);
}

void UIPanel::TellGone() {
    m_hasToldShown = false;
    Messaging::Dispatch(Messages::OnPanelTransitionOutFinish, m_panelId);
}

int UIPanel::Begin(PanelState state) {
    m_panelState = state;
    // The new number makes every report from an earlier transition stale.
    return ++m_transition;
}

// --- At once

void UIPanel::ShowAndSkip() {
    Begin(PanelState::Shown);
    sceneObject().SetActive(true);
    Skip(Tweener::Direction::Forward);
    TellShown();
}

void UIPanel::HideAndReset(bool doBroadcast) {
    // Begins first, so a tween that reports its end while being reset below carries an old number
    // and is ignored.
    Begin(PanelState::Hidden);
    sceneObject().SetActive(false);
    for (const engine::Ref<Tweener>& tween : m_tweeners) {
        if (tween) tween->Reset();
    }
    if (m_hasToldShown) TellGone();
    if (doBroadcast) Messaging::Dispatch(Messages::OnFEPanelClosed, m_panelId);
}

void UIPanel::Skip(Tweener::Direction dir) {
    for (const engine::Ref<Tweener>& tween : m_tweeners) {
        if (tween) tween->Skip(dir);
    }
}

void UIPanel::SetTweenDelay(float seconds) {
    for (const engine::Ref<Tweener>& tween : m_tweeners) {
        if (tween) tween->SetDelay(seconds);
    }
}

// --- By its tweens

void UIPanel::TweenPanelIn() {
    const int transition = Begin(PanelState::TweeningIn);
    TellShown();
    // A listener of TellShown may have hidden the panel or started it going out. Its newer
    // transition wins, and this one must not activate the object again. The same holds after
    // SetActive.
    if (transition == m_transition) sceneObject().SetActive(true);
    if (transition == m_transition) PlayTweens(Tweener::Direction::Forward);
}

void UIPanel::TweenPanelOut() {
    Begin(PanelState::TweeningOut);
    PlayTweens(Tweener::Direction::Reverse);
}

void UIPanel::PlayTweens(Tweener::Direction dir) {
    const int transition = m_transition;
    // Plays from a copy, so the indices held by the callbacks stay right if SetTweeners replaces
    // the list meanwhile.
    m_playing = m_tweeners;
    if (m_playing.empty()) m_playing.emplace_back();  // an empty entry finishes at once
    m_finished.assign(m_playing.size(), false);
    // Both tallies are complete before the first Play, because a tween may finish inside that
    // call. Counting up while starting them would end the transition at the first such tween.
    m_tweensToFinish = static_cast<int>(m_playing.size());
    for (std::size_t i = 0; transition == m_transition && i < m_playing.size(); ++i) {
        // A reference of its own, since a callback may begin another transition and replace
        // m_playing.
        const engine::Ref<Tweener> tween = m_playing[i];
        if (!tween) continue;
        tween->OnTweenFinish = [panel = engine::Ref<UIPanel>(this), transition, i] {
            if (panel) panel->CountFinished(transition, i);
        };
        tween->Play(dir);
    }
    engine::Routines::Start(WatchTweens(this, transition));
}

// For those that will never report: no duration, skipped, inactive or gone. Not the panel's own routine, which would
// end when its object is deactivated.
engine::Routine UIPanel::WatchTweens(engine::Ref<UIPanel> panel, int transition) {
    // Checked before each index as well as each frame: CountFinished may end this transition or
    // let a callback begin another, which replaces m_playing.
    const auto goesOn = [&] { return panel && panel->m_transition == transition && panel->m_tweensToFinish > 0; };
    while (true) {
        for (std::size_t i = 0; goesOn() && i < panel->m_playing.size(); ++i) {
            if (!panel->m_playing[i] || !panel->m_playing[i]->IsTweening()) panel->CountFinished(transition, i);
        }
        if (!goesOn()) co_return;
        co_await engine::NextFrame{};
    }
}

void UIPanel::CountFinished(int transition, std::size_t tween) {
    // The callback and the watcher may both report the same tween; the second report is dropped.
    // The number is compared first because m_finished may already belong to another transition,
    // with another size.
    if (transition != m_transition || m_finished[tween]) return;
    m_finished[tween] = true;
    if (m_panelState == PanelState::TweeningIn) {
        OnSubTweenInFinished();
    } else {
        OnSubTweenOutFinished();
    }
}

void UIPanel::OnSubTweenInFinished() {
    // With three tweens the count goes 3, 2, 1, 0, and only the third call gets past this line.
    if (--m_tweensToFinish > 0) return;
    m_panelState = PanelState::Shown;
    // Calls a copy, so the callback may replace or clear OnTweenInFinish while it runs.
    if (const auto callback = OnTweenInFinish) engine::Guarded(this, "the end of its tween", callback);
    Messaging::Dispatch(Messages::OnPanelTransitionInFinish, m_panelId);
}

void UIPanel::OnSubTweenOutFinished() {
    if (--m_tweensToFinish > 0) return;
    m_panelState = PanelState::Hidden;
    // Deactivated before anyone is told, so a callback that shows the panel again is not undone by
    // this line.
    sceneObject().SetActive(false);
    if (const auto callback = OnTweenOutFinish) engine::Guarded(this, "the end of its tween", callback);
    OnPanelTransitionOutFinished();
    TellGone();
    Messaging::Dispatch(Messages::OnFEPanelClosed, m_panelId);
}
