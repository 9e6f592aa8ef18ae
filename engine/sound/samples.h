#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

inline constexpr int c_mixRate = 48000;
inline constexpr double c_longestClip = 300;  // seconds

// Sound in memory: left and right in turn.
struct Samples {
    std::vector<std::int16_t> values;
    int rate = c_mixRate;

    std::size_t Frames() const { return values.size() / 2; }
    double Seconds() const { return static_cast<double>(Frames()) / rate; }

    // In decibels below full scale, over that stretch of seconds; silence is -120.
    double Peak(double from = 0, double to = 1e9) const;
    double Loudness(double from = 0, double to = 1e9) const;  // root mean square
};

std::int16_t ToSample(float value);  // -1 to 1

}  // namespace engine
