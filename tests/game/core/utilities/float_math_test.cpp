/*
 * Checks the float helpers: rounding for display, bounding spheres, angles, easing curves,
 * splines, weighted choice, ranges and smoothed rotation. Most results are compared within a
 * tolerance, because the calculations round; exact comparison is kept for values that must come
 * out unchanged, such as a spline's starting point. The choice draws from a seeded generator, and
 * the rotation depends on the engine's frame time, so that test runs frames itself and resets the
 * process afterwards.
 */
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/time/loop.h"
#include "game/core/utilities/catmull_rom_spline.h"
#include "game/core/utilities/math.h"
#include "game/core/utilities/probability.h"
#include "game/core/utilities/ranges.h"

namespace {

using engine::Vec3;

TEST(Math, RoundsCountsForPlayers) {
    // Larger counts are rounded more coarsely: 7.5 becomes 8, but 12345 becomes 12250. A half goes
    // to the even neighbour, so 2.5 becomes 2. A count beyond the range of int ends at INT32_MAX
    // instead of overflowing.
    const std::pair<float, int> cases[] = {{7.5f, 8},  {2.5f, 2},    {23, 24},       {123, 125},
                                           {240, 240}, {1234, 1250}, {12345, 12250}, {1e30f, INT32_MAX}};
    for (const auto& [count, shown] : cases) EXPECT_EQ(QM::Math::RoundToNiceFriendlyInt(count), shown) << count;
}

TEST(Math, TheBoundingSphereHoldsEveryPoint) {
    EXPECT_EQ(QM::Math::ComputeBoundingSphere({}), engine::Vec4());
    const std::vector<Vec3> points = {{0, 0, 0}, {10, 0, 0}, {0, 7, 1}, {-3, 2, 8}, {4, -6, 2}};
    const engine::Vec4 sphere = QM::Math::ComputeBoundingSphere(points);
    // The sphere's centre is in x, y and z and its radius in w; the small margin allows for
    // rounding.
    for (const Vec3 point : points) EXPECT_LE(Length(point - Vec3{sphere.x, sphere.y, sphere.z}), sphere.w + 1e-4f);
    // Without an upper limit, a needlessly huge sphere would pass as well.
    EXPECT_LT(sphere.w, 9);
}

TEST(Math, AnglesAndCurves) {
    EXPECT_NEAR(QM::Math::XZAngleBetweenVectors({1, 0, 0}, {0, 0, 1}), 90, 1e-3);
    // The angle has a sign: a direction just past the half turn gives nearly -180, not 180.
    EXPECT_NEAR(QM::Math::XZAngleBetweenVectors({1, 0, 0}, {-1, 0, -0.0001f}), -180, 0.1);
    EXPECT_NEAR(QM::Math::ZYAngleBetweenVectors({0, 0, 1}, {0, 1, 0}), 90, 1e-3);
    EXPECT_NEAR(QM::Math::BounceIn(1), 1, 1e-5);
    for (const float end : {0.0f, 1.0f}) EXPECT_NEAR(QM::Math::SinStep(end), end, 1e-5);
    EXPECT_NEAR(QM::Math::HorizFOVfromVertFOV(90, 1), 90, 1e-3);
    EXPECT_EQ(QM::Math3d::ProjectPointOnLineSegment({0, 0, 0}, {2, 0, 0}, {1, 5, 0}), (Vec3{1, 0, 0}));
    // A point beyond the end is held at the end. In the next case the segment has no length, and
    // its start is returned instead of a division by zero.
    EXPECT_EQ(QM::Math3d::ProjectPointOnLineSegment({0, 0, 0}, {2, 0, 0}, {9, 5, 0}), (Vec3{2, 0, 0}));
    EXPECT_EQ(QM::Math3d::ProjectPointOnLineSegment({0, 0, 0}, {0, 0, 0}, {9, 5, 0}), (Vec3{0, 0, 0}));
}

TEST(CatmullRomSpline, RunsThroughItsMiddlePointsEvenWhenTheyCoincide) {
    QM::CatmullRomSpline spline;
    spline.InitCentripetalCR({0, 0, 0}, {1, 0, 0}, {4, 2, 0}, {5, 2, 0});
    EXPECT_EQ(spline.Eval(0), (Vec3{1, 0, 0}));
    EXPECT_NEAR(Length(spline.Eval(1) - Vec3{4, 2, 0}), 0, 1e-5);
    // Centripetal splines space their parameters by the distance between points, which is zero
    // here. A division by it would give NaN, and the comparison below fails for NaN.
    spline.InitCentripetalCR({0, 0, 0}, {1, 0, 0}, {1, 0, 0}, {5, 2, 0});
    EXPECT_LT(Length(spline.Eval(0.5f) - Vec3{1, 0, 0}), 1);
}

TEST(Probability, ChoosesInProportion) {
    QM::PresentationRandom().Seed(1);
    int chosen[3] = {};
    for (int i = 0; i < 4000; ++i) ++chosen[QM::Probability::Random(std::vector<float>{3, 0, 1})];
    // Weights 3, 0 and 1 give the first entry 3/4 of 4000 draws, so 3000. The standard deviation
    // is about 27, which makes 150 a wide margin.
    EXPECT_NEAR(chosen[0], 3000, 150);
    EXPECT_EQ(chosen[1], 0);
    // -1 says that nothing can be chosen, whether all weights are zero or there are none.
    EXPECT_EQ(QM::Probability::Random(std::vector<float>{0, 0}), -1);
    EXPECT_EQ(QM::Probability::Random(std::span<const float>()), -1);
}

TEST(IntRange, LeavesOutItsEnd) {
    // The range yields a number wherever an int is needed, so each pass asks it again. With equal
    // ends it gives the start, although nothing lies below the end.
    for (int i = 0; i < 100; ++i) EXPECT_LT((QM::IntRange{3, 5}), 5);
    EXPECT_EQ((QM::IntRange{3, 3}), 3);
}

TEST(Math, ARotationComesToRestByTheShortWay) {
    using engine::Quat;
    const auto degreesBetween = [](Quat a, Quat b) {
        // A quaternion and its negative mean the same rotation, hence the absolute value. Rounding
        // can push the product above 1, where acos would give NaN, hence the min.
        const float dot = std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
        return 2 * std::acos(std::min(dot, 1.0f)) * 57.29578f;
    };
    const Quat start = Quat::AngleAxis(170, {0, 1, 0});
    const Quat aim = Quat::AngleAxis(190, {0, 1, 0});
    // The same rotation with all signs turned. Blending towards it without first matching the
    // signs would go the long way round, 340 degrees instead of 20.
    const Quat sameAim{-aim.x, -aim.y, -aim.z, -aim.w};
    for (const Quat target : {aim, sameAim}) {
        Quat damped = start, byAngle = start, derivative{0, 0, 0, 0};
        float speed = 0;
        for (int frame = 0; frame < 60; ++frame) {
            // SmoothDamp takes its time step from the engine, so a frame has to pass before each
            // call.
            engine::Loop::RunFrame(0.05);
            damped = QM::Math::SmoothDamp(damped, target, derivative, 0.2f);
            const Quat before = byAngle;
            byAngle = QM::Math::SmoothDamp(byAngle, target, speed, 0.5f, 40);
            // At 40 degrees a second, a frame of 0.05 s allows 2 degrees. The check below it holds
            // both rotations within the 20 degrees they started with, which the long way round
            // would exceed.
            EXPECT_LT(degreesBetween(before, byAngle), 40 * 0.05f + 0.1f);
            for (const Quat turned : {damped, byAngle}) EXPECT_LT(degreesBetween(turned, aim), 20.1f);
        }
        for (const Quat turned : {damped, byAngle}) EXPECT_LT(degreesBetween(turned, aim), 0.2f);
    }
    engine::Loop::RunFrame(0.05);
    float unused = 7;
    // With a smoothing time of 0 the turn is a full step of 2 degrees, and the speed passed in is
    // left untouched.
    const Quat step = QM::Math::SmoothDamp(start, aim, unused, 0, 40);
    EXPECT_NEAR(degreesBetween(start, step), 2, 0.1f) << "without smoothing it turns at full speed";
    EXPECT_EQ(unused, 7);
    engine::ResetProcess();
}

TEST(CatmullRomSpline, LeavesEachPointAlongItsNeighbours) {
    QM::CatmullRomSpline spline;
    spline.InitCatmullRom({0, 0, 0}, {1, 0, 0}, {2, 2, 0}, {3, 2, 0});
    EXPECT_EQ(spline.Eval(0), (Vec3{1, 0, 0}));
    EXPECT_NEAR(Length(spline.Eval(1) - Vec3{2, 2, 0}), 0, 1e-5);
    EXPECT_NEAR(Length(spline.Eval(0.5f) - Vec3{1.5f, 1, 0}), 0, 1e-5);
    // The slope at a point is half the way between its neighbours: ((2, 2, 0) - (0, 0, 0)) / 2 =
    // (1, 1, 0). It is measured over a step of 0.001.
    EXPECT_NEAR(Length((spline.Eval(0.001f) - spline.Eval(0)) * 1000 - Vec3{1, 1, 0}), 0, 0.02);
}

}  // namespace
