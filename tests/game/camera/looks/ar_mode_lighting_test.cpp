/*
 * Checks the conversion of a colour temperature in kelvin into red, green and blue shares at three
 * sample temperatures.
 */
#include "game/camera/looks/ar_mode_lighting.h"

#include <gtest/gtest.h>

namespace {

TEST(ARModeLighting, TheTemperatureOfARoomIsAColour) {
    struct Case {
        float kelvin, red, green, blue;
    };
    // Red is full in all three; blue is gone at 1900, and 6600 is plain white.
    for (const auto& [kelvin, red, green, blue] : {Case{1900, 1, 0.517f, 0}, {5700, 1, 0.945f, 1}, {6600, 1, 1, 1}}) {
        const engine::Color color = ARModeLighting::ColorFromColorTemperature(kelvin);
        EXPECT_NEAR(color.r, red, 0.002f) << kelvin;
        EXPECT_NEAR(color.g, green, 0.003f) << kelvin;
        EXPECT_NEAR(color.b, blue, 0.002f) << kelvin;
    }
}

}  // namespace
