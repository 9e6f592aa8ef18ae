/*
 * Runs an entity that lies in wait, strikes around itself once and then destroys itself. Init
 * takes radius and damage from the parent's stats, then either hands the entity to its
 * thrown-object component or sets it down. While active, each lockstep step advances one state
 * machine: Idle searches at intervals, a find starts the wind-up, and timers lead through attack
 * and aftermath to Destroy. The simulation works from Position.Current(), while effects and the
 * model use interpolated places, which must not flow back into it.
 */
#include "game/units/projectiles/range_attacking_entity.h"

#include "engine/shown/models/renderer.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_player.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/movement/thrown_object.h"
#include "game/units/spawning/entity_placement.h"
#include "game/units/targeting/targeting_component.h"

namespace {

void SetAllActive(const std::vector<engine::Ref<engine::SceneObject>>& objects, bool active) {
    for (const engine::Ref<engine::SceneObject>& object : objects) {
        if (object) object->SetActive(active);
    }
}

}  // namespace

void RangeAttackingEntity::Describe(engine::TypeBuilder<RangeAttackingEntity>& type) {
    type.Class<LockstepEntity>("RangeAttackingEntity");
    ENGINE_FIELDS(m_animator, m_toggleOffOnAttack, m_attackComp, m_moveCompThrownObj, m_targetingComponent,
                  m_frequencyOfCheckForUnitsInRange, m_effectIDToTriggerOnPreAttack, m_effectIDToTriggerOnAttack,
                  m_objectsLocalPlayerOnly, m_objectsRemotePlayerOnly, m_preAttackStateDuration, m_attackStateDuration,
                  m_postAttackStateDuration);
}

void RangeAttackingEntity::Init(LockstepEntity* parent, FixedVec3 position) {
    m_state = State::Idle;
    m_active = true;  // before anything throws it, which switches it off until it lands
    LockstepEntity::Init(parent, position);

    // One stands in for both stats when there is no parent, and is also the fallback handed to the
    // parent's own lookup.
    const auto parentStat = [&](UnitStatType stat) {
        return parent ? parent->GetStatValueAsFixed(stat, Fixed::One) : Fixed::One;
    };
    m_attackRadius = parentStat(UnitStatType::AbilityEffectRadius);
    m_damageAmount = parentStat(UnitStatType::AbilityDamage);
    if (m_moveCompThrownObj && parent) {
        m_moveCompThrownObj->InitPositionAndOrientation(*this, *parent, position, parent->Orientation.Current());
    } else {
        Position.Init(position);
    }
    m_effectsManager = GetComponent<UnitEffectsManager>();
    // An entity without a player counts as remote, so exactly one of the two object lists is
    // switched on.
    const bool isLocal = Player() && Player()->IsLocalPlayer();
    SetAllActive(m_objectsLocalPlayerOnly, isLocal);
    SetAllActive(m_objectsRemotePlayerOnly, !isLocal);
}

void RangeAttackingEntity::DeInit() {
    LockstepEntity::DeInit();
    if (m_attackComp) m_attackComp->DeInit();
}

void RangeAttackingEntity::ApplyUnitDefinition(const UnitDefinition* definition) {
    LockstepEntity::ApplyUnitDefinition(definition);
    if (m_attackComp) m_attackComp->ApplyUnitDefinition(definition);
}

void RangeAttackingEntity::LockstepSimulate(Fixed timeStep) {
    // While inactive it neither looks for targets nor runs down its timers, yet the thrown-object
    // component below still moves, since the flight takes place in that time.
    if (m_active) {
        LockstepEntity::LockstepSimulate(timeStep);
        SimulateState(timeStep);
    } else {
        Position.BeforeSimulate();  // or it would be drawn between its thrower and where it is
    }
    if (m_moveCompThrownObj) m_moveCompThrownObj->LockstepSimulate(timeStep);
}

void RangeAttackingEntity::SimulateState(Fixed timeStep) {
    if (m_state == State::Idle) return LookForUnitsInRange(timeStep);
    // Overshoot is dropped, because EnterState sets the full duration anew. With 0.5 to wait and
    // steps of 0.2 the timer reads 0.3, 0.1, -0.1, so the state ends on the third step. A duration
    // of zero still lasts until the next step.
    m_stateTimer -= timeStep;
    if (m_stateTimer > 0) return;
    if (m_state == State::PreAttack) {
        EnterState(State::Attack, m_attackStateDuration);
        OnAttack();
    } else if (m_state == State::Attack) {
        EnterState(State::PostAttack, m_postAttackStateDuration);
    } else {
        Destroy();
    }
}

void RangeAttackingEntity::LookForUnitsInRange(Fixed timeStep) {
    // The timer spaces out the searches. A search that finds nothing leaves the entity Idle for
    // another full interval.
    m_timeUntilNextUnitInRangeCheck -= timeStep;
    if (m_timeUntilNextUnitInRangeCheck > 0) return;
    m_timeUntilNextUnitInRangeCheck = m_frequencyOfCheckForUnitsInRange;
    FindUnitsInRange(m_targetingComponent->GetTargetFactionSet(), m_targetingComponent->GetTargetSubTypes());
    if (m_unitsInRange.empty()) return;
    EnterState(State::PreAttack, m_preAttackStateDuration);
    PlayEffect(m_effectIDToTriggerOnPreAttack);
}

void RangeAttackingEntity::FindUnitsInRange(EntityFactionSet factions, std::optional<UnitSubTypes> subTypes) {
    m_unitsInRange.clear();
    EntityManager()->GetAllAttackablesInsideRadius({.pos = Position.Current(),
                                                    .searchRangeOuter = m_attackRadius,
                                                    .factions = factions,
                                                    .affectedSubtypes = subTypes},
                                                   m_unitsInRange);
}

void RangeAttackingEntity::EnterState(State state, Fixed duration) {
    m_state = state;
    m_stateTimer = duration;
}

// Searches afresh instead of using the list that set off the wind-up: units that have left since
// are spared and new arrivals are struck. It does not touch the state, so SimulateState enters
// Attack first.
void RangeAttackingEntity::OnAttack() {
    // Whatever kind of unit woke it, the blast strikes all kinds.
    FindUnitsInRange(TargetFactions(), std::nullopt);
    m_attackComp->ApplyDamageToList(m_unitsInRange, {.knockback = KnockbackStrength::Medium,
                                                     .damageOriginPos = Position.Current(),
                                                     .customDamageAmount = m_damageAmount});
    PlayEffect(m_effectIDToTriggerOnAttack);
    SetAllActive(m_toggleOffOnAttack, false);
}

void RangeAttackingEntity::PlayEffect(const std::string& effectId) {
    if (m_effectsManager) m_effectsManager->PlayEffectGroup(effectId, Position.Interpolated());
}

// --- As it is shown

void RangeAttackingEntity::OnEnabled() {
    LockstepEntity::OnEnabled();
    // A reused entity would otherwise draw a streak from where its last trail ended.
    if (auto* const trail = sceneObject().GetComponentBelow<engine::TrailRenderer>()) trail->Clear();
    SetAllActive(m_toggleOffOnAttack, true);
}

void RangeAttackingEntity::OnUpdate() {
    PlaceModel(*this);
}
