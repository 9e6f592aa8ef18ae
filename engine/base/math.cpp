/*
 * Computes rotations, colour conversions and 4x4 matrices for what is shown. Rotations are kept as
 * quaternions of length 1, and the functions that turn or blend them rely on that length. Euler
 * angles and look directions are converted to and from quaternions by way of the three turned axes
 * or half angles. Input without an answer, such as a zero axis or a matrix without an inverse,
 * gives the identity instead of an error.
 */
#include "engine/base/math.h"

#include <algorithm>
#include <numbers>

namespace engine {
namespace {

constexpr float c_radians = std::numbers::pi_v<float> / 180;

// Brings a negative angle up by one full turn, which is enough for the results of asin and atan2:
// -30 degrees becomes 330.
float Degrees(float radians) {
    const float degrees = radians / c_radians;
    return degrees < 0 ? degrees + 360 : degrees;
}

// The rotation that turns the axes x, y and z into these three, which stand at right angles to each other.
Quat FromAxes(Vec3 x, Vec3 y, Vec3 z) {
    // Each branch divides by the largest of the four parts, so none of them divides by almost nothing.
    if (const float trace = x.x + y.y + z.z; trace > 0) {
        // For a rotation the trace is 4w² - 1, so s is 4w: a quarter of it is w, and the
        // differences of opposite cells divided by it give the rest. The other branches do the
        // same with x, y or z as the large part.
        const float s = 2 * std::sqrt(1 + trace);
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x >= y.y && x.x >= z.z) {
        const float s = 2 * std::sqrt(1 + x.x - y.y - z.z);
        return {s / 4, (x.y + y.x) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y >= z.z) {
        const float s = 2 * std::sqrt(1 + y.y - x.x - z.z);
        return {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
    }
    const float s = 2 * std::sqrt(1 + z.z - x.x - y.y);
    return {(z.x + x.z) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
}

float Dot(Quat a, Quat b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

Quat Blend(Quat a, float shareOfA, Quat b, float shareOfB) {
    return {a.x * shareOfA + b.x * shareOfB, a.y * shareOfA + b.y * shareOfB, a.z * shareOfA + b.z * shareOfB,
            a.w * shareOfA + b.w * shareOfB};
}

// Clamping comes first, so nothing wraps around in the byte. A part of 0.5 is 127.5 and rounds to
// 128.
std::uint8_t ToByte(float part) {
    return static_cast<std::uint8_t>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
}

}  // namespace

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    const Vec3 direction = Normalized(axis);
    // Normalized answers zero for an axis too short to have a direction.
    if (direction == Vec3{}) return {};
    // A quaternion holds the half angle: 90 degrees about y give (0, 0.707, 0, 0.707).
    const float half = degrees * c_radians / 2;
    const Vec3 part = direction * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quat Quat::Euler(Vec3 degrees) {
    const auto half = [](float angle) {  // most turns are about one axis
        // The pair holds the cosine in x and the sine in y; an angle of 0 gets its exact values
        // without trigonometry.
        return angle == 0 ? Vec2{1, 0} : Vec2{std::cos(angle * c_radians / 2), std::sin(angle * c_radians / 2)};
    };
    const Vec2 x = half(degrees.x), y = half(degrees.y), z = half(degrees.z);
    // The rightmost factor acts first, which makes the order z, x, y.
    return Quat{0, y.y, 0, y.x} * Quat{x.y, 0, 0, x.x} * Quat{0, 0, z.y, z.x};
}

Vec3 Quat::EulerAngles() const {
    const Vec3 right = *this * Vec3{1, 0, 0};
    const Vec3 up = *this * Vec3{0, 1, 0};
    const Vec3 forward = *this * Vec3{0, 0, 1};
    // Rounding can push the value slightly past 1, where asin would give NaN. The sign is turned
    // because a positive angle about x looks down.
    const float sineOfX = std::clamp(-forward.y, -1.0f, 1.0f);
    // Looking straight up or down, turns about y and z are the same: all of it counts as y.
    if (std::abs(sineOfX) > 0.999999f) {
        return {Degrees(std::copysign(90 * c_radians, sineOfX)), Degrees(std::atan2(-right.z, right.x)), 0};
    }
    // Both arguments of each atan2 carry the same factor, the cosine of x. It is positive here and
    // cancels out.
    return {Degrees(std::asin(sineOfX)), Degrees(std::atan2(forward.x, forward.z)), Degrees(std::atan2(right.y, up.y))};
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalized(forward);
    if (z == Vec3{}) return {};
    // In these axes, up cross forward points right. It is zero when the two are parallel.
    Vec3 x = Normalized(Cross(up, z));
    // Looking along `up`, any right angle will do.
    if (x == Vec3{}) x = Normalized(Cross({0, 1, 0}, z));
    // Reached when forward is vertical as well, where world up gives no right angle either.
    if (x == Vec3{}) x = {1, 0, 0};
    // The given `up` need not be at a right angle to forward, so y is made anew from the other
    // two.
    return FromAxes(x, Cross(z, x), z);
}

Quat operator*(Quat a, Quat b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// Gives the same as rotation * point * inverse with fewer products, but only for a quaternion of
// length 1.
Vec3 operator*(Quat rotation, Vec3 point) {
    const Vec3 axis{rotation.x, rotation.y, rotation.z};
    const Vec3 turned = Cross(axis, point) * 2;
    return point + turned * rotation.w + Cross(axis, turned);
}

Quat Slerp(Quat a, Quat b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    float cosine = Dot(a, b);
    // Both signs of a quaternion are the same rotation: take the one on the shorter way.
    const float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;
    float shareOfA = 1 - t;
    float shareOfB = t;
    // For almost equal rotations the sine of the angle is near 0 and would spoil the division, so
    // the plain shares of t stay.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        shareOfA = std::sin(shareOfA * angle) / std::sin(angle);
        shareOfB = std::sin(shareOfB * angle) / std::sin(angle);
    }
    const Quat between = Blend(a, shareOfA, b, shareOfB * sign);
    // Scales the result back to length 1, since the plain blend comes out a little short. The
    // second quaternion has the share 0 and adds nothing.
    return Blend(between, 1 / std::sqrt(Dot(between, between)), {}, 0);
}

Color32 ToColor32(Color color) {
    return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
}

Color ToColor(Color32 color) {
    return {color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f};
}

// Scales first, then rotates, then moves. The first three columns are the scaled and turned axes,
// the last is the position.
Matrix4 Matrix4::TRS(Vec3 position, Quat rotation, Vec3 scale) {
    const Vec3 x = rotation * Vec3{scale.x, 0, 0};
    const Vec3 y = rotation * Vec3{0, scale.y, 0};
    const Vec3 z = rotation * Vec3{0, 0, scale.z};
    return {{{{x.x, y.x, z.x, position.x}, {x.y, y.y, z.y, position.y}, {x.z, y.z, z.z, position.z}, {0, 0, 0, 1}}}};
}

Vec4 Matrix4::Project(Vec4 v) const {
    const auto row = [&](int i) { return m[i][0] * v.x + m[i][1] * v.y + m[i][2] * v.z + m[i][3] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

Vec3 Matrix4::Point(Vec3 p) const {
    // The 1 lets the last column, the translation, count in full; the 0 in Direction leaves it
    // out.
    const Vec4 moved = Project({p.x, p.y, p.z, 1});
    return {moved.x, moved.y, moved.z};
}

Vec3 Matrix4::Direction(Vec3 d) const {
    const Vec4 turned = Project({d.x, d.y, d.z, 0});
    return {turned.x, turned.y, turned.z};
}

Matrix4 Matrix4::Inverse() const {
    // Of the two upper and the two lower rows: the determinants of every pair of columns.
    struct Pair {
        int a, b;
    };
    constexpr Pair c_pairs[]{{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
    std::array<double, 6> upper;
    std::array<double, 6> lower;
    for (int i = 0; i < 6; ++i) {
        const auto [a, b] = c_pairs[i];
        // In double, because the differences of nearly equal products would lose too many digits
        // in float.
        upper[i] = double{m[0][a]} * m[1][b] - double{m[0][b]} * m[1][a];
        lower[i] = double{m[2][a]} * m[3][b] - double{m[2][b]} * m[3][a];
    }
    // Each pair of the upper rows meets the pair of the two remaining columns below: {0, 1} goes
    // with {2, 3}, which is index 5.
    const double determinant = upper[0] * lower[5] - upper[1] * lower[4] + upper[2] * lower[3] + upper[3] * lower[2] -
                               upper[4] * lower[1] + upper[5] * lower[0];
    // Only an exact 0 or an overflow counts as having no inverse; a very small determinant is
    // still divided by.
    if (determinant == 0 || !std::isfinite(determinant)) return {};

    Matrix4 inverse;
    // Columns 0 and 1 of the inverse leave out one of the upper rows, columns 2 and 3 one of the lower.
    for (int column = 0; column < 4; ++column) {
        const auto& pairs = column < 2 ? lower : upper;
        // Flipping the lowest bit gives the partner row: 0 and 1 swap, and so do 2 and 3.
        const auto& other = m[column ^ 1];
        // Signs alternate as on a chessboard: this one covers the odd columns, the minus in the
        // calls below the odd rows.
        const double sign = column % 2 == 0 ? 1 : -1;
        const auto set = [&](int row, double value) {
            inverse.m[row][column] = static_cast<float>(sign * value / determinant);
        };
        set(0, other[1] * pairs[5] - other[2] * pairs[4] + other[3] * pairs[3]);
        set(1, -(other[0] * pairs[5] - other[2] * pairs[2] + other[3] * pairs[1]));
        set(2, other[0] * pairs[4] - other[1] * pairs[2] + other[3] * pairs[0]);
        set(3, -(other[0] * pairs[3] - other[1] * pairs[1] + other[2] * pairs[0]));
    }
    return inverse;
}

// Since vectors are columns, the product applies b first and then a.
Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 product;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += a.m[row][i] * b.m[i][column];
            product.m[row][column] = sum;
        }
    }
    return product;
}

}  // namespace engine
