#pragma once

#include <cstdint>

#include "engine/fixed/fixed_vector.h"

namespace QM {

// The random numbers of a match: the same seed gives the same numbers on every machine, so every draw counts.
// What is only shown draws from a generator of its own. Draw into locals: arguments are evaluated in no fixed order.
class Random {
public:
    explicit Random(std::uint32_t uSeed) { Seed(uSeed); }
    void Seed(std::uint32_t uSeed);

    std::uint32_t Next();
    int Range(int iMin, int iMax);        // without iMax; draws even when there is nothing to choose
    Fixed Range01();                      // without 1
    Fixed Range(Fixed min, Fixed max);    // without max
    float Range(float fMin, float fMax);  // floats: only for what is shown
    FloatVec2 InsideUnitCircle();         // three draws; only for what is shown

    std::int32_t CalcSyncCheckHash() const { return static_cast<std::int32_t>(m_uCurrent); }
    std::uint32_t NumbersDrawn() const { return m_uNumbersDrawn; }  // since the seed; for the search after a desync

private:
    std::uint32_t m_uCurrent = 1;
    std::uint32_t m_uNumbersDrawn = 0;
};

}  // namespace QM
