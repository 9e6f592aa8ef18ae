/*
 * Plays the rising animation for the idle variant the unit lay in, and succeeds once the
 * timeline's duration has passed or the unit is killed.
 */
#include "game/units/states/inactive_exit.h"

#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/targeting/unit_activatable.h"

using engine::BehaviourStatus;

void BT_Corvane_Inactive_Exit::Describe(engine::TypeBuilder<BT_Corvane_Inactive_Exit>& type) {
    type.Class<BT_AnimatedState>("BT_Corvane_Inactive_Exit");
}

void BT_Corvane_Inactive_Exit::OnStarted() {
    PlayTimeline("Exit Idle Alternative", m_unit->GetIdleAlternativeAnimVariantAnimVariantIndex());
    m_timer = Fixed::Zero;
    // Nothing will tell that it is up.
    if (!Timeline() && m_unit->AsActivatable()) m_unit->AsActivatable()->SetFinishedActivating();
}

BehaviourStatus BT_Corvane_Inactive_Exit::OnUpdated() {
    // Without a timeline there is no duration to wait for, so the state ends at its first update.
    if (HasBeenKilled() || !Timeline()) return BehaviourStatus::Success;
    m_timer += TimeStep();
    AdvanceTimeline();
    // Landing exactly on the duration is enough.
    return m_timer >= Timeline()->GetDuration() ? BehaviourStatus::Success : BehaviourStatus::Running;
}
