#include "game/units/animation/animation_event_timeline_progression.h"

AnimationEventTimeLineProgression::AnimationEventTimeLineProgression(const AnimationSet& animSet, int animVariantIdx,
                                                                     Fixed stateSpeedModifier, bool looping)
    : m_stateSpeedModifier(stateSpeedModifier),
      m_duration(animSet.Duration),
      m_eventTimeline(&animSet.Timelines.at(animVariantIdx)),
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
    m_passBegins = true;
}

bool AnimationEventTimeLineProgression::ProgressTimings(
    Fixed timestep, std::vector<const AnimationEventTimeLineData*>& eventsTriggeredThisUpdate) {
    if (m_looping && m_timeProgression > m_duration) {
        m_timeProgression -= m_duration;
        ResetEventsTriggered();
    }
    const Fixed before = m_timeProgression;
    m_timeProgression += timestep * m_stateSpeedModifier;

    eventsTriggeredThisUpdate.clear();
    const auto addIfDue = [&](const AnimationEventTimeLineData& event) {
        const bool hasCome = !m_passBegins && before >= event.Timing;
        if (!hasCome && m_timeProgression >= event.Timing) eventsTriggeredThisUpdate.push_back(&event);
    };
    addIfDue(m_impactEvent);
    for (const AnimationEventTimeLineData& event : m_eventTimeline->TimeLineData) addIfDue(event);
    m_passBegins = false;
    return !eventsTriggeredThisUpdate.empty();
}
