/*
 * Collects frame costs in a meter shared by the whole process and shows them as text.
 * BeginMeasuring joins that meter before the drawing and OnCreated joins it after. When its timer
 * is due, OnUpdate takes the frames, passes the reserved memory and the current state's name to
 * the shared memory flow, and then fills the label if the panel is active.
 */
#include "game/devtools/overlays/performance_stats.h"

#include <vector>

#include "engine/base/process_state.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/core/settings/debug_values.h"
#include "game/core/text/text_format.h"
#include "game/devtools/overlays/fps.h"
#include "game/devtools/overlays/frame_meter.h"
#include "game/platform/memory_monitor.h"

namespace {

FrameMeter& Meter() {
    return engine::ProcessState<FrameMeter>();
}
MemoryFlow& Flow() {
    return engine::ProcessState<MemoryFlow>();
}

std::string CostsOf(const std::vector<FrameCost>& frames) {
    const auto average = [&](double FrameCost::*part) {
        // The divisor is at least 1, so a second without frames doesn't divide by zero.
        return SumOf(frames, part) / static_cast<double>(std::max<std::size_t>(frames.size(), 1));
    };
    double worst = 0;
    for (const FrameCost& frame : frames) worst = std::max(worst, frame.Whole());
    // The rate is passed last but printed first: the numbers in braces pick arguments by position,
    // so one inserted in the middle shifts the others.
    return QM::Format(
        "{5:F0} a second\nSimulation {0:F1}\nLogic {1:F1}\nCanvas {2:F1}\nDrawing {3:F1}\nWorst {4:F1} ms",
        average(&FrameCost::simulation), average(&FrameCost::logic), average(&FrameCost::canvas),
        average(&FrameCost::drawing), worst, QM::FPS::AverageFps());
}

}  // namespace

void PerformanceStats::Describe(engine::TypeBuilder<PerformanceStats>& type) {
    type.Class<engine::Component>("PerformanceStats");
    ENGINE_FIELDS(m_panel, m_costs);
}

void PerformanceStats::BeginMeasuring() {
    Meter().JoinBeforeDrawing();
}

const MemoryFlow& PerformanceStats::Memory() {
    return Flow();
}

void PerformanceStats::OnCreated() {
    Meter().JoinAfterDrawing();
    MemoryMonitor::Instance()->StartMonitoring();
}

void PerformanceStats::OnUpdate() {
    m_panel->SetActive(DebugValues::Get().PerformanceManagerShowStats);
    if (!m_write.IsDue()) return;
    const std::vector<FrameCost> frames = Meter().Take();
    if (!MemoryMonitor::IsInstanceValid()) return;
    const QM::MemoryWatch& memory = MemoryMonitor::Instance()->Memory();
    // Stands before the panel check, so the flow goes on while the panel is hidden.
    Flow().Follow(std::string(engine::EnumName(CorvaneFSM::Instance()->CurrentState())), memory.TotalReserved());
    if (!m_panel->IsActive()) return;
    m_costs->SetText(CostsOf(frames) +
                     QM::Format("\n{0:F0} MB, most {1:F0}", memory.TotalReserved(), memory.Peak()));
}
