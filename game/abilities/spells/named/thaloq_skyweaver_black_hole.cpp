/*
 * Runs a black hole as a chain of states: orbs fly to the spot, the hole opens and pulls units in,
 * draws them together, implodes and fades. LockstepSimulate does the work of one state per step,
 * and the step that finishes a state sets the next. Two lists are kept apart: m_targetsInRange
 * holds whoever the last search found and takes the damage, while m_gravityTargets holds the units
 * being moved, whose collisions and knockback are altered until they are released. Several holes
 * may hold the same unit, so some ways of letting go ask the others first.
 */
#include "game/abilities/spells/named/thaloq_skyweaver_black_hole.h"

#include <algorithm>

#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/spells/named/black_hole_spining_info.h"
#include "game/abilities/zones/ability_hits.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/targeting_component.h"

void ThaloqSkyweaverBlackHole::Describe(engine::TypeBuilder<ThaloqSkyweaverBlackHole>& type) {
    type.Class<LockstepEntity>("ThaloqSkyweaverBlackHole");
    ENGINE_FIELDS(m_targetingComponent, m_scaledTransforms, m_scaleYAxis, m_startOrbs, m_startOrbsOffset,
                  m_startOrbsAnim, m_startOrbsAnimator, m_startOrbsIntroSpeedStart, m_startOrbsIntroSpeedEnd,
                  m_startOrbsSpeedCurve, m_startOrbsArcCurve, m_startOrbsCloseEnough, m_startOrbsSFX,
                  m_blackHoleSceneObject, m_blackHoleGravityStrengthMin, m_blackHoleGravityStrengthMax,
                  m_blackHoleGravityStrengthCurve, m_blackHoleGravRadius, m_blackHoleGravRotateClockwise,
                  m_blackHoleGravRotateSpeedMin, m_blackHoleGravRotateSpeedMax, m_blackHoleGravRotateCurve,
                  m_blackHoleSpinSettings, m_blackHoleSFX, m_blackHoleSFXFadeOut, m_preImplosionWarmUpTime,
                  m_preImplosionTime, m_preImplosionSFX, m_implosionSceneObject, m_implosionAnim, m_fadingTime);
}

// Constructor and destructor are defined here because the list of BlackHoleSpiningInfo needs the
// complete type, which this file includes.
ThaloqSkyweaverBlackHole::ThaloqSkyweaverBlackHole() = default;
ThaloqSkyweaverBlackHole::~ThaloqSkyweaverBlackHole() = default;

void ThaloqSkyweaverBlackHole::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    m_state = BlackHoleState::Starting;
    m_totalTimer = Fixed::Zero;
    m_implosionEffectsRunning = false;
    m_targetsInRange.clear();
    m_gravityTargets.clear();
    GetStats();
    // A parent that isn't a unit counts as no caster; the orbs then start from the hole's own
    // place.
    m_unitParent = parent && parent->AsUnit() ? parent : nullptr;
    if (m_targetingComponent) {
        m_targetFactions = m_targetingComponent->GetTargetFactionSet();
        m_targetSubTypes = m_targetingComponent->GetTargetSubTypes();
    }
    // The orbs come last, since their path is laid from the caster to the hole's position.
    ShowAtTarget();
    InitOrbs();
}

void ThaloqSkyweaverBlackHole::GetStats() {
    m_blackHoleDuration = GetStatValueAsFixed(UnitStatType::AbilityDuration);
    m_blackHoleRadius = GetStatValueAsFixed(UnitStatType::AbilityEffectRadius);
    m_blackHoleExplodeDamage = GetStatValueAsFixed(UnitStatType::AbilityDamage);
    m_blackHoleTickDamage = GetStatValueAsFixed(UnitStatType::AbilityTickDamage);
    // Made anew for each cast, so no part of a tick is carried over from the last one.
    m_blackHoleTick.emplace(GetStatValueAsFixed(UnitStatType::AbilityTickRate), [this] { BlackHoleTickDamage(); });
}

