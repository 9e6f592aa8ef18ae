/*
 * Launches a volley of divers, each a small state machine with its own clock, and damages those
 * around each landing place. InitEffect works out the flight time from the distance and speed,
 * then draws a launch time and landing offset for each diver. The overall timer only decides when
 * a diver leaves Idle; from then on his own progress drives him through flight, crash, damage and
 * aftermath. The spell destroys its object once all are done, and the getters at the end turn the
 * clocks into fractions for display.
 */
#include "game/abilities/effects/pitlaunchers.h"

#include <algorithm>

#include "game/abilities/zones/circle.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/match_player.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/general_unit.h"

void SpellEffect_Pitlaunchers::Describe(engine::TypeBuilder<SpellEffect_Pitlaunchers>& type) {
    type.Class<SpellEffect>("SpellEffect_Pitlaunchers");
    ENGINE_FIELDS(m_knockbackStrength, m_flyInRandomOffset, m_flyInTimeOffsetMin, m_flyInTimeOffsetMax,
                  m_startTimeOverride, m_flySpeed);
}

void SpellEffect_Pitlaunchers::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect::InitEffect(entity, unitDef);
    m_targetArea = GetComponent<TargetZone_Circle>();
    m_targetArea->Init(unitDef, m_parentEntityRef);

    const Fixed startBehindGeneral(35);
    m_flatDistance = DistanceFromGeneral() + startBehindGeneral;
    // The crash is the last second of the flight, so it is taken off here. With the general 45
    // away the distance is 80; at speed 8 that is 10 seconds, 9 of flying and 1 of crashing.
    // DrawDivers needs this value, so it comes later.
    m_averageFlyTime = m_flatDistance / m_flySpeed - c_crashDuration;
    m_overallTimer = Fixed();
    // Without a hero ability there are no divers, and the first simulated step ends the spell.
    const QM::QMDataObjectPtr ability = entity.HeroAbilityDef();
    DrawDivers(ability ? ability->GetInt("amountOfSpawns") : 0);
}

// A player without a general throws from where the caster stands.
Fixed SpellEffect_Pitlaunchers::DistanceFromGeneral() const {
    const LockstepEntity* thrower = m_player ? m_player->GetGeneralUnit() : nullptr;
    if (!thrower) thrower = m_entity->Parent();
    // Height is ignored. With neither a general nor a parent the distance is 0, which leaves just
    // the stretch behind the general.
    return thrower ? (m_targetPos - thrower->Position.Current()).MagnitudeXZ() : Fixed();
}

void SpellEffect_Pitlaunchers::DrawDivers(int count) {
    m_divers.clear();
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    Fixed launchTime;
    for (int i = 0; i < count; ++i) {
        // Gaps add up, so each launch follows from the one before. The draws come from the
        // simulation's shared generator; their order (time, x, z) must stay the same on all
        // machines.
        launchTime += random.Range(m_flyInTimeOffsetMin, m_flyInTimeOffsetMax);
        const Fixed x = random.Range(-m_flyInRandomOffset, m_flyInRandomOffset);
        const Fixed z = random.Range(-m_flyInRandomOffset, m_flyInRandomOffset);

        Diver& diver = m_divers.emplace_back();
        diver.launchTime = launchTime;
        // On a clock that starts at the launch: whoever is launched later also flies longer.
        diver.crashStart = launchTime + m_averageFlyTime;
        // A start above 0 puts the diver part of the way along at launch and shortens his flight
        // by as much, since crashStart doesn't move with it.
        diver.progress.Init(m_startTimeOverride);
        diver.landingOffset = FixedVec3(x, Fixed(), z);
    }
}

void SpellEffect_Pitlaunchers::LockstepSimulate(Fixed timeStep) {
    m_overallTimer += timeStep;
    for (Diver& diver : m_divers) Advance(diver, timeStep);
    const auto isDone = [](const Diver& diver) { return diver.state == State::Done; };
    // The condition also holds for an empty list. Destroying comes after the loop, when no diver
    // is being advanced any more.
    if (std::all_of(m_divers.begin(), m_divers.end(), isDone)) m_entity->Destroy();
}

void SpellEffect_Pitlaunchers::Advance(Diver& diver, Fixed timeStep) {
    // This comes before any change to progress and runs in the resting states too.
    diver.progress.BeforeSimulate();
    Fixed& progress = diver.progress.Current;
    const Fixed crashEnd = diver.crashStart + c_crashDuration;
    switch (diver.state) {
        case State::Idle:
            // A diver changes state at most once per step, and the step of the launch doesn't yet
            // move his clock.
            if (m_overallTimer >= diver.launchTime) diver.state = State::Flying;
            break;
        case State::Flying:
            progress += timeStep;
            if (progress >= diver.crashStart) diver.state = State::Crashing;
            break;
        case State::Crashing:
            progress += timeStep;
            if (progress > crashEnd) diver.state = State::Damage;
            break;
        case State::Damage:
            // Damage is a state of its own that lasts a single step, so each diver hurts his
            // surroundings exactly once however long the step is. His clock stands still
            // meanwhile.
            DealAOEDamage(diver);
            diver.state = State::PostDamage;
            break;
        case State::PostDamage:
            progress += timeStep;
            if (progress > crashEnd + c_postDamageDuration) diver.state = State::Done;
            break;
        case State::Done:
            break;
    }
}

void SpellEffect_Pitlaunchers::DealAOEDamage(const Diver& diver) {
    // The zone lends only its radius and filters; the search is centred on this diver's landing
    // place. A unit within reach of several landings is therefore hit by each of them.
    const FixedVec3 place = m_entity->Position.Current() + diver.landingOffset;
    std::vector<LockstepEntity*> victims;
    m_entityMgr->GetAllAttackablesInsideRadius({.pos = place,
                                                .searchRangeOuter = m_targetArea->Radius(),
                                                .factions = m_targetArea->GetTargetFactionSet(),
                                                .affectedSubtypes = m_targetArea->GetTargetSubTypes(),
                                                .checkType = m_targetArea->CheckType()},
                                               victims);
    m_attackComponent->ApplyDamageToList(victims, {.knockback = m_knockbackStrength, .damageOriginPos = place});
}

// --- For what is shown

float SpellEffect_Pitlaunchers::GetFlightNormalizedProgress(int idx) const {
    const Diver& diver = m_divers.at(idx);
    // Flight and crash share one scale. With crashStart at 9, a clock of 4.5 gives 0.45, and the
    // crash begins at 0.9.
    const Fixed untilImpact = diver.crashStart + c_crashDuration;
    return std::clamp(diver.progress.Interpolated() / untilImpact.FloatValue(), 0.0f, 1.0f);
}

Fixed SpellEffect_Pitlaunchers::GetCrashNormalizedDurationFraction(int idx) const {
    // For the same diver this is 1 / 10, so the last tenth of the normalized flight is the crash.
    return c_crashDuration / (m_divers.at(idx).crashStart + c_crashDuration);
}

float SpellEffect_Pitlaunchers::GetPostDamageNormalizedProgress(int idx) const {
    const Diver& diver = m_divers.at(idx);
    // Done counts as outside too, so the value drops back to 0 when the aftermath ends.
    if (diver.state != State::PostDamage) return 0;
    const Fixed end = diver.crashStart + c_crashDuration + c_postDamageDuration;
    return std::clamp(diver.progress.Interpolated() / end.FloatValue(), 0.0f, 1.0f);
}
