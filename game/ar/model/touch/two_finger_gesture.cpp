/*
 * Compares the positions of two fingers with those of the frame before, and derives their middle,
 * distance, pinch and turn.
 */
#include "game/ar/model/touch/two_finger_gesture.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float c_tremble = 0.05f;

float WithoutTremble(float movement) {
    return std::abs(movement) > c_tremble ? movement : 0;
}

float DegreesOf(engine::Vec2 direction) {
    return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}

}  // namespace

void TwoFingerGesture::Read(const std::vector<engine::Touch>& touches) {
    middle = {};
    pinch = distance = turn = 0;
    // Forgetting the old pair keeps the next one from being compared with it, which would show as
    // a jump.
    if (touches.size() != 2) return m_before.reset();
    const std::array<engine::Vec2, 2> now{touches[0].position, touches[1].position};
    const std::array<engine::Vec2, 2> before = m_before.value_or(now);
    m_before = now;
    distance = engine::Length(now[1] - now[0]);
    if (now == before) return;
    middle = (now[0] + now[1]) / 2;
    pinch = WithoutTremble(distance - engine::Length(before[1] - before[0]));
    // From 179 to -179 degrees the difference is -358, which the remainder makes 2.
    const float degrees = std::remainder(DegreesOf(now[1] - now[0]) - DegreesOf(before[1] - before[0]), 360.0f);
    turn = WithoutTremble(degrees * std::numbers::pi_v<float> / 2);
}
