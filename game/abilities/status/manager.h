#pragma once

#include "game/abilities/status/base.h"
#include "game/core/pools/slot_map.h"

// The status effects that act on one unit, one of each type: further applications join the one that is there.
class StatusEffectManager : public UnitStatusEffects {
public:
    explicit StatusEffectManager(const StatusEffectVictim& victim) : m_victim(victim) {}

    using UnitStatusEffects::AddStatusEffect;
    void AddStatusEffect(StatusEffectData& data, Fixed damage, Fixed duration, Fixed tickRate, bool showVFX,
                         LockstepEntity* sourceEntity) override;
    // To all units among them, from no source.
    static void AddStatusEffectToList(const std::vector<LockstepEntity*>& targets, StatusEffectData& data, Fixed damage,
                                      Fixed duration, Fixed tickRate, bool showVFX);
    void RemoveStatusEffect(StatusEffectType type) override;
    void RemoveStatusEffect(StatusEffectType type, const LockstepEntity& sourceEntity) override;

    void LockstepSimulate(Fixed timestep) override;
    void Cleanup() override;
    std::vector<StatusEffectType> GetCurrentStatusEffects() const override;

private:
    const StatusEffectVictim m_victim;
    // Shared, as an effect may be removed by what its own hit leads to.
    QM::SlotMap<StatusEffectType, std::shared_ptr<StatusEffectBase>> m_effects;
};
