/*
 * Reads a curve by mixing the two stored samples around the asked progress, and fills those
 * samples from a float function rounded to raw units.
 */
#include "engine/fixed/fixed_animation_curve.h"

#include <cmath>

Fixed FixedAnimationCurve::EvaluateFixed(Fixed progress) const {
    progress = Fixed::Clamp01(progress);
    // The end returns early: place would be 31, and sample + 1 would pass the last entry. Progress
    // 0.5 gives place 15.5, halfway between samples 15 and 16.
    if (progress == Fixed::One) return InterpolationPointValues.back();
    const Fixed place = progress * (InterpolationCount - 1);
    const auto sample = static_cast<std::size_t>(place.IntValue());
    return Fixed::Lerp(InterpolationPointValues[sample], InterpolationPointValues[sample + 1], place % 1);
}

FixedAnimationCurve FixedAnimationCurve::Sample(const std::function<float(float progress)>& floatingPointCurve) {
    FixedAnimationCurve curve;
    for (int i = 0; i < InterpolationCount; ++i) {
        const double value = floatingPointCurve(static_cast<float>(i) / (InterpolationCount - 1));
        // CreateFromDouble truncates, so without this rounding a value just under 1.0 would become
        // raw 4095.
        const double nearest = std::round(value * Fixed::RawOne) / Fixed::RawOne;
        curve.InterpolationPointValues[static_cast<std::size_t>(i)] = Fixed::CreateFromDouble(nearest);
    }
    return curve;
}
