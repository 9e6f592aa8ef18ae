/*
 * Keeps a line on the ground that moves are tested against, and spawns units for the player who
 * owns the zone. Init derives the line's ends, tangent and normal, which LineIntersects depends
 * on. SetSpawnParams sets how many units are due, and LockstepSimulate works them off one at a
 * time while the zone is owned, the intro is over and the match hasn't ended.
 */
#include "game/match/arena/spawn_zone.h"

#include "game/match/arena/capture_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/movement/base.h"

void SpawnZone::SpawnLocation::Describe(engine::TypeBuilder<SpawnLocation>& type) {
    type.Record("SpawnLocation");
    ENGINE_FIELDS(m_worldPosition, m_orientation, m_playerIdx, m_pathOffset);
}

void SpawnZone::Describe(engine::TypeBuilder<SpawnZone>& type) {
    type.Class<LockstepEntity>("SpawnZone");
    ENGINE_FIELDS(m_zoneHalfLength, m_zonePosition, m_zoneAngle, m_spawnLocations);
}

void SpawnZone::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    // With the zone at x 10, an angle of 0 and a half length of 3, the line runs from x 7 to x 13.
    const FixedVec3 along = FixedVec3(Fixed::Cos(m_zoneAngle), Fixed::Zero, Fixed::Sin(m_zoneAngle)) * m_zoneHalfLength;
    m_lineStartPoint = m_zonePosition - along;
    m_lineEndPoint = m_zonePosition + along;
    const FixedVec3 line = m_lineEndPoint - m_lineStartPoint;
    m_lineTangent = line.Normalized();
    // The line turned a quarter on the ground: a tangent of (1, 0, 0) has the normal (0, 0, 1).
    m_lineNormal = FixedVec3(-line.z, Fixed::Zero, line.x).Normalized();
    m_ownerIdx = c_unowned;
    m_spawnIntervalCounter = Fixed::Zero;
    m_capturePoint = GetComponent<CapturePoint>();
}

bool SpawnZone::IsInUse() const {
    return sceneObject().IsActiveInHierarchy();
}

ArenaCapturePoint* SpawnZone::GetCapturePoint() const {
    return m_capturePoint;
}

bool SpawnZone::LineIntersects(FixedVec3 moveStart, FixedVec3 moveEnd) const {
    // The sign tells the side of the line: a move from -1 to 2 changes sides, one from 1 to 2
    // doesn't.
    const Fixed sideOfStart = FixedVec3::Dot(m_lineNormal, moveStart - m_lineStartPoint);
    const Fixed sideOfEnd = FixedVec3::Dot(m_lineNormal, moveEnd - m_lineStartPoint);
    // A move that begins or ends exactly on the line crosses it.
    const bool touches = sideOfStart == Fixed::Zero || sideOfEnd == Fixed::Zero;
    if (!touches && (sideOfStart > Fixed::Zero) == (sideOfEnd > Fixed::Zero)) return false;
    const auto isBetweenTheEnds = [this](FixedVec3 place) {
        return FixedVec3::Dot(m_lineTangent, place - m_lineStartPoint) > Fixed::Zero &&
               FixedVec3::Dot(m_lineTangent, place - m_lineEndPoint) < Fixed::Zero;
    };
    // Both places must lie strictly between the ends, measured along the line. A slanted move that
    // starts beyond an end doesn't count, even if it cuts the line.
    return isBetweenTheEnds(moveStart) && isBetweenTheEnds(moveEnd);
}

// --- Units for the owner

void SpawnZone::SetSpawnParams(const std::string& unitId, int spawnCount, Fixed spawnInterval) {
    SetUnit(unitId);
    // The interval counter isn't reset here, so a wait left from an earlier spawn still applies to
    // the new units.
    m_spawnCountRemaining = spawnCount;
    m_spawnInterval = spawnInterval;
    m_nextSpawnLocationIdx = 0;
}

void SpawnZone::SetUnit(const std::string& unitId) {
    // An id without a container leaves the previous unit in place.
    if (UnitSource::Get().GetUnitContainer(unitId)) m_spawnUnitId = unitId;
}

bool SpawnZone::IsAbleToSpawnUnits() const {
    return IsOwned() && !m_spawnUnitId.empty() && MatchHost::Get().HasIntroFinished() &&
           !LockstepManager::MatchHasEnded();
}

void SpawnZone::LockstepSimulate(Fixed timeStep) {
    // Leaving here also stops the countdown, so the wait stands still while the zone can't spawn.
    if (m_spawnCountRemaining <= 0 || !IsAbleToSpawnUnits()) return;
    if (m_spawnIntervalCounter > Fixed::Zero) m_spawnIntervalCounter -= timeStep;
    // A counter at zero spawns at once, so the first unit needn't wait. With an interval of 2 and
    // steps of 0.5, the next comes four steps later.
    if (m_spawnIntervalCounter > Fixed::Zero) return;
    SpawnOwnersUnit();
    m_spawnIntervalCounter = m_spawnInterval;
    // Counts attempts, not units: one that finds no location or whose spawn fails is used up as
    // well.
    --m_spawnCountRemaining;
}

void SpawnZone::SpawnOwnersUnit() {
    const SpawnLocation* location = GetNextSpawnLocation();
    const class Player* owner = GameManager::Instance()->GetPlayer(m_ownerIdx);
    if (!location || !owner) return;
    LockstepEntity* spawned =
        UnitSource::Get().SpawnUnit(m_spawnUnitId, owner->GetGeneralUnit(), location->m_worldPosition,
                                    EntitySpawnType::RiftdoorSpawner, m_ownerIdx, nullptr, nullptr);
    if (!spawned) return;
    spawned->Orientation.Init(location->m_orientation);
    if (UnitBase* unit = spawned->AsUnit()) {
        // A zone without a capture point on its object has none to record.
        if (m_capturePoint) unit->AddVisitedCapturePoint(*m_capturePoint);
        if (MoveComponentBase* move = unit->MoveComponent()) {
            move->SetPathFinderOffset(FixedVec2(location->m_pathOffset, Fixed::Zero));
        }
    }
}

const SpawnZone::SpawnLocation* SpawnZone::GetNextSpawnLocation() {
    const int count = static_cast<int>(m_spawnLocations.size());
    // Looks at each location at most once, going on from where the last search stopped. For
    // locations of players 0, 1, 0, 1 and owner 1 it returns index 1, then 3, then 1 again. With
    // an empty list the loop never runs, so the remainder is never taken by zero.
    for (int looked = 0; looked < count; ++looked) {
        const SpawnLocation& location = m_spawnLocations[static_cast<std::size_t>(m_nextSpawnLocationIdx)];
        m_nextSpawnLocationIdx = (m_nextSpawnLocationIdx + 1) % count;
        if (location.m_playerIdx == m_ownerIdx) return &location;
    }
    return nullptr;
}
