#pragma once

#include <vector>

#include "game/units/animation/unit_animation_meta_data.h"

// Walks one variant of an animation set in simulated time and tells which of its events are due. The set outlives it.
class AnimationEventTimeLineProgression {
public:
    AnimationEventTimeLineProgression(const AnimationSet& animSet, int animVariantIdx, Fixed stateSpeedModifier,
                                      bool looping);

    void ResetProgression();      // from the beginning
    void ResetEventsTriggered();  // those up to now come again

    // Once a simulated frame. Replaces the list with the events that became due, the impact first; tells whether any
    // did. They are valid as long as this object.
    bool ProgressTimings(Fixed timestep, std::vector<const AnimationEventTimeLineData*>& eventsTriggeredThisUpdate);

    bool IsFinished() const { return m_timeProgression >= m_duration; }
    Fixed GetProgress() const { return m_timeProgression; }  // seconds
    Fixed GetDuration() const { return m_duration; }
    int GetAnimVariantIdx() const { return m_animVariantIdx; }

private:
    Fixed m_timeProgression;
    Fixed m_stateSpeedModifier;
    Fixed m_duration;
    const AnimationEventTimeLine* m_eventTimeline;
    AnimationEventTimeLineData m_impactEvent;
    int m_animVariantIdx;
    bool m_looping;
    bool m_passBegins = true;  // no event of this pass has come yet, not even those at 0
};
