#include "game/audio/emitters/simultaneous_audio.h"

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"

void SimultaneousAudioObject::Describe(engine::TypeBuilder<SimultaneousAudioObject>& type) {
    type.Class<engine::Component>("SimultaneousAudioObject");
    type.Field("m_simultaneousAudioObjID", &SimultaneousAudioObject::m_simultaneousAudioObjID);
    type.Field("m_delay", &SimultaneousAudioObject::m_delay);
    type.Field("m_audioIds", &SimultaneousAudioObject::m_audioIds);
    type.Operation("Play", &SimultaneousAudioObject::Play);
    type.Operation("Reset", &SimultaneousAudioObject::Reset);
}

void SimultaneousAudioObject::Reset() {
    m_playing = false;
    m_delayTimer = 0;
}

void SimultaneousAudioObject::OnUpdate() {
    if (!m_playing || (m_delayTimer += engine::Clock::DeltaTime()) < m_delay) return;
    for (const AudioID& id : m_audioIds) AudioController::Play(id, transform());
    Reset();
}

void IncrementallyDelayedSimultaneousAudioObject::Describe(
    engine::TypeBuilder<IncrementallyDelayedSimultaneousAudioObject>& type) {
    using Self = IncrementallyDelayedSimultaneousAudioObject;
    type.Record("IncrementallyDelayedSimultaneousAudioObject");
    type.Field("SimultaneousAudioObject", &Self::SimultaneousAudioObject);
    type.Field("DelayBefore", &Self::DelayBefore);
}

void SimultaneousAudioManager::Describe(engine::TypeBuilder<SimultaneousAudioManager>& type) {
    type.Class<engine::Component>("SimultaneousAudioManager");
    type.Field("m_data", &SimultaneousAudioManager::m_data);
    type.Field("m_objID", &SimultaneousAudioManager::m_objID);
    type.Operation("Play", &SimultaneousAudioManager::Play);
}

void SimultaneousAudioManager::OnCreated() {
    float delay = 0;
    for (const auto& item : m_data) {
        delay += item.DelayBefore;
        if (item.SimultaneousAudioObject) item.SimultaneousAudioObject->SetDelay(delay);
    }
}

void SimultaneousAudioManager::Play() {
    for (const auto& item : m_data) {
        if (item.SimultaneousAudioObject) item.SimultaneousAudioObject->Play();
    }
}
