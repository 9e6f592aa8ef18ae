/*
 * Keeps simulated positions, headings and scalars as fixed-point values for the simulation and
 * hands drawing floats blended between two steps. BeforeSimulate saves the current value as the
 * previous one, the step then changes the current one, and the interpolating functions mix both by
 * one shared frame fraction. A position also carries a copy for clamping to the arena, whose
 * bounds are shared by all positions and fetched from the spatial grid when first needed.
 */
#include "game/sim/entities/interpolation.h"

#include <numbers>

#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/host/match_host.h"

Fixed LockstepInterpolationManager::s_frameFraction;
FixedVec2 LockstepPosition::s_bounds;
bool LockstepPosition::s_boundsSet = false;

namespace {

constexpr float c_fullTurn = 360;

// Headings count in turns but the quaternion takes degrees, so 0.25 becomes 90 about the y axis.
engine::Quat AboutVertical(float turns) {
    return engine::Quat::AngleAxis(turns * c_fullTurn, {0, 1, 0});
}

}  // namespace

void LockstepPosition::Reset() {
    Init(FixedVec3());
}

void LockstepPosition::Init(FixedVec3 pos) {
    // Setting the previous value as well keeps a newly placed entity from being drawn sliding in
    // from its old place.
    m_prevPos = m_currentPos = m_currentPosClamped = pos;
}

void LockstepPosition::SetCurrent(FixedVec3 pos) {
    m_currentPos = m_currentPosClamped = pos;
    ClampPosition();
}

FixedVec3 LockstepPosition::CurrentClamped() const {
    if (!s_boundsSet) {
        SetBounds();
        ClampPosition();
    }
    return m_currentPosClamped;
}

void LockstepPosition::ClearBounds() {
    s_boundsSet = false;
}

void LockstepPosition::SetBounds() {
    const SpatialHashGrid* grid = MatchHost::Get().GetSpatialGrid();
    // Without a grid the bounds stay unset, so the next CurrentClamped call asks again.
    if (!grid) return;
    s_bounds = grid->GetExtentsMaxFixed() + grid->Origin();
    s_boundsSet = true;
}

void LockstepPosition::ClampPosition() const {
    if (!s_boundsSet) return;
    // The y of the bounds limits z, and height stays free: bounds (10, 20) turn (12, 3, -25) into
    // (10, 3, -20).
    m_currentPosClamped = FixedVec3(Fixed::Clamp(m_currentPosClamped.x, -s_bounds.x, s_bounds.x), m_currentPosClamped.y,
                                    Fixed::Clamp(m_currentPosClamped.z, -s_bounds.y, s_bounds.y));
}

engine::Vec3 LockstepPosition::Interpolated() const {
    return FixedVec3::Lerp(m_prevPos, m_currentPos, LockstepInterpolationManager::FrameFraction()).ToVector3();
}

engine::Vec2 LockstepPosition::Interpolated2D() const {
    const engine::Vec3 place = Interpolated();
    return {place.x, place.z};
}

std::int32_t LockstepPosition::CalcHashForSyncCheck() const {
    return m_currentPos.CalcHashForSyncCheck();
}

FixedVec3 LockstepOrientation::Forwards2D() const {
    return FixedVec3(Fixed::Sin(m_currentDir), Fixed(), Fixed::Cos(m_currentDir));
}

FixedVec3 LockstepOrientation::Right2D() const {
    const FixedVec3 forward = Forwards2D();
    // Facing +z, forward (0, 0, 1) gives right (1, 0, 0).
    return FixedVec3(forward.z, Fixed(), -forward.x);
}

engine::Quat LockstepOrientation::CurrentAsQuaternion() const {
    return AboutVertical(m_currentDir.FloatValue());
}

float LockstepOrientation::InterpolatedOrientation() const {
    // A heading is cyclic: plain Lerp would take 0.9 to 0.1 through 0.5, although they lie only
    // 0.2 turns apart.
    return Fixed::LerpAngle(m_prevDir, m_currentDir, LockstepInterpolationManager::FrameFraction()).FloatValue();
}

engine::Quat LockstepOrientation::InterpolatedOrientationAsQuaternion() const {
    return AboutVertical(InterpolatedOrientation());
}

engine::Vec3 LockstepOrientation::ForwardsInterpolated() const {
    // std::sin and std::cos need radians, so a quarter turn becomes pi/2 and yields +x.
    const float angle = InterpolatedOrientation() * std::numbers::pi_v<float> * 2;
    return {std::sin(angle), 0, std::cos(angle)};
}

std::int32_t LockstepOrientation::CalcHashForSyncCheck() const {
    return m_currentDir.RawValue;
}

float LockstepScalar::Interpolated() const {
    return Fixed::Lerp(Prev, Current, LockstepInterpolationManager::FrameFraction()).FloatValue();
}

std::int32_t LockstepScalar::CalcHashForSyncCheck() const {
    return Current.IntValue();
}
