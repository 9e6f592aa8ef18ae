/*
 * Declares an entity that strikes once, with its tuning values and working state. The fields
 * listed in Describe are its settings; the ones after them are written by Init and by the lockstep
 * simulation.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/sim/entities/entity.h"

class AttackComponentBase;
class MoveComponentThrownObject;
class TargetingComponent;
class UnitEffectsManager;

// A mine, a bomb, a thrown charge: waits until an enemy comes near, strikes all around itself once, and is gone.
class RangeAttackingEntity : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<RangeAttackingEntity>& type);

    // Passed through in this order and never backwards; Init starts again at Idle.
    enum class State { Idle, PreAttack, Attack, PostAttack };

    void Init(LockstepEntity* parent, FixedVec3 position) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void ApplyUnitDefinition(const UnitDefinition* definition) override;

    void SetActive(bool isActive) { m_active = isActive; }  // not while it flies
    bool IsActive() const { return m_active; }
    State CurrentState() const { return m_state; }
    void OnAttack();

    void OnEnabled() override;
    void OnUpdate() override;

private:
    void SimulateState(Fixed timeStep);
    void LookForUnitsInRange(Fixed timeStep);
    void FindUnitsInRange(EntityFactionSet factions, std::optional<UnitSubTypes> subTypes);
    void EnterState(State state, Fixed duration);
    void PlayEffect(const std::string& effectId);

    engine::Ref<engine::Animator> m_animator;
    // Hidden by OnAttack and shown again by OnEnabled, so that a reused entity looks whole.
    std::vector<engine::Ref<engine::SceneObject>> m_toggleOffOnAttack;
    engine::Ref<AttackComponentBase> m_attackComp;
    engine::Ref<MoveComponentThrownObject> m_moveCompThrownObj;
    engine::Ref<TargetingComponent> m_targetingComponent;
    Fixed m_frequencyOfCheckForUnitsInRange = Fixed::CreateFromInt(1);  // seconds between
    std::string m_effectIDToTriggerOnPreAttack;
    std::string m_effectIDToTriggerOnAttack;
    std::vector<engine::Ref<engine::SceneObject>> m_objectsLocalPlayerOnly;
    std::vector<engine::Ref<engine::SceneObject>> m_objectsRemotePlayerOnly;
    // Wind-up between finding a unit and the strike, which falls when this runs out.
    Fixed m_preAttackStateDuration;
    // The damage is dealt once, on entering Attack, so this and the next duration only put off
    // Destroy.
    Fixed m_attackStateDuration;
    Fixed m_postAttackStateDuration;

    Fixed m_timeUntilNextUnitInRangeCheck;  // kept when the entity is reused
    // Serves both for waking and for the strike.
    Fixed m_attackRadius = Fixed::CreateFromInt(1);
    Fixed m_damageAmount = Fixed::CreateFromInt(1);
    engine::Ref<UnitEffectsManager> m_effectsManager;
    State m_state = State::Idle;
    // Time left in the present state; not read while Idle.
    Fixed m_stateTimer;
    bool m_active = true;
    // Not owned. It is refilled before each use and must not be carried over to a later step.
    std::vector<LockstepEntity*> m_unitsInRange;  // as of the last look
};
