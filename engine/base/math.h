/*
 * Holds the small value types for positions, rotations, colours and matrices, with the arithmetic
 * that fits in a line. They are plain data without checks: defaults stand for nothing moved,
 * nothing turned or opaque white, and the equality operators compare parts exactly, without room
 * for rounding. Longer operations on rotations and matrices are only declared here. Keeping
 * quaternions and ray directions at length 1 is up to the caller.
 */
#pragma once

#include <array>
#include <cmath>
#include <cstdint>

// Float geometry of what is shown. The simulation uses fixed-point numbers instead (engine/fixed).
// Left-handed: x right, y up, z forward. Angles in degrees.
namespace engine {

struct Vec2 {
    float x = 0, y = 0;
    bool operator==(const Vec2&) const = default;
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    bool operator==(const Vec3&) const = default;
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    bool operator==(const Vec4&) const = default;
};

constexpr Vec2 operator+(Vec2 a, Vec2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vec2 operator-(Vec2 a, Vec2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vec2 operator-(Vec2 a) {
    return {-a.x, -a.y};
}
constexpr Vec2 operator*(Vec2 a, float s) {
    return {a.x * s, a.y * s};
}
// A divisor of 0 is not caught and gives infinity or NaN.
constexpr Vec2 operator/(Vec2 a, float s) {
    return {a.x / s, a.y / s};
}
constexpr Vec3 operator+(Vec3 a, Vec3 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vec3 operator-(Vec3 a, Vec3 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vec3 operator-(Vec3 a) {
    return {-a.x, -a.y, -a.z};
}
constexpr Vec3 operator*(Vec3 a, float s) {
    return {a.x * s, a.y * s, a.z * s};
}
constexpr Vec3 operator/(Vec3 a, float s) {
    return {a.x / s, a.y / s, a.z / s};
}
constexpr Vec2& operator+=(Vec2& a, Vec2 b) {
    return a = a + b;
}
constexpr Vec3& operator+=(Vec3& a, Vec3 b) {
    return a = a + b;
}
constexpr Vec3& operator-=(Vec3& a, Vec3 b) {
    return a = a - b;
}
constexpr Vec3& operator*=(Vec3& a, float s) {
    return a = a * s;
}

// The product of both lengths and the cosine between them: 0 at a right angle, negative when they
// point apart.
constexpr float Dot(Vec2 a, Vec2 b) {
    return a.x * b.x + a.y * b.y;
}
constexpr float Dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// At a right angle to both, and zero when they are parallel. Swapping a and b turns the sign: x
// cross y is z, y cross x is -z.
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Vec3 Scale(Vec3 a, Vec3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}
inline float Length(Vec2 a) {
    return std::sqrt(Dot(a, a));
}
inline float Length(Vec3 a) {
    return std::sqrt(Dot(a, a));
}
inline Vec2 Normalized(Vec2 a) {
    const float length = Length(a);
    // Too short a vector gives exactly zero, so callers can compare with an empty vector to find
    // out that there is no direction. A NaN length ends there as well.
    return length > 1e-5f ? a / length : Vec2{};
}
inline Vec3 Normalized(Vec3 a) {
    const float length = Length(a);
    return length > 1e-5f ? a / length : Vec3{};
}
// t is not clamped: from 10 to 20, a t of 1.5 gives 25.
constexpr float Lerp(float a, float b, float t) {
    return a + (b - a) * t;
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) {
    return a + (b - a) * t;
}

// A rotation. Euler angles turn about z first, then x, then y.
struct Quat {
    // The default is the identity, which turns nothing.
    float x = 0, y = 0, z = 0, w = 1;
    bool operator==(const Quat&) const = default;

    static Quat Euler(Vec3 degrees);
    static Quat AngleAxis(float degrees, Vec3 axis);
    static Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
    Vec3 EulerAngles() const;
    // Turns the axis around, which undoes the rotation only at length 1; no division makes up for
    // another length.
    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
};

Quat operator*(Quat a, Quat b);  // first b, then a
Vec3 operator*(Quat rotation, Vec3 point);
// Clamps t, unlike Lerp, and takes the shorter way round.
Quat Slerp(Quat a, Quat b, float t);

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
};
// Blends alpha like the other channels, without weighting them by it.
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

struct Color32 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;
    bool operator==(const Color32&) const = default;
};
Color32 ToColor32(Color color);  // clamped to 0..1, rounded to the nearest
Color ToColor(Color32 color);

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;

    constexpr float XMax() const { return x + width; }
    constexpr float YMax() const { return y + height; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    // The left and upper limits differ: a rectangle from 0 to 10 holds 0 but not 10, so neighbours
    // never share a point. One without width or height holds nothing.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < XMax() && p.y >= y && p.y < YMax(); }
};

struct Ray {
    Vec3 origin;
    Vec3 direction{0, 0, 1};
    // Counts in lengths of the direction, so it is a true distance only if that has length 1.
    constexpr Vec3 At(float distance) const { return origin + direction * distance; }
};

struct Bounds {
    Vec3 center;
    Vec3 extents;  // half the size
};

// Rows by columns; transforms column vectors.
struct Matrix4 {
    // Indexed as m[row][column], with the translation in column 3. The default is the identity.
    std::array<std::array<float, 4>, 4> m{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    bool operator==(const Matrix4&) const = default;

    static Matrix4 TRS(Vec3 position, Quat rotation, Vec3 scale);
    Vec3 Point(Vec3 p) const;      // with translation; no perspective division
    Vec3 Direction(Vec3 d) const;  // without translation
    // Keeps the resulting w, so a perspective division is left to the caller.
    Vec4 Project(Vec4 v) const;
    Matrix4 Inverse() const;  // of a matrix that has none (a scale of 0): identity
};
Matrix4 operator*(const Matrix4& a, const Matrix4& b);

}  // namespace engine
