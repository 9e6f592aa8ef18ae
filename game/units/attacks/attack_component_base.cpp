/*
 * Turns an attack into hits on victims. Init() reads the stats once; after that, single, list and
 * area attacks all pass through ApplyDamageToList(), which calls Hit() for each attackable victim
 * and then reports the attack once. Hit() settles the amount, heals the attacker, applies the
 * damage and reports the victim, in that order. Timed boosts are not written into the stored
 * damage but multiplied in when an amount is computed.
 */
#include "game/units/attacks/attack_component_base.h"

#include "game/sim/entities/entity_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/targeting/targeting_component.h"

void AttackComponentBase::Describe(engine::TypeBuilder<AttackComponentBase>& type) {
    type.Class<ComponentBase>("AttackComponentBase");
    ENGINE_FIELDS(m_useAttackDataFromParent, m_hitFXStyle, m_attackShapeType, m_KnockbackStrengthForAOE, m_aoeTargets,
                  m_altDamageConfig, m_altDamageUsesStatModifier);
    type.Member("BT_CloseEnoughToBeginAttack", &AttackComponentBase::BT_CloseEnoughToBeginAttack);
}

// The numbers must match the order of the enumerators in AttackShapetype.
const engine::EnumTable& EnumTableOf(AttackComponentBase::AttackShapetype) {
    static constexpr engine::EnumMember members[] = {{"SingleTarget", 0}, {"Circle", 1}, {"Triangle", 2}};
    static constexpr engine::EnumTable table{"AttackComponentBase.AttackShapetype", members};
    return table;
}

void AttackComponentBase::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                               LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    // Comes first because DamageSourceEntity() below relies on the inherited m_entity.
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_damagePerHit = m_rangedAttackRange = m_triangleAttackLength = m_triangleAttackWidth = Fixed();
    m_statModifier = UnitStatModifier();
    m_altDamage.reset();
    const LockstepEntity& damageSource = DamageSourceEntity();
    const UnitDefinition* const definition = damageSource.GetUnitDefinition();
    // Without an attack definition the damage and ranges stay at zero and there is no alternative
    // damage. Hits can then still carry an amount given by the caller.
    if (!definition || !definition->AttackDef()) return;

    // A missing stat leaves the value as it was, so the fields cleared above stay at zero.
    const auto read = [](const LockstepEntity& owner, UnitStatType stat, Fixed& value) {
        value = owner.TryGetStatValueAsFixed(stat).value_or(value);
    };
    // Only the damage comes from the damage source, which may be the parent; the ranges below are
    // the entity's own.
    read(damageSource, UnitStatType::AttackDamage, m_damagePerHit);
    read(*entity, UnitStatType::AttackRange, m_rangedAttackRange);
    read(*entity, UnitStatType::TriangleAttackLength, m_triangleAttackLength);
    read(*entity, UnitStatType::TriangleAttackWidth, m_triangleAttackWidth);
    read(*entity, UnitStatType::Lifesteal, m_lifestealPercentage);

    // Alternative damage needs both a configured filter and the stat on the entity itself; if
    // either is missing, all victims take the usual amount.
    if (!m_altDamageConfig) return;
    if (const std::optional<Fixed> damage = entity->TryGetStatValueAsFixed(UnitStatType::AltDamage)) {
        m_altDamage = {m_altDamageConfig.Get(), *damage, m_altDamageUsesStatModifier};
    }
}

// Falls back to the entity itself when it should use its parent's data but has no parent.
LockstepEntity& AttackComponentBase::DamageSourceEntity() const {
    LockstepEntity* const parent = m_useAttackDataFromParent ? m_entity->Parent() : nullptr;
    return parent ? *parent : *m_entity;
}

void AttackComponentBase::LockstepSimulate(Fixed timeStep) {
    ComponentBase::LockstepSimulate(timeStep);
    // Passes the time on to the boosts, which are added with a duration.
    m_statModifier.LockstepSimulate(timeStep);
}

