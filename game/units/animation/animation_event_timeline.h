#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/fixed/fixed.h"
#include "engine/types/event.h"
#include "game/core/utilities/ranges.h"

// What happens at which moment of one animation clip. The moments are simulated: the same on every client, drawn or
// not.
struct AnimationEventTimeLine {
    static void Describe(engine::TypeBuilder<AnimationEventTimeLine>& type);

    enum class AnimationEventType { VFX, SFX, Impact, Dissolve, Reveal, Trigger, VO };

    struct AnimationEventTimeLineData {
        static void Describe(engine::TypeBuilder<AnimationEventTimeLineData>& type);
        float EffectSeconds() const { return EventParamMinMax ? EventParamMinMax->rangeEnd : 1.0f; }

        Fixed Timing;  // seconds
        AnimationEventType EventType = AnimationEventType::VFX;
        std::string EventParamS;  // an effect group, sound, voice line or trigger word
        std::optional<QM::MinMaxRange> EventParamMinMax;
        bool Local = true;  // at the unit itself, otherwise at its target
        bool Force = true;  // a voice line that cuts short the one before
    };
    using TimelineTriggerEvent = engine::Event<const AnimationEventTimeLineData&>;

    std::vector<AnimationEventTimeLineData> TimeLineData;
};
using AnimationEventTimeLineData = AnimationEventTimeLine::AnimationEventTimeLineData;
const engine::EnumTable& EnumTableOf(AnimationEventTimeLine::AnimationEventType);
