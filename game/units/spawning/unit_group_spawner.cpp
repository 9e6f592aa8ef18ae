/*
 * Spawns a fixed number of units around itself, then leaves. It waits out a delay, places units at
 * intervals and lingers before it is destroyed. For each unit FindPlacement picks a formation or
 * random offset and checks it against the arena grid and the previous unit; SpawnAt then creates
 * the unit and tells the listeners. The count of units serves both as progress and as the index
 * into the formation, and random draws come from the game's shared sequence, so their number and
 * order must be the same on all peers.
 */
#include "game/units/spawning/unit_group_spawner.h"

#include "engine/objects/transform.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/units/health/status_effect_apply_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/spawning/entity_placement.h"
#include "game/units/stats/unit_stats.h"

void UnitGroupSpawner::SpawnOffset::Describe(engine::TypeBuilder<SpawnOffset>& type) {
    type.Record("SpawnOffset");
    ENGINE_FIELDS(AngleInDegrees, RadiusScale, RandomOffsetAmount);
}

void UnitGroupSpawner::Describe(engine::TypeBuilder<UnitGroupSpawner>& type) {
    type.Class<LockstepEntity>("UnitGroupSpawner");
    ENGINE_FIELDS(m_unitIdOverride, m_preSpawningTime, m_amountToSpawn, m_delayBetweenSpawns, m_postSpawningTime,
                  m_spawnedUnitsNeedActivation, m_randomOrientations, m_spawnRadius, m_spawnOffsets,
                  m_spawnAtRandomPoint, m_minDistanceFromArenaEdge, m_minDistanceFromPrev, m_spawnVFX,
                  m_additionalBarConfig);
}

void UnitGroupSpawner::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    m_state = State::PreSpawning;
    m_currentSpawnTimer = Fixed::Zero;
    m_currentPostSpawningTimer = Fixed::Zero;
    m_currentAmountSpawned = 0;
    m_prevSpawnOffset = FixedVec2::Zero;
    m_unitIdOverrideListIndex = -1;
    // One index for the whole group; SpawnAt passes it on to each unit.
    SetGroupIdx(MatchHost::Get().AllocateUnitGroupIdx());
    Position.Init(target);
    Orientation.Init(parent ? parent->Orientation.Current() : Fixed::Zero);
    m_gridSampler = EnvGrid::Sampler(MatchHost::Get().GetEnvGrid());
    m_statusEffectApplier = GetComponent<StatusEffectApply_Base>();

    Present([&](BattleLooks& looks) {
        if (m_spawnVFX) looks.ShowEffectOn(*m_spawnVFX, *this);
    });
    Present([&](BattlePresentation& view) {
        if (m_additionalBarConfig) view.ShowBar(*this, HUDBarType::LevelQualityBar);
    });
}

void UnitGroupSpawner::ApplyUnitDefinition(const UnitDefinition* definition) {
    LockstepEntity::ApplyUnitDefinition(definition);
    const QM::QMDataObjectPtr& data = definition->UnitData();
    m_unitIDToSpawn = data ? data->GetString("unitIdToSpawn") : "";
}

void UnitGroupSpawner::DeInit() {
    LockstepEntity::DeInit();
    // Listeners belong to one use of the spawner and must not hear of units from the next.
    m_onSpawnerSpawn.clear();
}

void UnitGroupSpawner::OnUpdate() {
    PlaceModel(*this);
}

// --- Its states

void UnitGroupSpawner::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    switch (m_state) {
        case State::PreSpawning:
            PreSpawn(timeStep);
            break;
        case State::Spawning:
            SpawnGroup(timeStep);
            break;
        case State::FinishedSpawning:
            m_currentPostSpawningTimer = m_currentPostSpawningTimer + timeStep;
            if (m_currentPostSpawningTimer > m_postSpawningTime) Destroy();
            break;
    }
}

void UnitGroupSpawner::PreSpawn(Fixed timeStep) {
    m_currentSpawnTimer = m_currentSpawnTimer + timeStep;
    if (m_currentSpawnTimer <= m_preSpawningTime) return;
    m_state = State::Spawning;
    // A full delay in advance makes the first unit due on the next step. With 0.5 to wait and
    // steps of 0.2, the state changes on the third step and the first unit comes on the fourth.
    m_currentSpawnTimer = m_delayBetweenSpawns;
    Messaging::Dispatch(Messages::OnUnitBeginSpawning, Ref());
    if (m_statusEffectApplier) m_statusEffectApplier->ApplyStatusEffect();
}