// --- Damage

Fixed AttackComponentBase::GetDamageAmount(const LockstepEntity& victim, std::optional<Fixed> defaultValue,
                                           const AltDamageInfo* overrideAltDamage) const {
    // A victim that fits the filter in both subtype and faction takes the alternative damage, even
    // if the caller gave a default amount. An override replaces just the filter: the damage still
    // comes from the component, and without alternative damage of its own the override is not
    // looked at.
    if (m_altDamage) {
        const TargetingComponent& filter = *(overrideAltDamage ? *overrideAltDamage : *m_altDamage).TargetComp;
        if (LockstepEntityManager::SubtypeMatchesMask(victim.UnitSubtypes, filter.GetTargetSubTypes()) &&
            filter.GetTargetFactionSet().Contains(victim.Faction())) {
            return m_altDamage->Damage * m_statModifier.GetModifier();
        }
    }
    // A given amount is used as it stands, so 50 stays 50 under any boost. The stat is multiplied:
    // 40 with a modifier of 1.5 gives 60.
    return defaultValue ? *defaultValue : m_damagePerHit * m_statModifier.GetModifier();
}

// A null victim is skipped by the list version, but the attack is still reported.
void AttackComponentBase::ApplyDamageTo(LockstepEntity* victim, const HitOptions& hit) {
    ApplyDamageToList({&victim, 1}, hit);
}

void AttackComponentBase::ApplyDamageToList(std::span<LockstepEntity* const> victims, const HitOptions& hit) {
    for (LockstepEntity* const victim : victims) {
        // The check for attackable must come before Hit(), which dereferences the victim's health
        // without testing it.
        if (victim && victim->IsAttackable()) Hit(*victim, hit);
    }
    // Also when nobody was hit: the attack took place.
    if (m_onAttack) m_onAttack();
}

void AttackComponentBase::Hit(LockstepEntity& victim, const HitOptions& hit) {
    const Fixed amount = GetDamageAmount(victim, hit.customDamageAmount, hit.altDamage);
    AttackInfo info(m_entity, amount, hit.hitFXStyle.value_or(m_hitFXStyle));
    info.SetKnockBack(hit.knockback, hit.damageOriginPos, KnockbackVectorType::Source);
    LockstepAttackable& health = *LockstepAttackable::Of(victim);
    // Must precede ApplyAttack(), because the heal is limited by the health the victim has before
    // the blow.
    ApplyLifesteal(health, amount);
    health.ApplyAttack(info);
    OnApplyDamage(victim);
}

void AttackComponentBase::ApplyKnockbackTo(LockstepEntity* unitToKnockback, KnockbackStrength strength,
                                           FixedVec3 knockbackVector, KnockbackVectorType type) {
    if (unitToKnockback && unitToKnockback->IsAttackable()) {
        // A push is sent as an attack with zero damage. It skips Hit() and so brings no lifesteal,
        // but the victim and the attack are reported as with a real hit.
        AttackInfo info(m_entity, Fixed(), m_hitFXStyle);
        info.SetKnockBack(strength, knockbackVector, type);
        LockstepAttackable::Of(*unitToKnockback)->ApplyAttack(info);
        OnApplyDamage(*unitToKnockback);
    }
    if (m_onAttack) m_onAttack();
}

void AttackComponentBase::ApplyLifesteal(const LockstepAttackable& victim, Fixed damageAmount) {
    if (m_lifestealPercentage <= 0 || !m_entity->IsAttackable()) return;
    // The attacker gains no more than the victim has left: 100 damage at 0.2 would heal 20, but a
    // victim with 5 health yields 5.
    const Fixed heal = Fixed::Min(damageAmount * m_lifestealPercentage, victim.CurrentHP());
    LockstepAttackable::Of(*m_entity)->ApplyHeal(m_entity, heal);
}

