#pragma once

#include <memory>
#include <optional>

#include "game/units/attacks/attack_component_base.h"
#include "game/units/attacks/tick_manager.h"

class EffectGroup;

// Strikes the area around its entity on every tick. An effect plays on each victim for as long as it stays inside.
class AttackOnTickComponent : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<AttackOnTickComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;

private:
    struct AttackTarget {
        EntityHandle Entity;
        std::shared_ptr<EffectGroup> PlayingEffect;
    };
    void TickAttack();
    void ShowHitEffectOn(LockstepEntity& victim);
    void StopHitEffects();

    std::string m_hitVFX;
    bool m_useDuration = false;
    UnitStatType m_durationStat = UnitStatType::Duration;

    std::optional<TickManager::TickInstance> m_tick;
    std::vector<AttackTarget> m_targetsInRange;
    int m_damageTicks = 0;
};
