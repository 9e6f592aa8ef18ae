/*
 * Sends a box along a straight line and strikes whoever comes to be inside it. Init sets the sizes
 * and starts the list of damaged entities with the parent, SetTarget turns the aim into a
 * direction and a range, and each step then moves, asks the zone and strikes the newcomers. The
 * list of damaged entities lasts for the whole flight: it keeps anyone from being struck in two
 * different steps, and its tail is the queue of the current one.
 */
#include "game/units/projectiles/pierced_shot_projectile_unit.h"

#include <algorithm>

#include "game/core/services/module_log.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/gameplay_space.h"
#include "game/units/targeting/box_target_zone.h"

void PiercedShotProjectileUnit::ShotDecayInfo::Describe(engine::TypeBuilder<ShotDecayInfo>& type) {
    type.Record("ShotDecayInfo");
    ENGINE_FIELDS(DecayPercentage, Knockback);
}

void PiercedShotProjectileUnit::Describe(engine::TypeBuilder<PiercedShotProjectileUnit>& type) {
    type.Class<ProjectileUnit>("PiercedShotProjectileUnit");
    ENGINE_FIELDS(m_spawnedTrailVfx, m_decayInfo, m_stopDamageAtEndOfDecayArray, m_unlimitedRange);
}

void PiercedShotProjectileUnit::Init(LockstepEntity* parent, FixedVec3 position) {
    ProjectileUnit::Init(parent, position);
    m_damagedEntities.assign(1, parent);
    ReadSizes();
    // Strike indexes this list without asking, so it must hold at least one entry: full damage, no
    // knockback.
    if (m_decayInfo.empty()) m_decayInfo.emplace_back();
    m_decayIndex = 0;
    // SetTarget falls back on this heading when the target gives no direction.
    if (parent) Orientation.SetCurrent(parent->Orientation.Current());
}

void PiercedShotProjectileUnit::ReadSizes() {
    m_targetZone = GetComponent<BoxTargetZone>();
    if (!m_targetZone) throw engine::Error("the pierced shot \"" + Name() + "\" has no target zone");
    m_targetZone->Init(m_unitDefinition, Ref());

    Fixed width = m_targetZone->Width();
    // As its first life found it: each flight leaves the box as long as one frame of travel.
    if (!m_boxLength) m_boxLength = m_targetZone->Height();
    const Fixed length = *m_boxLength;
    if (m_unitDefinition && m_unitDefinition->TargetZoneDef()) {
        width = m_unitDefinition->TargetZoneDef()->GetFixed("width", width);
        const QM::QMDataObjectPtr& flight = m_unitDefinition->ProjectileDef();
        // The range stands under "height" here and replaces the one that the base Init read;
        // without it the box's first length serves. An unlimited range has to wait for SetTarget,
        // since it depends on the direction.
        if (!m_unlimitedRange) m_maxRange = flight ? flight->GetFixed("height", length) : length;
    }
    m_targetZone->SetBoxSize(width, length);
}

void PiercedShotProjectileUnit::SetTarget(LockstepEntity& target) {
    FixedVec3 way = LockstepAttackable::Of(target)->GetExactTargetPosition() - m_sourcePos;
    // The shot flies level, whatever the height of the aim.
    way.y = Fixed::Zero;
    m_shotDirection = way.Normalized();
    // Somebody right at the muzzle gives no direction: it is shot straight ahead.
    if (m_shotDirection == FixedVec3()) m_shotDirection = Orientation.Forwards2D();

    if (m_unlimitedRange) m_maxRange = RangeBeyondArena();
    m_maxRange = Fixed::Min(m_maxRange, c_longestRange);
    // The target only gives the direction: the flight goes on behind it to the full range.
    m_targetPos = m_sourcePos + m_shotDirection * m_maxRange;
    CalculateLerpRateAndArcHeight();

    // At a speed of 20 and a time step of 0.05 the box becomes 1 long, so the boxes of successive
    // steps meet end to end.
    const Fixed frameOfTravel = m_speed * LockstepManager::Instance()->TimeStep();
    m_targetZone->SetBoxSize(m_targetZone->Width(), frameOfTravel);
    m_targetZone->SetTransitionPercent(Fixed::One, false);

    Present([&](BattleLooks& looks) {
        PlaceModel();
        if (m_spawnedTrailVfx) looks.ShowEffectOn(*m_spawnedTrailVfx, *this);
    });
}

