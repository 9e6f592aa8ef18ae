/*
 * Gives the kinds of status effect their behaviour and maps effect types to classes. The base
 * class keeps the entries and the timing; the kinds supply the score that picks the acting entry,
 * what a tick does, and what Begin changes on the unit and End takes back. Kinds over time hurt or
 * heal by ticks, states freeze or confuse the unit, and boosts of speed or damage live in its
 * movement or attack component. Some Begin methods read the active entry unchecked, so AddEffect
 * has to come first.
 */
#include "game/abilities/status/kinds.h"

#include "game/sim/host/match_player.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/targeting/unit_activatable.h"
#include "game/units/targeting/unit_targeting_component.h"

namespace {

bool TakesPart(UnitBase& unit) {
    const UnitActivatable* const activatable = unit.AsActivatable();
    return activatable ? activatable->TakesPart() : unit.IsActivated();
}

// Freezes add up, so that each effect takes back its own only.
void Thaw(UnitBase& unit) {
    if (unit.BT_IsFrozen()) unit.Freeze(FreezeStyle::None);
}

}  // namespace

// --- Over time

Fixed StatusEffectOverTime::CalculateScore(const StatusEffectDataContainer& entry) const {
    // Ranks by amount per second: 100 over 10 s scores 10 and beats 120 over 20 s, which scores 6.
    // A zero duration would divide by zero, and negative rates count as zero.
    if (entry.duration == Fixed::Zero) return {};
    return Fixed::Max(Fixed::Zero, entry.totalDamage / entry.duration);
}

void StatusEffectPoison::OnTick(const StatusEffectDataContainer& active) {
    UpdateHealthBarVisuals();
    StatusEffectOverTime::OnTick(active);
}

void StatusEffectBurning::LockstepSimulate(Fixed timestep) {
    StatusEffectOverTime::LockstepSimulate(timestep);
    UpdateHealthBarVisuals();
}

void StatusEffectHeal::OnTick(const StatusEffectDataContainer& active) {
    if (m_victim.attackable) m_victim.attackable->ApplyHeal(active.sourceEntity.Get(), active.tickDamage);
}

// The healer's own effects component plays this on the healed unit, so without a healer unit
// nothing is shown. The effect is raised by the collider's height, or by 1 without a collider.
void StatusEffectHeal::PlayVFX() {
    LockstepEntity* const source = ActiveEntry()->sourceEntity.Get();
    UnitBase* const healer = source ? source->AsUnit() : nullptr;
    if (!healer || !healer->UnitFX()) return;
    const LockstepCollider* const collider = LockstepCollider::Of(m_victim.unit);
    const float height = collider ? collider->CollisionHeight.FloatValue() : 1;
    m_activeEffectGroup = healer->UnitFX()->PlayEffectGroup(FirstVFXForSize(), true, &m_victim.unit.transform(),
                                                            {0, height, 0}, c_ownLength);
}

void StatusEffectRooted::Begin() {
    m_victim.unit.SetMovementOverridden(true);
    LockstepCollider* const collider = LockstepCollider::Of(m_victim.unit);
    if (!collider) return;
    // Remembered so that End gives back the earlier value; a unit that was immoveable before stays
    // so afterwards.
    m_wasImmoveable = collider->Immoveable;
    collider->Immoveable = true;
}

void StatusEffectRooted::End() {
    m_victim.unit.SetMovementOverridden(false);
    if (LockstepCollider* const collider = LockstepCollider::Of(m_victim.unit)) collider->Immoveable = m_wasImmoveable;
}

void StatusEffectRooted::PlayVFX() {
    PlayOnUnit(FirstVFXForSize(), ActiveEntry()->duration.FloatValue());
}

void StatusEffectFrozen::Begin() {
    const auto soundOf = [&](const char* customData) {
        return engine::ValueAs<std::string>(m_data.GetCustomData(customData)).value_or("");
    };
    m_soundOfThaw = soundOf("audioOffID");
    m_victim.unit.Freeze(FreezeStyle::Ice);
    PlaySound(soundOf("audioOnID"));
}

void StatusEffectFrozen::End() {
    // If the unit has already been thawed by other means, neither the thaw nor its sound is
    // repeated.
    if (!m_victim.unit.BT_IsFrozen()) return;
    Thaw(m_victim.unit);
    PlaySound(m_soundOfThaw);
}