// The hole can be taken away in any state, so units may still be held. Those that another hole
// also holds stay affected, or they would collide and walk again in the middle of its pull.
void ThaloqSkyweaverBlackHole::DeInit() {
    for (const BlackHoleSpiningInfo& caught : m_gravityTargets) {
        const UnitBase* unit = caught.TargetUnit();
        if (unit && !IsHeldByAnother(*unit)) caught.SetUnitAffected(false);
    }
    m_gravityTargets.clear();
    // In the later states Open has already taken the orbs back.
    if (m_state == BlackHoleState::Starting) TakeOrbsBack();
    UpdateAudio({}, 0);
    LockstepEntity::DeInit();
}

void ThaloqSkyweaverBlackHole::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    // The flight of the orbs doesn't count: the duration and the finish times are measured from
    // the opening.
    if (m_state != BlackHoleState::Starting) m_totalTimer += timeStep;
    switch (m_state) {
        case BlackHoleState::Starting:
            if (MoveOrbs(timeStep)) Open();
            break;
        case BlackHoleState::Active:
            SimulateActive(timeStep);
            break;
        case BlackHoleState::PreImplosion:
            PreImplosionUpdate();
            break;
        case BlackHoleState::Imploding:
            Implode();
            break;
        case BlackHoleState::Fading:
            if (m_totalTimer >= FadingFinishTime()) Destroy();
            break;
    }
}

void ThaloqSkyweaverBlackHole::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    LockstepEntity::CalcHashForSyncCheck(hash);
    hash.Add(static_cast<std::int32_t>(m_state), EntitySyncHashID::ComponentHeroAbility);
    // The progress of the orbs matters only while they fly. Once the hole fades, m_targetsInRange
    // is just what Implode left behind, so its size is no longer added.
    if (m_state == BlackHoleState::Starting) {
        hash.Add(m_orbProgress.RawValue, EntitySyncHashID::ComponentHeroAbility);
    }
    if (m_state != BlackHoleState::Fading) {
        hash.Add(static_cast<std::int32_t>(m_targetsInRange.size()), EntitySyncHashID::ComponentHeroAbility);
    }
}

void ThaloqSkyweaverBlackHole::FindTargets() {
    // The list holds plain pointers, which may outlive their units. It is refilled right before
    // use, in SimulateActive and in Implode; between those, only its size is read.
    m_targetsInRange.clear();
    LockstepEntityManager::RadiusQuery query;
    query.pos = Position.Current();
    query.searchRangeOuter = m_blackHoleRadius;
    query.factions = TargetFactions();
    query.affectedSubtypes = m_targetSubTypes;
    query.sourceEntity = this;
    EntityManager()->GetAllAttackablesInsideRadius(query, m_targetsInRange);
}

// --- Starting

void ThaloqSkyweaverBlackHole::InitOrbs() {
    const FixedVec3 caster = m_unitParent ? m_unitParent->Position.Current() : Position.Current();
    m_orbStartPos = m_orbCurrentPos = caster + m_startOrbsOffset;
    // A squared distance, as are the later values of this field and the limit
    // m_startOrbsCloseEnough: a limit of 0.25 means half a unit.
    m_orbCurrentDistance = (Position.Current() - m_orbStartPos).MagnitudeSquaredXZ();
    m_orbProgress = Fixed::Zero;
    ShowOrbsFlight();
}

