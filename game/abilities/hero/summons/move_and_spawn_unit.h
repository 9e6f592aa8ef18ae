#pragma once

#include "engine/shown/models/particle_system.h"
#include "engine/shown/motion/clip_player.h"
#include "game/units/attacks/hero_ability_component_base.h"

// The hero walks straight on, leaves a unit at the target point on its way, and dies at the end.
class HeroAbilityCompMoveAndSpawnUnit : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompMoveAndSpawnUnit>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnCompleted() override;

private:
    Fixed m_moveSpeed;  // each second
    Fixed m_timeAtWhichToSpawnUnit;
    engine::Ref<engine::ParticleSystem> m_particles;
    engine::Ref<engine::ClipPlayer> m_moveAnimation;

    Fixed m_duration;
    Fixed m_inverseProgressTimer;  // seconds left
    bool m_spawnedUnit = false;
};
