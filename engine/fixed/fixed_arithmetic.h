/*
 * Carries out the arithmetic of Fixed on its 32-bit raw value. Sums and remainders work on raw
 * values as they stand, while products and quotients pass through 64 bits to put the scale of 4096
 * right. Whole numbers are first turned into Fixed, and roots, powers, blends and angles are built
 * on these operators. Each rounding is part of the result, so reordering steps that look equal in
 * algebra can change the last bit.
 */
#pragma once

// What fixed.h declares, inline because every simulated frame runs it by the ten thousand.
#include "engine/fixed/fixed.h"

constexpr Fixed Fixed::CreateRaw(std::int32_t raw) {
    Fixed result;
    result.RawValue = raw;
    return result;
}

constexpr Fixed Fixed::CreateFromInt(std::int32_t number) {
    return CreateRaw(wrapping::ShiftLeft(number, NUM_FRAC_BITS));
}

// The product comes first to keep the fraction: 125 gives 512000 / 100 = raw 5120, which is 1.25.
// It wraps from 524288 hundredths on.
constexpr Fixed Fixed::CreateFromHundredths(std::int32_t hundredths) {
    return CreateRaw(wrapping::Multiply(hundredths, RawOne) / 100);
}

// 90 degrees give 368640 / 360 = raw 1024, a quarter turn.
constexpr Fixed Fixed::CreateFromDegrees(std::int32_t degrees) {
    return CreateRaw(wrapping::Multiply(degrees, RawOne) / 360);
}

constexpr Fixed Fixed::CreateFromFloat(float number) {
    return CreateFromDouble(number);  // the same result: times 4096 is exact in both
}

constexpr Fixed Fixed::CreateFromDouble(double number) {
    constexpr double kLimit = 1 << (31 - NUM_FRAC_BITS);
    // Not-a-number fails every comparison below and would reach the cast. The limits come before
    // the cast too, because converting a double that doesn't fit is undefined.
    if (number != number) return CreateRaw(0);
    if (number >= kLimit) return CreateRaw(INT32_MAX);
    if (number <= -kLimit) return CreateRaw(INT32_MIN);
    return CreateRaw(static_cast<std::int32_t>(number * RawOne));
}

// The constants are defined here because Fixed is still incomplete inside its own class.
inline constexpr Fixed Fixed::One = Fixed::CreateRaw(RawOne);
inline constexpr Fixed Fixed::Half = Fixed::CreateRaw(2048);
inline constexpr Fixed Fixed::Zero = Fixed::CreateRaw(0);
inline constexpr Fixed Fixed::Pi = Fixed::CreateRaw(12868);
inline constexpr Fixed Fixed::Pi_BRads = Fixed::CreateRaw(2048);
inline constexpr Fixed Fixed::TwoPi_BRads = Fixed::CreateRaw(4096);
inline constexpr Fixed Fixed::HalfPi_BRads = Fixed::CreateRaw(1024);

constexpr Fixed operator+(Fixed a, Fixed b) {
    return Fixed::CreateRaw(wrapping::Add(a.RawValue, b.RawValue));
}
constexpr Fixed operator-(Fixed a, Fixed b) {
    return Fixed::CreateRaw(wrapping::Subtract(a.RawValue, b.RawValue));
}
constexpr Fixed operator-(Fixed a) {
    return Fixed::CreateRaw(wrapping::Negate(a.RawValue));
}
// The 64-bit product has 24 fraction bits, and the shift drops 12 of them. Raw -1 times one half
// is -2048 >> 12 = -1, not 0.
constexpr Fixed operator*(Fixed a, Fixed b) {
    const std::int64_t product = std::int64_t{a.RawValue} * b.RawValue;
    return Fixed::CreateRaw(static_cast<std::int32_t>(product >> Fixed::NUM_FRAC_BITS));
}
// Scaling before the division keeps the fraction: 1 / 3 is 4096 * 4096 / 12288 = raw 1365.
constexpr Fixed operator/(Fixed a, Fixed b) {
    if (b.RawValue == 0) wrapping::RaiseDivisionByZero();
    return Fixed::CreateRaw(static_cast<std::int32_t>(std::int64_t{a.RawValue} * Fixed::RawOne / b.RawValue));
}
constexpr Fixed operator%(Fixed a, Fixed b) {
    return Fixed::CreateRaw(wrapping::Remainder(a.RawValue, b.RawValue));
}
constexpr Fixed operator<<(Fixed a, int count) {
    return Fixed::CreateRaw(wrapping::ShiftLeft(a.RawValue, count));
}
constexpr Fixed operator>>(Fixed a, int count) {
    // The mask keeps the count in 0 to 31, as a larger or negative shift is undefined.
    return Fixed::CreateRaw(a.RawValue >> (count & 31));
}

