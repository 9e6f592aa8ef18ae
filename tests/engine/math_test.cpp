/*
 * Checks rotations, matrices and colour conversion against values worked out by hand and against
 * each other. Rotations are largely compared by where they turn a point, since different angles
 * can mean the same rotation.
 */
#include "engine/base/math.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-4f) {
    EXPECT_LT(Length(a - b), tolerance) << a.x << ' ' << a.y << ' ' << a.z << " is not " << b.x << ' ' << b.y << ' '
                                        << b.z;
}

TEST(Rotation, TurnsLeftHanded) {
    ExpectNear(Quat::Euler({0, 90, 0}) * Vec3{0, 0, 1}, {1, 0, 0});
    ExpectNear(Quat::Euler({90, 0, 0}) * Vec3{0, 0, 1}, {0, -1, 0});
    ExpectNear(Quat::Euler({0, 0, 90}) * Vec3{1, 0, 0}, {0, 1, 0});
    // About z first, then x, then y.
    ExpectNear(Quat::Euler({90, 90, 90}) * Vec3{1, 0, 0}, {1, 0, 0});
}

TEST(Rotation, SurvivesEveryOtherForm) {
    // At 90 or 270 degrees about x, the turns about y and z share an axis, so the angles read back
    // may differ though the rotation is the same.
    const Vec3 cases[]{{0, 0, 0},   {30, 40, 50},    {330, 200, 170}, {0, 180, 0},  {0, 0, 180},
                       {90, 30, 0}, {270, 120, 300}, {90, 70, 25},    {10, 350, 5}, {180, 0, 0}};
    const Vec3 point{1, 2, 3};
    for (const Vec3 angles : cases) {
        const Quat rotation = Quat::Euler(angles);
        const Vec3 turned = rotation * point;
        ExpectNear(Quat::Euler(rotation.EulerAngles()) * point, turned, 5e-3f);
        ExpectNear(Quat::LookRotation(rotation * Vec3{0, 0, 1}, rotation * Vec3{0, 1, 0}) * point, turned);
        ExpectNear(rotation.Inverse() * turned, point);
        const Matrix4 matrix = Matrix4::TRS({4, 5, 6}, rotation, {2, -3, 0.001f});
        ExpectNear(matrix.Point(point), rotation * Vec3{2, -6, 0.003f} + Vec3{4, 5, 6});
        // The z scale of 0.001 makes the inverse multiply rounding errors by 1000, hence the
        // looser tolerance.
        ExpectNear(matrix.Inverse().Point(matrix.Point(point)), point, 5e-3f);
    }
    ExpectNear(Quat::Euler({30, 40, 50}).EulerAngles(), {30, 40, 50}, 1e-3f);
}

TEST(Rotation, LooksAlongItsOwnUp) {
    for (const Vec3 forward : {Vec3{0, 1, 0}, Vec3{0, -1, 0}, Vec3{1, 0, 0}}) {
        ExpectNear(Quat::LookRotation(forward, forward) * Vec3{0, 0, 1}, forward);
    }
    EXPECT_EQ(Quat::LookRotation({}), Quat{});
}

TEST(Rotation, SlerpTakesTheShorterWay) {
    const Quat from = Quat::Euler({0, 350, 0});
    const Quat to = Quat::Euler({0, 30, 0});
    // From 350 to 30 the shorter way is 40 degrees, and a quarter of it ends at 360, straight
    // ahead. A factor of 2 stops at the end.
    ExpectNear(Slerp(from, to, 0.25f) * Vec3{0, 0, 1}, {0, 0, 1});
    ExpectNear(Slerp(from, to, 2) * Vec3{0, 0, 1}, to * Vec3{0, 0, 1});
}

TEST(Matrix, InverseUndoesAProjection) {
    const Matrix4 projection{{{{1.5f, 0, 0.2f, 0}, {0, 2, 0, 1}, {0.5f, 0, -1.1f, -0.3f}, {0, 0.3f, -1, 2}}}};
    const Matrix4 unit = projection.Inverse() * projection;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) EXPECT_NEAR(unit.m[row][column], row == column, 1e-5f);
    }
    // A scale of 0 flattens y, so there is no inverse and the default matrix comes back.
    EXPECT_EQ(Matrix4::TRS({1, 2, 3}, Quat::Euler({10, 20, 30}), {1, 0, 1}).Inverse(), Matrix4{});
}

TEST(Color, RoundsAndClampsToBytes) {
    // 0.5 * 255 = 127.5 rounds up to 128, while -1 and 2 are clamped to 0 and 255.
    EXPECT_EQ(ToColor32({-1, 0.5f, 2, 1}), (Color32{0, 128, 255, 255}));
    EXPECT_EQ(ToColor32(ToColor({1, 2, 3, 254})), (Color32{1, 2, 3, 254}));
}

}  // namespace
}  // namespace engine
