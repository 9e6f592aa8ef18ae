/*
 * Keeps the root object alive across scenes, begins on black and reports changes of focus.
 * OnUpdate stamps the device's time while the server's time is valid, and
 * DispatchApplicationFocusEvent measures the absence from the last stamp. Each change sends two
 * messages, the plain one first and then the one with the seconds.
 */
#include "game/appflow/root/core.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/online/requests/server_time.h"
#include "game/ui/overlays/screen_fade.h"
#include "services/analytics.h"

namespace {

// Kept with the process and not in a Core, so the static getter needs no instance. It is 0 until
// focus is first gained.
struct LastFocus {
    float engineTime = 0;
};

}  // namespace

void Core::Describe(engine::TypeBuilder<Core>& type) {
    type.Class<engine::Component>("Core");
    ENGINE_FIELDS(m_ObjectsToTurnOffAtStart);
}

float Core::EngineTimeOfLastAppFocus() {
    return engine::ProcessState<LastFocus>().engineTime;
}

void Core::OnCreated() {
    QM::PersistAcrossScenesManager::PersistAcrossScenes(sceneObject(), true);
    for (const engine::Ref<engine::SceneObject>& object : m_ObjectsToTurnOffAtStart) object->SetActive(false);
    ScreenFade::Instance()->ForceToFadedOut(ScreenFade::Style::FadeToBlack);

    services::Json build;
    build["buildType"] = "store";
    services::Analytics::CustomEvent("buildType", std::move(build));
}

void Core::OnUpdate() {
    if (ServerTime::IsServerTimeValid()) m_latestDate = engine::Clock::UtcNow();
}

void Core::DispatchApplicationFocusEvent(bool focusStatus) {
    // Set before the dispatch, so that listeners already read the new time.
    if (focusStatus) engine::ProcessState<LastFocus>().engineTime = engine::Clock::SinceStartUnscaled();
    QM::Messaging::Dispatch(Messages::OnApplicationFocusChanged, focusStatus);

    float secondsAway = 0;
    if (focusStatus && m_latestDate) {
        ServerTime::Refresh();
        // If the device's clock was put back an hour while away, the difference is -3600 and
        // counts as 0. Losing focus also sends 0.
        secondsAway = std::max(std::chrono::duration<float>(engine::Clock::UtcNow() - *m_latestDate).count(), 0.0f);
    }
    QM::Messaging::Dispatch(Messages::OnApplicationFocusChangedWithTime, focusStatus, secondsAway);
}
