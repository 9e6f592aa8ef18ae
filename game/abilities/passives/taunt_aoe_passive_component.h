#pragma once

#include <optional>

#include "game/sim/entities/entity_component.h"
#include "game/units/attacks/tick_manager.h"

class TargetZone;

// Draws the attacks of all enemies in its zone to its unit.
class TauntAOEPassiveComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<TauntAOEPassiveComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void Taunt();

    engine::Ref<TargetZone> m_targetZone;
    Fixed m_tickRate = Fixed::One;  // as the stat has it; the tick keeps to a shortest one
    std::optional<TickManager::TickInstance> m_tick;
};
