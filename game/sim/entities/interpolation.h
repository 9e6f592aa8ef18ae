#pragma once

#include "engine/base/math.h"
#include "engine/fixed/fixed.h"
#include "engine/fixed/fixed_vector.h"

// Simulated values are kept as previous and current value: the simulation reads and hashes the current one, what is
// drawn blends the two by how far the clock has run into the next simulated frame.
class LockstepInterpolationManager {
public:
    static Fixed FrameFraction() { return s_frameFraction; }
    void OnLockstepUpdate(Fixed fraction) { s_frameFraction = fraction; }

    int CurrentFrame() const { return m_currentFrame; }
    void SetCurrentFrame(int frame) { m_currentFrame = frame; }

    static void Reset() { s_frameFraction = Fixed(); }

private:
    int m_currentFrame = 0;
    static Fixed s_frameFraction;
};

class LockstepPosition {
public:
    void Reset();
    void Init(FixedVec3 pos);
    void BeforeSimulate() { m_prevPos = m_currentPos; }

    FixedVec3 Previous() const { return m_prevPos; }
    FixedVec3 Current() const { return m_currentPos; }
    void SetCurrent(FixedVec3 pos);
    // Within the arena, for queries and for placing what is shown. The simulated position may lie outside.
    FixedVec3 CurrentClamped() const;

    engine::Vec3 Interpolated() const;
    engine::Vec2 Interpolated2D() const;
    std::int32_t CalcHashForSyncCheck() const;

    // The arena's half extents; forgotten before each match.
    static void ClearBounds();

private:
    void ClampPosition() const;
    static void SetBounds();

    FixedVec3 m_prevPos;
    FixedVec3 m_currentPos;
    mutable FixedVec3 m_currentPosClamped;
    static FixedVec2 s_bounds;
    static bool s_boundsSet;
};

// A heading in turns: 0 faces +z, a quarter +x.
class LockstepOrientation {
public:
    void Reset() { Init(Fixed()); }
    void Init(Fixed facingDir) { m_currentDir = m_prevDir = facingDir; }
    void BeforeSimulate() { m_prevDir = m_currentDir; }

    Fixed Current() const { return m_currentDir; }
    void SetCurrent(Fixed dir) { m_currentDir = dir; }
    FixedVec3 Forwards2D() const;
    FixedVec3 Right2D() const;

    engine::Quat CurrentAsQuaternion() const;
    float InterpolatedOrientation() const;
    engine::Quat InterpolatedOrientationAsQuaternion() const;
    engine::Vec3 ForwardsInterpolated() const;
    std::int32_t CalcHashForSyncCheck() const;

private:
    Fixed m_currentDir;
    Fixed m_prevDir;
};

class LockstepScalar {
public:
    Fixed Prev;
    Fixed Current;

    void Reset() { Init(Fixed()); }
    void Init(Fixed amount) { Prev = Current = amount; }
    void BeforeSimulate() { Prev = Current; }
    float Interpolated() const;
    std::int32_t CalcHashForSyncCheck() const;  // the whole-number part
};