void StatusEffectFrozen::PlayVFX() {
    PlayOnUnit(FirstVFXForSize(), ActiveEntry()->duration.FloatValue());
}

void StatusEffectFrozen::PlaySound(const std::string& sound) const {
    const engine::Vec3 place = m_victim.unit.Position.Current().ToVector3();
    Present([&](BattleSound& audio) { audio.PlaySound(sound, place); });
}

// --- States

void StatusEffectStun::Begin() {
    // Later applications only change the entries and don't call Begin again, so one Freeze here
    // stands against one thaw in End.
    m_victim.unit.Freeze(FreezeStyle::Stun);
}

void StatusEffectStun::End() {
    Thaw(m_victim.unit);
}

void StatusEffectFear::Begin() {
    m_victim.unit.Freeze(FreezeStyle::Fear);
}

void StatusEffectFear::End() {
    Thaw(m_victim.unit);
}

bool StatusEffectConfuse::IsEntityValid() const {
    return TakesPart(m_victim.unit);
}

void StatusEffectConfuse::SetConfused(bool confused) {
    UnitBase& unit = m_victim.unit;
    if (unit.Targeter()) {
        // The faction rule changes before the search, so that ResetTarget picks by the new rule,
        // both on entering and on leaving confusion.
        unit.SetTargetAnyFaction(confused);
        ResetTarget();
    }
    unit.IsConfused = confused;
    // The card stays locked while either cause remains: when confusion ends on a hero who is still
    // frozen, it isn't unlocked yet.
    if (unit.AsHero() && unit.Player()) unit.Player()->LockHeroAbilityCard(unit, unit.BT_IsFrozen() || confused);
}

void StatusEffectConfuse::ResetTarget() {
    // Movement and attack get the same result, so that they don't pursue different targets.
    // Callers must have checked for a targeter.
    LockstepEntity* const target = m_victim.unit.Targeter()->FindTarget(true);
    if (m_victim.moveComponent) m_victim.moveComponent->BT_SetTarget(target);
    if (m_victim.attackComponent) m_victim.attackComponent->BT_SetTarget(target);
}

// --- Multipliers

bool StatusEffectMultiplier::IsEntityValid() const {
    return TakesPart(m_victim.unit);
}

// Until here the value lay in the effect's own modifier, where AddEffect put it. From now on
// m_appliedModifier is the component's handle, so later changes of the entries write straight into
// the component.
void StatusEffectMultiplier::Begin() {
    if (!HasComponent()) return;
    const StatusEffectDataContainer& active = *ActiveEntry();
    m_appliedModifier = ApplyStatBoost(active.totalDamage, active.duration);
    m_statModifierOverridden = true;
}

void StatusEffectMultiplier::End() {
    // Cleanup has cleared only the effect's own modifier, so the one in the component needs its
    // own removal.
    if (m_statModifierOverridden) RemoveStatBoost(m_appliedModifier);
}

bool StatusEffectMultiplier::IsEffectActive() const {
    // Once the component holds the multiplier, its remaining time alone decides; the effect's own
    // modifier no longer counts.
    if (!m_statModifierOverridden) return StatusEffectBase::IsEffectActive();
    return m_appliedModifier->TimeRemaining > Fixed::Zero;
}

void StatusEffectMultiplier::UpdateStatModifier() {
    const StatusEffectDataContainer* const active = ActiveEntry();
    // The component drops a multiplier whose time is over: whoever comes after that needs a new one.
    if (m_statModifierOverridden && active && m_appliedModifier->TimeRemaining <= Fixed::Zero) {
        m_appliedModifier = ApplyStatBoost(active->totalDamage, LongestTimeRemaining());
    } else {
        StatusEffectBase::UpdateStatModifier();
    }
}

bool StatusEffectSlow::IsEntityValid() const {
    // The other methods use the move component without a check and rely on this test having
    // passed.
    return m_victim.moveComponent && StatusEffectMultiplier::IsEntityValid();
}

void StatusEffectSlow::UpdateStatModifier() {
    StatusEffectMultiplier::UpdateStatModifier();
    m_victim.moveComponent->RefreshAnimator();
}

