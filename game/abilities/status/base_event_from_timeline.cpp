/*
 * Connects a unit's animation timeline to EventTriggered: Init adds a listener, which passes on
 * triggers whose string parameter equals the configured id, as long as the match has not ended.
 * Without a unit nothing is listened to.
 */
#include "game/abilities/status/base_event_from_timeline.h"

#include "game/sim/commands/lockstep_manager.h"
#include "game/units/kinds/unit_base.h"

void BaseEventFromTimeline::Describe(engine::TypeBuilder<BaseEventFromTimeline>& type) {
    type.Class<ComponentBase>("BaseEventFromTimeline");
    ENGINE_FIELDS(m_timelineEventId, m_eventCallBacks);
}

void BaseEventFromTimeline::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                 LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    if (!m_unit) return;
    m_listener = m_unit->TimelineTriggerEvents_AddListener(
        [this](const AnimationEventTimeLineData& event) { OnTimelineTriggerEvent(event); });
}

void BaseEventFromTimeline::DeInit() {
    ComponentBase::DeInit();
    // The listener captures this, so it must be removed before the component is gone.
    if (m_unit) m_unit->TimelineTriggerEvents_RemoveListener(m_listener);
}

void BaseEventFromTimeline::OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) {
    if (event.EventParamS == m_timelineEventId && !LockstepManager::MatchHasEnded()) EventTriggered();
}
