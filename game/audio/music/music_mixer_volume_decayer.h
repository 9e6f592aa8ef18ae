#pragma once

#include <string>

#include "engine/objects/component.h"
#include "engine/sound/audio_mixer.h"
#include "game/audio/music/music_ids.h"

// Makes one layer follow the heat of the fight: events raise its volume, quiet lets it sink until the layer stops.
class MusicMixerVolumeDecayer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MusicMixerVolumeDecayer>& type);

    // Stages that loop unless it plays. The new level is heard once the decay goes on.
    void AddToVolumeFactor(float volumeFactor, std::string_view musicClipID);
    void StartAfresh();  // for a new match: silent, and the next event stages the loop

    void OnCreated() override;
    void OnUpdate() override;

private:
    void WriteLevel();

    std::string m_musicAudioMixerName = "Music";
    float m_maxVolumeFactor = 100;
    float m_volumeDecayRate = 1;   // each second
    float m_volumeDecayDelay = 1;  // seconds after the last event
    std::string m_volumeMixerParameter;
    MusicLayerID m_musicLayerID;
    float m_barSync = 0.5f;

    float m_volumeFactor = 0;
    float m_decayDelayTimer = 0;
    engine::Ref<engine::AudioMixer> m_mixer;
    bool m_musicPlaying = false;
};
