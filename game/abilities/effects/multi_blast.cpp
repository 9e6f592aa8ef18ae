/*
 * Plans a series of blasts when the spell starts and sets them off as its clock passes their
 * times. InitEffect draws the times and offsets from the shared game random generator, then sets
 * the spell's life by the last of them. Each blast hits whoever is in the target area at that
 * moment; the offsets play no part in the damage and only serve the display. Clock, times and
 * offsets all go into the sync hash.
 */
#include "game/abilities/effects/multi_blast.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/abilities/spells/aoe.h"
#include "game/abilities/zones/target_zone.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/units/attacks/attack_component_base.h"

void SpellEffect_MultiBlast::Describe(engine::TypeBuilder<SpellEffect_MultiBlast>& type) {
    type.Class<SpellEffect>("SpellEffect_MultiBlast");
    ENGINE_FIELDS(m_knockbackStrength, m_targetArea, m_timeBeforeEachBlast, m_blastTimeOffsetMin, m_blastTimeOffsetMax,
                  m_randomPosOffsetMax);
}

void SpellEffect_MultiBlast::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect::InitEffect(entity, unitDef);
    m_targetArea->Init(unitDef, m_parentEntityRef);
    m_currentTimerValue = Fixed();
    // The times must be drawn before the life is set, since the last one decides it: a last blast
    // at 2.5 seconds gives 5.5. Without blasts the life is just the 3 seconds.
    DrawBlasts(entity.GetStatValueAsInt(UnitStatType::AbilityUnitCount, 1));

    const Fixed timeToFade(3);
    const Fixed lastBlast = m_blastTimings.empty() ? Fixed() : m_blastTimings.back();
    if (auto* const spell = GetComponent<SpellAOE>()) spell->SetTimeToLive(lastBlast + timeToFade);
}

void SpellEffect_MultiBlast::DrawBlasts(int count) {
    m_blastOriginOffsets.clear();
    m_blastTimings.clear();
    // This generator belongs to the simulation, so the number and order of draws (x, z, then time)
    // must be the same on every machine, or all later draws differ too.
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    Fixed time;
    for (int i = 0; i < count; ++i) {
        const Fixed x = Fixed::Cos(Fixed::Sqrt(random.Range(Fixed::Zero, Fixed::One)));
        const Fixed z = Fixed::Sin(Fixed::Sqrt(random.Range(Fixed::Zero, Fixed::One)));
        m_blastOriginOffsets.push_back(FixedVec3(x, Fixed(), z) * m_randomPosOffsetMax);
        // Times add up, so the random part shifts all later blasts as well. They stay ascending as
        // long as no gap is negative.
        time += m_timeBeforeEachBlast + random.Range(m_blastTimeOffsetMin, m_blastTimeOffsetMax);
        m_blastTimings.push_back(time);
    }
}

void SpellEffect_MultiBlast::LockstepSimulate(Fixed timeStep) {
    const Fixed previous = m_currentTimerValue;
    m_currentTimerValue += timeStep;
    for (const Fixed timing : m_blastTimings) {
        // The interval is open at the start and closed at the end, so a blast falls into one step
        // only: one due at 1.0 fires in the step from 0.9 to 1.0, not in the next. Two due in the
        // same step both deal damage.
        if (timing > previous && timing <= m_currentTimerValue) DealAOEDamage();
    }
}

void SpellEffect_MultiBlast::DealAOEDamage() {
    const std::vector<LockstepEntity*> victims = m_targetArea->GetTargetEntities();
    m_attackComponent->ApplyDamageToList(
        victims, {.knockback = m_knockbackStrength, .damageOriginPos = m_entity->Position.Current()});
}

Fixed SpellEffect_MultiBlast::GetRemainingTimeToLive() const {
    const auto* const spell = GetComponent<SpellAOE>();
    return spell ? spell->RemainingTimeToLive() : Fixed(-1);
}

void SpellEffect_MultiBlast::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    // Raw fixed-point bits are combined, so even the smallest difference in a time or in the clock
    // changes the sum.
    std::int32_t sum = static_cast<std::int32_t>(m_blastTimings.size()) ^ m_currentTimerValue.RawValue;
    for (const FixedVec3& offset : m_blastOriginOffsets) sum ^= offset.CalcHashForSyncCheck();
    for (const Fixed timing : m_blastTimings) sum ^= timing.RawValue;
    hash.Add(sum, EntitySyncHashID::SpellEffectMultiBlast);
}
