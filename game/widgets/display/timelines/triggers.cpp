/*
 * Connects content to clips by id and describes the fields and operations of three small
 * components to the engine. TriggerAnimation and StopAnimation both go through FindAnimation, so
 * they agree on which clip an id means.
 */
#include "game/widgets/display/timelines/triggers.h"

#include <algorithm>

void FrontEndAnimationTrigger::AnimationData::Describe(engine::TypeBuilder<AnimationData>& type) {
    type.Record("FrontEndAnimationTrigger.AnimationData");
    ENGINE_FIELDS(ID, TargetAnimation);
}

void FrontEndAnimationTrigger::Describe(engine::TypeBuilder<FrontEndAnimationTrigger>& type) {
    type.Class<engine::Component>("FrontEndAnimationTrigger");
    ENGINE_FIELDS(m_animationData);
    // TriggerAnimation and StopAnimation are registered by name, so a rename here also changes
    // what callers by name must use.
    type.Operation("TriggerAnimation", &FrontEndAnimationTrigger::TriggerAnimation);
    type.Operation("StopAnimation", &FrontEndAnimationTrigger::StopAnimation);
}

engine::ClipPlayer* FrontEndAnimationTrigger::FindAnimation(const std::string& animationId) const {
    // Compares ids exactly, and the first match wins; a later entry with the same id is never
    // reached.
    const auto found = std::ranges::find(m_animationData, animationId, &AnimationData::ID);
    // Null stands for an unknown id as well as for an entry without a clip, and both callers do
    // nothing then.
    return found != m_animationData.end() ? found->TargetAnimation.Get() : nullptr;
}

void FrontEndAnimationTrigger::TriggerAnimation(const std::string& animationId) {
    if (engine::ClipPlayer* const animation = FindAnimation(animationId)) animation->Play();
}

void FrontEndAnimationTrigger::StopAnimation(const std::string& animationId) {
    if (engine::ClipPlayer* const animation = FindAnimation(animationId)) animation->Stop();
}

void OnEnableEventTrigger::Describe(engine::TypeBuilder<OnEnableEventTrigger>& type) {
    type.Class<engine::Component>("OnEnableEventTrigger");
    ENGINE_FIELDS(m_onEnable);
}

void TimelineUtilities::Describe(engine::TypeBuilder<TimelineUtilities>& type) {
    type.Class<engine::Component>("TimelineUtilities");
}
