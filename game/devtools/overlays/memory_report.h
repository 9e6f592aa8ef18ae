#pragma once

#include <memory>
#include <set>
#include <string>

#include "engine/objects/transform.h"
#include "game/core/services/memory_monitor.h"
#include "game/core/services/singleton.h"
#include "game/ui/text/ui_text.h"

// How much memory the parts of the game had in use as the player left them: the first time, and the last.
class MemoryFlow {
public:
    void Follow(const std::string& point, float megabytes);  // from time to time, wherever the player is

    const QM::MemoryLimitMarkers& First() const { return *m_first; }
    const QM::MemoryLimitMarkers& Now() const { return *m_now; }

private:
    using Markers = std::unique_ptr<QM::MemoryLimitMarkers>;
    Markers m_first = std::make_unique<QM::MemoryLimitMarkers>(), m_now = std::make_unique<QM::MemoryLimitMarkers>();
    std::set<std::string> m_left;
    std::string m_point;
};

// How much memory was in use at named points of this run: the first time, and the last.
class MemoryReportUIController : public QM::SceneSingleton<MemoryReportUIController> {
public:
    static void Describe(engine::TypeBuilder<MemoryReportUIController>& type);

    struct MemoryComparisonPoint {
        std::string Marker;
        float MemoryBefore = 0;  // megabytes
        float MemoryAfter = 0;
    };

    static void Toggle(const MemoryFlow& flow);  // made when first asked for

    // A row for each point that both have.
    void ShowReport(const QM::MemoryLimitMarkers& before, const QM::MemoryLimitMarkers& now);
    void Hide() { sceneObject().SetActive(false); }

    void OnCreated() override { OnAwake(this); }

private:
    engine::Ref<UIText> m_TitleText;
    engine::Ref<engine::SceneObject> m_templateForMemoryMarker;
    engine::Ref<engine::Transform> m_markerParents;
};

// A row of it.
class MemoryMarkerUIController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MemoryMarkerUIController>& type);

    void Setup(const MemoryReportUIController::MemoryComparisonPoint& comparisonPoint);

private:
    static constexpr engine::Color s_goodColor{0.5529412f, 0.9098039f, 0.28235295f, 1};
    static constexpr engine::Color s_okayColor{0.9098039f, 0.8352941f, 0.28235295f, 1};
    static constexpr engine::Color s_badColor{0.9098039f, 0.3254902f, 0.28235295f, 1};
    static constexpr float c_marginOfError = 1;
    static constexpr const char* c_comparisonString = "Defualt: {0:0.0}mb | This Run: {1:0.0}mb";

    engine::Ref<UIText> m_markerText, m_comparisonText;
};
