#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/sound/audio_clip.h"
#include "engine/sound/audio_mixer.h"

namespace engine {

struct VoiceOrder;

// The ears: spatial sounds are heard from the one that was enabled last.
class AudioListener : public Component {
public:
    static void Describe(TypeBuilder<AudioListener>& type);
    static AudioListener* Current();

    void MakeCurrent();
    void OnEnabled() override { MakeCurrent(); }
};

// Plays a clip, from and to any sample of the audio clock. It falls silent when it is disabled.
class AudioSource : public Component {
public:
    static void Describe(TypeBuilder<AudioSource>& type);

    AudioClip* Clip() const { return m_clip.Get(); }
    void SetClip(Ref<AudioClip> clip);  // stops it

    // Each forgets an earlier end. A clip that isn't loaded starts once it is; a time in the past is now.
    void Play(double secondsIntoClip = 0);
    void PlayScheduled(double start, double secondsIntoClip = 0);
    void SetScheduledStart(double start);  // unless it has begun
    void SetScheduledEnd(double end);      // before the start: nothing is played
    void Stop();
    void SetPaused(bool paused);

    bool IsPlaying() const;   // from its scheduling to its end, paused or not, heard or not
    double TimeLeft() const;  // seconds until the clip is through (a loop: once more)

    void OnDisabled() override { Stop(); }

    bool loop = false;
    float volume = 1;
    float pitch = 1;
    float spatialBlend = 0;        // 0: everywhere alike; 1: from where it is
    float fullVolumeDistance = 1;  // from there on, twice as far is half as loud
    AudioMixerGroup group;

private:
    friend class AudioFrames;

    struct Playing {
        double start = 0;
        double end = std::numeric_limits<double>::infinity();
        double position = 0;    // seconds into the clip,
        double positionAt = 0;  // at this time
        double speed = 1;
        bool keepsTime = false;
        bool paused = false;
        bool awaitsClip = false;
        std::uint64_t voice = 0;  // 0: the mixer hasn't heard of it
        Vec2 gains;
    };

    bool Step();       // once or twice a frame; false when it no longer plays
    void BeginAnew();  // for a mixer that has heard nothing yet
    double PositionNow() const;
    double SpeedNow() const;
    void CatchUp();
    Vec2 Gains() const;
    VoiceOrder Order() const;

    Ref<AudioClip> m_clip;
    std::optional<Playing> m_playing;
};

}  // namespace engine
