#pragma once

#include "game/sim/entities/entity.h"

// Lays a line of burning spots from its caster towards the target, one after another.
class WallOfFireSpell : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<WallOfFireSpell>& type);

    enum class State { PreAttack, Attack, PostAttack };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;
    void OnUpdate() override;

private:
    void SpawnFireSpot();

    Fixed m_amountOfFireSpots;
    Fixed m_timeBetweenFireSpots;  // seconds
    Fixed m_distanceBetweenFireSpots;

    Fixed m_amountOfFireSpotsSpawned;
    Fixed m_timerBetweenFireSpots;
    State m_state = State::PreAttack;
    FixedVec3 m_wallDirection;
    FixedVec3 m_wallOrigin;
};
