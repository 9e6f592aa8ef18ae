/*
 * Compares results with expected integers exactly, whether a case is given as a plain number or as
 * a Fixed value.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <vector>

#include "engine/fixed/fixed_vector.h"

// A result that every client must get to the bit.
struct Golden {
    const char* what;
    // Both sides are 64 bits wide, so signed and unsigned 32-bit values keep their sign and size.
    std::int64_t result;
    std::int64_t expected;

    Golden(const char* what, std::int64_t result, std::int64_t expected)
        : what(what), result(result), expected(expected) {}
    Golden(const char* what, Fixed result, std::int32_t expectedRaw) : Golden(what, result.RawValue, expectedRaw) {}
};

inline void ExpectGolden(const std::vector<Golden>& cases) {
    for (const Golden& row : cases) EXPECT_EQ(row.result, row.expected) << row.what;
}

constexpr Fixed Raw(std::int32_t raw) {
    return Fixed::CreateRaw(raw);
}
