#pragma once

#include "engine/types/enum_table.h"

// The ways in which a tween gets from 0 to 1.
class TweenerUtil {
public:
    enum class TweenType { None, Linear, Curve, SmoothStep, EaseIn, BounceIn };
    enum class TweenType2 { Linear = 1, Curve, SmoothStep, EaseIn, BounceIn };

    // 0 for None and Curve. Linear alone passes values beyond 0 to 1 on.
    static float EvalTweenPreset(float value, TweenType type);
    static float EvalTweenPreset(float value, TweenType2 type) {
        return EvalTweenPreset(value, static_cast<TweenType>(type));
    }

    static float EaseIn(float input);    // starts fast, slows into 1
    static float BounceIn(float input);  // overshoots by an eighth and settles on 1

    // Exactly `from` at 0 and `to` at 1. For numbers and vectors.
    template <class T>
    static constexpr T LerpUnclamped(T from, T to, float value) {
        return to * value + from * (1 - value);
    }
};
const engine::EnumTable& EnumTableOf(TweenerUtil::TweenType);
const engine::EnumTable& EnumTableOf(TweenerUtil::TweenType2);
