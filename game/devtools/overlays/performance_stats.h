#pragma once

#include "engine/canvas/text_label.h"
#include "engine/objects/scene_object.h"
#include "game/devtools/overlays/counters.h"
#include "game/devtools/overlays/memory_report.h"

// What the frames of the last second cost, and how much memory is in use. The debug value
// "m_PerformanceManagerShowStats" shows it.
class PerformanceStats : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PerformanceStats>& type);

    static void BeginMeasuring();       // before the window opens
    static const MemoryFlow& Memory();  // of this run

    void OnCreated() override;
    void OnUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_panel;
    engine::Ref<engine::TextLabel> m_costs;
    QM::OnceASecond m_write;
};
