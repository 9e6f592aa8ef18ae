#pragma once

#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <string>

#include "engine/fixed/fixed.h"

template <class Vector>
concept HasFloatXY = requires(Vector v) {
    { v.x } -> std::same_as<float&>;
    { v.y } -> std::same_as<float&>;
};
template <class Vector>
concept HasFloatXYZ = HasFloatXY<Vector> && requires(Vector v) {
    { v.z } -> std::same_as<float&>;
};

// Float vectors for what is shown. They turn by themselves into any vector type with the same members.
struct FloatVec2 {
    float x = 0, y = 0;

    template <HasFloatXY Vector>
    requires(!HasFloatXYZ<Vector>) constexpr operator Vector() const { return {x, y}; }
};

struct FloatVec3 {
    float x = 0, y = 0, z = 0;

    template <HasFloatXYZ Vector>
    requires(!requires(Vector v) { v.w; }) constexpr operator Vector() const { return {x, y, z}; }
};

// A vector of the simulation: a point on the ground plane (its y is then the world's Z) or in any other plane.
struct FixedVec2 {
    Fixed x, y;

    static const FixedVec2 One, Zero;

    constexpr FixedVec2() = default;
    constexpr FixedVec2(Fixed x, Fixed y) : x(x), y(y) {}
    static constexpr FixedVec2 CreateRaw(std::int32_t xRaw, std::int32_t yRaw);  // unscaled: 1 is 1/4096
    static constexpr FixedVec2 CreateFromFloat(const HasFloatXY auto& vector);

    constexpr FloatVec2 ToVector2() const { return {x.FloatValue(), y.FloatValue()}; }
    constexpr FloatVec3 ToVector3XZ() const { return {x.FloatValue(), 0, y.FloatValue()}; }  // lifted off the ground
    std::string ToString() const;                                                            // for logs
    constexpr std::int32_t CalcHashForSyncCheck() const { return x.RawValue ^ y.RawValue; }

    constexpr bool operator==(const FixedVec2&) const = default;

    static constexpr Fixed Dot(FixedVec2 a, FixedVec2 b);
    constexpr Fixed MagnitudeSquared() const { return Dot(*this, *this); }
    constexpr Fixed Magnitude() const { return Fixed::Sqrt(MagnitudeSquared()); }
    constexpr FixedVec2 Normalized() const;  // zero stays zero
    static constexpr FixedVec2 Lerp(FixedVec2 from, FixedVec2 to, Fixed amount);
    static constexpr FixedVec2 BilinearLerp(FixedVec2 bl, FixedVec2 br, FixedVec2 tl, FixedVec2 tr, Fixed xLerp,
                                            Fixed yLerp);

    Fixed ToXZAngle() const { return Fixed::Atan2(y, x); }  // the heading
    static FixedVec2 FromXZAngle(Fixed angle) { return {Fixed::Sin(angle), Fixed::Cos(angle)}; }
    static FixedVec2 Rotate(FixedVec2 vector, Fixed angle);  // its heading grows by angle
};

// A vector of the simulation in space: Y is up.
struct FixedVec3 {
    Fixed x, y, z;

    static const FixedVec3 One, Zero, Right, Up, Forward;

    constexpr FixedVec3() = default;
    constexpr FixedVec3(Fixed x, Fixed y, Fixed z) : x(x), y(y), z(z) {}
    static constexpr FixedVec3 CreateRaw(std::int32_t xRaw, std::int32_t yRaw, std::int32_t zRaw);  // unscaled
    static constexpr FixedVec3 CreateFromFloat(const HasFloatXYZ auto& vector);

    constexpr FixedVec2 xy() const { return {x, y}; }
    constexpr FixedVec2 xz() const { return {x, z}; }
    constexpr FixedVec2 yz() const { return {y, z}; }

    constexpr FloatVec3 ToVector3() const { return {x.FloatValue(), y.FloatValue(), z.FloatValue()}; }
    std::string ToString() const;  // for logs
    constexpr std::int32_t CalcHashForSyncCheck() const { return x.RawValue ^ y.RawValue ^ z.RawValue; }

    constexpr bool operator==(const FixedVec3&) const = default;

    static constexpr Fixed Dot(FixedVec3 a, FixedVec3 b);
    static constexpr FixedVec3 Cross(FixedVec3 a, FixedVec3 b);
    static constexpr FixedVec3 Scale(FixedVec3 lhs, FixedVec3 rhs);
    // Its sign tells on which side of the plane through normal and vectorA vectorB lies.
    static constexpr Fixed SignedDotProduct(FixedVec3 vectorA, FixedVec3 vectorB, FixedVec3 normal);
    static constexpr FixedVec3 Reflect(FixedVec3 dir, FixedVec3 normal);  // mirrored about the normal's line

    constexpr Fixed MagnitudeSquared() const { return Dot(*this, *this); }
    constexpr Fixed Magnitude() const { return Fixed::Sqrt(MagnitudeSquared()); }
    constexpr Fixed MagnitudeSquaredXZ() const { return xz().MagnitudeSquared(); }  // along the ground
    constexpr Fixed MagnitudeXZ() const { return xz().Magnitude(); }
    constexpr FixedVec3 Normalized() const;  // zero stays zero
    static constexpr FixedVec3 Lerp(FixedVec3 from, FixedVec3 to, Fixed amount);

    Fixed ToXZAngle() const { return xz().ToXZAngle(); }  // the heading
    static FixedVec3 FromXZAngle(Fixed angle) { return {Fixed::Sin(angle), Fixed::Zero, Fixed::Cos(angle)}; }

    // The heading grows by angle. The two forms can differ by one raw unit in z: keep the one that is in use.
    FixedVec3 RotateAroundY(Fixed angle) const;
    static FixedVec3 RotateAroundY(FixedVec3 vector, Fixed angle);
    static FixedVec3 RotateAroundX(FixedVec3 vector, Fixed angle);
    static FixedVec3 RotateAroundZ(FixedVec3 vector, Fixed angle);
};

std::ostream& operator<<(std::ostream& out, FixedVec2 vector);
std::ostream& operator<<(std::ostream& out, FixedVec3 vector);

// Both take + and -, and * and / by a Fixed or a whole number.
#include "engine/fixed/fixed_vector_arithmetic.h"