Fixed StatusEffectSlow::CalculateScore(const StatusEffectDataContainer& entry) const {
    // A stronger slow has a smaller multiplier, so the order is reversed: 0.5 scores 0.5 and beats
    // 0.8, which scores 0.2.
    return Fixed::One - entry.totalDamage;
}

UnitStatModifier::Handle StatusEffectSlow::ApplyStatBoost(Fixed multiplier, Fixed time) {
    return m_victim.moveComponent->ApplyStatBoost(multiplier, time);
}

void StatusEffectSlow::RemoveStatBoost(const UnitStatModifier::Handle& boost) {
    m_victim.moveComponent->RemoveStatBoost(boost);
}

UnitStatModifier::Handle StatusEffectDmgBuff::ApplyStatBoost(Fixed multiplier, Fixed time) {
    return m_victim.attackComponent->ApplyStatBoost(multiplier, time);
}

void StatusEffectDmgBuff::RemoveStatBoost(const UnitStatModifier::Handle& boost) {
    m_victim.attackComponent->RemoveStatBoost(boost);
}

bool StatusEffectBrugnarrBuff::IsEntityValid() const {
    return TakesPart(m_victim.unit);
}

void StatusEffectBrugnarrBuff::Begin() {
    const StatusEffectDataContainer& active = *ActiveEntry();
    // The boosts come from the source's stats, not from the entry's amount, so without a source
    // there are none.
    const LockstepEntity* const source = active.sourceEntity.Get();
    if (!source) return;
    if (m_victim.moveComponent) {
        const Fixed speed = source->GetStatValueAsFixed(UnitStatType::AbilitySpeedModifier, Fixed::One);
        m_moveBoost = m_victim.moveComponent->ApplyStatBoost(speed, active.duration);
    }
    if (m_victim.attackComponent) {
        const Fixed damage = source->GetStatValueAsFixed(UnitStatType::AbilityDamageModifier, Fixed::One);
        m_attackBoost = m_victim.attackComponent->ApplyStatBoost(damage, active.duration);
    }
}

void StatusEffectBrugnarrBuff::End() {
    // A handle is set only if Begin found the component, so testing it also covers a missing one.
    if (m_moveBoost) m_victim.moveComponent->RemoveStatBoost(m_moveBoost);
    if (m_attackBoost) m_victim.attackComponent->RemoveStatBoost(m_attackBoost);
}

// --- Which class is which type

namespace {

// Constructors have no address, so this wrapper gives each class a function that the table can
// point to.
template <class Kind>
std::unique_ptr<StatusEffectBase> Create(const StatusEffectData& data, const StatusEffectVictim& victim) {
    return std::make_unique<Kind>(data, victim);
}

// A new kind needs a row here before CreateStatusEffect can make it.
constexpr struct {
    StatusEffectType type;
    std::unique_ptr<StatusEffectBase> (*create)(const StatusEffectData& data, const StatusEffectVictim& victim);
} c_kinds[] = {
    {StatusEffectType::Poison, &Create<StatusEffectPoison>},
    {StatusEffectType::Slow, &Create<StatusEffectSlow>},
    {StatusEffectType::Burn, &Create<StatusEffectBurning>},
    {StatusEffectType::Freeze, &Create<StatusEffectFrozen>},
    {StatusEffectType::Stun, &Create<StatusEffectStun>},
    {StatusEffectType::Heal, &Create<StatusEffectHeal>},
    {StatusEffectType::DmgBuff, &Create<StatusEffectDmgBuff>},
    {StatusEffectType::Fear, &Create<StatusEffectFear>},
    {StatusEffectType::Rooted, &Create<StatusEffectRooted>},
    {StatusEffectType::Confuse, &Create<StatusEffectConfuse>},
    {StatusEffectType::BrugnarrBuff, &Create<StatusEffectBrugnarrBuff>},
};

}  // namespace

std::unique_ptr<StatusEffectBase> CreateStatusEffect(const StatusEffectData& data, const StatusEffectVictim& victim) {
    for (const auto& kind : c_kinds) {
        if (kind.type == data.m_statusEffectType) return kind.create(data, victim);
    }
    return nullptr;
}
