#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/audio_mixer.h"
#include "game/core/services/singleton.h"

// Owns the game's mixers, and moves them from snapshot to snapshot together.
class AudioMixerManager : public QM::Singleton<AudioMixerManager> {
public:
    static constexpr std::string_view c_defaultSnapshot = "Default";
    static constexpr float c_defaultTimeToReach = 1;

    static void Describe(engine::TypeBuilder<AudioMixerManager>& type);

    const std::string& CurrentSnapshot() const { return m_currentSnapshot; }
    static std::string_view DefaultSnapshot() { return c_defaultSnapshot; }

    // False when it is the current one already, or no mixer has it.
    bool TransitionToSnapshot(std::string_view snapshot, float timeToReach = c_defaultTimeToReach);
    engine::AudioMixer* GetAudioMixer(std::string_view mixerName) const;

    void OnCreated() override { OnAwake(this); }

private:
    std::vector<engine::Ref<engine::AudioMixer>> m_mixers;
    std::string m_currentSnapshot{c_defaultSnapshot};
};
