#include "engine/fixed/random.h"

#include <algorithm>
#include <cmath>

namespace QM {

void Random::Seed(std::uint32_t uSeed) {
    m_uCurrent = uSeed == 0 ? 1 : uSeed;
    m_uNumbersDrawn = 0;
}

std::uint32_t Random::Next() {
    constexpr std::uint64_t kMultiplier = 279470273, kModulus = 4294967291;
    m_uCurrent = static_cast<std::uint32_t>(m_uCurrent * kMultiplier % kModulus);
    ++m_uNumbersDrawn;
    return m_uCurrent;
}

int Random::Range(int iMin, int iMax) {
    const std::int64_t drawn = Next();
    const std::int64_t width = wrapping::Subtract(iMax, iMin);
    if (width == 0) return iMin;
    const std::int64_t number = width <= 256 ? drawn >> 16 : drawn;  // a narrow range uses the high bits
    return wrapping::Add(iMin, static_cast<std::int32_t>(number % width));
}

Fixed Random::Range01() {
    return Fixed::CreateRaw(static_cast<std::int32_t>(Next() % Fixed::RawOne));
}

Fixed Random::Range(Fixed min, Fixed max) {
    return Fixed::Lerp(min, max, Range01());
}

float Random::Range(float fMin, float fMax) {
    const auto amount = static_cast<float>(static_cast<double>(Next()) / 4294967295.0);
    return fMin + (fMax - fMin) * std::clamp(amount, 0.0f, 1.0f);
}

FloatVec2 Random::InsideUnitCircle() {
    const float angle = Range(0.0f, 1.0f) * 6.2831855f;
    const float u = Range(0.0f, 1.0f);
    const float v = Range(0.0f, 1.0f);
    const float radius = u + v > 1 ? 2 - (u + v) : u + v;  // folded, so that the points lie evenly
    return {radius * std::cos(angle), radius * std::sin(angle)};
}

}  // namespace QM
