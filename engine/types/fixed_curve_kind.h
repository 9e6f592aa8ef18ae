#pragma once

#include "engine/fixed/fixed_animation_curve.h"
#include "engine/types/type_info.h"

namespace engine {

// In content: 2 to 32 values at equal distances from progress 0 to 1, with straight lines between them.
template <>
struct FieldKind<FixedAnimationCurve> : PlainField<FixedAnimationCurve> {
    static void Load(const ContentNode& node, FixedAnimationCurve& value, Loading& loading);
};

}  // namespace engine
