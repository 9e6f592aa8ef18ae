/*
 * Takes the warning limit from the current performance configuration, at the start and, while
 * there is none yet, again on each late update.
 */
#include "game/platform/memory_monitor.h"

#include "game/platform/performance/performance_manager.h"

void MemoryMonitor::StartMonitoring() {
    TakeLimit();
    MemoryMonitor_QM::StartMonitoring();
}

void MemoryMonitor::OnLateUpdate() {
    if (!m_ramLimitSet) TakeLimit();
    MemoryMonitor_QM::OnLateUpdate();
}

void MemoryMonitor::TakeLimit() {
    const PerformanceConfig* const config = PerformanceManager::CurrentConfig();
    // The flag stays as it was, so OnLateUpdate tries again.
    if (!config) return;
    m_ramUsageWarningLimit = config->MemoryLimit();
    m_ramLimitSet = true;
}
