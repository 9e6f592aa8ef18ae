#include "engine/sound/audio_source.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/scene_object.h"
#include "engine/sound/audio_clock.h"
#include "engine/sound/audio_frames.h"

namespace engine {
namespace {

double NumberOr(double value, double otherwise) {
    return std::isfinite(value) ? value : otherwise;
}

}  // namespace

void AudioListener::Describe(TypeBuilder<AudioListener>& type) {
    type.Class<Component>("AudioListener");
}

void AudioListener::MakeCurrent() {
    AudioFrames::Get().listener = this;
}

AudioListener* AudioListener::Current() {
    AudioListener* const listener = AudioFrames::Get().listener.Get();
    return listener && listener->IsActiveAndEnabled() ? listener : nullptr;
}

void AudioSource::Describe(TypeBuilder<AudioSource>& type) {
    type.Class<Component>("AudioSource");
    type.Field("clip", &AudioSource::m_clip);
    ENGINE_FIELDS(loop, volume, pitch, spatialBlend, fullVolumeDistance, group);
}

void AudioSource::SetClip(Ref<AudioClip> clip) {
    Stop();
    m_clip = clip;
}

void AudioSource::Play(double secondsIntoClip) {
    PlayScheduled(AudioClock::Now(), secondsIntoClip);
    if (m_playing) m_playing->keepsTime = false;  // an effect is better late than without its attack
}

void AudioSource::PlayScheduled(double start, double secondsIntoClip) {
    Stop();
    if (!m_clip || !IsActiveAndEnabled()) return;
    m_clip->LoadAudioData();
    const double now = AudioClock::Now();
    m_playing = Playing{.start = std::max(NumberOr(start, now), now),
                        .position = std::clamp(NumberOr(secondsIntoClip, 0), 0.0, m_clip->Length()),
                        .positionAt = now,
                        .speed = SpeedNow(),
                        .keepsTime = true,
                        .awaitsClip = m_clip->State() == AudioClip::LoadState::Loading,
                        .gains = {}};
    AudioFrames::Get().Add(*this);
}

void AudioSource::SetScheduledStart(double start) {
    const double now = AudioClock::Now();
    if (m_playing && m_playing->start >= now) m_playing->start = std::max(NumberOr(start, now), now);
}

void AudioSource::SetScheduledEnd(double end) {
    const double now = AudioClock::Now();
    if (IsPlaying()) m_playing->end = std::max(NumberOr(end, now), now);
}

void AudioSource::Stop() {
    if (!m_playing) return;
    if (m_playing->voice != 0) {
        // One that has run out by the clock is left to run out in the mixer, which may be behind.
        if (IsPlaying() || !m_clip) m_playing->end = std::min(m_playing->end, AudioClock::Now());
        AudioFrames::Get().Order(Order());
    }
    m_playing.reset();
}

void AudioSource::SetPaused(bool paused) {
    if (!m_playing || m_playing->paused == paused) return;
    CatchUp();
    m_playing->paused = paused;
}

bool AudioSource::IsPlaying() const {
    if (!m_playing || !m_clip || m_clip->State() == AudioClip::LoadState::Failed) return false;
    return AudioClock::Now() < m_playing->end && (loop || PositionNow() < m_clip->Length());
}

double AudioSource::TimeLeft() const {
    if (!IsPlaying()) return 0;
    const double inClip = m_clip->Length() - std::fmod(PositionNow(), m_clip->Length());
    return std::max(m_playing->start - AudioClock::Now(), 0.0) + inClip / SpeedNow();
}

double AudioSource::PositionNow() const {
    const Playing& playing = *m_playing;
    if (playing.paused || playing.awaitsClip) return playing.position;
    const double played = AudioClock::Now() - std::max(playing.start, playing.positionAt);
    return playing.position + std::max(played, 0.0) * playing.speed;
}

double AudioSource::SpeedNow() const {
    return std::clamp(NumberOr(pitch * group.Pitch(), 1), 0.01, 8.0);
}

void AudioSource::CatchUp() {
    Playing& playing = *m_playing;
    const double now = AudioClock::Now();
    if (playing.paused && playing.start > playing.positionAt) playing.start += now - playing.positionAt;
    if (playing.awaitsClip) playing.start = std::max(playing.start, now);
    playing.position = PositionNow();
    playing.positionAt = now;
    playing.speed = SpeedNow();
    playing.awaitsClip = m_clip && m_clip->State() == AudioClip::LoadState::Loading;
}

bool AudioSource::Step() {
    if (!m_playing) return false;
    const double offset = m_playing->position;
    CatchUp();
    AudioFrames& frames = AudioFrames::Get();
    if (frames.HasOutput() && m_clip && m_clip->m_samples) {
        m_playing->gains = Gains();
        const bool begins = m_playing->voice == 0;
        if (begins) m_playing->voice = frames.NewVoice();
        VoiceOrder order = Order();
        if (begins) order.samples = m_clip->m_samples;
        order.offset = offset;
        frames.Order(std::move(order));
    }
    if (!IsPlaying()) Stop();
    return m_playing.has_value();
}

void AudioSource::BeginAnew() {
    if (!m_playing || !m_clip) return;
    m_clip->LoadAudioData();  // without an output nothing was rendered
    CatchUp();
    if (loop && m_clip->Length() > 0) m_playing->position = std::fmod(m_playing->position, m_clip->Length());
    m_playing->start = std::max(m_playing->start, m_playing->positionAt);
    m_playing->voice = 0;
}

Vec2 AudioSource::Gains() const {
    const auto gain = static_cast<float>(std::clamp(NumberOr(volume * group.Gain(), 0), 0.0, 16.0));
    const AudioListener* const listener = spatialBlend > 0 ? AudioListener::Current() : nullptr;
    if (!listener) return {gain, gain};

    const Vec3 way = transform().Position() - listener->transform().Position();
    const float distance = Length(way);
    const float fallOff = distance > fullVolumeDistance ? fullVolumeDistance / distance : 1;
    const float pan = Dot(Normalized(way), listener->transform().Right());
    if (!std::isfinite(distance + fallOff + pan)) return {};
    const float blend = std::min(spatialBlend, 1.0f);
    const auto side = [&](float away) { return gain * Lerp(1, fallOff * std::clamp(1 - away, 0.0f, 1.0f), blend); };
    return {side(pan), side(-pan)};
}

VoiceOrder AudioSource::Order() const {
    return {.voice = m_playing->voice,
            .samples = nullptr,
            .start = MixFrameAt(m_playing->start),
            .end = MixFrameAt(m_playing->end),
            .keepsTime = m_playing->keepsTime,
            .loop = loop,
            .paused = m_playing->paused,
            .left = m_playing->gains.x,
            .right = m_playing->gains.y,
            .pitch = m_playing->speed};
}

}  // namespace engine
