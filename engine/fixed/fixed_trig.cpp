#include "engine/fixed/fixed_trig.h"

// Computed by the compiler with sums, products and quotients only: math libraries differ in their last digits.
namespace {

constexpr double kPi = 3.14159265358979323846;

// Some entries are whole numbers that a double just misses, such as the sine of 30 degrees.
constexpr std::int32_t FloorOfExact(double value) {
    return static_cast<std::int32_t>(value + 1e-9);
}

constexpr double Sine(double angle) {
    double sum = 0, term = angle;
    for (int n = 1; n < 24; n += 2) {
        sum += term;
        term *= -angle * angle / ((n + 1) * (n + 2));
    }
    return sum;
}

// Euler's series: up to a ratio of 1 each term is at most half the one before.
constexpr double Arctangent(double ratio) {
    const double square = ratio * ratio / (1 + ratio * ratio);
    double sum = 0, term = ratio / (1 + ratio * ratio);
    for (int n = 1; n < 100; n += 2) {
        sum += term;
        term *= square * (n + 1) / (n + 2);
    }
    return sum;
}

template <std::size_t Size>
constexpr std::array<std::int32_t, Size> Table(double (*entry)(double)) {
    std::array<std::int32_t, Size> table{};
    for (std::size_t i = 0; i < Size; ++i) table[i] = FloorOfExact(entry(static_cast<double>(i)));
    return table;
}

}  // namespace

constinit const std::array<std::int32_t, 1024> FixedTrig::k_sineTable =
    Table<1024>([](double i) { return 4096 * Sine(i * kPi / 2046); });
constinit const std::array<std::int32_t, 513> FixedTrig::k_atanTable =
    Table<513>([](double i) { return 2048 / kPi * Arctangent(i / 511); });
