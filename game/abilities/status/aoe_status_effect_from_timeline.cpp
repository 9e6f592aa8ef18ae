/*
 * When the base class reports its timeline trigger, an area status effect is applied around the
 * unit's current position, sparing the unit itself, through a component set in the content or else
 * looked up at creation.
 */
#include "game/abilities/status/aoe_status_effect_from_timeline.h"

#include "game/abilities/status/apply_aoe.h"

void AOEStatusEffectFromTimeline::Describe(engine::TypeBuilder<AOEStatusEffectFromTimeline>& type) {
    type.Class<BaseEventFromTimeline>("AOEStatusEffectFromTimeline");
    ENGINE_FIELDS(m_statusEffectApplyAOE);
}

void AOEStatusEffectFromTimeline::OnCreated() {
    BaseEventFromTimeline::OnCreated();
    if (!m_statusEffectApplyAOE) m_statusEffectApplyAOE = GetComponent<StatusEffectApply_AOE>();
}

void AOEStatusEffectFromTimeline::EventTriggered() {
    if (m_statusEffectApplyAOE)
        m_statusEffectApplyAOE->ApplyStatusEffect(*m_entity, m_entity->Position.Current(), {}, false);
}
