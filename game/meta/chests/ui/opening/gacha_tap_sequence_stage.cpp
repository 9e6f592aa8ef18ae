/*
 * Shows and hides the stage of one reward by playing its tweeners, and its timeline if there is
 * one, forwards or backwards. SetStageActive collects the parts and hands over to PlayAnimation,
 * which first stops what is left of an earlier departure, so that it can't switch off a stage that
 * has just come back. A departure that takes time ends with the object inactive: Reverse sees to
 * that with a timeline, DeactivateAfter without one.
 */
#include "game/meta/chests/ui/opening/gacha_tap_sequence_stage.h"

#include <algorithm>
#include <array>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

namespace {

constexpr double c_lastMoment = 0.01;  // before the end: the very end counts as over

}  // namespace

void GachaTapSequenceStage::Describe(engine::TypeBuilder<GachaTapSequenceStage>& type) {
    type.Class<engine::Component>("GachaTapSequenceStage");
    ENGINE_FIELDS(m_revealTweener, m_timeline);
}

std::optional<std::size_t> GachaTapSequenceStage::IndexOf(std::optional<CurrencyType> currencyType) {
    using enum CurrencyType;
    // The order is shared with CometOpen3D::Stages, which is indexed by this number: hardCurrency
    // gives 1, shopShard3 gives 4.
    static constexpr std::array staged = {softCurrency, hardCurrency, shopShard1, shopShard2,
                                          shopShard3,   shopShard4,   shopShard5};
    const auto found = currencyType ? std::ranges::find(staged, *currencyType) : staged.end();
    return found == staged.end() ? std::nullopt : std::optional<std::size_t>(found - staged.begin());
}

void GachaTapSequenceStage::CollectParts() {
    if (std::exchange(m_collectedAutoComponents, true)) return;
    if (!m_timeline) m_timeline = GetComponent<engine::TimelinePlayer>();
    if (!m_revealTweener.empty()) return;
    for (Tweener* const tweener : sceneObject().GetComponents<Tweener>()) m_revealTweener.emplace_back(tweener);
}

// A stage that is already inactive isn't played backwards. With a timeline the delay only decides
// whether the object goes at once: Reverse takes as long as the timeline, be the delay 0.2 or 2.
bool GachaTapSequenceStage::SetStageActive(bool active, float delay) {
    CollectParts();
    if (active) {
        sceneObject().SetActive(true);
        PlayAnimation(true, false, delay);
    } else if (sceneObject().IsActive()) {
        PlayAnimation(false, false, delay);
        if (delay <= 0) sceneObject().SetActive(false);
    }
    return active;
}

void GachaTapSequenceStage::PlayAnimation(bool forwards, bool immediate, float delay) {
    StopRoutine(m_reverseRoutine);
    StopRoutine(m_waitForTweenerRoutine);
    for (const engine::Ref<Tweener>& tweener : m_revealTweener) {
        if (tweener) tweener->PlayOrSkip(forwards, immediate);
    }
    if (m_timeline) {
        PlayTimeline(forwards, immediate);
    } else if (!forwards) {
        m_waitForTweenerRoutine = StartRoutine(DeactivateAfter(delay));
    }
}

void GachaTapSequenceStage::PlayTimeline(bool forwards, bool immediate) {
    if (immediate) {
        if (!forwards) m_timeline->Stop();
        m_timeline->SetTime(forwards ? m_timeline->Duration() : 0);
        m_timeline->Evaluate();
    } else if (forwards) {
        m_timeline->Play();
    } else {
        m_reverseRoutine = StartRoutine(Reverse());
    }
}

void GachaTapSequenceStage::StopAnimation() {
    if (m_timeline) m_timeline->Stop();
    // Reverse moves the time itself, on a stopped player, so stopping the player alone wouldn't
    // halt it.
    StopRoutine(m_reverseRoutine);
}

engine::Routine GachaTapSequenceStage::Reverse() {
    m_timeline->Stop();
    // A duration of 1 starts at 0.99, and a frame of 0.02 seconds leads to 0.97. The clamp in the
    // loop makes the last step land on exactly 0, which ends it.
    m_timeline->SetTime(m_timeline->Duration() - c_lastMoment);
    m_timeline->Evaluate();
    while (m_timeline->Time() > 0) {
        co_await engine::NextFrame{};
        m_timeline->SetTime(std::max(m_timeline->Time() - engine::Clock::DeltaTime(), 0.0));
        m_timeline->Evaluate();
    }
    m_timeline->Stop();
    sceneObject().SetActive(false);
}

engine::Routine GachaTapSequenceStage::DeactivateAfter(float delay) {
    co_await engine::RealSeconds{delay};
    sceneObject().SetActive(false);
}
