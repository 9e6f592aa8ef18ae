/*
 * Declares a component that listens to its unit's timeline between Init and DeInit and hands
 * matching triggers to a virtual method for subclasses.
 */
#pragma once

#include <string>

#include "game/sim/entities/entity_component.h"
#include "game/units/animation/animation_event_timeline.h"

// Acts when an animation of its unit reaches a trigger of a certain name.
class BaseEventFromTimeline : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<BaseEventFromTimeline>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void DeInit() override;

protected:
    // An override replaces the raising of the callbacks, so it must call this version if they are
    // still to be raised.
    virtual void EventTriggered() { m_eventCallBacks.Raise(); }

private:
    void OnTimelineTriggerEvent(const AnimationEventTimeLineData& event);

    std::string m_timelineEventId;
    engine::Event<> m_eventCallBacks;
    AnimationEventTimeLine::TimelineTriggerEvent::Token m_listener = 0;
};
