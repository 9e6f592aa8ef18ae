/*
 * Measures the frame rate in a component that makes itself on the first question and persists
 * across scenes. The static getters go through Provider, while OnUpdate fills in the values that
 * they return.
 */
#include "game/devtools/overlays/fps.h"

#include <numeric>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/core/services/persist_across_scenes_manager.h"

namespace QM {

const IFPSProvider* FPS::Provider() {
    auto& provider = engine::ProcessState<engine::Ref<FPS>>();
    if (!provider) {
        // A new component has had no update, so the first answer is 0.
        provider = engine::SceneObject::New("FPS").AddComponent<FPS>();
        PersistAcrossScenesManager::PersistAcrossScenes(provider->sceneObject());
    }
    return provider.Get();
}

float FPS::CurrentFps() {
    const IFPSProvider* const provider = Provider();
    return provider ? provider->CurrentFPS() : 0;
}

float FPS::AverageFps() {
    const IFPSProvider* const provider = Provider();
    return provider ? provider->AverageFPS() : 0;
}

void FPS::OnUpdate() {
    const float seconds = engine::Clock::UnscaledDeltaTime();
    // Keeps the division below from a frame without length.
    if (seconds <= 0) return;
    m_currentFPS = 1 / seconds;
    m_avgFPSSamples[m_avgSampleIndex] = m_currentFPS;
    m_avgSampleIndex = (m_avgSampleIndex + 1) % m_numAverageSamples;
    // Divides by ten from the start: after a single frame at 60 this gives 6.
    m_avgFPS = std::accumulate(m_avgFPSSamples.begin(), m_avgFPSSamples.end(), 0.0f) / m_numAverageSamples;
}

}  // namespace QM
