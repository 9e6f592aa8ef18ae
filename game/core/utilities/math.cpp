/*
 * Geometry, easing and smoothing helpers for the game. Most are plain functions of their
 * arguments, but the SmoothDamp overloads also read the frame time from the clock and update a
 * velocity that the caller must keep from one call to the next. Angles go in and come out in
 * degrees.
 */
#include "game/core/utilities/math.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/time/clock.h"

namespace QM::Math {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kPi = 3.1415927f;
constexpr float kDegrees = 57.29578f;  // in a radian

// One correction is enough, because the difference of two atan2 results lies within a full turn
// either way: 270 becomes -90.
float ShortestTurn(float degrees) {
    if (degrees > 180) degrees -= 360;
    return degrees < -180 ? degrees + 360 : degrees;
}

float Dot(Quat a, Quat b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

}  // namespace

engine::Vec4 ComputeBoundingSphere(std::span<const Vec3> points) {
    if (points.empty()) return {};
    Vec3 center = points[0];
    // Above zero, because the loop below divides by it.
    float radius = 0.0001f;
    // Two passes grow a sphere that is nearly the smallest; the last takes in what is still outside.
    for (int pass = 0; pass < 2; ++pass) {
        for (const Vec3 point : points) {
            const float distance = Length(point - center);
            if (distance <= radius) continue;
            const float a = distance / radius;
            const float u = 1 / (a * a);
            // Moves the sphere so that the point lies on its surface. With radius 1 and distance
            // 2, the centre moves 0.75 towards the point and the radius becomes 1.25. The far side
            // can lose some ground, which is why a last pass follows.
            center = (center * (1 + u) + point * (1 - u)) * 0.5f;
            radius *= 0.5f * (a + 1 / a);
        }
    }
    for (const Vec3 point : points) {
        const float distance = Length(point - center);
        if (distance <= radius) continue;
        // This growth keeps the whole old sphere inside: radius 1 and distance 2 give radius 1.5
        // and a centre moved by 0.5. Points already taken in therefore stay in.
        radius = (radius + distance) * 0.5f;
        center += (point - center) * ((distance - radius) / distance);
    }
    return {center.x, center.y, center.z, radius};
}

float XZAngleBetweenVectors(Vec3 a, Vec3 b) {
    return ShortestTurn((std::atan2(b.z, b.x) - std::atan2(a.z, a.x)) * kDegrees);
}

float ZYAngleBetweenVectors(Vec3 a, Vec3 b) {
    return ShortestTurn((std::atan2(b.y, b.z) - std::atan2(a.y, a.z)) * kDegrees);
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    const Vec3 cross = Cross(from, to);
    // Both arguments grow with the lengths of the vectors, so these needn't be normalised.
    const float degrees = std::atan2(Length(cross), engine::Dot(from, to)) * kDegrees;
    return engine::Dot(cross, axis) < 0 ? -degrees : degrees;
}

float DegreesBetween(Quat a, Quat b) {
    // A quaternion and its negative are the same rotation, hence the absolute value. The limit of
    // 1 keeps rounding errors out of acos, which would give NaN.
    return 2 * std::acos(std::min(std::abs(Dot(a, b)), 1.0f)) * kDegrees;
}

Quat TurnedTowards(Quat from, Quat to, float mostDegrees) {
    const float degrees = DegreesBetween(from, to);
    return degrees <= mostDegrees ? to : Slerp(from, to, mostDegrees / degrees);
}

float EaseIn(float x) {
    return std::sin(std::clamp(x, 0.0f, 1.0f) * 0.5f * kPi);
}

float BounceIn(float x) {
    // Passes 1 on the way, peaking at about 1.12 near x = 0.77, and the divisor brings it back to
    // 1 at the end.
    return std::sin(std::clamp(x, 0.0f, 1.0f) * 2.042035f) / 0.8910066f;
}

float SinStep(float t) {
    return (std::cos(t * kPi - kPi) + 1) * 0.5f;
}

float HorizFOVfromVertFOV(float fVerticalFOV, float fAspect) {
    // The aspect scales the tangent of the half angle, not the angle: 90 degrees at aspect 2 gives
    // about 126.9.
    return 2 * std::atan(std::tan(fVerticalFOV / kDegrees * 0.5f) * fAspect) * kDegrees;
}

// Larger counts get coarser steps: 37 falls in the row below 50, and 37 / 2 = 18.5 rounds to 18,
// which gives 36.
int RoundToNiceFriendlyInt(float count) {
    struct Row {
        float below, step;
    };
    constexpr Row kRows[] = {{10, 1},   {50, 2},    {200, 5},
                             {250, 10}, {5000, 50}, {std::numeric_limits<float>::infinity(), 250}};
    const Row* row = std::ranges::find_if(kRows, [&](Row candidate) { return count < candidate.below; });
    if (row == std::end(kRows)) return 0;  // no number
    // A half goes to the even neighbour.
    const double rounded = std::nearbyint(count / row->step) * double{row->step};
    // Clamped first, because converting a double outside the range of int is undefined.
    return static_cast<int>(std::clamp<double>(rounded, INT32_MIN, INT32_MAX));
}

float SmoothDamp(float current, float target, float& currentVelocity, float smoothTime) {
    const float dt = engine::Clock::DeltaTime();
    const float omega = 2 / std::max(0.0001f, smoothTime);
    const float x = omega * dt;
    // Approximates exp(-x), so the distance left shrinks smoothly whatever the frame time.
    const float fading = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const float change = current - target;
    const float step = (currentVelocity + omega * change) * dt;
    currentVelocity = (currentVelocity - omega * step) * fading;
    return target + (change + step) * fading;
}

Quat SmoothDamp(Quat rot, Quat target, Quat& deriv, float time) {
    const float dt = engine::Clock::DeltaTime();
    // The derivative below is divided by dt.
    if (dt <= 0) return rot;
    const float sign = Dot(rot, target) > 0 ? 1.0f : -1.0f;  // the short way round
    Quat result{
        SmoothDamp(rot.x, target.x * sign, deriv.x, time),
        SmoothDamp(rot.y, target.y * sign, deriv.y, time),
        SmoothDamp(rot.z, target.z * sign, deriv.z, time),
        SmoothDamp(rot.w, target.w * sign, deriv.w, time),
    };
    // Smoothing the four parts separately leaves a length other than 1, so the result is scaled
    // back to a rotation. The derivative is then taken from the movement really made.
    const float length = std::sqrt(Dot(result, result));
    result = {result.x / length, result.y / length, result.z / length, result.w / length};
    deriv = {(result.x - rot.x) / dt, (result.y - rot.y) / dt, (result.z - rot.z) / dt, (result.w - rot.w) / dt};
    return result;
}

Quat SmoothDamp(Quat from, Quat dest, float& velocity, float smoothing, float maxAngleSpeed) {
    const float dt = engine::Clock::DeltaTime();
    const float angle = DegreesBetween(from, dest);
    float step = maxAngleSpeed * dt;
    if (smoothing > 0) {
        const float acceleration = maxAngleSpeed / smoothing;
        // The angle covered while braking to a stop, v * v / (2 * a): at speed 90 and acceleration
        // 180 it is 22.5 degrees. Nearer than that, the speed falls; otherwise it rises up to the
        // maximum.
        const float angleToBrake = velocity * 0.5f * (velocity / acceleration);
        velocity = angle < angleToBrake ? std::max(0.0f, velocity - acceleration * dt)
                                        : std::min(maxAngleSpeed, velocity + acceleration * dt);
        step = velocity * dt;
    }
    return TurnedTowards(from, dest, step);
}

}  // namespace QM::Math

namespace QM::Math3d {

engine::Vec3 ProjectPointOnLineSegment(engine::Vec3 linePoint1, engine::Vec3 linePoint2, engine::Vec3 point) {
    const engine::Vec3 segment = linePoint2 - linePoint1;
    const float along = Dot(point - linePoint1, segment);
    // Also catches a segment of length zero, where along is 0, before the division by whole.
    if (along <= 0) return linePoint1;
    const float whole = Dot(segment, segment);
    return along > whole ? linePoint2 : linePoint1 + segment * (along / whole);
}

}  // namespace QM::Math3d
