#include "engine/fixed/fixed.h"

#include <array>
#include <charconv>
#include <ostream>

std::string Fixed::ToString() const {
    std::array<char, 32> text;
    const auto end = std::to_chars(text.data(), text.data() + text.size(), FloatValue(), std::chars_format::fixed);
    return {text.data(), end.ptr};
}

std::ostream& operator<<(std::ostream& out, Fixed number) {
    return out << number.ToString();
}

// Turned into the first eighth of a circle, where the table holds the angle, and back. In 64 bits, because the sum of
// two large numbers would wrap and point outside the table.
Fixed Fixed::Atan2(Fixed x, Fixed y) {
    if (y == Zero) return x < Zero ? Pi_BRads : Zero;
    std::int64_t cosine = x.RawValue, sine = y.RawValue;
    int eighths = 0;
    if (sine < 0) {
        cosine = -cosine;
        sine = -sine;
        eighths = 4;
    }
    if (cosine <= 0) {
        const std::int64_t turned = -cosine;
        cosine = sine;
        sine = turned;
        eighths += 2;
    }
    std::int64_t ratio = 0;
    if (sine < cosine) {
        ratio = sine * RawOne / cosine;
    } else {
        ratio = (sine - cosine) * RawOne / (sine + cosine);
        eighths += 1;
    }
    return CreateRaw(eighths * (RawOne / 8) + FixedTrig::DoAtanLookup(static_cast<std::int32_t>(ratio)));
}

Fixed Fixed::Asin(Fixed x) {
    if (x > One || x < -One) throw ArithmeticError("Bad Asin Input:" + Abs(x).ToString());
    return CompareAngles(Zero, Atan2(Sqrt(One - x * x), x));
}

Fixed Fixed::Acos(Fixed x) {
    return HalfPi_BRads - Asin(x);
}

Fixed Fixed::Atan(Fixed x) {
    return CompareAngles(Zero, Atan2(One, x));
}
