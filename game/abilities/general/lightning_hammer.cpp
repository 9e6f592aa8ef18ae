/*
 * Simulates a hammer that strikes once after a delay and then feeds lightning arcs that spread
 * between units. LockstepSimulate drives it: it calls Strike in the frame that crosses the impact
 * time, steps the arcs, and destroys the hammer once HasFinished agrees. Strike goes through
 * FindUnitsInRange, which selects units, marks them on the general's ability component and creates
 * one arc for each. That component holds the shared list of marked units, so without it nothing is
 * selected. Random draws come from the lockstep game RNG, so their number and order are part of
 * the simulation.
 */
#include "game/abilities/general/lightning_hammer.h"

#include <algorithm>

#include "game/abilities/general/lord_argentor_lightning_hammer.h"
#include "game/abilities/zones/ability_hits.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/spawning/entity_placement.h"

void LordArgentorLightningHammer::Describe(engine::TypeBuilder<LordArgentorLightningHammer>& type) {
    type.Class<LockstepEntity>("LordArgentorLightningHammer");
    ENGINE_FIELDS(m_impactTime, m_minimumLifeTime, m_knockbackStrength, m_arcOriginInitialHitRandomOffsetRadius,
                  m_arcOriginRandomOffsetRadius, m_lightningArcMesh, m_lightningArcMaterial, m_arcExpandSpeed,
                  m_arcWidth, m_arcCooldownTime, m_effectSpeedArcPropertyCurve, m_distortionStrengthXArcPropertyCurve,
                  m_distortionStrengthYArcPropertyCurve, m_amplitudeArcPropertyCurve,
                  m_frequencyModifierArcPropertiesCurve, m_thicknessModifierArcPropertiesCurve,
                  m_fadeInArcPropertiesCurve, m_fadeOutArcPropertiesCurve);
}

// Both are defined here because the header only declares the arc type where the deque member's
// class is written; building and destroying the deque needs the complete type.
LordArgentorLightningHammer::LordArgentorLightningHammer() = default;
LordArgentorLightningHammer::~LordArgentorLightningHammer() = default;

void LordArgentorLightningHammer::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    m_general = parent;
    m_lightningArcAttacks.clear();
    m_timer = Fixed::Zero;
    // The lifetime is never shorter than the impact time, otherwise the hammer could be destroyed
    // while it still has no arcs. An impact at 1 with a minimum of 0.5 gives a minimum of 1.
    m_minimumLifeTime = Fixed::Max(m_minimumLifeTime, m_impactTime);

    const auto statOfGeneral = [&](UnitStatType type) {
        return parent ? parent->GetStatValueAsFixed(type, Fixed::One) : Fixed::One;
    };
    // Stats are copied now, so later arcs can still use them when the general is gone. Without a
    // parent each one is 1.
    m_chainArcFindUnitRadius = statOfGeneral(UnitStatType::ChainEffectRadius);
    m_arcLightningDamage = statOfGeneral(UnitStatType::AbilitySplashDamage);
    const QM::QMDataObjectPtr ability = HeroAbilityDef();
    m_maxJumpCount = ability ? ability->GetInt("chainMaxJumpCount", 2) : 2;
    m_damageReductionPerJump = ability ? ability->GetFixed("chainDamageReductionPerJump", Fixed::Half) : Fixed::Half;

    Orientation.Init(LockstepManager::Instance()->GameRNG().Range(Fixed::Zero, Fixed::One));
}

void LordArgentorLightningHammer::DeInit() {
    m_lightningArcAttacks.clear();
    LockstepEntity::DeInit();
}

void LordArgentorLightningHammer::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    // The impact time lies in exactly one step's window, open at the start and closed at the end.
    // With an impact at 1 and steps of 0.25, the step from 0.75 to 1 strikes, and the next one
    // fails the first test.
    if (m_timer < m_impactTime && m_impactTime <= m_timer + timeStep) Strike();
    m_timer += timeStep;
    // Those that jump off during the loop take their first step in this frame.
    for (std::size_t i = 0; i < m_lightningArcAttacks.size(); ++i) m_lightningArcAttacks[i].LockstepSimulate(timeStep);
    if (HasFinished()) Destroy();
}

