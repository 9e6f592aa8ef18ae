#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <iosfwd>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/fixed/fixed_trig.h"
#include "engine/fixed/wrapping.h"

// The number of the simulation: 20 integer bits and 12 fraction bits, the same result on every machine.
// Overflow wraps. Angles are turns: One is a full turn, and headings run from +Z towards +X.
class Fixed {
public:
    static constexpr int NUM_FRAC_BITS = 12;
    static constexpr std::int32_t RawOne = 1 << NUM_FRAC_BITS;

    static const Fixed One, Half, Zero;
    static const Fixed Pi;  // in radians: no angle of the simulation
    static const Fixed Pi_BRads, TwoPi_BRads, HalfPi_BRads;

    std::int32_t RawValue = 0;  // the number times 4096

    constexpr Fixed() = default;
    explicit constexpr Fixed(std::integral auto number) : Fixed(CreateFromInt(static_cast<std::int32_t>(number))) {}

    static constexpr Fixed CreateRaw(std::int32_t raw);
    static constexpr Fixed CreateFromInt(std::int32_t number);
    static constexpr Fixed CreateFromHundredths(std::int32_t hundredths);
    static constexpr Fixed CreateFromDegrees(std::int32_t degrees);  // to turns
    // Truncated toward zero; out of range gives the nearest limit, not-a-number gives 0.
    static constexpr Fixed CreateFromFloat(float number);
    static constexpr Fixed CreateFromDouble(double number);

    // Plain decimal text such as "-1.25", digit by digit and without floats. Anything else is 0.
    static Fixed ParseFromString(std::string_view text);
    // A number as people write it in data: "1,500", " 20 ", "5-", "3.0". Anything else is 0, and so is a fraction where
    // only whole numbers count.
    static Fixed ParseNumber(std::string_view text, bool wholeNumbersOnly);

    explicit constexpr operator int() const { return IntValue(); }
    constexpr int IntValue() const { return RawValue >> NUM_FRAC_BITS; }  // toward minus infinity
    constexpr float FloatValue() const { return static_cast<float>(RawValue) * (1.0f / RawOne); }
    std::string ToString() const;  // for logs

    constexpr bool operator==(const Fixed&) const = default;
    constexpr std::strong_ordering operator<=>(const Fixed&) const = default;
    constexpr bool operator==(std::integral auto number) const { return *this == Fixed(number); }
    constexpr std::strong_ordering operator<=>(std::integral auto number) const { return *this <=> Fixed(number); }

    static constexpr Fixed Pow(Fixed value, int exp);
    static constexpr Fixed Sqrt(Fixed value);  // of a negative number: ArithmeticError

    // Exact while the two ends are less than 128 apart.
    static constexpr Fixed Lerp(Fixed from, Fixed to, Fixed amount);
    static constexpr Fixed BilinearLerp(Fixed bl, Fixed br, Fixed tl, Fixed tr, Fixed xLerp, Fixed yLerp);
    static constexpr Fixed SmoothStep(Fixed x);

    static constexpr Fixed Clamp01(Fixed a) { return Clamp(a, CreateRaw(0), CreateRaw(RawOne)); }
    static constexpr Fixed Clamp(Fixed a, Fixed min, Fixed max) { return a < min ? min : a > max ? max : a; }
    static constexpr Fixed Abs(Fixed a) { return a.RawValue < 0 ? CreateRaw(wrapping::Negate(a.RawValue)) : a; }
    static constexpr Fixed Min(Fixed a, Fixed b) { return a < b ? a : b; }
    static constexpr Fixed Max(Fixed a, Fixed b) { return a > b ? a : b; }

    static constexpr int Floor(Fixed a) { return a.IntValue(); }
    static constexpr int Ceil(Fixed a) { return a.IntValue() + (a.Fraction() != 0); }
    static constexpr int RoundToInt(Fixed a) { return a.IntValue() + (a.Fraction() >= RawOne / 2); }  // a half goes up

    static constexpr Fixed WrapAngle(Fixed angle) { return CreateRaw(angle.Fraction()); }
    static constexpr Fixed CompareAngles(Fixed from, Fixed to);            // the shortest turn, -1/2 to 1/2
    static constexpr Fixed LerpAngle(Fixed from, Fixed to, Fixed amount);  // amount is not clamped

    static Fixed Sin(Fixed angle);
    static Fixed Cos(Fixed angle);
    static Fixed Atan2(Fixed x, Fixed y);  // x is the cosine part, y the sine part; 0 up to a full turn
    static Fixed Asin(Fixed x);            // beyond -1 to 1: ArithmeticError
    static Fixed Acos(Fixed x);
    static Fixed Atan(Fixed x);

private:
    constexpr std::int32_t Fraction() const { return RawValue & (RawOne - 1); }
};

constexpr Fixed operator+(Fixed a, Fixed b);
constexpr Fixed operator-(Fixed a, Fixed b);
constexpr Fixed operator-(Fixed a);
constexpr Fixed operator*(Fixed a, Fixed b);  // toward minus infinity
constexpr Fixed operator/(Fixed a, Fixed b);  // toward zero; by zero: ArithmeticError
constexpr Fixed operator%(Fixed a, Fixed b);  // the sign of a; by zero: ArithmeticError
constexpr Fixed operator<<(Fixed a, int count);
constexpr Fixed operator>>(Fixed a, int count);

std::ostream& operator<<(std::ostream& out, Fixed number);

#include "engine/fixed/fixed_arithmetic.h"