// With whole numbers. Only these exist, so that a float never slips in.
constexpr Fixed operator+(Fixed a, std::integral auto b) {
    return a + Fixed(b);
}
constexpr Fixed operator+(std::integral auto a, Fixed b) {
    return Fixed(a) + b;
}
constexpr Fixed operator-(Fixed a, std::integral auto b) {
    return a - Fixed(b);
}
constexpr Fixed operator-(std::integral auto a, Fixed b) {
    return Fixed(a) - b;
}
constexpr Fixed operator*(Fixed a, std::integral auto b) {
    return a * Fixed(b);
}
constexpr Fixed operator/(Fixed a, std::integral auto b) {
    return a / Fixed(b);
}
constexpr Fixed operator/(std::integral auto a, Fixed b) {
    return Fixed(a) / b;
}
constexpr Fixed operator%(Fixed a, std::integral auto b) {
    return a % Fixed(b);
}
constexpr Fixed operator%(std::integral auto a, Fixed b) {
    return Fixed(a) % b;
}

constexpr Fixed& operator+=(Fixed& a, auto b) {
    return a = a + b;
}
constexpr Fixed& operator-=(Fixed& a, auto b) {
    return a = a - b;
}
constexpr Fixed& operator*=(Fixed& a, auto b) {
    return a = a * b;
}
constexpr Fixed& operator/=(Fixed& a, auto b) {
    return a = a / b;
}

// Multiplies one factor at a time, rounding after each; squaring in between could end in other
// last bits. Zero to a negative power is Zero, without a division.
constexpr Fixed Fixed::Pow(Fixed value, int exp) {
    if (exp == 0) return One;
    if (value == Zero) return Zero;
    Fixed product = One;
    // Widened before the negation, because the lowest int has no positive counterpart.
    for (std::int64_t left = exp < 0 ? -std::int64_t{exp} : exp; left > 0; --left) product *= value;
    return exp < 0 ? One / product : product;
}

constexpr Fixed Fixed::Sqrt(Fixed value) {
    if (value.RawValue < 0) throw ArithmeticError("Input Error");
    if (value.RawValue == 0) return Zero;
    // The number of steps is part of the result: clients must stop at the same guess.
    const int steps = value.RawValue <= 409600 ? 8 : value.RawValue <= 4096000 ? 12 : 16;
    const std::int64_t square = std::int64_t{value.RawValue} * RawOne;
    std::int64_t guess = (std::int64_t{value.RawValue} + RawOne) >> 1;
    for (int step = 0; step < steps; ++step) guess = (square / guess + guess) >> 1;
    return CreateRaw(static_cast<std::int32_t>(guess));
}

constexpr Fixed Fixed::Lerp(Fixed from, Fixed to, Fixed amount) {
    if (amount >= One) return to;
    if (amount <= Zero) return from;
    return from + CreateRaw(wrapping::Multiply(amount.RawValue, (to - from).RawValue) >> NUM_FRAC_BITS);
}

constexpr Fixed Fixed::BilinearLerp(Fixed bl, Fixed br, Fixed tl, Fixed tr, Fixed xLerp, Fixed yLerp) {
    return Lerp(Lerp(bl, br, xLerp), Lerp(tl, tr, xLerp), yLerp);
}

// The curve 3x² - 2x³, flat at both ends: one half gives 0.25 * 2 = 0.5.
constexpr Fixed Fixed::SmoothStep(Fixed x) {
    if (x <= Zero) return Zero;
    if (x >= One) return One;
    return x * x * (3 - x * 2);
}

constexpr Fixed Fixed::CompareAngles(Fixed from, Fixed to) {
    // Both angles lie within one turn, so a single correction is enough: from 0.875 to 0.125 is
    // -0.75, then 0.25. Exactly half a turn keeps its sign.
    const Fixed turn = WrapAngle(to) - WrapAngle(from);
    if (turn > Pi_BRads) return turn - TwoPi_BRads;
    if (turn < -Pi_BRads) return turn + TwoPi_BRads;
    return turn;
}

// Follows the shortest turn, through zero if need be: halfway from 0.875 to 0.125 is 1.0, wrapped
// to 0.
constexpr Fixed Fixed::LerpAngle(Fixed from, Fixed to, Fixed amount) {
    const std::int32_t turn = wrapping::Multiply(CompareAngles(from, to).RawValue, amount.RawValue) >> NUM_FRAC_BITS;
    return WrapAngle(from + CreateRaw(turn));
}

// The table holds one quarter; the second reads it backwards, and the other two repeat both with a
// minus. Raw 1023 and 1024 both read the last entry, 1.0.
inline Fixed Fixed::Sin(Fixed angle) {
    const std::int32_t a = WrapAngle(angle).RawValue;
    const auto entry = [](std::int32_t i) { return FixedTrig::k_sineTable[static_cast<std::size_t>(i)]; };
    if (a < 1024) return CreateRaw(entry(a));
    if (a < 2048) return CreateRaw(entry(2047 - a));
    if (a < 3072) return CreateRaw(-entry(a - 2048));
    return CreateRaw(-entry(4095 - a));
}

inline Fixed Fixed::Cos(Fixed angle) {
    return Sin(angle + HalfPi_BRads);
}

template <>
struct std::hash<Fixed> {
    std::size_t operator()(Fixed number) const { return static_cast<std::size_t>(number.RawValue); }
};
