/*
 * Overlay labels for the frame rate, the draw calls and the network type. Each component samples
 * in its own OnUpdate and asks its own OnceASecond whether the label is to be written. The frame
 * rate counters also enter themselves in a list for the whole process, through which the static
 * Toggle reaches them.
 */
#include "game/devtools/overlays/counters.h"

#include <algorithm>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/content/palette.h"
#include "engine/time/clock.h"
#include "engine/window/draw_calls.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text_format.h"
#include "game/devtools/overlays/fps.h"
#include "game/platform/device_info.h"

namespace QM {

bool OnceASecond::IsDue() {
    m_updateIntervalTimer -= engine::Clock::UnscaledDeltaTime();
    // The timer starts at 0, so the first call is due at once. With frames of 0.25 s it then goes
    // 0.75, 0.5, 0.25, 0 and is due again on the fourth.
    if (m_updateIntervalTimer > 0) return false;
    m_updateIntervalTimer = c_updateIntervalDuration;
    return true;
}

// --- Frame rate

namespace {

struct FrameRateCounters {
    std::vector<OnScreenDebugFPS*> instances;
};
std::vector<OnScreenDebugFPS*>& Instances() {
    return engine::ProcessState<FrameRateCounters>().instances;
}

}  // namespace

void OnScreenDebugFPS::Describe(engine::TypeBuilder<OnScreenDebugFPS>& type) {
    type.Class<CachedComponent>("QM.OnScreenDebugFPS");
    ENGINE_FIELDS(m_fpsCounterRoot, m_fpsPanel, m_fpsCount, m_fpsExtents);
}

void OnScreenDebugFPS::OnCreated() {
    EnableFps(Settings::Instance().OnScreenDebugFPS());
    Instances().push_back(this);
}

void OnScreenDebugFPS::OnDestroyed() {
    // Without this, Toggle would go on to use a destroyed counter.
    std::erase(Instances(), this);
}

void OnScreenDebugFPS::Toggle() {
    // Each counter flips its own state, so two that differ go on differing.
    for (OnScreenDebugFPS* const counter : Instances()) counter->EnableFps(!counter->m_fpsCounterRoot->IsActive());
}

void OnScreenDebugFPS::EnableFps(bool enable) {
    m_fpsCounterRoot->SetActive(enable);
}

void OnScreenDebugFPS::OnUpdate() {
    // Hidden frames are not sampled and don't run the timer down.
    if (!m_fpsCounterRoot->IsActive()) return;
    const float rate = FPS::CurrentFps();
    if (rate <= 0) return;  // no frame was measured yet
    // The first rate serves as both fewest and most. Write doesn't reset them, and it reads both
    // without a check, so they must be set before it is called.
    m_minFpsSeenDuringInterval = std::min(m_minFpsSeenDuringInterval.value_or(rate), rate);
    m_maxFpsSeenDuringInterval = std::max(m_maxFpsSeenDuringInterval.value_or(rate), rate);
    if (m_write.IsDue()) Write(rate);
}

void OnScreenDebugFPS::Write(float rate) {
    // The limits belong to the worse colour: 15 is Ember, 30 is Gold, 31 is Leaf.
    const char* const name = rate <= c_errorThreshold ? "Ember" : rate <= c_warningThreshold ? "Gold" : "Leaf";
    engine::Color color = engine::Palette::Get(name);
    m_fpsCount->SetText(Format("{0:F0}", rate));
    m_fpsCount->SetColor(color);
    m_fpsExtents->SetText(Format("{0:F0} / {1:F0}", *m_minFpsSeenDuringInterval, *m_maxFpsSeenDuringInterval));
    constexpr float c_panelAlpha = 0.125f;
    color.a = c_panelAlpha;
    m_fpsPanel->SetColor(color);
}

// --- The others

void OnScreenDebugDrawCalls::Describe(engine::TypeBuilder<OnScreenDebugDrawCalls>& type) {
    type.Class<CachedComponent>("QM.OnScreenDebugDrawCalls");
    ENGINE_FIELDS(m_drawCount);
}

void OnScreenDebugDrawCalls::OnUpdate() {
    if (!m_write.IsDue()) return;
    const int calls = engine::DrawCalls::OfLastFrame();
    // A count of zero or less is shown as unknown.
    m_drawCount->SetText(calls > 0 ? std::to_string(calls) : "?");
}

void OnScreenDebugActiveNetworkType::Describe(engine::TypeBuilder<OnScreenDebugActiveNetworkType>& type) {
    type.Class<CachedComponent>("QM.OnScreenDebugActiveNetworkType");
    ENGINE_FIELDS(m_activeNetworkType);
}

void OnScreenDebugActiveNetworkType::OnUpdate() {
    if (m_write.IsDue()) m_activeNetworkType->SetText(DeviceInfo_QM::Instance().GetActiveNetworkTypeString());
}

}  // namespace QM
