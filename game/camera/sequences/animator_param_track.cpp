/*
 * On each step, writes the parameters of every clip with weight to the bound animator, in clip
 * order, so a later clip wins where two set the same one. The track itself is const; which clips
 * had weight at the last step is kept in the step's state. Nothing is put back when a clip ends,
 * so a parameter keeps its last value.
 */
#include "game/camera/sequences/animator_param_track.h"

namespace {

void WriteParameter(engine::Animator& animator, const AnimatorParamValue2& value, bool withTriggers) {
    switch (value.type) {
        case engine::ParameterKind::Float:
            return animator.SetFloat(value.name, value.floatValue);
        case engine::ParameterKind::Int:
            return animator.SetInt(value.name, value.intValue);
        case engine::ParameterKind::Bool:
            return animator.SetBool(value.name, value.boolValue);
        case engine::ParameterKind::Trigger:
            // The other kinds can be written again without effect, but a repeated trigger could
            // start its transition twice.
            if (withTriggers) animator.SetTrigger(value.name);
            return;
    }
}

}  // namespace

void AnimatorParamValue2::Describe(engine::TypeBuilder<AnimatorParamValue2>& type) {
    type.Record("AnimatorParamValue2");
    ENGINE_FIELDS(name, type, floatValue, boolValue, intValue);
}

void AnimatorParamClip::Describe(engine::TypeBuilder<AnimatorParamClip>& type) {
    type.Record<engine::TimelineClip>("AnimatorParamClip");
    ENGINE_FIELDS(animatorParams);
}

void AnimatorParamTrack::Describe(engine::TypeBuilder<AnimatorParamTrack>& type) {
    type.Class<engine::TimelineTrack>("AnimatorParamTrack");
    type.Field("clips", &AnimatorParamTrack::m_clips);
}

void AnimatorParamTrack::OnRunStarted(const engine::TimelineStep& step) const {
    // Emptied so that the resize in Play fills it with false and every clip counts as new in this
    // run.
    step.State<ValuesSet>().clear();
}

void AnimatorParamTrack::Play(const engine::TimelineStep& step) const {
    engine::Animator* const animator = step.Bound<engine::Animator>();
    if (!animator) return;
    ValuesSet& valuesSet = step.State<ValuesSet>();
    valuesSet.resize(m_clips.size());
    for (std::size_t i = 0; i < m_clips.size(); ++i) {
        const bool hasWeight = step.Weight(m_clips, i) > 0;
        if (hasWeight) {
            for (const AnimatorParamValue2& value : m_clips[i].animatorParams)
                WriteParameter(*animator, value, !valuesSet[i]);
        }
        // Goes back to false once the weight is gone, so a clip entered again sets its triggers
        // again.
        valuesSet[i] = hasWeight;
    }
}
