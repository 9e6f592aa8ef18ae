#pragma once

#include "engine/shown/models/particle_system.h"
#include "game/abilities/general/base.h"
#include "game/abilities/general/vesperine_life_drain_view.h"

// Drains every enemy on the field but towers and generals, from the animation's impact on. The ability's damage is
// shared among them; what they lose heals the general's tower and the general.
class GeneralAbilityComp_VesperineLifeDrain : public GeneralAbilityComp_Base {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityComp_VesperineLifeDrain>& type);
    using Victim = LifeDrainVictim;

    void Init(HeroUnit& general) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnImpactEvent() override;

    const std::vector<Victim>& Victims() const { return m_victims; }  // in the order in which they joined

private:
    bool DrainsAnything() const { return m_attackDuration > 0 && m_ticksPerSecond > 0; }
    void FindTower();
    bool IsTowerStanding() const;
    void UpdateVictimSet();
    bool IsVictim(const LockstepEntity& entity) const;
    void ApplyDamageTicks(Fixed dT);
    void DrainVictim(LockstepEntity& victim);
    void ApplyHeal(Fixed damageDone);
    Fixed HealLimit() const;  // the top of the general's present half of its health
    void HandleTowerDeath();
    template <class Tell>
    void PresentDrain(const Tell& tell) const;  // to the view, where the general has one

    Fixed m_attackDuration;  // seconds from the impact on
    Fixed m_ticksPerSecond;  // of each victim
    Fixed m_damageToTowerHealRatio;
    engine::Ref<engine::Transform> m_towerVFXTransform;
    std::vector<engine::Ref<engine::ParticleSystem>> m_towerParticleSystems;

    std::vector<Victim> m_victims;
    bool m_hasAttackStarted = false;
    Fixed m_attackTimer;    // seconds left
    Fixed m_damagePerTick;  // of all victims together
    EntityHandle m_tower;   // the general's own
    bool m_handledTowerDeath = false;
};