void UnitGroupSpawner::SpawnGroup(Fixed timeStep) {
    m_currentSpawnTimer = m_currentSpawnTimer + timeStep;
    LockstepEntity& spawnParent = SpawnParent();
    while (m_currentSpawnTimer >= m_delayBetweenSpawns && m_currentAmountSpawned < m_amountToSpawn) {
        // Must come before the count goes up, because the count is this unit's index in the
        // formation.
        const Placement placement = FindPlacement(spawnParent);
        // Overshoot is dropped: a delay of 0.5 with steps of 0.2 gives a unit on every third step.
        // With a delay of zero the loop goes on and places all of them in one step.
        m_currentSpawnTimer = Fixed::Zero;
        ++m_currentAmountSpawned;
        // A unit without room is skipped but has been counted, so 5 wanted with one refused gives
        // 4, and the spawner still comes to an end.
        if (placement.isSafe) SpawnAt(placement, spawnParent);
    }
    // Also when the last one found no room.
    if (m_currentAmountSpawned >= m_amountToSpawn) m_state = State::FinishedSpawning;
}

// --- One unit

// Whoever played the card: units of a card are its player's, not the spawner's, which leaves.
LockstepEntity& UnitGroupSpawner::SpawnParent() {
    LockstepEntity* parent = Parent();
    const UnitDefinition* unit = parent ? parent->GetUnitDefinition() : nullptr;
    return unit && (unit->IsGeneral() || unit->PlayerSpawnableDef()) ? *parent : *this;
}

void UnitGroupSpawner::SpawnAt(const Placement& placement, LockstepEntity& spawnParent) {
    // Only units that found room get here, so the next one keeps its distance from the last
    // accepted place.
    m_prevSpawnOffset = placement.offset;
    const auto* stats = dynamic_cast<const UnitStats*>(Stats());
    UnitStatsInfoPtr overrideStats;
    // Overridden stats pass the spawner's own level on to its units.
    if (StatsOverridden() && stats)
        overrideStats = std::make_shared<UnitStatsInfo>(UnitStatsInfo{m_unitIDToSpawn, stats->Level()});
    const FixedVec3 place = Position.Current() + FixedVec3(placement.offset.x, Fixed::Zero, placement.offset.y);
    LockstepEntity* spawned =
        EntityManager()->SpawnUnit(NextUnitId(), &spawnParent, place, SpawnTypeOfUnits(), std::move(overrideStats),
                                   stats ? stats->StatsDataContainer() : nullptr);
    if (!spawned) return;

    spawned->SetGroupIdx(GroupIdx());
    if (SpawnType() == EntitySpawnType::RiftdoorSpawner) {
        spawned->Orientation.SetCurrent(Fixed::HalfPi_BRads);
    } else if (m_randomOrientations) {
        // A whole number is drawn and then divided in fixed point: 37 gives 0.37.
        const int hundredths = LockstepManager::Instance()->GameRNG().Range(0, 100);
        spawned->Orientation.SetCurrent(Fixed::CreateFromInt(hundredths) / 100);
    }

    UnitBase* unit = spawned->AsUnit();
    // Other entities keep the group index and facing set above, but get no path offset and are not
    // announced.
    if (!unit) return;
    if (unit->HasMoveComponent()) unit->MoveComponent()->SetPathFinderOffset(placement.pathOffset);
    // Works on a copy, since a listener may add or remove listeners, which would break a loop over
    // the live list.
    const std::vector<OnSpawnerSpawnDelegate> listeners = m_onSpawnerSpawn;
    for (const OnSpawnerSpawnDelegate& listener : listeners) {
        if (listener) listener(*unit);
    }
}

const std::string& UnitGroupSpawner::NextUnitId() {
    if (m_unitIdOverride.empty()) return m_unitIDToSpawn;
    // Starts from -1, so the first unit takes entry 0. Two ids and three units give entries 0, 1,
    // 0. Skipped units do not use up a turn, as only SpawnAt asks for an id.
    m_unitIdOverrideListIndex = (m_unitIdOverrideListIndex + 1) % static_cast<int>(m_unitIdOverride.size());
    return m_unitIdOverride[static_cast<std::size_t>(m_unitIdOverrideListIndex)];
}

EntitySpawnType UnitGroupSpawner::SpawnTypeOfUnits() const {
    // Waiting for activation outranks the spawner's own type, which is otherwise handed down only
    // for the kinds listed.
    if (m_spawnedUnitsNeedActivation) return EntitySpawnType::InactiveInsideSpawner;
    switch (SpawnType()) {
        case EntitySpawnType::DefaultSkipVFX:
        case EntitySpawnType::GeneralTroopSpawner:
        case EntitySpawnType::RiftdoorSpawner:
            return SpawnType();
        default:
            return EntitySpawnType::Default;
    }
}

// --- Where it stands

