#pragma once

#include "game/core/utilities/presentation_random.h"

namespace engine {
template <class T>
class TypeBuilder;
}

namespace QM {

// Ranges that designers set and presentation draws a value from.
struct IntRange {
    int RangeStart = 0;
    int RangeEnd = 0;

    int GetRandomValue() const { return PresentationRandom().Range(RangeStart, RangeEnd); }  // without RangeEnd
    operator int() const { return GetRandomValue(); }

    static void Describe(engine::TypeBuilder<IntRange>& type);
};

struct MinMaxRange {
    float rangeStart = 0;
    float rangeEnd = 0;

    float GetRandomValue() const { return PresentationRandom().Range(rangeStart, rangeEnd); }

    static void Describe(engine::TypeBuilder<MinMaxRange>& type);
};

}  // namespace QM
