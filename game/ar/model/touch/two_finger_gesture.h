#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/device/input.h"

// How two fingers moved since the frame before. All is 0 while there are not exactly two.
class TwoFingerGesture {
public:
    void Read(const std::vector<engine::Touch>& touches);  // once a frame

    engine::Vec2 middle;  // pixels; zero while neither moves
    float pinch = 0;      // pixels that they went apart
    float distance = 0;   // between them
    float turn = 0;       // degrees times pi / 2

private:
    std::optional<std::array<engine::Vec2, 2>> m_before;
};
