/*
 * Keeps a spawning unit on top of a parent that is being destroyed, with the unit's own movement
 * overridden meanwhile. Init takes the movement over, each step copies the parent's position, and
 * SeperateFromParent gives the movement back, called by the step or as a named operation.
 */
#include "game/units/movement/lock_to_parent_while_spawning_component.h"

#include "game/units/kinds/unit_base.h"

void LockToParentWhileSpawningComponent::Describe(engine::TypeBuilder<LockToParentWhileSpawningComponent>& type) {
    type.Class<ComponentBase>("LockToParentWhileSpawningComponent");
    type.Operation("SeperateFromParent", &LockToParentWhileSpawningComponent::SeperateFromParent);
}

void LockToParentWhileSpawningComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                              FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                              Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_wasSpawning = true;
    if (m_unit) m_unit->SetMovementOverridden(true);
}

void LockToParentWhileSpawningComponent::LockstepSimulate(Fixed /*timeStep*/) {
    if (!m_wasSpawning || !m_unit) return;
    const LockstepEntity* parent = m_unit->Parent();
    // When one of these no longer holds, the unit is released for good. A parent that is not
    // marked for destruction releases it in the first step.
    if (m_unit->IsSpawning() && !m_unit->IsDead() && parent && parent->MarkedForDestroy()) {
        m_unit->Position.SetCurrent(parent->Position.Current());
    } else {
        SeperateFromParent();
    }
}

void LockToParentWhileSpawningComponent::SeperateFromParent() {
    // Both callers may come here; only the first one lifts the override, so a later call cannot
    // undo one set since by something else.
    if (!m_wasSpawning) return;
    m_wasSpawning = false;
    if (m_unit) m_unit->SetMovementOverridden(false);
}
