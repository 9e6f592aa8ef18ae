/*
 * Adds the overlay classes to the type registry and connects them at start-up. Start hands the
 * on-screen debug initializer to the core services, begins the frame measuring and sends text
 * dropped on the performance overlay to the alerts.
 */
#include "game/devtools/overlays/overlays.h"

#include <algorithm>

#include "engine/objects/scene.h"
#include "engine/types/type_info.h"
#include "game/core/services/core.h"
#include "game/devtools/overlays/alerts.h"
#include "game/devtools/overlays/counters.h"
#include "game/devtools/overlays/fps.h"
#include "game/devtools/overlays/memory_report.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/devtools/overlays/performance_stats.h"
#include "game/platform/memory_monitor.h"
#include "game/platform/performance/performance_overlay.h"
#include "game/ui/skin/root.h"

namespace {

// In one line; without an interface there is nobody to read it.
void ShowAlert(std::string text) {
    if (!engine::Scenes::FindFirst<UIRoot>()) return;
    // When the text holds nothing but newlines, the search gives npos, and npos + 1 wraps to 0, so
    // everything is erased. "a\nb\n\n" first loses its tail and then reads "a b".
    text.erase(text.find_last_not_of('\n') + 1);
    std::ranges::replace(text, '\n', ' ');
    if (const auto alerts = QM::OnScreenDebugAlerts::Instance()) alerts->DisplayAlert(text);
}

}  // namespace

void Overlays::Register() {
    using namespace QM;
    engine::TypeRegistry::Add<OnScreenDebug, OnScreenDebugAlerts, OnScreenDebugFPS, OnScreenDebugDrawCalls,
                              OnScreenDebugActiveNetworkType, FPS>();
    engine::TypeRegistry::Add<PerformanceStats, MemoryMonitor, MemoryReportUIController, MemoryMarkerUIController>();
}

void Overlays::Start() {
    QM::Core::Services().initOnScreenDebug = QM::OnScreenDebug::Init;
    PerformanceStats::BeginMeasuring();
    PerformanceOverlay::TextDropped().Add(ShowAlert);
}