void AttackComponentBase::ApplyRangedDamage(LockstepEntity* primaryTarget, KnockbackStrength strength,
                                            FixedVec3 damageOriginPos, const AltDamageInfo* altDamage) {
    ApplyDamageTo(primaryTarget, {.knockback = strength, .damageOriginPos = damageOriginPos, .altDamage = altDamage});
}

void AttackComponentBase::OnApplyDamage(LockstepEntity& victim) {
    if (m_onDamageUnit) m_onDamageUnit(victim);
}

// --- Area attacks

const std::vector<LockstepEntity*>& AttackComponentBase::TriggerAOEAttack(FixedVec3 originPos, FixedVec3 direction,
                                                                          Fixed attackRange, AttackShapetype aoeSubtype,
                                                                          EntityFactionSet targetFactions,
                                                                          std::optional<UnitSubTypes> targetSubTypes,
                                                                          std::optional<Fixed> dmgAmount) {
    // Taken out while it is walked: what a hit sets off may attack an area in its turn.
    std::vector<LockstepEntity*> victims = std::move(m_areaVictims);
    // The moved vector still holds the victims of the last attack; clearing it keeps its memory
    // for reuse.
    victims.clear();
    // The triangle ignores originPos when searching, though the knockback still starts from there.
    // SingleTarget finds nobody here, so the list stays empty and just the attack itself is
    // reported.
    if (aoeSubtype == AttackShapetype::Triangle) {
        FindVictimsInTriangle(direction, attackRange, targetFactions, targetSubTypes, victims);
    } else if (aoeSubtype == AttackShapetype::Circle) {
        m_entityMgr->GetAllAttackablesInsideRadius({.pos = originPos,
                                                    .searchRangeOuter = attackRange,
                                                    .factions = targetFactions,
                                                    .affectedSubtypes = targetSubTypes},
                                                   victims);
    }
    ApplyDamageToList(
        victims,
        {.knockback = m_KnockbackStrengthForAOE, .damageOriginPos = originPos, .customDamageAmount = dmgAmount});
    // Put back only after the hits. A nested area attack has stored its own list here by then, and
    // this one replaces it, so the caller gets the victims of the attack it asked for.
    m_areaVictims = std::move(victims);
    return m_areaVictims;
}

// Its apex is the entity itself, wherever the attack's origin lies.
void AttackComponentBase::FindVictimsInTriangle(FixedVec3 direction, Fixed range, EntityFactionSet factions,
                                                std::optional<UnitSubTypes> subTypes,
                                                std::vector<LockstepEntity*>& victims) const {
    // Without a direction the attack goes where the entity faces, as a zero vector cannot be
    // normalised.
    if (direction.Magnitude() == 0) direction = m_entity->Orientation.Forwards2D();
    const Fixed quarterTurn = Fixed::CreateRaw(1024);
    // Height is dropped so that the triangle's axis runs level.
    const FixedVec3 forward = FixedVec3(direction.x, Fixed(), direction.z).Normalized();
    const FixedVec3 sideways = FixedVec3::FromXZAngle(direction.ToXZAngle() + quarterTurn).Normalized();
    const FixedVec3 apex = m_entity->Position.Current();
    const FixedVec3 far = apex + forward * range;
    // The far side is as wide as the range is long. With a range of 4, its middle lies 4 ahead of
    // the entity and its corners 2 to either side.
    m_entityMgr->GetAllAttackablesInsideTriangle(apex, far + sideways * (range / 2), far + sideways * (-range / 2),
                                                 {.factions = factions, .affectedSubtypes = subTypes}, victims);
}

// Affects hits computed from now on, including those of attacks already under way. The handle lets
// RemoveStatBoost() end the boost before its time.
UnitStatModifier::Handle AttackComponentBase::ApplyStatBoost(Fixed boostMultiplier, Fixed time) {
    return m_statModifier.AddModifier(boostMultiplier, time);
}
