/*
 * Steps through three states to spawn burning spots at even distances along a line fixed at the
 * cast. One timer spaces the spots, and their running count both places the next one and ends the
 * spell, which is destroyed on the step after the last spot.
 */
#include "game/abilities/spells/named/wall_of_fire_spell.h"

#include "game/sim/entities/entity_manager.h"
#include "game/units/spawning/entity_placement.h"

void WallOfFireSpell::Describe(engine::TypeBuilder<WallOfFireSpell>& type) {
    type.Class<LockstepEntity>("WallOfFireSpell");
    ENGINE_FIELDS(m_amountOfFireSpots, m_timeBetweenFireSpots, m_distanceBetweenFireSpots);
}

void WallOfFireSpell::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    StandWithParent(*this, parent);
    m_wallOrigin = Position.Current();
    m_wallDirection = (target - m_wallOrigin).Normalized();
    m_amountOfFireSpotsSpawned = Fixed::Zero;
    m_timerBetweenFireSpots = Fixed::Zero;
    m_state = State::PreAttack;
}

void WallOfFireSpell::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    switch (m_state) {
        case State::PreAttack:
            m_timerBetweenFireSpots = m_timeBetweenFireSpots;  // the first spot is due
            m_state = State::Attack;
            return;
        case State::Attack:
            m_timerBetweenFireSpots += timeStep;
            // The interval must be exceeded, not just met, and the timer restarts from zero. With
            // steps of 0.25 and an interval of 0.5, a spot follows the last after 0.75 seconds.
            if (m_timerBetweenFireSpots > m_timeBetweenFireSpots) SpawnFireSpot();
            if (m_amountOfFireSpotsSpawned >= m_amountOfFireSpots) m_state = State::PostAttack;
            return;
        case State::PostAttack:
            Destroy();
    }
}

void WallOfFireSpell::SpawnFireSpot() {
    // The count is read before it is raised, so the first spot lies on the origin; at a distance
    // of 3 the next ones lie 3 and 6 units along.
    const FixedVec3 way = (m_wallDirection * m_distanceBetweenFireSpots) * m_amountOfFireSpotsSpawned;
    EntityManager()->SpawnUnit("abilityPoolOfAOE", this, m_wallOrigin + way);
    m_amountOfFireSpotsSpawned += Fixed::One;
    m_timerBetweenFireSpots = Fixed::Zero;
}

void WallOfFireSpell::OnUpdate() {
    PlaceModel(*this);
}