void PiercedShotProjectileUnit::SetTarget(FixedVec3 /*direction*/) {
    QM::ModuleLog::Get("Units").Error("SetTarget function not implemented for " + Name());
    // The next step then takes the flight as over and goes to the impact without striking, and the
    // usual delay removes the unit.
    m_destinationReached = true;
}

// A tenth more than the way to the border that it flies at.
Fixed PiercedShotProjectileUnit::RangeBeyondArena() const {
    const SpatialHashGrid* grid = MatchHost::Get().GetSpatialGrid();
    if (!grid) return c_longestRange;
    // Half the extents, as the arena is measured from its middle: 40 wide gives borders at -20 and
    // 20.
    const FixedVec2 border = grid->GetExtentsMaxFixed() * Fixed::Half;
    // Measured along the longer part of the direction, which keeps the divisor below well away
    // from zero; a unit direction has at least about 0.7 there.
    const bool alongX = Fixed::Abs(m_shotDirection.z) < Fixed::Abs(m_shotDirection.x);
    const Fixed direction = alongX ? m_shotDirection.x : m_shotDirection.z;
    const Fixed start = alongX ? m_sourcePos.x : m_sourcePos.z;
    const Fixed edge = alongX ? border.x : border.y;
    const Fixed distance = Fixed::Abs((direction < 0 ? -edge : edge) - start);
    // From x = -5 with a direction of (0.8, 0, 0.6) and the border at 20, the way is 25 / 0.8 =
    // 31.25, and about 34.4 with the tenth added.
    return Fixed::Abs(distance / direction) * Fixed::CreateRaw(4505);
}

// Works from the range where the base takes the distance to the aim, as this shot covers its whole
// range. A speed of 10 over 40 gives a rate of 0.25, thus a flight of 4 time units.
void PiercedShotProjectileUnit::CalculateLerpRateAndArcHeight() {
    m_destinationReached = m_maxRange <= 0;
    if (!m_destinationReached) {
        m_lerpRate = m_speed / m_maxRange;
        m_arcHeight = m_maxArcHeight;
    }
    FaceAlong(m_shotDirection);
}

void PiercedShotProjectileUnit::LockstepSimulate_Alive(Fixed timeStep) {
    // The step that ends the flight no longer asks the zone.
    if (LockstepSimulateMovement(timeStep)) return BeginImpact();

    std::vector<LockstepEntity*>& inside = m_targetZone->GetTargetEntities();
    // Leaves just the newcomers, the shooter being listed from the start.
    std::erase_if(inside, [&](const LockstepEntity* entity) { return WasDamaged(*entity); });
    // A strike may ask the zone again, which overwrites its list.
    const std::size_t firstNew = m_damagedEntities.size();
    m_damagedEntities.insert(m_damagedEntities.end(), inside.begin(), inside.end());

    for (std::size_t i = firstNew; i < m_damagedEntities.size(); ++i) {
        // An earlier strike of this step may have removed the entity. It is then skipped, yet
        // still uses up an entry of the decay list.
        if (LockstepEntity* entity = m_damagedEntities[i].Get()) Strike(*entity);
        // With entries of 100, 60 and 30 the first three use one each, and a fourth takes 30
        // again, or is never reached if the shot stops at the end of the list.
        if (m_decayIndex + 1 < static_cast<int>(m_decayInfo.size())) {
            ++m_decayIndex;
        } else if (m_stopDamageAtEndOfDecayArray) {
            m_state = State::Impact;  // it stays in sight, stuck in the last one
            return;
        }
    }
}

bool PiercedShotProjectileUnit::WasDamaged(const LockstepEntity& entity) const {
    return std::any_of(m_damagedEntities.begin(), m_damagedEntities.end(),
                       [&](const EntityHandle& damaged) { return damaged == &entity; });
}

void PiercedShotProjectileUnit::Strike(LockstepEntity& entity) {
    const ShotDecayInfo& decay = m_decayInfo[static_cast<std::size_t>(m_decayIndex)];
    HitOptions hit;
    hit.knockback = decay.Knockback;
    hit.damageOriginPos = m_sourcePos;
    // A full damage of 200 at 60 percent becomes 120.
    hit.customDamageAmount = m_attackComponent->GetDamageAmount(entity) * (decay.DecayPercentage / 100);
    m_attackComponent->ApplyDamageTo(&entity, hit);

    const engine::Vec3 place = LockstepAttackable::Of(entity)->GetImpactWorldPositionClosestTo(transform().Position());
    // The place found is in the world, while ShowImpact takes gameplay coordinates, as the base
    // class passes its own position.
    ShowImpact(WorldSpaceToGameplaySpace(place));
    SpawnUnitOnImpact();
}
