/*
 * Declares a passive component that gives its player's deck resources at a steady period, with its
 * settings, its stat values and its running timer.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/clip_player.h"
#include "game/sim/entities/entity_component.h"

// A hero that earns resource for its player while it lives.
class ResourceGenerationPassiveComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<ResourceGenerationPassiveComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void Generate();

    std::vector<engine::Ref<engine::ClipPlayer>> m_vfxAnimationOnGeneration;
    std::string m_audioOnResourceGeneration;

    // Init overwrites amount and period with stats that fall back to zero, so these defaults don't
    // last into simulation.
    Fixed m_resourceGainAmount = Fixed::One;
    Fixed m_generationRate = Fixed::One;  // seconds between two gains
    // Time since the last gain, including the remainder carried over.
    Fixed m_generationTimer;
};
