/*
 * Starts groups of sounds after a delay, and lets a manager stagger several groups. The manager
 * works out the delays once, at creation, and later starts all groups in the same call. Each group
 * then counts its own time in OnUpdate and goes idle once it has sounded.
 */
#include "game/audio/emitters/simultaneous_audio.h"

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"

void SimultaneousAudioObject::Describe(engine::TypeBuilder<SimultaneousAudioObject>& type) {
    type.Class<engine::Component>("SimultaneousAudioObject");
    ENGINE_FIELDS(m_simultaneousAudioObjID, m_delay, m_audioIds);
    type.Operation("Play", &SimultaneousAudioObject::Play);
    type.Operation("Reset", &SimultaneousAudioObject::Reset);
}

void SimultaneousAudioObject::Reset() {
    m_playing = false;
    m_delayTimer = 0;
}

void SimultaneousAudioObject::OnUpdate() {
    // The timer stands still while idle, because the first test ends the condition. Another Play
    // during the wait doesn't restart the count; only Reset does.
    if (!m_playing || (m_delayTimer += engine::Clock::DeltaTime()) < m_delay) return;
    for (const AudioID& id : m_audioIds) AudioController::Play(id, transform());
    Reset();
}

void IncrementallyDelayedSimultaneousAudioObject::Describe(
    engine::TypeBuilder<IncrementallyDelayedSimultaneousAudioObject>& type) {
    type.Record("IncrementallyDelayedSimultaneousAudioObject");
    ENGINE_FIELDS(SimultaneousAudioObject, DelayBefore);
}

void SimultaneousAudioManager::Describe(engine::TypeBuilder<SimultaneousAudioManager>& type) {
    type.Class<engine::Component>("SimultaneousAudioManager");
    ENGINE_FIELDS(m_data, m_objID);
    type.Operation("Play", &SimultaneousAudioManager::Play);
}

void SimultaneousAudioManager::OnCreated() {
    float delay = 0;
    for (const auto& item : m_data) {
        // Gaps add up: 1, 2 and 0.5 give delays of 1, 3 and 3.5. An entry without an object still
        // adds its gap for those behind it.
        delay += item.DelayBefore;
        if (item.SimultaneousAudioObject) item.SimultaneousAudioObject->SetDelay(delay);
    }
}

void SimultaneousAudioManager::Play() {
    for (const auto& item : m_data) {
        if (item.SimultaneousAudioObject) item.SimultaneousAudioObject->Play();
    }
}
