/*
 * Records memory use at named points of the game and shows the first visit beside the latest.
 * MemoryFlow keeps two lists of markers that Follow updates; Toggle hands both to the report,
 * which makes one row for each point found in both. Each row then colours itself by the
 * difference.
 */
#include "game/devtools/overlays/memory_report.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/objects/scene.h"
#include "game/core/text/text_format.h"

namespace {

// Overwrites the point's value or appends a new point, so a name occurs once and the list keeps
// the order of first visits.
void Keep(QM::MemoryLimitMarkers& markers, const std::string& point, float megabytes) {
    auto& list = markers.memoryMarkers;
    const auto found = std::ranges::find(list, point, &QM::MemoryLimitMarkers::MemoryMarker::Marker);
    (found == list.end() ? list.emplace_back(point) : *found).Memory = megabytes;
}

}  // namespace

void MemoryFlow::Follow(const std::string& point, float megabytes) {
    // A point's first value stays open until the player leaves it. Menu 100, Menu 120, Match 300,
    // Menu 150 gives Menu a first value of 120 and a latest of 150.
    if (point != m_point) m_left.insert(std::exchange(m_point, point));
    if (!m_left.contains(point)) Keep(*m_first, point, megabytes);
    Keep(*m_now, point, megabytes);
}

void MemoryReportUIController::Describe(engine::TypeBuilder<MemoryReportUIController>& type) {
    type.Class<SceneSingleton>("MemoryReportUIController");
    ENGINE_FIELDS(m_TitleText, m_templateForMemoryMarker, m_markerParents);
}

void MemoryReportUIController::Toggle(const MemoryFlow& flow) {
    // An instance that exists but is hidden falls through to ShowReport and is used again.
    if (IsInstanceCreated() && Instance()->sceneObject().IsActive()) return Instance()->Hide();
    if (!IsInstanceCreated()) {
        const auto* const original = engine::Resources::Load<engine::SceneObject>("Prefabs/MemoryReport");
        if (!original) return;
        engine::Scenes::Persist(engine::Instantiate(*original));
    }
    Instance()->ShowReport(flow.First(), flow.Now());
}

void MemoryReportUIController::ShowReport(const QM::MemoryLimitMarkers& before, const QM::MemoryLimitMarkers& now) {
    // The rows of the last showing have to go, or each point would be listed again.
    for (const auto& row : m_markerParents->sceneObject().Children()) engine::Destroy(row.Get());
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
    // Up to 1 MB either way counts as unchanged: from 200, 201 is okay, 202 is bad and 198 is
    // good.
    const bool isOkay = std::abs(before - after) <= c_marginOfError;
    const engine::Color color = isOkay ? s_okayColor : after > before ? s_badColor : s_goodColor;
    m_markerText->SetColor(color);
    m_comparisonText->SetColor(color);
}
