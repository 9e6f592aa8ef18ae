/*
 * Stops the unit's movement and shows it frozen until its frozen flag is cleared or it dies.
 * OnEnded undoes this, whichever way the state ended.
 */
#include "game/units/states/fighting/frozen.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/unit_base.h"

using engine::BehaviourStatus;

void BT_Corvane_Frozen::Describe(engine::TypeBuilder<BT_Corvane_Frozen>& type) {
    type.Class<BT_UnitState>("BT_Corvane_Frozen");
}

void BT_Corvane_Frozen::Init() {
    BT_UnitState::Init();
    m_freezeStyle = FreezeStyle::None;
}

void BT_Corvane_Frozen::OnStarted() {
    AllowMovement(false);
    m_freezeStyle = m_unit->GetFreezeStyle();
    ShowFrozen(true);
}

BehaviourStatus BT_Corvane_Frozen::OnUpdated() {
    if (m_unit->IsDead() || !m_unit->BT_IsFrozen()) return BehaviourStatus::Success;
    // A new style during the same freeze refreshes the unit's animation state, but does not show
    // the general's freeze a second time.
    if (m_freezeStyle != m_unit->GetFreezeStyle()) {
        m_freezeStyle = m_unit->GetFreezeStyle();
        m_unit->SetFrozenAnimState(true);
    }
    return BehaviourStatus::Running;
}

void BT_Corvane_Frozen::OnEnded() {
    // Cleared here too, because the state may end through death with the flag still set.
    m_unit->SetBT_IsFrozen(false);
    AllowMovement(true);
    ShowFrozen(false);
}

void BT_Corvane_Frozen::ShowFrozen(bool frozen) {
    m_unit->SetFrozenAnimState(frozen);
    // Other units get no more than the animation state.
    if (!m_unit->AsGeneral()) return;
    Present([&](BattlePresentation& view) { view.ShowGeneralFrozen(*m_unit, frozen); });
}

void BT_Corvane_Frozen::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    const bool isFrozen = m_unit && m_unit->BT_IsFrozen();
    hash.Add(UnitId() ^ static_cast<int>(m_freezeStyle) ^ isFrozen, EntitySyncHashID::BehaviourTreeFrozenState);
}
