/*
 * Runs a list of timelines in a routine that starts afresh each time the component is enabled.
 * PlayAll awaits PlayOne for each entry, so only one root is shown at a time, and goes round again
 * while m_loop is set. PlayOne uses the entry's director without a check, so each entry needs one.
 */
#include "game/widgets/display/timelines/timeline_sequence.h"

#include <cstdint>

#include "engine/time/clock.h"
#include "game/widgets/parts.h"

void UITimelineSequence::TimelineWithRoot::Describe(engine::TypeBuilder<TimelineWithRoot>& type) {
    type.Record("UITimelineSequence.TimelineWithRoot");
    ENGINE_FIELDS(director, directorRootObject);
}

void UITimelineSequence::Describe(engine::TypeBuilder<UITimelineSequence>& type) {
    type.Class<engine::Component>("UITimelineSequence");
    ENGINE_FIELDS(m_transitionTweener, m_timelineToShow, m_loop);
}

void UITimelineSequence::OnEnabled() {
    // An earlier run may still be waiting in the middle of an entry, and two would contend for the
    // same roots and tweener.
    StopRoutine(m_playing);
    for (const TimelineWithRoot& entry : m_timelineToShow) ShowPart(entry.directorRootObject, false);
    if (!m_timelineToShow.empty()) m_playing = StartRoutine(PlayAll());
}

engine::Routine UITimelineSequence::PlayAll() {
    do {
        const std::int64_t startFrame = engine::Clock::FrameCount();
        for (const TimelineWithRoot& entry : m_timelineToShow) co_await PlayOne(entry);
        // If a whole round took no frame, a loop would otherwise spin here without end.
        if (engine::Clock::FrameCount() == startFrame) co_await engine::NextFrame{};  // all of them are empty
    } while (m_loop && Enabled());
}

// Takes the entry by value, so the routine has its own copy across its waits.
engine::Routine UITimelineSequence::PlayOne(TimelineWithRoot entry) {
    if (m_transitionTweener) m_transitionTweener->Play(Tweener::Direction::Forward);
    ShowPart(entry.directorRootObject, true);
    entry.director->SetTime(0);
    entry.director->Play();
    const auto duration = static_cast<float>(entry.director->Duration());
    // Waits by the clock the director runs on, so that the two end together when time is scaled.
    if (entry.director->IgnoresTimeScale()) {
        co_await engine::RealSeconds{duration};
    } else {
        co_await engine::Seconds{duration};
    }
    // The root is hidden only once the tween out is over. The tween in, by contrast, runs while
    // the timeline already plays.
    if (m_transitionTweener) m_transitionTweener->PlayReverse();
    while (m_transitionTweener && m_transitionTweener->IsTweening()) co_await engine::NextFrame{};
    ShowPart(entry.directorRootObject, false);
}
