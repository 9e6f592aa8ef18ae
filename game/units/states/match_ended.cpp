/*
 * Drives what a unit does after the match with a single timer. A unit that has to die waits a
 * random time and is killed; the others celebrate, draw a new time and go on without end. A
 * general takes no part in the timing and celebrates at most once per start. The times come from
 * the simulation's random generator, so the draws must be the same in number and order on each
 * peer.
 */
#include "game/units/states/match_ended.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/spawning/battle_host.h"

using engine::BehaviourStatus;

void BT_Corvane_MatchEnded::Describe(engine::TypeBuilder<BT_Corvane_MatchEnded>& type) {
    type.Class<BT_UnitState>("BT_Corvane_MatchEnded");
}

void BT_Corvane_MatchEnded::OnStarted() {
    m_forceKill = HasToDie();
    if (m_unit->AsGeneral()) {
        // Negative from the start, so OnUpdated returns at once and draws nothing for a general.
        m_timer = Fixed::CreateFromInt(-1);
        CelebrateVictory();
        return;
    }
    if (m_forceKill) {
        m_timer = LockstepManager::Instance()->GameRNG().Range(m_minTimeBeforeKill, m_maxTimeBeforeKill);
    } else {
        DrawCelebrationTime();
    }
    m_unit->TriggerIdle();
}

bool BT_Corvane_MatchEnded::HasToDie() const {
    const UnitDefinition* definition = m_unit->GetUnitDefinition();
    // Generals, structures and units without a player are spared whoever won. The player check
    // also guards the access below.
    if (m_unit->AsGeneral() || !m_unit->Player() || (definition && definition->IsStructure())) return false;
    return m_unit->Player()->PeerId() != BattleHost::Get().WinnerPeerId();
}

void BT_Corvane_MatchEnded::DrawCelebrationTime() {
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    m_timer = random.Range(m_minTimeBetweenCelebrations, m_maxTimeBetweenCelebrations);
}

// A general does so only over an enemy who lives to see it.
void BT_Corvane_MatchEnded::CelebrateVictory() {
    const MatchHost& match = MatchHost::Get();
    const int winner = BattleHost::Get().WinnerPeerId();
    if (!m_unit->Player() || m_unit->Player()->PeerId() != winner) return;
    const MatchPlayer* loser = m_unit->Player()->IsLocalPlayer() ? match.RemotePlayer() : match.LocalPlayer();
    if (loser && loser->IsGeneralAlive()) m_unit->TriggerCelebration();
}

BehaviourStatus BT_Corvane_MatchEnded::OnUpdated() {
    if (m_timer < Fixed::Zero) return BehaviourStatus::Running;
    m_timer -= TimeStep();
    // Only a value below 0 fires: with 0.5 left and steps of 0.25, the second update reaches 0 and
    // the third acts.
    if (m_timer >= Fixed::Zero) return BehaviourStatus::Running;
    if (!m_forceKill) {
        m_unit->TriggerCelebration();
        DrawCelebrationTime();
        return BehaviourStatus::Running;
    }
    LockstepAttackable* health = LockstepAttackable::Of(*m_unit);
    // The timer is negative by now, so a unit without health stays here and does nothing more.
    if (!health) return BehaviourStatus::Running;
    health->ForceKillAfterMatch();
    return BehaviourStatus::Success;
}

void BT_Corvane_MatchEnded::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(UnitId() ^ m_timer.RawValue ^ m_forceKill, EntitySyncHashID::BehaviorTreeMatchEndedState);
}
