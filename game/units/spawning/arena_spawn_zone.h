#pragma once

#include <string>

#include "engine/fixed/fixed_vector.h"

class UnitBase;

// Where units capture a gate by walking through it (CapturePoint).
class ArenaCapturePoint {
public:
    virtual ~ArenaCapturePoint() = default;
    virtual bool CanCapture(const UnitBase& unit) const = 0;  // by its subtypes
    virtual void AdvanceCaptureProgress(int playerIdx, UnitBase& unit, int amount) = 0;
};

// A gate of the arena as units and generals see it (SpawnZone). It lives as long as the arena.
class ArenaSpawnZone {
public:
    virtual ~ArenaSpawnZone() = default;
    virtual bool IsInUse() const = 0;                        // its scene object is active
    virtual ArenaCapturePoint* GetCapturePoint() const = 0;  // or none
    virtual bool IsOwned() const = 0;
    virtual int CurrentOwnerIdx() const { return -1; }  // the player that holds it; -1: nobody
    virtual bool LineIntersects(FixedVec3 moveStart, FixedVec3 moveEnd) const = 0;
    virtual void SetSpawnParams(const std::string& unitId, int count, Fixed interval) = 0;  // what it sends out
};
