#include "game/ui/tweens/tweener_util.h"

#include <algorithm>
#include <cmath>
#include <numbers>

const engine::EnumTable& EnumTableOf(TweenerUtil::TweenType) {
    static constexpr engine::EnumMember members[] = {{"None", 0},       {"Linear", 1}, {"Curve", 2},
                                                     {"SmoothStep", 3}, {"EaseIn", 4}, {"BounceIn", 5}};
    static constexpr engine::EnumTable table{"TweenerUtil.TweenType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(TweenerUtil::TweenType2) {
    static constexpr engine::EnumMember members[] = {
        {"Linear", 1}, {"Curve", 2}, {"SmoothStep", 3}, {"EaseIn", 4}, {"BounceIn", 5}};
    static constexpr engine::EnumTable table{"TweenerUtil.TweenType2", members};
    return table;
}

float TweenerUtil::EvalTweenPreset(float value, TweenType type) {
    const float clamped = std::clamp(value, 0.0f, 1.0f);
    switch (type) {
        case TweenType::Linear:
            return value;
        case TweenType::SmoothStep:
            return clamped * clamped * (3 - 2 * clamped);
        case TweenType::EaseIn:
            return EaseIn(value);
        case TweenType::BounceIn:
            return BounceIn(value);
        default:
            return 0;
    }
}

float TweenerUtil::EaseIn(float input) {
    return std::sin(std::clamp(input, 0.0f, 1.0f) * 0.5f * std::numbers::pi_v<float>);
}

float TweenerUtil::BounceIn(float input) {
    constexpr float arc = 0.65f * std::numbers::pi_v<float>;
    return input >= 1 ? 1 : std::sin(std::max(input, 0.0f) * arc) / std::sin(arc);
}
