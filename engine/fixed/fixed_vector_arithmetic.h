/*
 * Builds the vector operations from those of Fixed, one component at a time, so its rounding and
 * wrapping carry over. Lengths run from Dot through the square root to Normalized. Rotations take
 * sine and cosine from the shared tables and combine two components. The order of factors and
 * signs in these formulas belongs to the result, since a product rounds downward and a quotient
 * toward zero.
 */
#pragma once

// What fixed_vector.h declares, inline because every simulated frame runs it by the ten thousand.
#include "engine/fixed/fixed_vector.h"

constexpr FixedVec2 FixedVec2::CreateRaw(std::int32_t xRaw, std::int32_t yRaw) {
    return {Fixed::CreateRaw(xRaw), Fixed::CreateRaw(yRaw)};
}

constexpr FixedVec2 FixedVec2::CreateFromFloat(const HasFloatXY auto& vector) {
    return {Fixed::CreateFromFloat(vector.x), Fixed::CreateFromFloat(vector.y)};
}

// Defined after the class, which is incomplete while its own members are being declared.
inline constexpr FixedVec2 FixedVec2::One{Fixed::One, Fixed::One};
inline constexpr FixedVec2 FixedVec2::Zero{};

constexpr FixedVec2 operator+(FixedVec2 a, FixedVec2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr FixedVec2 operator-(FixedVec2 a, FixedVec2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr FixedVec2 operator*(FixedVec2 a, Fixed b) {
    return {a.x * b, a.y * b};
}
constexpr FixedVec2 operator*(Fixed a, FixedVec2 b) {
    return b * a;
}
constexpr FixedVec2 operator/(FixedVec2 a, Fixed b) {
    return {a.x / b, a.y / b};
}

// With a whole number each raw value is multiplied or divided as it stands, without a shift.
constexpr FixedVec2 operator*(FixedVec2 a, std::integral auto b) {
    const auto number = static_cast<std::int32_t>(b);
    return FixedVec2::CreateRaw(wrapping::Multiply(a.x.RawValue, number), wrapping::Multiply(a.y.RawValue, number));
}
constexpr FixedVec2 operator*(std::integral auto a, FixedVec2 b) {
    return b * a;
}
constexpr FixedVec2 operator/(FixedVec2 a, std::integral auto b) {
    const auto number = static_cast<std::int32_t>(b);
    return FixedVec2::CreateRaw(wrapping::Divide(a.x.RawValue, number), wrapping::Divide(a.y.RawValue, number));
}

constexpr FixedVec2& operator+=(FixedVec2& a, FixedVec2 b) {
    return a = a + b;
}
constexpr FixedVec2& operator-=(FixedVec2& a, FixedVec2 b) {
    return a = a - b;
}

// Each product is rounded down before the sum. For a squared length the sum must stay below
// 524288, so a vector may be about 724 long; beyond that it wraps, and the square root may meet a
// negative number.
constexpr Fixed FixedVec2::Dot(FixedVec2 a, FixedVec2 b) {
    return a.x * b.x + a.y * b.y;
}

// (3, 4) has length 5 and becomes raw (2457, 3276), a little short of 0.6 and 0.8 because division
// truncates. When both components are below 64 raw units, their squares round to 0 and the vector
// comes back unchanged.
constexpr FixedVec2 FixedVec2::Normalized() const {
    const Fixed length = Magnitude();
    return length == Fixed::Zero ? *this : *this / length;
}

// Goes straight from one end to the other, so between two directions the length shrinks on the
// way. Amounts outside 0 to 1 give the nearer end.
constexpr FixedVec2 FixedVec2::Lerp(FixedVec2 from, FixedVec2 to, Fixed amount) {
    return {Fixed::Lerp(from.x, to.x, amount), Fixed::Lerp(from.y, to.y, amount)};
}

// Blends along x on both edges first, then along y. The other order can round differently.
constexpr FixedVec2 FixedVec2::BilinearLerp(FixedVec2 bl, FixedVec2 br, FixedVec2 tl, FixedVec2 tr, Fixed xLerp,
                                            Fixed yLerp) {
    return Lerp(Lerp(bl, br, xLerp), Lerp(tl, tr, xLerp), yLerp);
}

// The sine is negated before the product, here and below: rounding goes downward, so -(s * x) can be another number.
inline FixedVec2 FixedVec2::Rotate(FixedVec2 vector, Fixed angle) {
    // y is the cosine part of a heading: (0, 1) turned by a quarter, with s = 1 and c = 0, becomes
    // (1, 0).
    const Fixed s = Fixed::Sin(angle), c = Fixed::Cos(angle);
    return {vector.x * c + vector.y * s, vector.y * c + -s * vector.x};
}

constexpr FixedVec3 FixedVec3::CreateRaw(std::int32_t xRaw, std::int32_t yRaw, std::int32_t zRaw) {
    return {Fixed::CreateRaw(xRaw), Fixed::CreateRaw(yRaw), Fixed::CreateRaw(zRaw)};
}

constexpr FixedVec3 FixedVec3::CreateFromFloat(const HasFloatXYZ auto& vector) {
    return {Fixed::CreateFromFloat(vector.x), Fixed::CreateFromFloat(vector.y), Fixed::CreateFromFloat(vector.z)};
}

inline constexpr FixedVec3 FixedVec3::One{Fixed::One, Fixed::One, Fixed::One};
inline constexpr FixedVec3 FixedVec3::Zero{};
// Forward has heading 0 and Right a quarter turn.
inline constexpr FixedVec3 FixedVec3::Right{Fixed::One, Fixed::Zero, Fixed::Zero};
inline constexpr FixedVec3 FixedVec3::Up{Fixed::Zero, Fixed::One, Fixed::Zero};
inline constexpr FixedVec3 FixedVec3::Forward{Fixed::Zero, Fixed::Zero, Fixed::One};

constexpr FixedVec3 operator+(FixedVec3 a, FixedVec3 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr FixedVec3 operator-(FixedVec3 a, FixedVec3 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr FixedVec3 operator*(FixedVec3 a, Fixed b) {
    return {a.x * b, a.y * b, a.z * b};
}
constexpr FixedVec3 operator*(Fixed a, FixedVec3 b) {
    return b * a;
}
constexpr FixedVec3 operator/(FixedVec3 a, Fixed b) {
    return {a.x / b, a.y / b, a.z / b};
}

// With a whole number each raw value is multiplied or divided as it stands, without a shift.
constexpr FixedVec3 operator*(FixedVec3 a, std::integral auto b) {
    const auto number = static_cast<std::int32_t>(b);
    return FixedVec3::CreateRaw(wrapping::Multiply(a.x.RawValue, number), wrapping::Multiply(a.y.RawValue, number),
                                wrapping::Multiply(a.z.RawValue, number));
}
constexpr FixedVec3 operator*(std::integral auto a, FixedVec3 b) {
    return b * a;
}
constexpr FixedVec3 operator/(FixedVec3 a, std::integral auto b) {
    const auto number = static_cast<std::int32_t>(b);
    return FixedVec3::CreateRaw(wrapping::Divide(a.x.RawValue, number), wrapping::Divide(a.y.RawValue, number),
                                wrapping::Divide(a.z.RawValue, number));
}

constexpr FixedVec3& operator+=(FixedVec3& a, FixedVec3 b) {
    return a = a + b;
}
constexpr FixedVec3& operator-=(FixedVec3& a, FixedVec3 b) {
    return a = a - b;
}

constexpr Fixed FixedVec3::Dot(FixedVec3 a, FixedVec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

// Right cross Up is Forward. Swapping the arguments gives the exact negative, as the same rounded
// products are subtracted the other way round.
constexpr FixedVec3 FixedVec3::Cross(FixedVec3 a, FixedVec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

constexpr FixedVec3 FixedVec3::Scale(FixedVec3 lhs, FixedVec3 rhs) {
    return {lhs.x * rhs.x, lhs.y * rhs.y, lhs.z * rhs.z};
}

// With normal Up, vectorA Forward and vectorB Right the cross product is Right and the result 1.
// It is positive when vectorB lies on the side of growing headings.
constexpr Fixed FixedVec3::SignedDotProduct(FixedVec3 vectorA, FixedVec3 vectorB, FixedVec3 normal) {
    return Dot(Cross(normal, vectorA), vectorB);
}

// The normal must have length 1. (1, 1, 0) about Up gives (0, 2, 0) - (1, 1, 0) = (-1, 1, 0): the
// part along the normal stays and the rest turns round. A bounce off a surface is the negative of
// this.
constexpr FixedVec3 FixedVec3::Reflect(FixedVec3 dir, FixedVec3 normal) {
    return normal * (Dot(dir, normal) << 1) - dir;
}

// The squares of all three components share the range described at Dot for two.
constexpr FixedVec3 FixedVec3::Normalized() const {
    const Fixed length = Magnitude();
    return length == Fixed::Zero ? *this : *this / length;
}

constexpr FixedVec3 FixedVec3::Lerp(FixedVec3 from, FixedVec3 to, Fixed amount) {
    return {Fixed::Lerp(from.x, to.x, amount), Fixed::Lerp(from.y, to.y, amount), Fixed::Lerp(from.z, to.z, amount)};
}

inline FixedVec3 FixedVec3::RotateAroundY(Fixed angle) const {
    const Fixed s = Fixed::Sin(angle), c = Fixed::Cos(angle);
    // Subtracts the rounded product, where the static form adds a product with -s. For x of raw 1
    // and s of one half, x * s is 0 but -s * x is raw -1, so z differs by one.
    return {x * c + z * s, y, z * c - x * s};
}

inline FixedVec3 FixedVec3::RotateAroundY(FixedVec3 vector, Fixed angle) {
    const Fixed s = Fixed::Sin(angle), c = Fixed::Cos(angle);
    return {vector.z * s + vector.x * c, vector.y, vector.z * c + -s * vector.x};
}

// A positive quarter turn takes Up to Forward.
inline FixedVec3 FixedVec3::RotateAroundX(FixedVec3 vector, Fixed angle) {
    const Fixed s = Fixed::Sin(angle), c = Fixed::Cos(angle);
    return {vector.x, vector.y * c - vector.z * s, vector.z * c + s * vector.y};
}

// A positive quarter turn takes Right to Up.
inline FixedVec3 FixedVec3::RotateAroundZ(FixedVec3 vector, Fixed angle) {
    const Fixed s = Fixed::Sin(angle), c = Fixed::Cos(angle);
    return {vector.x * c - s * vector.y, vector.y * c + s * vector.x, vector.z};
}
