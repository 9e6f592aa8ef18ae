#pragma once

#include <array>
#include <cassert>
#include <cstdint>

// The tables behind the angle functions of Fixed, in raw values. One different entry and two clients drift apart.
class FixedTrig {
public:
    static const std::array<std::int32_t, 1024> k_sineTable;  // a quarter wave, from 0 to exactly 1.0
    static const std::array<std::int32_t, 513> k_atanTable;   // the angle of the ratios 0 to 1, in turns

    static std::int32_t DoAtanLookup(std::int32_t fixedRaw) {
        assert(fixedRaw >= 0 && fixedRaw <= 4096);
        return k_atanTable[static_cast<std::size_t>(fixedRaw >> 3)];
    }
};
