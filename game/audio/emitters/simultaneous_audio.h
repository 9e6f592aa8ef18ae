#pragma once

#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "game/audio/playback/audio_id.h"

// Several sounds at once on its object, a delay after Play.
class SimultaneousAudioObject : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SimultaneousAudioObject>& type);

    void SetDelay(float seconds) { m_delay = seconds; }
    void Play() { m_playing = true; }
    void Reset();

    void OnUpdate() override;

private:
    std::string m_simultaneousAudioObjID;  // a label for people
    float m_delay = 0;
    std::vector<AudioID> m_audioIds;

    bool m_playing = false;
    float m_delayTimer = 0;
};

struct IncrementallyDelayedSimultaneousAudioObject {
    static void Describe(engine::TypeBuilder<IncrementallyDelayedSimultaneousAudioObject>& type);

    engine::Ref<::SimultaneousAudioObject> SimultaneousAudioObject;
    float DelayBefore = 0;  // seconds after the one before it
};

// Plays such groups one after the other, once it has started.
class SimultaneousAudioManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SimultaneousAudioManager>& type);
    void Play();

    void OnCreated() override;
    void OnStarted() override { Play(); }

private:
    std::vector<IncrementallyDelayedSimultaneousAudioObject> m_data;
    std::string m_objID;  // a label for people
};
