#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/timeline.h"

struct AnimatorParamValue2 {
    static void Describe(engine::TypeBuilder<AnimatorParamValue2>& type);
    std::string name;
    engine::ParameterKind type = engine::ParameterKind::Float;
    float floatValue = 0;
    bool boolValue = false;
    int intValue = 0;
};

struct AnimatorParamClip : engine::TimelineClip {
    static void Describe(engine::TypeBuilder<AnimatorParamClip>& type);
    std::vector<AnimatorParamValue2> animatorParams;
};

// Holds parameters of its animator at their values while a clip has weight. A trigger is set once, as its clip begins.
class AnimatorParamTrack : public engine::TimelineTrack {
public:
    static void Describe(engine::TypeBuilder<AnimatorParamTrack>& type);
    const engine::TypeInfo* TargetType() const override { return &engine::TypeInfo::Of<engine::Animator>(); }
    double End() const override { return LastEnd(m_clips); }
    void OnRunStarted(const engine::TimelineStep& step) const override;
    void Play(const engine::TimelineStep& step) const override;

private:
    using ValuesSet = std::vector<bool>;  // for each clip: since it began

    std::vector<AnimatorParamClip> m_clips;
};
