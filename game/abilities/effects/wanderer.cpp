/*
 * Drives a spell that travels from unit to unit as a state machine. After spawning it looks for
 * the nearest suitable unit, moves there, acts on it, lingers and looks again; if nobody is found
 * it waits and retries. It dies when the acts are used up or the wait has lasted too long. Derived
 * classes say whom to seek and what the act does, and set m_maxActs. The current unit is the goal,
 * while the previous one is followed during the linger and left out of the next search.
 */
#include "game/abilities/effects/wanderer.h"

#include "game/abilities/zones/target_zone.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_tower.h"

void SpellEffect_Wanderer::Describe(engine::TypeBuilder<SpellEffect_Wanderer>& type) {
    type.Class<SpellEffect>("SpellEffect_Wanderer");
    ENGINE_FIELDS(m_particleSystems, m_spawnDuration, m_findNewTargetWhenNoTargetFrequency, m_deathDuration,
                  m_spawnSFXID, m_loopSFXID, m_moveToNewUnitSFXID, m_loopSFXFadeOut);
}

void SpellEffect_Wanderer::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect::InitEffect(entity, unitDef);
    // The zone has to be ready before the first search, which comes once the spawn time is over.
    if (m_targetZone) m_targetZone->Init(unitDef, m_parentEntityRef);
    m_state = State::Spawn;
    m_stateTimer = m_findNewTargetWhenNoTargetTimer = Fixed();
    m_actsCompleted = 0;
    m_maxRangeToNextUnit = entity.GetStatValueAsFixed(UnitStatType::AbilityRange, Fixed());
    m_movementSpeed = entity.GetStatValueAsFixed(UnitStatType::MovementSpeed, Fixed::One);

    ToggleParticleSystems(true);
    Present([&](BattleSound& sound) {
        sound.PlaySound(m_spawnSFXID, m_targetPos.ToVector3());
        sound.SwitchSound(*this, m_loopSFXID, *m_entity, m_loopSFXFadeOut);
    });
}

void SpellEffect_Wanderer::DeInitEffect() {
    m_currentUnit.Clear();
    m_previousUnit.Clear();
}

// --- Step by step

void SpellEffect_Wanderer::LockstepSimulate(Fixed timeStep) {
    // Compared with squared distances: the act starts within about 3.16 units.
    constexpr Fixed c_reachSqr = Fixed::CreateFromInt(10);
    // The time before this step is kept, so a duration is checked against full steps already spent
    // in the state.
    const Fixed timeInState = m_stateTimer;
    m_stateTimer += timeStep;
    LockstepEntity* const current = m_currentUnit.Get();

    switch (m_state) {
        case State::Spawn:
            if (timeInState >= m_spawnDuration) FindNextUnit();
            break;
        case State::MovingToNewUnit:
            // The unit may have vanished on the way. The next one is sought at once, and no act is
            // counted.
            if (!current) return FindNextUnit();
            MoveToTargetUnit(*current, timeStep);
            if (GetDistanceSqrToTargetUnit(*current) <= c_reachSqr) Enter(State::Acting);
            break;
        case State::Acting:
            if (!current) return FindNextUnit();
            MoveToTargetUnit(*current, timeStep);
            // Acting lasts one step, as VisitUnit goes on to Lingering. The cast to a unit holds
            // because FindNextUnit stores nothing but units.
            VisitUnit(*current->AsUnit());
            break;
        case State::Lingering:
            if (const LockstepEntity* const previous = m_previousUnit.Get()) MoveToTargetUnit(*previous, timeStep);
            if (timeInState < m_lingerDuration) return;
            // The acts are checked only after the linger, so the last unit gets its full linger
            // too.
            if (m_actsCompleted >= m_maxActs) return Kill();
            FindNextUnit();
            break;
        case State::WaitingToFindNewUnit:
            // This limit runs from the first failed search; the retries in between don't extend
            // it.
            if (timeInState >= m_maxWaitTimeWithoutTarget) return Kill();
            if (m_findNewTargetWhenNoTargetTimer >= m_findNewTargetWhenNoTargetFrequency) {
                m_findNewTargetWhenNoTargetTimer = Fixed();
                FindNextUnit();
            }
            m_findNewTargetWhenNoTargetTimer += timeStep;
            break;
        case State::Death:
            if (m_stateTimer > m_deathDuration) m_entity->Destroy();
            break;
    }
}

void SpellEffect_Wanderer::Enter(State state) {
    if (m_state == state) return;  // a search in vain doesn't start the wait anew
    m_state = state;
    m_stateTimer = Fixed();
}

