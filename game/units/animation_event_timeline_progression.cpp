/*
 * Steps through the events of one animation variant and reports those whose time has come. The
 * set's impact is treated as an extra event in front of the timeline, so flag 0 belongs to the
 * impact and flag i to timeline event i - 1. Each event is reported once until the progress is
 * reset or a loop begins anew.
 */
#include "game/units/animation_event_timeline_progression.h"

#include <algorithm>

// Keeps a pointer to the set's timeline, so the set must outlive this object and its timelines
// must not be changed meanwhile.
AnimationEventTimeLineProgression::AnimationEventTimeLineProgression(const AnimationSet& animSet, int animVariantIdx,
                                                                     Fixed stateSpeedModifier, bool looping)
    : m_stateSpeedModifier(stateSpeedModifier),
      m_duration(animSet.Duration),
      m_eventTimeline(&animSet.Timelines.at(animVariantIdx)),
      m_eventsTriggered(m_eventTimeline->TimeLineData.size() + 1),
      m_animVariantIdx(animVariantIdx),
      m_looping(looping) {
    m_impactEvent.EventType = AnimationEventTimeLine::AnimationEventType::Impact;
    m_impactEvent.Timing = animSet.ImpactTiming;
    m_impactEvent.EventParamS = animSet.ImpactParamS;
}

void AnimationEventTimeLineProgression::ResetProgression() {
    ResetEventsTriggered();
    m_timeProgression = Fixed::Zero;
}

void AnimationEventTimeLineProgression::ResetEventsTriggered() {
    std::fill(m_eventsTriggered.begin(), m_eventsTriggered.end(), false);
}

bool AnimationEventTimeLineProgression::ProgressTimings(
    Fixed timestep, std::vector<const AnimationEventTimeLineData*>& eventsTriggeredThisUpdate) {
    // The wrap waits for the step after the end, so events at the very end are still reported
    // first. With a duration of 1.0 and progress at 1.05, the next step of 0.1 at speed 1 starts
    // from 0.05 and reaches 0.15; the remainder is not lost.
    if (m_looping && m_timeProgression > m_duration) {
        m_timeProgression -= m_duration;
        ResetEventsTriggered();
    }
    m_timeProgression += timestep * m_stateSpeedModifier;

    eventsTriggeredThisUpdate.clear();
    for (std::size_t i = 0; i < m_eventsTriggered.size(); ++i) {
        const AnimationEventTimeLineData& event = i == 0 ? m_impactEvent : m_eventTimeline->TimeLineData[i - 1];
        // An event is due once progress reaches its time, so one long step can report several.
        // They come in list order with the impact first, even if a timeline event has an earlier
        // time.
        if (m_eventsTriggered[i] || m_timeProgression < event.Timing) continue;
        m_eventsTriggered[i] = true;
        eventsTriggeredThisUpdate.push_back(&event);
    }
    return !eventsTriggeredThisUpdate.empty();
}
