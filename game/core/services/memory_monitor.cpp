/*
 * Looks up named memory limits and samples the reserved memory, keeping its peak and the time the
 * limit was last noted as reached.
 */
#include "game/core/services/memory_monitor.h"

#include <algorithm>

#include "engine/device/device.h"
#include "engine/time/clock.h"

namespace QM {

void MemoryLimitMarkers::MemoryMarker::Describe(engine::TypeBuilder<MemoryMarker>& type) {
    type.Record("QM.MemoryLimitMarkers.MemoryMarker");
    ENGINE_FIELDS(Marker, Memory);
}

void MemoryLimitMarkers::Describe(engine::TypeBuilder<MemoryLimitMarkers>& type) {
    type.Class<engine::Asset>("QM.MemoryLimitMarkers");
    ENGINE_FIELDS(memoryMarkers);
}

std::optional<float> MemoryLimitMarkers::TryGetValue(std::string_view marker) const {
    const auto found = std::find_if(memoryMarkers.begin(), memoryMarkers.end(),
                                    [&](const MemoryMarker& candidate) { return candidate.Marker == marker; });
    if (found == memoryMarkers.end()) return std::nullopt;
    return found->Memory;
}

void MemoryWatch::Sample(float warningLimit) {
    // Divided as double, then narrowed: 293601280 becomes 280.
    m_totalReserved =
        static_cast<float>(static_cast<double>(engine::Device::Current().ReservedMemory()) / c_megabyteDevisor);
    m_peak = std::max(m_peak, m_totalReserved);
    // The peak is already updated here, so it also counts readings below the limit. A reading
    // equal to the limit goes on.
    if (m_totalReserved < warningLimit) return;

    const auto now = static_cast<float>(engine::Clock::SinceStartUnscaled());
    // Notes at most one passing per period: after one at 12 s, the next counts from 17 s. The
    // initial -5 lets the first through even at time 0.
    if (now < m_lastCleanupTime + c_cleanupTimePeriod) return;
    m_lastCleanupTime = now;
    m_hasShownWarning = true;
}

}  // namespace QM
