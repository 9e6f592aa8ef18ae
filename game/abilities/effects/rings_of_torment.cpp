/*
 * Strikes one unit after another, as the damaging part of a wandering spell. The base class looks
 * for the next unit, moves there and counts the acts up to m_maxActs; this class filters out those
 * without health, applies the attack and shows the impact. The damage and the number of hits are
 * read once at the start, so later changes to the stats don't affect a running spell.
 */
#include "game/abilities/effects/rings_of_torment.h"

#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/spawning/gameplay_space.h"

void SpellEffect_RingsOfTorment::Describe(engine::TypeBuilder<SpellEffect_RingsOfTorment>& type) {
    type.Class<SpellEffect_Wanderer>("SpellEffect_RingsOfTorment");
    // The inherited member is registered under a name of this spell's own, so the string and the
    // member differ. Renaming the string changes the name the field is known by.
    type.Field("m_postHitDuration", &SpellEffect_RingsOfTorment::m_lingerDuration);
    ENGINE_FIELDS(m_stickinessDistance);
    type.Field("m_maxWaitTimeWithNoHitTarget", &SpellEffect_RingsOfTorment::m_maxWaitTimeWithoutTarget);
    type.Field("m_hitSmallVfxID", &SpellEffect_RingsOfTorment::m_smallVfxID);
    type.Field("m_hitMediumVfxID", &SpellEffect_RingsOfTorment::m_mediumVfxID);
    type.Field("m_hitLargeVfxID", &SpellEffect_RingsOfTorment::m_largeVfxID);
    type.Field("m_hitSFXID", &SpellEffect_RingsOfTorment::m_actSFXID);
}

void SpellEffect_RingsOfTorment::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_Wanderer::InitEffect(entity, unitDef);
    // This has to be set here, because the base compares against it before it looks for another
    // unit. Without the stat there is one hit.
    m_maxActs = entity.GetStatValueAsInt(UnitStatType::DamageCount, 1);
    m_damageAmountPerHit = entity.GetStatValueAsFixed(UnitStatType::AttackDamage, Fixed());
}

bool SpellEffect_RingsOfTorment::Seeks(UnitBase& /*unit*/, const LockstepAttackable& health) const {
    return health.GetHealthBarPercentageFixed() > 0;
}

void SpellEffect_RingsOfTorment::ActOn(UnitBase& /*unit*/, LockstepAttackable& health) {
    health.ApplyAttack(AttackInfo(m_entity, m_damageAmountPerHit, HitFXStyle::Normal));
}

void SpellEffect_RingsOfTorment::ShowActOn(UnitBase& unit, UnitEffectsManager& effects,
                                           const std::string& effectGroup) {
    // The pointer can be used unchecked because the base shows an act only on a unit it has just
    // found attackable.
    const LockstepAttackable& health = *LockstepAttackable::Of(unit);
    // The effect sits on the side of the unit that faces the rings, not at its centre. The point
    // is in world space and must be converted before it is played.
    const engine::Vec3 place = health.GetImpactWorldPositionClosestTo(transform().Position());
    effects.PlayEffectGroup(effectGroup, WorldSpaceToGameplaySpace(place), unit.Orientation.CurrentAsQuaternion());
}
