#pragma once

#include "engine/fixed/fixed_animation_curve.h"
#include "engine/types/type_info.h"

namespace engine {

// In content: the 32 samples of the curve, as decimals from progress 0 to 1.
template <>
struct FieldKind<FixedAnimationCurve> : PlainField<FixedAnimationCurve> {
    static void Load(const ContentNode& node, FixedAnimationCurve& value, Loading& loading);
};

}  // namespace engine