// Moves the orbs one step and tells whether they have arrived. Progress comes from squared
// distances and so runs ahead of the way made: on a way of 10, after 5 units, 25 of 100 is left
// and the progress is 0.75. A way of no length counts as finished.
bool ThaloqSkyweaverBlackHole::MoveOrbs(Fixed timeStep) {
    const FixedVec3 way = Position.Current() - m_orbStartPos;
    const Fixed wholeDistance = way.MagnitudeSquaredXZ();
    const Fixed left = wholeDistance > 0 ? m_orbCurrentDistance / wholeDistance : Fixed::Zero;
    m_orbProgress = Fixed::Abs(left - Fixed::One);

    const Fixed straightHeight = Fixed::Lerp(m_orbStartPos.y, Fixed::Zero, m_orbProgress);
    const Fixed arc = m_startOrbsArcCurve.EvaluateFixed(m_orbProgress);
    const Fixed speed = Fixed::Lerp(m_startOrbsIntroSpeedStart, m_startOrbsIntroSpeedEnd,
                                    m_startOrbsSpeedCurve.EvaluateFixed(m_orbProgress)) *
                        c_speedScale;
    m_orbCurrentPos += way.Normalized() * speed * timeStep;
    // Replaces the height that the line above has moved. The arc curve blends from the straight
    // line at 0 to a height equal to the whole horizontal way at 1: with a way of 10, a straight
    // height of 2 and an arc of 0.25 the orbs are at 4.
    m_orbCurrentPos.y = Fixed::Lerp(straightHeight, way.MagnitudeXZ(), arc);
    PlaceOrbs();

    const Fixed distanceBefore = m_orbCurrentDistance;
    m_orbCurrentDistance = (Position.Current() - m_orbCurrentPos).MagnitudeSquaredXZ();
    // Fast orbs may pass the target within one frame: they would fly on for ever.
    return m_orbCurrentDistance <= m_startOrbsCloseEnough || m_orbCurrentDistance >= distanceBefore;
}

void ThaloqSkyweaverBlackHole::Open() {
    m_state = BlackHoleState::Active;
    TakeOrbsBack();
    UpdateAudio(m_blackHoleSFX, m_blackHoleSFXFadeOut);
    if (m_blackHoleSceneObject) m_blackHoleSceneObject->SetActive(true);
}

// --- Active

void ThaloqSkyweaverBlackHole::SimulateActive(Fixed timeStep) {
    // The search comes first, because both the pull and the tick damage work on its result.
    FindTargets();
    BlackHoleUpdateGravity(timeStep);
    m_blackHoleTick->LockstepSimulate(timeStep);
    BlackHoleUpdateVFXRotations(timeStep);
    // The effects start ahead of the end: with a duration of 6 and a warm-up of 1 they begin at 5.
    // The flag keeps them from being started again in the steps that follow.
    if (!m_implosionEffectsRunning && m_totalTimer >= m_blackHoleDuration - m_preImplosionWarmUpTime) {
        StartImplosionEffects();
    }
    if (m_totalTimer < m_blackHoleDuration) return;
    // Not released: the other one keeps them.
    std::erase_if(m_gravityTargets, [this](const BlackHoleSpiningInfo& caught) {
        return caught.TargetUnit() && IsHeldByAnother(*caught.TargetUnit());
    });
    m_state = BlackHoleState::PreImplosion;
}

// Brings the held units in line with the last search. If A and B are held and B and C are in
// range, A is released, B is kept with its angle, and C is caught.
void ThaloqSkyweaverBlackHole::BlackHoleUpdateGravity(Fixed timeStep) {
    std::vector<LockstepEntity*> newcomers = m_targetsInRange;
    std::erase_if(m_gravityTargets, [&](const BlackHoleSpiningInfo& caught) {
        // Being found also strikes the unit from the newcomers, so it isn't caught twice. A unit
        // that is gone gives null, matches nothing and is dropped.
        if (std::erase(newcomers, caught.TargetUnit()) > 0) return false;
        caught.SetUnitAffected(false);
        return true;
    });
    for (LockstepEntity* entity : newcomers) {
        // Generals and towers aren't moved, but they stay in m_targetsInRange and so are still
        // handed over for damage.
        if (!entity->AsUnit() || IsGeneralOrTower(*entity)) continue;
        m_gravityTargets.emplace_back(*entity->AsUnit(), Position.Current(), GravityRing());
    }
    for (BlackHoleSpiningInfo& caught : m_gravityTargets) Pull(caught, timeStep);
}

