#pragma once

#include <vector>

#include "engine/types/field_kind.h"

namespace engine {

// One point of a curve, with the slopes at which the curve arrives and leaves.
struct CurveKey {
    float time = 0;
    float value = 0;
    float inTangent = 0;
    float outTangent = 0;
    bool operator==(const CurveKey&) const = default;
};

// A number that changes with time (or with anything else that runs from a start to an end). Before the first and after
// the last key it stays at their values; without keys it is 0.
class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<CurveKey> keys);  // in any order

    static Curve Constant(float value);
    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);

    float Evaluate(float time) const;
    const std::vector<CurveKey>& Keys() const { return m_keys; }
    bool IsEmpty() const { return m_keys.empty(); }

private:
    std::vector<CurveKey> m_keys;  // by time
};

// In content: a number (constant), "linear" or "easeInOut" (from 0 to 1), or a list of keys, each [time, value] with
// straight lines between them or [time, value, inTangent, outTangent].
template <>
struct FieldKind<Curve> : PlainField<Curve> {
    static void Load(const ContentNode& node, Curve& value, Loading& loading);
};

}  // namespace engine
