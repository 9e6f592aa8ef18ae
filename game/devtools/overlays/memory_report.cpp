#include "game/devtools/overlays/memory_report.h"

#include <cmath>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/core/text/text_format.h"

void MemoryReportUIController::Describe(engine::TypeBuilder<MemoryReportUIController>& type) {
    type.Class<SceneSingleton>("MemoryReportUIController");
    ENGINE_FIELDS(m_TitleText, m_templateForMemoryMarker, m_markerParents);
}

void MemoryReportUIController::ShowReport(const QM::MemoryLimitMarkers& before, const QM::MemoryLimitMarkers& now) {
    for (const auto& marker : before.memoryMarkers) {
        const std::optional<float> memoryNow = now.TryGetValue(marker.Marker);
        if (!memoryNow) continue;
        engine::SceneObject& row = engine::Instantiate(*m_templateForMemoryMarker, &m_markerParents->sceneObject());
        row.GetComponent<MemoryMarkerUIController>()->Setup({marker.Marker, marker.Memory, *memoryNow});
    }
    sceneObject().SetActive(true);
}

void MemoryMarkerUIController::Describe(engine::TypeBuilder<MemoryMarkerUIController>& type) {
    type.Class<Component>("MemoryMarkerUIController");
    ENGINE_FIELDS(m_markerText, m_comparisonText);
}

void MemoryMarkerUIController::Setup(const MemoryReportUIController::MemoryComparisonPoint& comparisonPoint) {
    const auto& [marker, before, after] = comparisonPoint;
    m_markerText->SetText(marker);
    m_comparisonText->SetText(QM::Format(c_comparisonString, before, after));
    const bool isOkay = std::abs(before - after) <= c_marginOfError;
    const engine::Color color = isOkay ? s_okayColor : after > before ? s_badColor : s_goodColor;
    m_markerText->SetColor(color);
    m_comparisonText->SetColor(color);
}
