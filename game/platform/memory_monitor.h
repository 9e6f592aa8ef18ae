#pragma once

#include "game/core/services/memory_monitor.h"

// The game's memory monitor, with the limit of the graphics level in force. Only a developer's tool makes one: until
// then a mark goes unheard.
class MemoryMonitor : public QM::MemoryMonitor_QM<MemoryMonitor> {
public:
    static void Describe(engine::TypeBuilder<MemoryMonitor>& type) {
        type.Class<QM::MemoryMonitor_QM<MemoryMonitor>>("MemoryMonitor");
    }

    static void Mark() {
        if (IsInstanceValid()) Instance()->AutoLogNextPoint(false);
    }
    static void MarkAfter(float seconds) {
        if (IsInstanceValid()) Instance()->AutoLogNextPointDelayed(false, seconds);
    }

    float WarningLimit() const { return m_ramUsageWarningLimit; }  // megabytes

    void StartMonitoring() override;
    void OnLateUpdate() override;

private:
    void TakeLimit();  // once there is a level
};
