#pragma once

// What lies behind the clock, the sources and the output: for the files of this folder only.

#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "engine/sound/audio_source.h"
#include "engine/sound/sound_device.h"
#include "engine/sound/voice_mixer.h"
#include "engine/sound/wav_file.h"

namespace engine {

// Sound's share of each frame: moves the clock, ends loads, and tells the mixer what the sources want.
class AudioFrames {
public:
    static AudioFrames& Get();  // takes part in the frames from its first use on

    bool HasOutput() const { return m_output != nullptr; }
    void AwaitLoad(AudioClip& clip) { m_loading.push_back(clip); }
    void Add(AudioSource& source);
    void StopSourcesOf(const AudioClip& clip);
    std::uint64_t NewVoice() { return ++m_lastVoice; }
    void Order(VoiceOrder order);

    Ref<AudioListener> listener;

private:
    friend class AudioClock;
    friend class AudioOutput;

    struct Output {
        explicit Output(std::int64_t firstFrame) : mixer(firstFrame) {}

        VoiceMixer mixer;
        std::unique_ptr<WavWriter> file;
        std::unique_ptr<SoundDevice> device;
        std::vector<VoiceOrder> orders;
    };

    void BeginFrame();
    void FollowDevice();
    void SeekDevice();
    void ConnectDevice();  // raises an error when there is none
    void TellMixer();
    void WriteFile();

    std::unique_ptr<Output> m_output;
    std::optional<double> m_nextSearch;  // real time, while a device is wanted and missing
    std::future<bool> m_search;
    double m_clockOffset = 0;  // to the frames' real time
    double m_lastFrameTime = 0;
    std::vector<Ref<AudioClip>> m_loading;
    std::vector<Ref<AudioSource>> m_sources;
    std::uint64_t m_lastVoice = 0;
};

std::int64_t MixFrameAt(double clockTime);

}  // namespace engine