// Works out how strongly a unit is pulled and turned from where it is now. With a radius of 5 and
// a ring of 3, a unit at distance 4 is 16 - 9 = 7 outside; 7 / 25 = 0.28 gives a progress of 0.72.
// At the rim it is 0.36.
void ThaloqSkyweaverBlackHole::Pull(BlackHoleSpiningInfo& caught, Fixed timeStep) const {
    // Checked first, so that a hero whose ability has just ended is pulled in this same step.
    caught.CheckAbilityChange();
    if (caught.TargetAbilityActive()) return;

    const Fixed radiusSqr = m_blackHoleRadius * m_blackHoleRadius;
    const Fixed outsideRing = (Position.Current() - caught.TargetUnit()->Position.Current()).MagnitudeSquaredXZ() -
                              GravityRing() * GravityRing();
    const Fixed outwards = outsideRing > 0 && radiusSqr > 0 ? outsideRing / radiusSqr : Fixed::Zero;
    const Fixed progress = Fixed::Abs(outwards - Fixed::One);  // 1 at the ring and within

    const auto between = [&](Fixed min, Fixed max, const FixedAnimationCurve& curve) {
        const Fixed value = Fixed::Lerp(min, max, curve.EvaluateFixed(progress));
        // Exactly zero is replaced by 1, so content left at zero still pulls and turns.
        return value == 0 ? Fixed::One : value;
    };
    const Fixed strength =
        between(m_blackHoleGravityStrengthMin, m_blackHoleGravityStrengthMax, m_blackHoleGravityStrengthCurve);
    const Fixed spin =
        between(m_blackHoleGravRotateSpeedMin, m_blackHoleGravRotateSpeedMax, m_blackHoleGravRotateCurve);
    caught.UpdatePositionAndRotation(timeStep, spin, strength, m_blackHoleGravRotateClockwise);
}

// Called by m_blackHoleTick, which SimulateActive steps after the search, so the targets are those
// of the current step.
void ThaloqSkyweaverBlackHole::BlackHoleTickDamage() {
    HitFor(m_unitParent, *this, m_targetsInRange, m_blackHoleTickDamage,
           {.damageOriginPos = Position.Current(), .hitFXStyle = HitFXStyle::LightRapid});
}

bool ThaloqSkyweaverBlackHole::Holds(const LockstepEntity& unit) const {
    return std::any_of(m_gravityTargets.begin(), m_gravityTargets.end(),
                       [&](const BlackHoleSpiningInfo& caught) { return caught.TargetUnit() == &unit; });
}

bool ThaloqSkyweaverBlackHole::IsHeldByAnother(const LockstepEntity& unit) const {
    LockstepEntityManager* const match = LockstepManager::CurrentEntityManager();
    // Without a running match there are no other holes to ask, and the unit counts as free.
    if (!match) return false;
    const auto& blackHoles = match->GetEntitiesOfType(engine::TypeInfo::Of<ThaloqSkyweaverBlackHole>());
    return std::any_of(blackHoles.begin(), blackHoles.end(), [&](const LockstepEntity* other) {
        return other != this && static_cast<const ThaloqSkyweaverBlackHole*>(other)->Holds(unit);
    });
}

// --- The end

void ThaloqSkyweaverBlackHole::PreImplosionUpdate() {
    // No search is made in this state: the units still held at the end of the active one are drawn
    // together, and nobody is added.
    if (m_totalTimer < PreImplosionFinishTime()) {
        std::erase_if(m_gravityTargets, [](const BlackHoleSpiningInfo& caught) { return !caught.TargetUnit(); });
        for (BlackHoleSpiningInfo& caught : m_gravityTargets) caught.UpdatePreImplosion();
        return;
    }
    // The units get their collisions back and lose the forced knockback before the blow, which
    // falls in the next step.
    for (const BlackHoleSpiningInfo& caught : m_gravityTargets) caught.SetUnitAffected(false);
    m_gravityTargets.clear();
    if (m_implosionSceneObject) m_implosionSceneObject->SetActive(true);
    if (m_blackHoleSceneObject) m_blackHoleSceneObject->SetActive(false);
    m_state = BlackHoleState::Imploding;
}

void ThaloqSkyweaverBlackHole::Implode() {
    // Searched anew, so the blow goes to whoever stands in the radius now, whether or not the hole
    // had held them. The state changes at once, so this happens in a single step.
    FindTargets();
    HitFor(m_unitParent, *this, m_targetsInRange, m_blackHoleExplodeDamage,
           {.knockback = KnockbackStrength::Low, .damageOriginPos = Position.Current()});
    m_state = BlackHoleState::Fading;
}
