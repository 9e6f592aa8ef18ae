/*
 * Holds the unit until it counts as activated and steps its activator, if it has one. A freeze
 * suspends the activator and sets the frozen animation state, which Thaw lifts when the freeze or
 * the state ends.
 */
#include "game/units/states/inactive.h"

#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/unit_activator.h"

using engine::BehaviourStatus;

void BT_Corvane_Inactive::Describe(engine::TypeBuilder<BT_Corvane_Inactive>& type) {
    type.Class<BT_UnitState>("BT_Corvane_Inactive");
}

void BT_Corvane_Inactive::Init() {
    BT_UnitState::Init();
    m_unitActivator = GetComponent<UnitActivatorBase>();
    if (m_unitActivator) m_unitActivator->Init(*m_unit);
    m_unitIsfrozen = false;
}

BehaviourStatus BT_Corvane_Inactive::OnUpdated() {
    if (HasBeenKilled()) return BehaviourStatus::Success;
    if (m_unit->BT_IsFrozen()) {
        m_unit->SetFrozenAnimState(true);
        m_unitIsfrozen = true;
        return BehaviourStatus::Running;
    }
    Thaw();
    if (m_unitActivator) m_unitActivator->LockstepSimulate(TimeStep());
    return m_unit->IsActivated() ? BehaviourStatus::Success : BehaviourStatus::Running;
}

void BT_Corvane_Inactive::OnEnded() {
    // This happens after a death as well, since the reason for the end isn't asked here.
    if (engine::Animator* animator = m_unit->GetAnimator()) animator->SetTrigger("ExitIdleAlternative");
    m_unit->OnStopBeingInactive();
    Thaw();
}

void BT_Corvane_Inactive::Thaw() {
    // Reading and clearing the flag together resets the animation state only once per freeze.
    if (std::exchange(m_unitIsfrozen, false)) m_unit->SetFrozenAnimState(false);
}
