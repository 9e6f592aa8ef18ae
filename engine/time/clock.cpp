#include "engine/time/clock.h"

#include <cmath>
#include <ctime>
#include <optional>
#include <string>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/process_state.h"

namespace engine {
namespace {

using std::chrono::system_clock;

struct Times {
    std::int64_t frame = 0;
    double delta = 0;  // real time, and the next one too
    double smoothDelta = 0;
    float frameScale = 1;  // the scale when this frame began
    double real = 0;
    double game = 0;
    double gameAtSceneLoad = 0;
    float scale = 1;
    float fixedStep = 0.02f;
    int targetFrameRate = 0;
    system_clock::time_point utcNow = system_clock::now();
    std::optional<std::chrono::minutes> localOffset;  // the machine's own until it is set
};

Times& Now() {
    return ProcessState<Times>();
}

}  // namespace

float Clock::DeltaTime() {
    return static_cast<float>(Now().delta * Now().frameScale);
}
float Clock::UnscaledDeltaTime() {
    return static_cast<float>(Now().delta);
}
float Clock::SmoothDeltaTime() {
    return static_cast<float>(Now().smoothDelta * Now().frameScale);
}
std::int64_t Clock::FrameCount() {
    return Now().frame;
}
float Clock::SinceStart() {
    return static_cast<float>(Now().game);
}
double Clock::SinceStartUnscaled() {
    return Now().real;
}
double Clock::SinceStartPrecise() {
    return Now().game;
}
float Clock::SinceSceneLoad() {
    return static_cast<float>(Now().game - Now().gameAtSceneLoad);
}

float Clock::TimeScale() {
    return Now().scale;
}
void Clock::SetTimeScale(float scale) {
    if (!(scale >= 0)) throw Error("a time scale can't be " + std::to_string(scale));
    Now().scale = scale;
}
float Clock::FixedStep() {
    return Now().fixedStep;
}
void Clock::SetFixedStep(float seconds) {
    Now().fixedStep = seconds;
}
int Clock::TargetFrameRate() {
    return Now().targetFrameRate;
}
void Clock::SetTargetFrameRate(int rate) {
    Now().targetFrameRate = rate;
}

system_clock::time_point Clock::UtcNow() {
    return Now().utcNow;
}
void Clock::SetUtcNow(system_clock::time_point now) {
    Now().utcNow = now;
}
std::chrono::minutes Clock::LocalOffset() {
    if (Now().localOffset) return *Now().localOffset;
    const std::time_t utc = system_clock::to_time_t(UtcNow());
    std::tm local{};
    localtime_r(&utc, &local);
    return std::chrono::duration_cast<std::chrono::minutes>(std::chrono::seconds(local.tm_gmtoff));
}
void Clock::SetLocalOffset(std::chrono::minutes offset) {
    Now().localOffset = offset;
}

Clock::Standstill::Standstill() : m_delta(std::exchange(Now().delta, 0)) {}
Clock::Standstill::~Standstill() {
    Now().delta = m_delta;
}

void Clock::Advance(double realSeconds) {
    constexpr double c_shareOfNewFrame = 0.2;
    Times& now = Now();
    ++now.frame;
    now.delta = realSeconds;
    now.smoothDelta = now.frame == 1 ? realSeconds : std::lerp(now.smoothDelta, realSeconds, c_shareOfNewFrame);
    now.frameScale = now.scale;
    now.real += realSeconds;
    now.game += realSeconds * now.frameScale;
    now.utcNow += std::chrono::round<system_clock::duration>(std::chrono::duration<double>(realSeconds));
}

void Clock::MarkSceneLoaded() {
    Now().gameAtSceneLoad = Now().game;
}

}  // namespace engine
