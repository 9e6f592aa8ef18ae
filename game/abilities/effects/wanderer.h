#pragma once

#include "engine/shown/models/particle_system.h"
#include "game/abilities/effects/spell_effect.h"

class LockstepAttackable;
class UnitEffectsManager;

// Moves its spell over the arena: to the nearest unit that it seeks, where it acts once and stays for a moment, then to
// the next, until it has acted often enough or found nobody for too long. It acts without being switched on, and ends
// its spell.
class SpellEffect_Wanderer : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Wanderer>& type);

    enum class State { Spawn, MovingToNewUnit, Acting, Lingering, WaitingToFindNewUnit, Death };

    void LockstepSimulate(Fixed timeStep) override;
    State GetState() const { return m_state; }

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void DeInitEffect() override;

    // --- What kinds of wanderer decide. Towers, and the unit that it visited last, are never asked about.
    virtual bool Seeks(UnitBase& unit, const LockstepAttackable& health) const = 0;
    virtual void ActOn(UnitBase& unit, LockstepAttackable& health) = 0;
    virtual void ShowActOn(UnitBase& unit, UnitEffectsManager& effects, const std::string& effectGroup) = 0;
    virtual LockstepEntity& WhereActIsHeard(UnitBase& unit) = 0;
    virtual bool IsCloseEnough(Fixed /*distanceSqr*/) const { return false; }  // to rest there

    // --- Content, under names that each kind gives. Times are seconds.
    Fixed m_lingerDuration = Fixed::Half;
    Fixed m_maxWaitTimeWithoutTarget = Fixed::One;
    std::string m_smallVfxID;  // by the height of the unit
    std::string m_mediumVfxID;
    std::string m_largeVfxID;
    std::string m_actSFXID;

    int m_maxActs = 0;

private:
    void VisitUnit(UnitBase& unit);
    void FindNextUnit();
    UnitBase* NearestUnit() const;
    Fixed GetDistanceSqrToTargetUnit(const LockstepEntity& unit) const;  // along the ground
    void MoveToTargetUnit(const LockstepEntity& unit, Fixed timeStep);
    void Enter(State state);
    void Kill();
    const std::string& EffectGroupFor(const LockstepAttackable& health) const;
    void ToggleParticleSystems(bool on);

    std::vector<engine::Ref<engine::ParticleSystem>> m_particleSystems;
    Fixed m_spawnDuration = Fixed::One;
    Fixed m_findNewTargetWhenNoTargetFrequency = Fixed::Half;
    Fixed m_deathDuration = Fixed::One;
    std::string m_spawnSFXID;
    std::string m_loopSFXID;
    std::string m_moveToNewUnitSFXID;
    float m_loopSFXFadeOut = 1;

    State m_state = State::Spawn;
    Fixed m_stateTimer;
    Fixed m_findNewTargetWhenNoTargetTimer;
    EntityHandle m_currentUnit;
    EntityHandle m_previousUnit;
    Fixed m_maxRangeToNextUnit;
    Fixed m_movementSpeed;
    int m_actsCompleted = 0;
};
