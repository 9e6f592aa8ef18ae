/*
 * Lets two rings grow from the general, one for damage and one for a buff. Animation events start
 * them; each simulated step then widens a running ring, collects the attackables in its band that
 * pass its filter, and acts on them. The lists of reached entities tie this together: the filters
 * read them, and the damage and buff methods add to them. Init has to clear them, or those reached
 * in one use would be left out of the next.
 */
#include "game/abilities/general/brugnar.h"

#include <algorithm>

#include "engine/types/fixed_curve_kind.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/general_unit.h"

namespace {

bool Holds(const std::vector<EntityHandle>& entities, const LockstepEntity& entity) {
    return std::find(entities.begin(), entities.end(), &entity) != entities.end();
}

}  // namespace

void GeneralAbilityComp_Brugnar::Describe(engine::TypeBuilder<GeneralAbilityComp_Brugnar>& type) {
    type.Class<GeneralAbilityComp_Base>("GeneralAbilityComp_Brugnar");
    ENGINE_FIELDS(m_aoeRangeMax, m_hitFlyingUnits, m_damageAOEExpandDuration, m_buffAOEExpandDuration, m_damageCurve,
                  m_damageVFXID);
}

void GeneralAbilityComp_Brugnar::Init(HeroUnit& general) {
    GeneralAbilityComp_Base::Init(general);
    m_dmgToDealToEnemyInAOE = m_general->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed::One);
    m_buffDuration = m_general->GetStatValueAsFixed(UnitStatType::AbilityDuration, Fixed::One);
    for (Ring* ring : {&m_damageRing, &m_buffRing}) {
        ring->timer = Fixed::Zero;
        ring->reached.clear();
    }
}

void GeneralAbilityComp_Brugnar::OnTriggerEvent(std::string_view id) {
    GeneralAbilityComp_Base::OnTriggerEvent(id);
    if (id == "Damage_AOE") StartRing(m_damageRing, m_damageAOEExpandDuration);
    if (id == "Buff_AOE") StartRing(m_buffRing, m_buffAOEExpandDuration);
}

void GeneralAbilityComp_Brugnar::StartRing(Ring& ring, Fixed& expandDuration) const {
    ring.isExpanding = true;
    // The growth is cut to the time left in the use: when 0.5 of 2 seconds have passed, a ring of
    // 1.8 seconds gets 1.5.
    expandDuration = Fixed::Min(expandDuration, AbilityTotalTime() - AbilityProgressTimer());
}

bool GeneralAbilityComp_Brugnar::LockstepSimulate(Fixed timeStep) {
    // Both rings act before the base class advances its timer, so they also act in the step that
    // ends the use.
    DealDamageToNonDamagedUnits(
        ExpandRing(m_damageRing, m_damageAOEExpandDuration, timeStep,
                   [this](LockstepEntity& entity) { return FilterForNonDamagedEnemyUnits(entity); }));
    BuffFriendlyUnits(ExpandRing(m_buffRing, m_buffAOEExpandDuration, timeStep,
                                 [this](LockstepEntity& entity) { return FilterForNonBuffedFriendlyUnit(entity); }));
    return GeneralAbilityComp_Base::LockstepSimulate(timeStep);
}

std::vector<LockstepEntity*> GeneralAbilityComp_Brugnar::ExpandRing(Ring& ring, Fixed expandDuration, Fixed timeStep,
                                                                    const EntityFilterFunction& filter) const {
    std::vector<LockstepEntity*> newlyReached;
    if (!ring.isExpanding) return newlyReached;
    ring.timer += timeStep;
    // A timer equal to the duration still counts. With 1 second and steps of 0.25, the ring
    // searches at 0.25, 0.5, 0.75 and 1, and the fifth step ends it without a search.
    ring.isExpanding = ring.timer <= expandDuration;
    if (!ring.isExpanding) return newlyReached;

    const Fixed progress = expandDuration > 0 ? Fixed::Clamp01(ring.timer / expandDuration) : Fixed::One;
    LockstepEntityManager::RadiusQuery query;
    query.pos = m_general->Position.Current();
    // The band moves outwards and widens as it goes. With a range of 50, half the progress gives
    // radii from 17 to 25, and full progress gives 34 to 50. At a tenth the outer radius would be
    // 5, so the smallest radius of 7 takes its place.
    query.searchRangeOuter = Fixed::Max(c_smallestRadius, m_aoeRangeMax * progress);
    query.searchRangeInner = (m_aoeRangeMax - c_ringWidth) * progress;
    query.filter = filter;
    m_general->EntityManager()->GetAllAttackablesInsideRadius(query, newlyReached);
    return newlyReached;
}

