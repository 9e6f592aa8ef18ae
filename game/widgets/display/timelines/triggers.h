/*
 * Declares small components that content uses to play clips by id, to raise an event on enabling
 * and to mark objects. They keep no state of their own beyond their described fields.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/motion/clip_player.h"
#include "engine/types/event.h"
#include "engine/types/type_info.h"

// Lets content play and stop clips by id. An unknown id does nothing.
class FrontEndAnimationTrigger : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndAnimationTrigger>& type);

    struct AnimationData {
        static void Describe(engine::TypeBuilder<AnimationData>& type);

        // Should be unique in the list, since only the first entry with an id is used.
        std::string ID;
        engine::Ref<engine::ClipPlayer> TargetAnimation;
    };

    void TriggerAnimation(const std::string& animationId);
    void StopAnimation(const std::string& animationId);

private:
    // Null if the id is unknown or its entry has no clip.
    engine::ClipPlayer* FindAnimation(const std::string& animationId) const;

    std::vector<AnimationData> m_animationData;
};

// Raises its event every time it is enabled, not just the first time, so listeners must bear
// repeats.
class OnEnableEventTrigger : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<OnEnableEventTrigger>& type);

    void OnEnabled() override { m_onEnable.Raise(); }

private:
    engine::Event<> m_onEnable;
};

// Marks an object for the tools that edit timelines.
class TimelineUtilities : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TimelineUtilities>& type);
};