// An empty list counts as all done, so a strike that hit nobody ends on the lifetime alone.
bool LordArgentorLightningHammer::HasFinished() const {
    return m_timer > m_minimumLifeTime && std::all_of(m_lightningArcAttacks.begin(), m_lightningArcAttacks.end(),
                                                      [](const LightningArcAttack& arc) { return arc.IsDone(); });
}

void LordArgentorLightningHammer::Strike() {
    // With the general gone there is no strike and no arc; the hammer just waits out its lifetime.
    if (!m_general) return;
    const FixedVec3 place = Position.Current();
    const Fixed radius = m_general->GetStatValueAsFixed(UnitStatType::AbilityEffectRadius);
    const std::vector<LockstepEntity*> victims = FindUnitsInRange(place, radius, 0, true);
    const Fixed damageOverride = MatchHost::Get().LocalGeneralAbilityDamageOverride();
    // Only an override above 0 replaces the general's stat.
    const Fixed damage =
        damageOverride > 0 ? damageOverride : m_general->GetStatValueAsFixed(UnitStatType::AbilityDamage);
    HitFor(m_general, *this, victims, damage, {.knockback = m_knockbackStrength, .damageOriginPos = place});
}

// Null also when the general is no hero or its current ability component is of another type.
GeneralAbilityComp_LordArgentorLightningHammer* LordArgentorLightningHammer::GeneralAbility() const {
    UnitBase* const unit = m_general ? m_general->AsUnit() : nullptr;
    HeroUnit* const general = unit ? unit->AsHero() : nullptr;
    if (!general) return nullptr;
    return dynamic_cast<GeneralAbilityComp_LordArgentorLightningHammer*>(general->GetHeroAbilityComp());
}

std::vector<LockstepEntity*> LordArgentorLightningHammer::FindUnitsInRange(FixedVec3 originPos, Fixed radius,
                                                                           int arcJumpCount,
                                                                           bool useInitialHitRandomOffset) {
    std::vector<LockstepEntity*> found;
    GeneralAbilityComp_LordArgentorLightningHammer* const ability = GeneralAbility();
    if (!ability) return found;

    LockstepEntityManager::RadiusQuery query;
    query.pos = originPos;
    query.searchRangeOuter = radius;
    query.factions = m_general->TargetFactions();
    query.sourceEntity = m_general.Get();
    query.filter = [&](LockstepEntity& entity) { return !ability->HasAlreadyBeenTargetted(entity); };
    EntityManager()->GetAllAttackablesInsideRadius(query, found);

    for (LockstepEntity* target : found) {
        const FixedVec3 arcOrigin = DrawArcOrigin(originPos, *target, useInitialHitRandomOffset);
        // Marked as soon as the arc is created, not when it lands, so another arc cannot choose
        // the same unit while this one is still travelling.
        ability->AddUnitToTargettedList(*target);
        m_lightningArcAttacks.emplace_back(*this, arcOrigin, *target, arcJumpCount);
    }
    return found;
}

FixedVec3 LordArgentorLightningHammer::DrawArcOrigin(FixedVec3 originPos, const LockstepEntity& target,
                                                     bool useInitialHitRandomOffset) const {
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    if (useInitialHitRandomOffset) {
        // The start lies on the line to the target: with a radius of 2 and a draw of 0.25, it is
        // 0.5 from the centre.
        const Fixed part = random.Range(Fixed::Zero, Fixed::One);
        const FixedVec3 towardsTarget = (target.Position.Current() - originPos).Normalized();
        return originPos + towardsTarget * m_arcOriginInitialHitRandomOffsetRadius * part;
    }
    const Fixed range = m_arcOriginRandomOffsetRadius;
    // The two draws stay separate statements, because C++ does not fix the order in which
    // arguments are evaluated and a swapped order would give different results between builds. The
    // range bounds the angles, not the distance: x and z each shift by at most 1.
    const Fixed angleX = random.Range(-range, range);
    const Fixed angleZ = random.Range(-range, range);
    return originPos + FixedVec3(Fixed::Cos(angleX), Fixed(), Fixed::Sin(angleZ));
}

void LordArgentorLightningHammer::OnUpdate() {
    PlaceModel(*this);
    for (LightningArcAttack& arc : m_lightningArcAttacks) arc.Update();
}
