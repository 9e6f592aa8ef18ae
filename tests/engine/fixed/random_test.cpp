/*
 * Pins the random generator to exact draws and checks how a draw becomes an integer, fixed-point
 * or float value in a range, how draws are counted and how points spread over the disc. It also
 * checks that the entity hash combines its parts regardless of order. The exact values depend on
 * generators with known seeds, since a draw changes the state for the next one.
 */
#include "engine/fixed/random.h"

#include <cmath>

#include "engine/fixed/lock_step_entity_hash.h"
#include "tests/engine/fixed/golden.h"

namespace {

TEST(Random, DrawsTheSameNumbersFromTheSameSeed) {
    for (const std::uint32_t seed : {0u, 1u}) {
        QM::Random random(seed);
        for (const std::uint32_t expected : {279470273u, 1196210100u, 1795977874u, 3523022591u, 1091671578u}) {
            EXPECT_EQ(random.Next(), expected);
        }
    }
    // Seed 0 draws as seed 1 does, but this seed, 2^32 - 5, gives zero and stays there.
    QM::Random stuck(4294967291u);
    EXPECT_EQ(stuck.Next(), 0u);
    EXPECT_EQ(stuck.Next(), 0u);
}

// Each row is the first draw of a fresh generator, whose state then is 279470273.
TEST(Random, ChoosesFromARange) {
    // A width up to 256 uses the state's high bits, 279470273 >> 16 = 4264; a wider one uses the
    // whole state. From 10 to 0 the width is -10, which gives 10 + 4 = 14.
    const auto drawn = [](auto min, auto max) { return QM::Random(1).Range(min, max); };
    ExpectGolden({
        {"narrow: the high bits", drawn(0, 256), 4264 % 256},
        {"wide: the whole state", drawn(0, 257), 279470273 % 257},
        {"from a negative number", drawn(-10, 0), -10 + 4264 % 10},
        {"upside down", drawn(10, 0), 10 + 4264 % 10},
        {"a width that wraps to -1", drawn(INT32_MIN, INT32_MAX), INT32_MIN},
        {"0 to 1", QM::Random(1).Range01(), 279470273 % 4096},
        {"fixed-point", drawn(Fixed(1), Fixed(3)), 4096 + 2 * 193},
    });
    EXPECT_FLOAT_EQ(drawn(10.0f, 20.0f), 10.650693f);
}

TEST(Random, CountsEveryDraw) {
    QM::Random random(7);
    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_EQ(random.NumbersDrawn(), 1u);
    random.InsideUnitCircle();
    EXPECT_EQ(random.NumbersDrawn(), 4u);
    random.Seed(7);
    EXPECT_EQ(random.NumbersDrawn(), 0u);
    EXPECT_EQ(random.CalcSyncCheckHash(), 7);
    random.Seed(4000000000u);
    EXPECT_EQ(random.CalcSyncCheckHash(), -294967296);
}

TEST(Random, SpreadsPointsEvenlyOverTheDisc) {
    QM::Random random(1);
    int inner = 0;
    for (int i = 0; i < 10000; ++i) {
        const FloatVec2 point = random.InsideUnitCircle();
        const float radius = std::hypot(point.x, point.y);
        ASSERT_LE(radius, 1.0001f);
        if (radius < 0.5f) ++inner;
    }
    EXPECT_NEAR(inner, 2500, 200);  // a quarter of the area
}

TEST(LockStepEntityHash, AddsUpInAnyOrder) {
    LockStepEntityHash hash;
    hash.Add(5, EntitySyncHashID::Position);
    hash.Add(-8, EntitySyncHashID::GameRNG);
    // XOR makes a value added twice cancel out, even under another ID: 5 ^ -8 ^ 5 = -8.
    EXPECT_EQ(hash.OverallHash(), 5 ^ -8);
    hash.Add(5, EntitySyncHashID::None);
    EXPECT_EQ(hash.OverallHash(), -8);
    hash.Reset();
    EXPECT_EQ(hash.OverallHash(), 0);
}

}  // namespace
