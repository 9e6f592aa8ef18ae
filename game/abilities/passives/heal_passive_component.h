#pragma once

#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/health/status_effects.h"

class UnitAttachedVFX;

// Heals wounded friends around its unit, pulse by pulse: even a dead healer goes on until it leaves the arena.
class HealPassiveComponent : public HealPassiveBase {
public:
    static void Describe(engine::TypeBuilder<HealPassiveComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void HealPulse();
    bool MayHeal(LockstepEntity& entity) const;
    void UpdateAura();

    bool m_ignoreSelfForHeal = true;
    bool m_healTower = false;
    bool m_healGeneral = false;
    engine::Ref<UnitAttachedVFX> m_auraVFX;
    std::string m_healSoundID;

    Fixed m_frequencyTimer;  // until the next pulse
    Fixed m_healRange;
    StatusEffectStrength m_heal;
};
