#include "engine/fixed/fixed_vector.h"

#include "engine/fixed/fixed_animation_curve.h"
#include "tests/engine/fixed/golden.h"

namespace {

const Fixed kQuarterTurn = Fixed::HalfPi_BRads;

TEST(FixedVector, ScalesRawByWholeNumbersAndShiftedByFixed) {
    const FixedVec2 vector = FixedVec2::CreateRaw(-3, 5);
    EXPECT_EQ(vector * 3, FixedVec2::CreateRaw(-9, 15));
    EXPECT_EQ(vector / 2, FixedVec2::CreateRaw(-1, 2));
    EXPECT_EQ(vector * Fixed::Half, FixedVec2::CreateRaw(-2, 2));
    EXPECT_EQ(vector / Fixed(2), FixedVec2::CreateRaw(-1, 2));
    EXPECT_EQ(FixedVec3::CreateRaw(INT32_MIN, INT32_MAX, 1) * 2, FixedVec3::CreateRaw(0, -2, 2));
    EXPECT_EQ(FixedVec3::CreateRaw(INT32_MIN, 4, 0) / -1, FixedVec3::CreateRaw(INT32_MIN, -4, 0));
    EXPECT_THROW(vector / 0, ArithmeticError);
    EXPECT_THROW(vector / Fixed::Zero, ArithmeticError);
}

TEST(FixedVector, MeasuresAndPoints) {
    const FixedVec2 threeFour{Fixed(3), Fixed(4)};
    EXPECT_EQ(threeFour.Magnitude(), 5);
    EXPECT_EQ(threeFour.Normalized(), FixedVec2::CreateRaw(2457, 3276));
    EXPECT_EQ(FixedVec2::Zero.Normalized(), FixedVec2::Zero);
    EXPECT_EQ(FixedVec3(Fixed(3), Fixed(100), Fixed(4)).MagnitudeXZ(), 5);
    EXPECT_EQ(FixedVec3(Fixed(2), Fixed(3), Fixed(6)).Magnitude(), 7);
    EXPECT_EQ(FixedVec3::Cross(FixedVec3::Right, FixedVec3::Up), FixedVec3::Forward);
    EXPECT_EQ(FixedVec3::Dot(FixedVec3::Right, FixedVec3::Forward), 0);
    EXPECT_EQ(FixedVec3::SignedDotProduct(FixedVec3::Forward, FixedVec3::Right, FixedVec3::Up), 1);
    EXPECT_EQ(FixedVec3::Reflect({Fixed(1), Fixed(2), Fixed(3)}, FixedVec3::Up),
              FixedVec3(Fixed(-1), Fixed(2), Fixed(-3)));
    EXPECT_EQ(FixedVec2::Lerp(FixedVec2::Zero, threeFour, Fixed::Half), FixedVec2::CreateRaw(6144, 8192));
    EXPECT_EQ(FixedVec2::CreateRaw(5, 5).CalcHashForSyncCheck(), 0);
    EXPECT_EQ(FixedVec3::CreateRaw(1, 2, 4).CalcHashForSyncCheck(), 7);
}

TEST(FixedVector, HeadingsRunFromForwardToTheRight) {
    const FixedVec3 directions[] = {FixedVec3::Forward, FixedVec3::Right, FixedVec3::Zero - FixedVec3::Forward,
                                    FixedVec3::Zero - FixedVec3::Right};
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Fixed heading = kQuarterTurn * quarter;
        const FixedVec3 direction = directions[quarter], next = directions[(quarter + 1) % 4];
        EXPECT_EQ(direction.ToXZAngle(), heading);
        EXPECT_EQ(FixedVec3::FromXZAngle(heading), direction);
        EXPECT_EQ(FixedVec2::FromXZAngle(heading), direction.xz());
        EXPECT_EQ(FixedVec2::Rotate(direction.xz(), kQuarterTurn), next.xz());
        EXPECT_EQ(direction.RotateAroundY(kQuarterTurn), next);
        EXPECT_EQ(FixedVec3::RotateAroundY(direction, kQuarterTurn), next);
    }
    EXPECT_EQ(FixedVec3::RotateAroundX(FixedVec3::Up, kQuarterTurn), FixedVec3::Forward);
    EXPECT_EQ(FixedVec3::RotateAroundZ(FixedVec3::Right, kQuarterTurn), FixedVec3::Up);
}

// Both are in use, and both clients must round the way the caller's form does.
TEST(FixedVector, FormsOfTheSameTurnRoundDifferently) {
    const FixedVec3 vector = FixedVec3::CreateRaw(1, 0, 0);
    const Fixed thirtyDegrees = Raw(341);
    EXPECT_EQ(vector.RotateAroundY(thirtyDegrees).z, Raw(0));
    EXPECT_EQ(FixedVec3::RotateAroundY(vector, thirtyDegrees).z, Raw(-1));
    EXPECT_EQ(FixedVec2::Rotate(vector.xz(), thirtyDegrees).y, Raw(-1));
}

TEST(FixedVector, BecomesAnyFloatVector) {
    struct Point {
        float x, y, z;
    };
    const Point point = FixedVec2(Raw(6144), Fixed(-2)).ToVector3XZ();
    EXPECT_EQ(point.x, 1.5f);
    EXPECT_EQ(point.y, 0.0f);
    EXPECT_EQ(point.z, -2.0f);
    EXPECT_EQ(FixedVec3::CreateFromFloat(Point{-1.9999f, 0, 2}), FixedVec3::CreateRaw(-8191, 0, 8192));
    EXPECT_EQ(FixedVec2(Raw(6144), Fixed(-2)).ToString(), "[FixedVec2:1.5,-2]");
}

TEST(FixedAnimationCurve, RunsStraightBetweenItsSamples) {
    const auto curve = FixedAnimationCurve::Sample([](float progress) { return 31 * progress * progress - 1; });
    const auto& samples = curve.InterpolationPointValues;
    ExpectGolden({
        {"a sample is the nearest number", samples[1], -3964},
        {"before the start", curve.EvaluateFixed(Fixed(-1)), -4096},
        {"start", curve.EvaluateFixed(Fixed::Zero), -4096},
        {"halfway between two samples", curve.EvaluateFixed(Fixed::Half), samples[15].RawValue + 2048},
        {"just before the end", curve.EvaluateFixed(Raw(4095)), 122818},
        {"end", curve.EvaluateFixed(Fixed::One), 30 * 4096},
        {"after the end", curve.EvaluateFixed(Fixed(5)), 30 * 4096},
    });
}

}  // namespace
