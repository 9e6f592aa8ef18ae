#include "engine/types/fixed_curve_kind.h"

namespace engine {

void FieldKind<FixedAnimationCurve>::Load(const ContentNode& node, FixedAnimationCurve& value, Loading& loading) {
    auto& samples = value.InterpolationPointValues;
    if (!node.IsList() || node.Items().size() != samples.size()) {
        return loading.Fault("a curve of the simulation is a list of " + std::to_string(samples.size()) + " samples");
    }
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const Loading::Place place(loading, i);
        FieldKind<Fixed>::Load(node.Items()[i], samples[i], loading);
    }
}

}  // namespace engine
