#include "engine/sound/samples.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

std::span<const std::int16_t> Stretch(const Samples& samples, double from, double to) {
    const auto index = [&](double seconds) {
        return 2 * static_cast<std::size_t>(std::llround(std::clamp(seconds, 0.0, samples.Seconds()) * samples.rate));
    };
    return std::span(samples.values).subspan(index(from), index(std::max(from, to)) - index(from));
}

double DecibelsOfSample(double value) {
    return 20 * std::log10(std::max(value / 32768, 1e-6));
}

}  // namespace

double Samples::Peak(double from, double to) const {
    int peak = 0;
    for (const int value : Stretch(*this, from, to)) peak = std::max(peak, std::abs(value));
    return DecibelsOfSample(peak);
}

double Samples::Loudness(double from, double to) const {
    const auto stretch = Stretch(*this, from, to);
    std::int64_t sum = 0;
    for (const std::int64_t value : stretch) sum += value * value;
    return DecibelsOfSample(stretch.empty() ? 0 : std::sqrt(static_cast<double>(sum) / stretch.size()));
}

std::int16_t ToSample(float value) {
    const float scaled = std::clamp(value * 32768, -32768.0f, 32767.0f);
    return static_cast<std::int16_t>(scaled + (scaled < 0 ? -0.5f : 0.5f));
}

}  // namespace engine