void SpellEffect_Wanderer::VisitUnit(UnitBase& unit) {
    // A unit can stop being attackable between being chosen and being reached. The spell then
    // lingers all the same, but the act isn't counted.
    if (unit.IsAttackable()) {
        LockstepAttackable& health = *LockstepAttackable::Of(unit);
        ActOn(unit, health);
        ++m_actsCompleted;
        Present([&](BattleSound& sound) {
            const std::string& effectGroup = EffectGroupFor(health);
            auto* const effects = GetComponent<UnitEffectsManager>();
            if (effects && !effectGroup.empty()) ShowActOn(unit, *effects, effectGroup);
            sound.SwitchSound(*this, m_actSFXID, WhereActIsHeard(unit), m_loopSFXFadeOut);
        });
    }
    // This is set even when there was no act, so the same unit isn't chosen again right away.
    m_previousUnit = unit;
    m_currentUnit.Clear();
    Enter(State::Lingering);
}

void SpellEffect_Wanderer::FindNextUnit() {
    UnitBase* const next = NearestUnit();
    m_currentUnit = next;
    Enter(next ? State::MovingToNewUnit : State::WaitingToFindNewUnit);
    Present([&](BattleSound& sound) {
        if (next) return sound.PlaySoundOn(m_moveToNewUnitSFXID, *m_entity);
        sound.SwitchSound(*this, m_loopSFXID, *m_entity, m_loopSFXFadeOut);
    });
}

// The later of two that are equally near.
UnitBase* SpellEffect_Wanderer::NearestUnit() const {
    UnitBase* nearest = nullptr;
    // Starting from the squared range makes it the limit as well: with a range of 5, a unit at
    // exactly 5 still counts and one beyond it doesn't.
    Fixed nearestSqr = m_maxRangeToNextUnit * m_maxRangeToNextUnit;
    for (LockstepEntity* const entity : TargetsInZone()) {
        UnitBase* const unit = entity->AsUnit();
        // The previous unit stays excluded until another has been visited, so a lone target gets
        // one visit and the spell then waits. Towers are never visited.
        if (!unit || !unit->IsAttackable() || m_previousUnit == unit || dynamic_cast<UnitTower*>(unit)) continue;
        const Fixed distanceSqr = GetDistanceSqrToTargetUnit(*unit);
        // The distance is tested first, so Seeks is asked only about units that would become the
        // nearest.
        if (distanceSqr > nearestSqr || !Seeks(*unit, *LockstepAttackable::Of(*unit))) continue;
        nearest = unit;
        nearestSqr = distanceSqr;
    }
    return nearest;
}

Fixed SpellEffect_Wanderer::GetDistanceSqrToTargetUnit(const LockstepEntity& unit) const {
    return (unit.Position.Current() - m_entity->Position.Current()).MagnitudeSquaredXZ();
}

void SpellEffect_Wanderer::MoveToTargetUnit(const LockstepEntity& unit, Fixed timeStep) {
    if (IsCloseEnough(GetDistanceSqrToTargetUnit(unit))) return;
    const FixedVec3 place = m_entity->Position.Current();
    const FixedVec3 direction = (unit.Position.Current() - place).Normalized();
    // The distance covered depends on speed and step alone: speed 4 and a step of 0.1 move it by
    // 0.4.
    m_entity->Position.SetCurrent(place + direction * m_movementSpeed * timeStep);
}

void SpellEffect_Wanderer::Kill() {
    // The object lives on for m_deathDuration, which gives particles already emitted and the
    // fading sound time to end.
    Enter(State::Death);
    ToggleParticleSystems(false);
    Present([&](BattleSound& sound) { sound.StopSound(*this, m_loopSFXFadeOut); });
}

// --- What is seen of it

const std::string& SpellEffect_Wanderer::EffectGroupFor(const LockstepAttackable& health) const {
    const float height = health.CollisionHeight.FloatValue();
    constexpr float c_vfxMediumHeight = 3;
    constexpr float c_vfxLargeHeight = 6;
    // An empty ID passes the choice on to the next larger size: a unit of height 2 without a small
    // effect gets the medium one, and failing that the large one. The result may still be empty,
    // which VisitUnit checks.
    if (height < c_vfxMediumHeight && !m_smallVfxID.empty()) return m_smallVfxID;
    if (height < c_vfxLargeHeight && !m_mediumVfxID.empty()) return m_mediumVfxID;
    return m_largeVfxID;
}

void SpellEffect_Wanderer::ToggleParticleSystems(bool on) {
    Present([&] {
        for (const engine::Ref<engine::ParticleSystem>& particles : m_particleSystems) {
            // Switching off only stops the emission, so particles already in the air aren't cut
            // short.
            particles->emissionEnabled = on;
            if (on) particles->Play();
        }
    });
}
