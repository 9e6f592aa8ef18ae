/*
 * Strikes an area at regular intervals and keeps one effect for each victim inside it. Init builds
 * a tick that calls TickAttack, and LockstepSimulate drives it. Each tick compares the new victims
 * with m_targetsInRange, stops the effects of those who left and starts them for newcomers.
 */
#include "game/units/attacks/attack_on_tick_component.h"

#include "game/units/animation/unit_effects_manager.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/targeting_component.h"

void AttackOnTickComponent::Describe(engine::TypeBuilder<AttackOnTickComponent>& type) {
    type.Class<AttackComponentBase>("AttackOnTickComponent");
    ENGINE_FIELDS(m_hitVFX, m_useDuration, m_durationStat);
}

void AttackOnTickComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                 LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    AttackComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    const Fixed tickRate = entity->GetStatValueAsFixed(UnitStatType::AttackTickRate, Fixed());
    std::optional<Fixed> duration;
    if (m_useDuration) duration = entity->GetStatValueAsFixed(m_durationStat, Fixed());
    // A missing or non-positive rate becomes 1. The callback holds a plain pointer to this
    // component, which owns the tick; a further Init replaces the tick.
    m_tick.emplace(tickRate > 0 ? tickRate : Fixed::One, duration, [this] { TickAttack(); });
    m_damageTicks = 0;
}

void AttackOnTickComponent::DeInit() {
    StopHitEffects();
    AttackComponentBase::DeInit();
}

void AttackOnTickComponent::LockstepSimulate(Fixed timeStep) {
    AttackComponentBase::LockstepSimulate(timeStep);
    m_tick->LockstepSimulate(timeStep);
    // Comes after the tick, so effects which that tick has just started on behalf of a dead unit
    // are stopped in the same step.
    if (m_unit && m_unit->IsDead()) StopHitEffects();
}

void AttackOnTickComponent::TickAttack() {
    ++m_damageTicks;
    const std::vector<LockstepEntity*>& victims =
        TriggerAOEAttack(m_entity->Position.Current(), m_entity->Orientation.Forwards2D(), m_rangedAttackRange,
                         m_attackShapeType, m_aoeTargets->GetTargetFactionSet(), m_aoeTargets->GetTargetSubTypes());
    const auto isVictim = [&](const AttackTarget& target) {
        return std::find(victims.begin(), victims.end(), target.Entity.Get()) != victims.end();
    };
    // An entry whose entity is gone matches no victim, so it is dropped as well. The effect has to
    // be stopped here, before its entry and the pointer to it vanish.
    std::erase_if(m_targetsInRange, [&](const AttackTarget& target) {
        if (isVictim(target)) return false;
        if (target.PlayingEffect) target.PlayingEffect->Stop(false);
        return true;
    });
    for (LockstepEntity* const victim : victims) ShowHitEffectOn(*victim);
}

void AttackOnTickComponent::ShowHitEffectOn(LockstepEntity& victim) {
    for (const AttackTarget& target : m_targetsInRange) {
        // A victim already listed keeps its running effect instead of getting another on each
        // tick.
        if (target.Entity == &victim) return;
    }
    UnitEffectsManager* const effects = m_unit ? m_unit->UnitFX() : nullptr;
    // The victim is listed even when no effect can be played, which is why the pointer is tested
    // before each Stop.
    m_targetsInRange.push_back(
        {victim, effects ? effects->PlayEffectGroup(m_hitVFX, true, &victim.transform(), {}, -1) : nullptr});
}

void AttackOnTickComponent::StopHitEffects() {
    for (const AttackTarget& target : m_targetsInRange) {
        if (target.PlayingEffect) target.PlayingEffect->Stop(false);
    }
    m_targetsInRange.clear();
}
