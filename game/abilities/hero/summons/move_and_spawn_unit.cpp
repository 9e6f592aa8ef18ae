/*
 * Moves the hero straight along its heading for the length of the ability and spawns one unit on
 * the way. Init starts the clock, the simulation counts it down and reports when it has run out,
 * and OnCompleted stops the looks and kills the hero.
 */
#include "game/abilities/hero/summons/move_and_spawn_unit.h"

#include "game/abilities/hero/steps.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

void HeroAbilityCompMoveAndSpawnUnit::Describe(engine::TypeBuilder<HeroAbilityCompMoveAndSpawnUnit>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompMoveAndSpawnUnit");
    ENGINE_FIELDS(m_moveSpeed, m_timeAtWhichToSpawnUnit, m_particles, m_moveAnimation);
}

void HeroAbilityCompMoveAndSpawnUnit::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    FlagAbilityEffectStarted();
    m_duration = hero.GetAbilityDuration();
    m_inverseProgressTimer = m_duration;
    m_spawnedUnit = false;
    if (m_particles) m_particles->Play();
    if (m_moveAnimation) m_moveAnimation->Play();
}

bool HeroAbilityCompMoveAndSpawnUnit::LockstepSimulate(Fixed timeStep) {
    m_inverseProgressTimer = m_inverseProgressTimer - timeStep;
    m_hero->Position.SetCurrent(m_hero->Position.Current() + m_hero->Orientation.Forwards2D() * m_moveSpeed * timeStep);
    // With a duration of 3, a spawn time of 1 and steps of 0.5, the time passed is 1 after the
    // second step, which isn't yet past the spawn time, so the unit comes on the third. The flag
    // keeps later steps from spawning more.
    if (!m_spawnedUnit && m_duration - m_inverseProgressTimer > m_timeAtWhichToSpawnUnit) {
        m_spawnedUnit = true;
        m_hero->EntityManager()->SpawnUnit(HeroAbilitySteps::UnitIdToSpawn(*m_hero), m_hero,
                                           m_hero->GetAbilityParams().m_targetPos);
    }
    return m_inverseProgressTimer <= 0;
}

void HeroAbilityCompMoveAndSpawnUnit::OnCompleted() {
    if (m_particles) m_particles->Stop();
    if (m_moveAnimation) m_moveAnimation->Stop();
    if (LockstepAttackable* health = LockstepAttackable::Of(*m_hero)) health->Kill();
}
