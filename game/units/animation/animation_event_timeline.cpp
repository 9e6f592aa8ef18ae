#include "game/units/animation/animation_event_timeline.h"

#include "engine/types/type_info.h"

const engine::EnumTable& EnumTableOf(AnimationEventTimeLine::AnimationEventType) {
    static constexpr engine::EnumMember members[] = {{"VFX", 0},    {"SFX", 1},     {"Impact", 2}, {"Dissolve", 3},
                                                     {"Reveal", 4}, {"Trigger", 5}, {"VO", 6}};
    static constexpr engine::EnumTable table{"AnimationEventType", members};
    return table;
}

void AnimationEventTimeLine::Describe(engine::TypeBuilder<AnimationEventTimeLine>& type) {
    type.Record("AnimationEventTimeLine");
    ENGINE_FIELDS(TimeLineData);
}

void AnimationEventTimeLineData::Describe(engine::TypeBuilder<AnimationEventTimeLineData>& type) {
    type.Record("AnimationEventTimeLineData");
    ENGINE_FIELDS(Timing, EventType, EventParamS, EventParamMinMax, Local, Force);
}
