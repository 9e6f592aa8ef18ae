/*
 * Checks every clip on each step and dispatches the message ids whose times the step passes.
 */
#include "game/camera/sequences/event_trigger_track.h"

#include "game/core/messages/messaging.h"

void EventTriggerClip::Describe(engine::TypeBuilder<EventTriggerClip>& type) {
    type.Record<engine::TimelineClip>("EventTriggerClip");
    ENGINE_FIELDS(EventStart, EventEnd);
}

void EventTriggerTrack::Describe(engine::TypeBuilder<EventTriggerTrack>& type) {
    type.Class<engine::TimelineTrack>("EventTriggerTrack");
    type.Field("clips", &EventTriggerTrack::m_clips);
}

void EventTriggerTrack::Play(const engine::TimelineStep& step) const {
    for (const EventTriggerClip& clip : m_clips) {
        // Start comes before end, so a clip that fits within one step sends both in order. Between
        // clips the list's order counts, not their times.
        if (step.Passes(clip.start)) QM::Messaging::Dispatch(std::string_view(clip.EventStart));
        if (step.Passes(clip.End())) QM::Messaging::Dispatch(std::string_view(clip.EventEnd));
    }
}
