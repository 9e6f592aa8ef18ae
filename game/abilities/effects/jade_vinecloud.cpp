/*
 * Heals units one at a time, as the healing part of a wandering spell. The base class chooses
 * units, travels and counts the acts; it asks Seeks who is worth a visit, calls ActOn on arrival
 * and then lets ShowActOn and WhereActIsHeard place the effects. Seeks and ActOn share one
 * threshold for generals, half of the initial health, and have to agree on it.
 */
#include "game/abilities/effects/jade_vinecloud.h"

#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"

namespace {

Fixed HalfHealth(const LockstepAttackable& health) {
    return Fixed(health.InitialHP()) / 2;
}

}  // namespace

void SpellEffect_JadeVinecloud::Describe(engine::TypeBuilder<SpellEffect_JadeVinecloud>& type) {
    type.Class<SpellEffect_Wanderer>("SpellEffect_JadeVinecloud");
    type.Field("m_postHealDuration", &SpellEffect_JadeVinecloud::m_lingerDuration);
    type.Field("m_maxWaitTimeWithNoHealTarget", &SpellEffect_JadeVinecloud::m_maxWaitTimeWithoutTarget);
    type.Field("m_healSmallVfxID", &SpellEffect_JadeVinecloud::m_smallVfxID);
    type.Field("m_healMediumVfxID", &SpellEffect_JadeVinecloud::m_mediumVfxID);
    type.Field("m_healLargeVfxID", &SpellEffect_JadeVinecloud::m_largeVfxID);
    type.Field("m_healSFXID", &SpellEffect_JadeVinecloud::m_actSFXID);
}

void SpellEffect_JadeVinecloud::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_Wanderer::InitEffect(entity, unitDef);
    m_maxActs = entity.GetStatValueAsInt(UnitStatType::HealCount, 2);
    m_healAmountPerHeal = entity.GetStatValueAsFixed(UnitStatType::HealAmount, Fixed());
}

bool SpellEffect_JadeVinecloud::Seeks(UnitBase& unit, const LockstepAttackable& health) const {
    // A general standing exactly at the half is passed over, because ActOn would cut his heal to 0
    // and the visit would be wasted.
    if (unit.AsGeneral() && health.CurrentHP() == HalfHealth(health)) return false;
    return health.GetHealthBarPercentageFixed() < Fixed::One;
}

void SpellEffect_JadeVinecloud::ActOn(UnitBase& unit, LockstepAttackable& health) {
    Fixed amount = m_healAmountPerHeal;
    if (unit.AsGeneral()) {
        // With 1000 initial health and a heal of 100, a general at 450 gets 50 and stops at the
        // half, while one at 300 gets the full 100. Above the half the difference is negative and
        // the amount stays whole.
        const Fixed upToHalf = HalfHealth(health) - health.CurrentHP();
        if (upToHalf >= 0 && upToHalf <= amount) amount = upToHalf;
    }
    health.ApplyHeal(m_entity, amount);
}

void SpellEffect_JadeVinecloud::ShowActOn(UnitBase& unit, UnitEffectsManager& effects, const std::string& effectGroup) {
    effects.PlayEffectGroup(effectGroup, true, &unit.transform(), {}, -1);
}

LockstepEntity& SpellEffect_JadeVinecloud::WhereActIsHeard(UnitBase& unit) {
    return unit;
}
