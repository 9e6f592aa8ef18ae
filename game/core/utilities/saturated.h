#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <limits>

// Sums of numbers that came from outside: they stop at the ends of their range.
namespace QM {

template <std::signed_integral T>
constexpr T SaturatedSum(T a, T b) {
    T sum = 0;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template <std::signed_integral T>
constexpr T SaturatedDifference(T a, T b) {
    T difference = 0;
    if (!__builtin_sub_overflow(a, b, &difference)) return difference;
    return b > 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

}  // namespace QM
