#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/timeline.h"

struct EventTriggerClip : engine::TimelineClip {
    static void Describe(engine::TypeBuilder<EventTriggerClip>& type);
    std::string EventStart;  // ids of messages without arguments
    std::string EventEnd;
};

// Sends a message on the bus as the timeline passes the start of each clip, and another at its end.
class EventTriggerTrack : public engine::TimelineTrack {
public:
    static void Describe(engine::TypeBuilder<EventTriggerTrack>& type);
    double End() const override { return LastEnd(m_clips); }
    void Play(const engine::TimelineStep& step) const override;

private:
    std::vector<EventTriggerClip> m_clips;
};