bool GeneralAbilityComp_Brugnar::FilterForNonDamagedEnemyUnits(const LockstepEntity& entity) const {
    const bool flies = LockstepEntityManager::SubtypeContainsMask(entity.UnitSubtypes, UnitSubTypes::Air);
    return m_general->TargetFactions().Contains(entity.Faction()) && (m_hitFlyingUnits || !flies) &&
           !Holds(m_damageRing.reached, entity);
}

bool GeneralAbilityComp_Brugnar::FilterForNonBuffedFriendlyUnit(const LockstepEntity& entity) const {
    return entity.Faction() == m_general->Faction() && !Holds(m_buffRing.reached, entity);
}

void GeneralAbilityComp_Brugnar::DealDamageToNonDamagedUnits(const std::vector<LockstepEntity*>& enemies) {
    const FixedVec3 centre = m_general->Position.Current();
    for (LockstepEntity* enemy : enemies) {
        // Height is left out of the distance. An enemy 15 away in a range of 60 reads the damage
        // curve at 0.25; without a range the curve is read at 1, which also avoids a division by
        // zero.
        const Fixed distance = (enemy->Position.Current() - centre).MagnitudeXZ();
        const Fixed partOfRange = m_aoeRangeMax > 0 ? distance / m_aoeRangeMax : Fixed::One;
        AttackInfo attack(enemy, m_dmgToDealToEnemyInAOE * m_damageCurve.EvaluateFixed(partOfRange),
                          HitFXStyle::Normal);
        attack.SetKnockBack(KnockbackStrength::High, centre, KnockbackVectorType::Source);
        LockstepAttackable::Of(*enemy)->ApplyAttack(attack);
        if (UnitEffectsManager* effects = m_general->UnitFX()) {
            effects->PlayEffectGroup(m_damageVFXID, true, &enemy->transform(), {}, -1);
        }
        // The bands of successive steps can overlap, and only this entry keeps the enemy from
        // being hit again in the next one.
        m_damageRing.reached.push_back(enemy);
    }
}

void GeneralAbilityComp_Brugnar::BuffFriendlyUnits(const std::vector<LockstepEntity*>& friends) {
    if (friends.empty()) return;
    StatusEffectData* const buff = StatusEffectCollection::DataForType(StatusEffectType::BrugnarrBuff);
    for (LockstepEntity* entity : friends) {
        UnitBase* const unit = entity->AsUnit();
        // Objectives are passed over without being recorded, so the filter can offer them again in
        // later steps, with the same outcome.
        if (unit && LockstepEntityManager::SubtypeContainsMask(unit->UnitSubtypes, UnitSubTypes::Objective)) continue;
        if (unit && buff) {
            unit->GetStatusEffectManager()->AddStatusEffect(*buff, Fixed(), m_buffDuration, Fixed(), true, m_general);
        }
        // This also records entities that got no buff, such as those that are no units, so that
        // the filter drops them for the rest of the use.
        m_buffRing.reached.push_back(entity);
    }
}

void GeneralAbilityComp_Brugnar::UpdateAbilityReadyPrevis() {
    GeneralAbilityComp_Base::UpdateAbilityReadyPrevis();
    constexpr float c_smallestButton = 0.88f;
    constexpr float c_buttonGrowth = 0.165f;
    Present([&](BattlePresentation& view) {
        const std::optional<float> height = view.AbilityButtonHeight(*m_general);
        // This turns the button's height into a brightness: 0.88 gives 0, 0.9625 gives 0.5 and
        // 1.045 gives 1. If the view reports no height, the last value stays.
        if (height) m_buttonPulsePrevizAlphaMultiplier = (*height - c_smallestButton) / c_buttonGrowth;
    });
}
