/*
 * Loads an evenly spaced list of fixed-point values and resamples it with straight lines to the
 * constant number of samples that the curve stores.
 */
#include "engine/types/fixed_curve_kind.h"

#include <cstdlib>
#include <vector>

namespace engine {

void FieldKind<FixedAnimationCurve>::Load(const ContentNode& node, FixedAnimationCurve& value, Loading& loading) {
    constexpr int c_samples = FixedAnimationCurve::InterpolationCount;
    if (!node.IsList() || node.Items().size() < 2 || node.Items().size() > c_samples) {
        return loading.Fault("a curve of the simulation is a list of 2 to " + std::to_string(c_samples) + " values");
    }
    std::vector<Fixed> points(node.Items().size());
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Loading::Place place(loading, i);
        FieldKind<Fixed>::Load(node.Items()[i], points[i], loading);
    }
    constexpr int c_steps = c_samples - 1;
    for (int sample = 0; sample < c_samples; ++sample) {
        // The division gives the point before this sample and the remainder towards the next. With
        // 32 samples and 3 points, sample 20 gives 40 / 31: point 1 and 9/31 of the way to point
        // 2.
        const auto [before, beyond] = std::div(sample * (static_cast<int>(points.size()) - 1), c_steps);
        // The last sample lands on the last point with remainder 0, so the point after it must not
        // be read.
        const Fixed rise = beyond == 0 ? Fixed() : (points[before + 1] - points[before]) * beyond / c_steps;
        value.InterpolationPointValues[sample] = points[before] + rise;
    }
}

}  // namespace engine
