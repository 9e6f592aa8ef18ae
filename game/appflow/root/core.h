#pragma once

#include <optional>
#include <vector>

#include "engine/objects/component.h"
#include "game/core/text/date_time_helper.h"

// The root of the application, from its first frame on. It begins on a black screen, and tells everyone when the
// application pauses and resumes.
class Core : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Core>& type);

    static float EngineTimeOfLastAppFocus();  // unscaled seconds

    void DispatchApplicationFocusEvent(bool focusStatus);

    void OnCreated() override;
    void OnUpdate() override;
    void OnApplicationPaused(bool paused) override { DispatchApplicationFocusEvent(!paused); }

private:
    std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToTurnOffAtStart;

    std::optional<QM::DateTime> m_latestDate;  // of the device; none until the server's clock is known
};
