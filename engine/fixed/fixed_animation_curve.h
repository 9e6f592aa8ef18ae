#pragma once

#include <array>
#include <functional>

#include "engine/fixed/fixed.h"

// A designer's curve as the simulation reads it: equally spaced samples, stored in the content.
class FixedAnimationCurve {
public:
    static constexpr int InterpolationCount = 32;

    std::array<Fixed, InterpolationCount> InterpolationPointValues{};  // from progress 0 to 1

    void Init() { InterpolationPointValues = {}; }

    Fixed EvaluateFixed(Fixed progress) const;  // straight lines between the samples; progress is clamped to 0..1

    // For the tool that writes the content. Never in a match: floats differ between machines.
    static FixedAnimationCurve Sample(const std::function<float(float progress)>& floatingPointCurve);

    bool operator==(const FixedAnimationCurve&) const = default;
};