UnitGroupSpawner::Placement UnitGroupSpawner::FindPlacement(const LockstepEntity& spawnParent) {
    Placement placement;
    if (m_spawnAtRandomPoint) {
        // Random places get no path offset of their own; it stays as Placement sets it.
        placement.offset = DoRandomSpawning(placement.isSafe);
        return placement;
    }
    // The far side's formation is the near side's in a mirror.
    const bool mirrored = spawnParent.Orientation.Forwards2D().z < Fixed::Zero;
    const FixedVec2 offset = GetSpawnOffset(m_currentAmountSpawned, mirrored);
    // Only the sign of one axis differs by side. An offset of (1, 2) gives place (1, 2) and path
    // (-1, 2) on the near side, and place (1, -2) with path (1, 2) on the far side.
    placement.offset = {offset.x, mirrored ? -offset.y : offset.y};
    placement.pathOffset = {mirrored ? offset.x : -offset.x, offset.y};
    // A refused formation place falls back to a random one, but the path offset remains that of
    // the formation.
    if (!IsPositionSafe(placement.offset)) placement.offset = DoRandomSpawning(placement.isSafe);
    if (SpawnType() == EntitySpawnType::RiftdoorSpawner)
        placement.offset = FixedVec2::Rotate(placement.offset, Fixed::CreateFromDegrees(90));
    return placement;
}

FixedVec2 UnitGroupSpawner::GetSpawnOffset(int idx, bool mirrored) {
    FixedVec2 offset;
    if (idx < static_cast<int>(m_spawnOffsets.size())) {
        // An angle of 90 with a scale of 0.5 and a spawn radius of 4 lies 2 away, a quarter turn
        // round. The random part scatters about that point.
        const SpawnOffset& designed = m_spawnOffsets[static_cast<std::size_t>(idx)];
        const Fixed angle = designed.AngleInDegrees / 180 * Fixed::Pi_BRads;
        offset = FixedVec2::FromXZAngle(angle) * (designed.RadiusScale * m_spawnRadius);
        if (designed.RandomOffsetAmount > Fixed::Zero)
            offset = GetRandomSpawnOffset(offset, designed.RandomOffsetAmount);
    } else {
        // Past the designed places, units stand on a ring divided by the whole amount. With 4
        // units and 2 designed places, indexes 2 and 3 take three quarters of a turn and a full
        // turn.
        const Fixed angle = Fixed::TwoPi_BRads / m_amountToSpawn * (idx + 1);
        offset = FixedVec2::FromXZAngle(angle) * m_spawnRadius;
    }
    const Fixed heading = Orientation.Current();
    // A mirrored heading of exactly Half turns the formation by nothing; the caller's flip then
    // does the rest.
    return FixedVec2::Rotate(offset, mirrored ? Fixed::Half - heading : heading);
}

// Evenly over the disc.
FixedVec2 UnitGroupSpawner::GetRandomSpawnOffset(FixedVec2 centre, Fixed radius) {
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    const Fixed angle = random.Range01() * Fixed::TwoPi_BRads;
    // The root makes up for area growing with the square of the distance: a draw of 0.25 gives
    // half the radius, within which a quarter of the disc lies. Without it units would crowd the
    // centre.
    const Fixed distance = radius * Fixed::Sqrt(random.Range01());
    return centre + FixedVec2::FromXZAngle(angle) * distance;
}

FixedVec2 UnitGroupSpawner::DoRandomSpawning(bool& safePosition) {
    constexpr int c_maxAttemptsToFindValidPos = 16;
    FixedVec2 candidate = GetRandomSpawnOffset(FixedVec2::Zero, m_spawnRadius);
    // Up to 16 places are drawn and 15 tested. How many draws are used depends on the tests, so
    // changing either the limit or a test shifts the random numbers for all that follows in the
    // match.
    for (int drawn = 1; drawn < c_maxAttemptsToFindValidPos; ++drawn) {
        safePosition = IsPositionSafe(candidate);
        if (safePosition) return candidate;
        candidate = GetRandomSpawnOffset(FixedVec2::Zero, m_spawnRadius);
    }
    safePosition = false;  // the last one is drawn but never tried
    return candidate;
}

bool UnitGroupSpawner::IsPositionSafe(FixedVec2 offset) {
    m_gridSampler.Update(Position.Current() + FixedVec3(offset.x, Fixed::Zero, offset.y));
    // A place exactly at the minimum distance from the edge is refused.
    if (!m_gridSampler.IsValid() || m_gridSampler.m_sdfDistance <= m_minDistanceFromArenaEdge) return false;
    // The first unit has no predecessor to keep away from.
    if (m_currentAmountSpawned == 0) return true;
    // Compares squares and only with the previous unit, so a third may stand close to the first.
    // With a minimum of 1, a gap of (1, 0) fails and (1, 1), squared 2, passes; with a minimum of
    // 0, the very same spot is still refused.
    return (offset - m_prevSpawnOffset).MagnitudeSquared() > m_minDistanceFromPrev * m_minDistanceFromPrev;
}
