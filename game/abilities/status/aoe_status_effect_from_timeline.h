#pragma once

#include "game/abilities/status/base_event_from_timeline.h"

class StatusEffectApply_AOE;

// Puts a status effect on those around its unit when an animation says so.
class AOEStatusEffectFromTimeline : public BaseEventFromTimeline {
public:
    static void Describe(engine::TypeBuilder<AOEStatusEffectFromTimeline>& type);
    void OnCreated() override;

private:
    void EventTriggered() override;

    engine::Ref<StatusEffectApply_AOE> m_statusEffectApplyAOE;  // unset: the one on the same object
};
