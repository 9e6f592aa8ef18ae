#include <gtest/gtest.h>

#include "game/core/utilities/catmull_rom_spline.h"
#include "game/core/utilities/math.h"
#include "game/core/utilities/probability.h"
#include "game/core/utilities/ranges.h"

namespace {

using engine::Vec3;

TEST(Math, RoundsCountsForPlayers) {
    const std::pair<float, int> cases[] = {{7.5f, 8},  {2.5f, 2},    {23, 24},       {123, 125},
                                           {240, 240}, {1234, 1250}, {12345, 12250}, {1e30f, INT32_MAX}};
    for (const auto& [count, shown] : cases) EXPECT_EQ(QM::Math::RoundToNiceFriendlyInt(count), shown) << count;
}

TEST(Math, TheBoundingSphereHoldsEveryPoint) {
    EXPECT_EQ(QM::Math::ComputeBoundingSphere({}), engine::Vec4());
    const std::vector<Vec3> points = {{0, 0, 0}, {10, 0, 0}, {0, 7, 1}, {-3, 2, 8}, {4, -6, 2}};
    const engine::Vec4 sphere = QM::Math::ComputeBoundingSphere(points);
    for (const Vec3 point : points) EXPECT_LE(Length(point - Vec3{sphere.x, sphere.y, sphere.z}), sphere.w + 1e-4f);
    EXPECT_LT(sphere.w, 9);
}

TEST(Math, AnglesAndCurves) {
    EXPECT_NEAR(QM::Math::XZAngleBetweenVectors({1, 0, 0}, {0, 0, 1}), 90, 1e-3);
    EXPECT_NEAR(QM::Math::XZAngleBetweenVectors({1, 0, 0}, {-1, 0, -0.0001f}), -180, 0.1);
    EXPECT_NEAR(QM::Math::ZYAngleBetweenVectors({0, 0, 1}, {0, 1, 0}), 90, 1e-3);
    EXPECT_NEAR(QM::Math::BounceIn(1), 1, 1e-5);
    EXPECT_NEAR(QM::Math::HorizFOVfromVertFOV(90, 1), 90, 1e-3);
    EXPECT_EQ(QM::Math3d::ProjectPointOnLineSegment({0, 0, 0}, {2, 0, 0}, {1, 5, 0}), (Vec3{1, 0, 0}));
    EXPECT_EQ(QM::Math3d::ProjectPointOnLineSegment({0, 0, 0}, {2, 0, 0}, {9, 5, 0}), (Vec3{2, 0, 0}));
    EXPECT_EQ(QM::Math3d::ProjectPointOnLineSegment({0, 0, 0}, {0, 0, 0}, {9, 5, 0}), (Vec3{0, 0, 0}));
}

TEST(CatmullRomSpline, RunsThroughItsMiddlePointsEvenWhenTheyCoincide) {
    QM::CatmullRomSpline spline;
    spline.InitCentripetalCR({0, 0, 0}, {1, 0, 0}, {4, 2, 0}, {5, 2, 0});
    EXPECT_EQ(spline.Eval(0), (Vec3{1, 0, 0}));
    EXPECT_NEAR(Length(spline.Eval(1) - Vec3{4, 2, 0}), 0, 1e-5);
    spline.InitCentripetalCR({0, 0, 0}, {1, 0, 0}, {1, 0, 0}, {5, 2, 0});
    EXPECT_LT(Length(spline.Eval(0.5f) - Vec3{1, 0, 0}), 1);
}

TEST(Probability, ChoosesInProportion) {
    QM::PresentationRandom().Seed(1);
    int chosen[3] = {};
    for (int i = 0; i < 4000; ++i) ++chosen[QM::Probability::Random(std::vector<float>{3, 0, 1})];
    EXPECT_NEAR(chosen[0], 3000, 150);
    EXPECT_EQ(chosen[1], 0);
    EXPECT_EQ(QM::Probability::Random(std::vector<float>{0, 0}), -1);
    EXPECT_EQ(QM::Probability::Random(std::span<const float>()), -1);
}

TEST(IntRange, LeavesOutItsEnd) {
    for (int i = 0; i < 100; ++i) EXPECT_LT((QM::IntRange{3, 5}), 5);
    EXPECT_EQ((QM::IntRange{3, 3}), 3);
}

}  // namespace
