#pragma once

#include "game/abilities/effects/spell_effect.h"
#include "game/units/attacks/tick_manager.h"

// Hurts everybody in the zone again and again, from when it is switched on until its time is up.
class SpellEffect_DamageOverTime : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_DamageOverTime>& type);

    void EnableEffect(bool enabled, std::optional<Fixed> duration) override;
    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void DeInitEffect() override { m_tick.reset(); }
    virtual void OnTick(const std::vector<LockstepEntity*>& victims);

    std::optional<TickManager::TickInstance> m_tick;  // once it was switched on

private:
    UnitStatType m_damageStat = UnitStatType::AbilityDamage;
    Fixed m_damagePerTick;  // 0: by the attack component
};

// Its caster regains health for each one hurt.
class SpellEffect_LifedrainOverTime : public SpellEffect_DamageOverTime {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_LifedrainOverTime>& type);

    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void OnTick(const std::vector<LockstepEntity*>& victims) override;

private:
    Fixed m_lifedrainAmount;  // for each victim
};
