#include "engine/fixed/fixed.h"

#include <limits>
#include <numeric>

#include "tests/engine/fixed/golden.h"

namespace {

const Fixed kSmallest = Raw(INT32_MIN);
const Fixed kLargest = Raw(INT32_MAX);

TEST(Fixed, ConvertsTheSameEverywhere) {
    ExpectGolden({
        {"3", Fixed(3), 12288},
        {"524288 wraps", Fixed(524288), INT32_MIN},
        {"1.5 in hundredths", Fixed::CreateFromHundredths(150), 6144},
        {"0.01 in hundredths", Fixed::CreateFromHundredths(1), 40},
        {"90 degrees", Fixed::CreateFromDegrees(90), 1024},
        {"-45 degrees", Fixed::CreateFromDegrees(-45), -512},
        {"-1.9999f", Fixed::CreateFromFloat(-1.9999f), -8191},
        {"-1.9999", Fixed::CreateFromDouble(-1.9999), -8191},
        {"float too large", Fixed::CreateFromFloat(1e38f), INT32_MAX},
        {"double too small", Fixed::CreateFromDouble(-524288.5), INT32_MIN},
        {"infinity", Fixed::CreateFromDouble(std::numeric_limits<double>::infinity()), INT32_MAX},
        {"not a number", Fixed::CreateFromFloat(std::numeric_limits<float>::quiet_NaN()), 0},
        {"-0.5 to int", int{Fixed::CreateFromFloat(-0.5f)}, -1},
        {"just below 3 to int", int{Raw(12283)}, 2},
    });
    EXPECT_EQ(Raw(-6144).FloatValue(), -1.5f);
    EXPECT_EQ(Raw(-6144).ToString(), "-1.5");
}

TEST(Fixed, CalculatesTheSameEverywhere) {
    ExpectGolden({
        {"sum wraps", kLargest + Raw(1), INT32_MIN},
        {"difference wraps", kSmallest - Raw(1), INT32_MAX},
        {"negated smallest", -kSmallest, INT32_MIN},
        {"product rounds down", Raw(-1) * Raw(1), -1},
        {"tiny product", Raw(1) * Raw(1), 0},
        {"1.5 * -1.5", Raw(6144) * Raw(-6144), -9216},
        {"product is cut to 32 bits", Fixed(1000) * Fixed(1000), -198967296},
        {"times a whole number", Raw(3) * 5, 15},
        {"-1 / 3", Fixed(-1) / 3, -1365},
        {"1 / 3", 1 / Fixed(3), 1365},
        {"large dividend", kLargest / Fixed(2), 1073741823},
        {"smallest / -1", kSmallest / Fixed(-1), INT32_MIN},
        {"smallest / smallest negative", kSmallest / Raw(-1), 0},
        {"remainder takes the dividend's sign", Raw(-5000) % 1, -904},
        {"smallest % smallest negative", kSmallest % Raw(-1), 0},
        {"shift left", Raw(3) << 33, 6},
        {"shift right rounds down", Raw(-3) >> 1, -2},
    });
}

TEST(Fixed, ReportsWhatHasNoResult) {
    EXPECT_THROW(Fixed::One / Fixed::Zero, ArithmeticError);
    EXPECT_THROW(Fixed::One / 0, ArithmeticError);
    EXPECT_THROW(Fixed::One % Fixed::Zero, ArithmeticError);
    EXPECT_THROW(Fixed::Sqrt(Raw(-1)), ArithmeticError);
    EXPECT_THROW(Fixed::Asin(Raw(4097)), ArithmeticError);
    EXPECT_THROW(Fixed::Asin(Raw(-4097)), ArithmeticError);
}

TEST(Fixed, ComparesWithWholeNumbers) {
    EXPECT_TRUE(Fixed(2) == 2 && 2 == Fixed(2));
    EXPECT_TRUE(Raw(8193) != 2 && Raw(8193) > 2 && 2 < Raw(8193));
    EXPECT_TRUE(Raw(-1) < 0 && Raw(-1) < Fixed::Zero);
}

TEST(Fixed, RoundsLimitsAndBlends) {
    ExpectGolden({
        {"2.5 rounds up", Fixed::RoundToInt(Raw(10240)), 3},
        {"just below 2.5", Fixed::RoundToInt(Raw(10239)), 2},
        {"ceiling of 2", Fixed::Ceil(Fixed(2)), 2},
        {"ceiling just above 2", Fixed::Ceil(Raw(8193)), 3},
        {"floor just below 0", Fixed::Floor(Raw(-1)), -1},
        {"lower limit first", Fixed::Clamp(Raw(5), Raw(10), Raw(1)), 10},
        {"0..1 from above", Fixed::Clamp01(Raw(5000)), 4096},
        {"0..1 from below", Fixed::Clamp01(Raw(-5)), 0},
        {"distance of the smallest", Fixed::Abs(kSmallest), INT32_MIN},
        {"halfway to 10", Fixed::Lerp(Fixed::Zero, Fixed(10), Fixed::Half), 20480},
        {"halfway to 3/4096", Fixed::Lerp(Fixed::Zero, Raw(3), Fixed::Half), 1},
        {"blend not begun", Fixed::Lerp(Raw(7), Fixed(10), Fixed::Zero), 7},
        {"blend past its end", Fixed::Lerp(Raw(7), Fixed(10), Fixed(2)), 40960},
        {"blend of far ends wraps before the shift", Fixed::Lerp(Fixed::Zero, Fixed(256), Fixed::Half), -524288},
        {"in two directions", Fixed::BilinearLerp(Fixed(0), Fixed(4), Fixed(8), Fixed(12), Raw(1024), Raw(2048)),
         20480},
        {"smooth half", Fixed::SmoothStep(Fixed::Half), 2048},
        {"smooth quarter", Fixed::SmoothStep(Raw(1024)), 640},
        {"smooth above 1", Fixed::SmoothStep(Fixed(2)), 4096},
        {"smooth below 0", Fixed::SmoothStep(Fixed(-1)), 0},
        {"0 to the power 0", Fixed::Pow(Fixed::Zero, 0), 4096},
        {"2 to the power -2", Fixed::Pow(Fixed(2), -2), 1024},
        {"-3 to the power 3", Fixed::Pow(Fixed(-3), 3), -27 * 4096},
    });
}

// The largest root needs more than the steps that are enough for small ones.
TEST(Fixed, TakesRootsStepByStep) {
    ExpectGolden({
        {"0", Fixed::Sqrt(Fixed::Zero), 0},
        {"1/4096", Fixed::Sqrt(Raw(1)), 64},
        {"1", Fixed::Sqrt(Fixed::One), 4096},
        {"4", Fixed::Sqrt(Fixed(4)), 8192},
        {"100", Fixed::Sqrt(Fixed(100)), 40960},
        {"1000", Fixed::Sqrt(Fixed(1000)), 129526},
        {"the largest", Fixed::Sqrt(kLargest), 2965820},
    });
}

std::uint32_t Checksum(const auto& table) {
    return std::accumulate(table.begin(), table.end(), 0u, [](std::uint32_t sum, std::int32_t entry) {
        return sum * 31 + static_cast<unsigned>(entry);
    });
}

// The sums were taken over tables computed with 50 digits.
TEST(Fixed, AngleTablesHoldTheExactEntries) {
    EXPECT_EQ(FixedTrig::k_sineTable[341], 2048);
    EXPECT_EQ(Checksum(FixedTrig::k_sineTable), 2867536490u);
    EXPECT_EQ(Checksum(FixedTrig::k_atanTable), 1105345860u);
}

TEST(Fixed, TurnsTheSameEverywhere) {
    ExpectGolden({
        {"sine of 0", Fixed::Sin(Raw(0)), 0},
        {"sine of 30 degrees", Fixed::Sin(Raw(341)), 2048},
        {"sine of a quarter", Fixed::Sin(Raw(1024)), 4096},
        {"sine of a half", Fixed::Sin(Raw(2048)), 0},
        {"sine of three quarters", Fixed::Sin(Raw(3072)), -4096},
        {"sine of minus a quarter", Fixed::Sin(Raw(-1024)), -4096},
        {"cosine of 0", Fixed::Cos(Raw(0)), 4096},
        {"cosine of the largest angle", Fixed::Cos(kLargest), 4096},
        {"angle of nothing", Fixed::Atan2(Fixed(0), Fixed(0)), 0},
        {"angle of (1, 0)", Fixed::Atan2(Fixed(1), Fixed(0)), 0},
        {"angle of (1, 1)", Fixed::Atan2(Fixed(1), Fixed(1)), 512},
        {"angle of (0, 1)", Fixed::Atan2(Fixed(0), Fixed(1)), 1024},
        {"angle of (-5, 0)", Fixed::Atan2(Fixed(-5), Fixed(0)), 2048},
        {"angle of (0, -1)", Fixed::Atan2(Fixed(0), Fixed(-1)), 3072},
        {"angle of numbers whose sum wraps", Fixed::Atan2(Fixed(400000), Fixed(500000)), 583},
        {"angle of the smallest numbers", Fixed::Atan2(kSmallest, kSmallest), 2560},
        {"arc sine of a half", Fixed::Asin(Fixed::Half), 341},
        {"arc sine of -1", Fixed::Asin(Fixed(-1)), -1024},
        {"arc cosine of 1", Fixed::Acos(Fixed(1)), 0},
        {"arc tangent of -1", Fixed::Atan(Fixed(-1)), -512},
        {"half a turn up", Fixed::CompareAngles(Raw(0), Raw(2048)), 2048},
        {"half a turn down", Fixed::CompareAngles(Raw(2048), Raw(0)), -2048},
        {"the short way past zero", Fixed::CompareAngles(Raw(4000), Raw(100)), 196},
        {"the short way back past zero", Fixed::CompareAngles(Raw(100), Raw(4000 - 4096 * 3)), -196},
        {"halfway past zero", Fixed::LerpAngle(Raw(4000), Raw(100), Fixed::Half), 2},
        {"overshooting", Fixed::LerpAngle(Raw(0), Raw(1000), Fixed(2)), 2000},
    });
}

TEST(Fixed, AngleOfAHeadingIsTheHeading) {
    for (int raw = 0; raw < 4096; ++raw) {
        const Fixed back = Fixed::Atan2(Fixed::Cos(Raw(raw)), Fixed::Sin(Raw(raw)));
        EXPECT_LE(Fixed::Abs(Fixed::CompareAngles(Raw(raw), back)), Raw(16)) << raw;
    }
}

TEST(Fixed, ReadsPlainDecimalText) {
    ExpectGolden({
        {"12", Fixed::ParseFromString("12"), 49152},
        {"1.5", Fixed::ParseFromString("1.5"), 6144},
        {"0.25", Fixed::ParseFromString("0.25"), 1024},
        {"digits round one by one", Fixed::ParseFromString("0.55"), 2253},
        {"reading stops at a digit too small", Fixed::ParseFromString("0.0001x"), 0},
        {"many zeros", Fixed::ParseFromString("2.00000000000000000001"), 8192},
        {"the sign is the whole number's", Fixed::ParseFromString("-1.5"), -6144},
        {"also of a zero", Fixed::ParseFromString("-0.5"), -2048},
        {"plus and white space", Fixed::ParseFromString(" +3 "), 12288},
        {"no digit after the point", Fixed::ParseFromString("3."), 12288},
        {"empty", Fixed::ParseFromString(""), 0},
        {"two points", Fixed::ParseFromString("1.2.3"), 0},
        {"nothing before the point", Fixed::ParseFromString(".5"), 0},
        {"a letter", Fixed::ParseFromString("1.5f"), 0},
        {"too large", Fixed::ParseFromString("3000000000"), 0},
    });
}

TEST(Fixed, ReadsNumbersAsPeopleWriteThem) {
    struct Case {
        const char* text;
        std::int32_t whole, any;  // raw, with whole numbers only and with fractions
    };
    const Case cases[] = {
        {" 20 ", 81920, 81920},
        {"1,500", 6144000, 6144000},
        {"5-", -20480, -20480},
        {"-3.00", -12288, -12288},
        {"1.5", 0, 6144},
        {"-.25", 0, -1024},
        {"0.55", 0, 2252},
        {"3000000000.", 0, INT32_MAX},
        {"", 0, 0},
        {".", 0, 0},
        {"-", 0, 0},
        {"-5-", 0, 0},
        {"1.2.3", 0, 0},
        {"1.5e3", 0, 0},
        {"nan", 0, 0},
        {",5", 0, 0},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(Fixed::ParseNumber(row.text, true).RawValue, row.whole) << row.text;
        EXPECT_EQ(Fixed::ParseNumber(row.text, false).RawValue, row.any) << row.text;
    }
}

}  // namespace
