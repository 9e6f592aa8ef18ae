/*
 * Sweeps a damaging band over an area laid out in front of the hero. Each step LockstepSimulate
 * turns the time into a share, moves the band to the place the curve gives for it, and has Strike
 * hit whoever the band has newly reached. The sweep starts at once or waits for a trigger, while
 * the ability's total time runs from Init in both cases. That share also sets how far the power
 * has fallen off.
 */
#include "game/abilities/hero/progressive_rectangle_damage.h"

#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/hero/steps.h"
#include "game/abilities/status/manager.h"
#include "game/abilities/zones/ability_hits.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/targeting_component.h"

namespace {

// 0.1, passed with each slow in place of the tick rate that comes from StatusEffectStrength.
constexpr Fixed c_slowTickRate = Fixed::CreateFromHundredths(10);

}  // namespace

void HeroAbilityCompProgressiveRectangleDamage::Describe(
    engine::TypeBuilder<HeroAbilityCompProgressiveRectangleDamage>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompProgressiveRectangleDamage");
    ENGINE_FIELDS(m_targetingComponent, m_radiusCheckType, m_knockbackStrength, m_applySlowdownStatusEffect,
                  m_usePowerFallOff, m_powerFallOff, m_startOnTrigger, m_progressCurve, m_nearWidth, m_farWidth,
                  m_length, m_damageZoneWidth, m_vfxParent);
}

void HeroAbilityCompProgressiveRectangleDamage::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_started = !m_startOnTrigger;
    m_progressTimer = Fixed::Zero;
    m_timeAbilityStarted = Fixed::Zero;
    m_abilityTotalTime = hero.GetAbilityDuration();
    m_entitiesAttacked.clear();
    // Laid out once, from where the hero stands and faces now; later moves of the hero don't shift
    // the area.
    m_sweep.LayOut(hero.Position.Current(), hero.Orientation.Forwards2D(), m_nearWidth, m_farWidth, m_length);
    FlagAbilityEffectStarted();
    Present([&] {
        if (m_vfxParent) m_vfxParent->transform().SetLocalPosition({});
    });
}

bool HeroAbilityCompProgressiveRectangleDamage::LockstepSimulate(Fixed timeStep) {
    m_progressTimer = m_progressTimer + timeStep;
    if (m_started) {
        // Spreads the sweep over the time that was left when it started. With a total of 3 and a
        // trigger at 1, the clock at 2 gives (2 - 1) / (3 - 1) = 0.5.
        m_transitionPercent = HeroAbilitySteps::Progress(m_progressTimer - m_timeAbilityStarted,
                                                         m_abilityTotalTime - m_timeAbilityStarted);
        m_sweep.MoveBand(m_progressCurve.EvaluateFixed(m_transitionPercent), m_damageZoneWidth);
        m_sweep.ShowBand(m_vfxParent);
        Strike();
    }
    return m_progressTimer >= m_abilityTotalTime;
}

// Hits are gathered in two stages: the query takes the rectangle between the band's extents, and
// the filter then keeps those the band itself contains.
void HeroAbilityCompProgressiveRectangleDamage::Strike() {
    const ZoneArea& band = m_sweep.Band();
    std::vector<LockstepEntity*> struck;
    m_hero->EntityManager()->GetAllAttackablesInsideRectangle(
        band.m_extentsMin, band.m_extentsMax,
        {.factions = m_targetingComponent->GetTargetFactionSet(),
         .affectedSubtypes = m_targetingComponent->GetTargetSubTypes(),
         .sourceEntity = m_hero,
         .checkType = m_radiusCheckType,
         .filter =
             [&](LockstepEntity& entity) {
                 // The band may cover a unit for many steps, so those already struck in this use
                 // are left out.
                 return !m_entitiesAttacked.contains(entity.EntityId()) && band.Contains(entity, m_radiusCheckType);
             }},
        struck);
    for (const LockstepEntity* entity : struck) m_entitiesAttacked.insert(entity->EntityId());

    Fixed damage = m_hero->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed::Zero);
    // Blends between two stats: with 100 as the full damage, 40 as the least and a curve value of
    // 0.5, the hit is 40 + 60 * 0.5 = 70.
    if (m_usePowerFallOff) {
        const Fixed least = m_hero->GetStatValueAsFixed(UnitStatType::AbilitySplashDamage, Fixed::Zero);
        damage = least + (damage - least) * m_powerFallOff.EvaluateFixed(m_transitionPercent);
    }
    HitFor(*m_hero, *m_hero, struck, damage,
           {.knockback = m_knockbackStrength, .damageOriginPos = m_hero->Position.Current()});
    if (m_applySlowdownStatusEffect && !struck.empty()) Slow(struck);
}

// Takes the list by value, so removing entries leaves the caller's list as it was.
void HeroAbilityCompProgressiveRectangleDamage::Slow(std::vector<LockstepEntity*> struck) {
    StatusEffectData* data = StatusEffectCollection::DataForType(StatusEffectType::Slow);
    if (!data) return;
    auto [slow, duration, tickRate] = StatusEffectStrength::Of(*m_hero, *data);
    if (m_usePowerFallOff) slow = Fixed::One - slow * m_powerFallOff.EvaluateFixed(m_transitionPercent);
    // Objectives have taken the damage by now but are not slowed.
    std::erase_if(struck, [](const LockstepEntity* entity) {
        return LockstepEntityManager::SubtypeContainsMask(entity->UnitSubtypes, UnitSubTypes::Objective);
    });
    StatusEffectManager::AddStatusEffectToList(struck, *data, slow, duration, c_slowTickRate, true);
}

// Other ids go no further than the base class. A restart leaves m_entitiesAttacked as it is, so
// units struck by the first sweep aren't struck by the second.
void HeroAbilityCompProgressiveRectangleDamage::OnTriggerEvent(std::string_view id) {
    HeroAbilityComponentBase::OnTriggerEvent(id);
    if (id != "Ability") return;
    m_started = true;
    m_timeAbilityStarted = m_progressTimer;  // a second one starts the band anew
}
