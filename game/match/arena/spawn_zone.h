#pragma once

#include <string>
#include <vector>

#include "game/sim/entities/entity.h"
#include "game/units/spawning/arena_spawn_zone.h"

class CapturePoint;

// A place and a heading in the arena.
struct Node {
    FixedVec3 m_worldPosition;
    Fixed m_orientation;  // turns
};

// A line across the arena that units cross. With a capture point on the same object it is that gate's line, and while a
// player owns it, it can send out units for it.
class SpawnZone : public LockstepEntity, public ArenaSpawnZone {
public:
    static void Describe(engine::TypeBuilder<SpawnZone>& type);

    struct SpawnLocation : Node {
        static void Describe(engine::TypeBuilder<SpawnLocation>& type);
        int m_playerIdx = 0;
        Fixed m_pathOffset;  // sideways, for the unit's movement
    };
    static constexpr int c_unowned = -1;

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;

    bool IsInUse() const override;
    ArenaCapturePoint* GetCapturePoint() const override;
    CapturePoint* Capture() const { return m_capturePoint; }
    bool IsCapturePoint() const { return m_capturePoint != nullptr; }
    bool IsOwned() const override { return m_ownerIdx != c_unowned; }
    int CurrentOwnerIdx() const override { return m_ownerIdx; }
    void SetOwningPlayer(int newOwnerIdx) { m_ownerIdx = newOwnerIdx; }
    void ClearOwningPlayer() { m_ownerIdx = c_unowned; }
    bool LineIntersects(FixedVec3 moveStart, FixedVec3 moveEnd) const override;

    void SetSpawnParams(const std::string& unitId, int spawnCount, Fixed spawnInterval) override;
    void ResetSpawnTimer() { m_spawnIntervalCounter = m_spawnInterval; }
    bool IsAbleToSpawnUnits() const;
    const std::vector<SpawnLocation>& SpawnLocations() const { return m_spawnLocations; }

private:
    void SetUnit(const std::string& unitId);
    void SpawnOwnersUnit();
    const SpawnLocation* GetNextSpawnLocation();

    Fixed m_zoneHalfLength;
    FixedVec3 m_zonePosition;
    Fixed m_zoneAngle;
    FixedVec3 m_lineStartPoint;
    FixedVec3 m_lineEndPoint;
    FixedVec3 m_lineTangent;
    FixedVec3 m_lineNormal;
    std::vector<SpawnLocation> m_spawnLocations;
    std::string m_spawnUnitId;
    int m_spawnCountRemaining = 0;
    Fixed m_spawnInterval;
    Fixed m_spawnIntervalCounter;
    int m_nextSpawnLocationIdx = -1;
    int m_ownerIdx = c_unowned;
    CapturePoint* m_capturePoint = nullptr;
};
