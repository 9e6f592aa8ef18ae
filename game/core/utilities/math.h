#pragma once

#include <span>

#include "engine/base/math.h"

// Float helpers for presentation, cameras, audio and the computer opponent. Never for the simulation.
namespace QM::Math {

engine::Vec4 ComputeBoundingSphere(std::span<const engine::Vec3> points);  // the radius in w

float XZAngleBetweenVectors(engine::Vec3 a, engine::Vec3 b);  // degrees, -180 to 180
float ZYAngleBetweenVectors(engine::Vec3 a, engine::Vec3 b);
float SignedAngle(engine::Vec3 from, engine::Vec3 to, engine::Vec3 axis);  // degrees about the axis, -180 to 180
float DegreesBetween(engine::Quat a, engine::Quat b);
engine::Quat TurnedTowards(engine::Quat from, engine::Quat to, float mostDegrees);

constexpr float LerpUnclamped(float from, float to, float value) {
    return to * value + (1 - value) * from;
}
constexpr float UnLerp(float min, float max, float cur) {
    return (cur - min) / (max - min);
}

float EaseIn(float x);
float BounceIn(float x);  // rises beyond 1 and settles there
float SinStep(float t);

float HorizFOVfromVertFOV(float fVerticalFOV, float fAspect);  // degrees

int RoundToNiceFriendlyInt(float count);  // the larger, the rounder

// Each moves one frame on. The velocity belongs to the caller and is kept between calls.
float SmoothDamp(float current, float target, float& currentVelocity, float smoothTime);
engine::Quat SmoothDamp(engine::Quat rot, engine::Quat target, engine::Quat& deriv, float time);
engine::Quat SmoothDamp(engine::Quat from, engine::Quat dest, float& velocity, float smoothing, float maxAngleSpeed);

}  // namespace QM::Math

namespace QM::Math3d {

engine::Vec3 ProjectPointOnLineSegment(engine::Vec3 linePoint1, engine::Vec3 linePoint2, engine::Vec3 point);

// Above 0 when vectorB lies on the side to which vectorA turns about the normal.
constexpr float SignedDotProduct(engine::Vec3 vectorA, engine::Vec3 vectorB, engine::Vec3 normal) {
    return Dot(Cross(normal, vectorA), vectorB);
}

}  // namespace QM::Math3d
