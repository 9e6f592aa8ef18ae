/*
 * Runs one sound from Place and Begin to Recycle. Step, called once a frame, follows the parent,
 * passes the volume on to the sources and recycles the object when nothing plays any more or a
 * final fade-out is over. Two channels let one sound fade into another on the same object, while
 * the fades, the pause and the parent are shared by both. Recycle resets that shared state, so
 * Begin can leave it alone.
 */
#include "game/audio/playback/audio_object.h"

#include <algorithm>
#include <utility>

#include "engine/objects/scene_object.h"
#include "engine/sound/audio_clock.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/playback/sound_random.h"

namespace {

// Added to the parent of a sound: ends the sound with it, even if a pool hands the parent out again in the same frame.
class AudioParent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AudioParent>& type) { type.Class<engine::Component>("AudioParent"); }

    void OnDisabled() override {
        for (const auto& object : AudioObjectPool::InUse()) {
            // Walks a copy of the list, since Stop may take the object out of the pool's own.
            if (object->Parent() != &transform()) continue;
            object->Detach();
            // A single sound that is already fading is left to run out. A loop would go on
            // silently for ever if its fade was not meant to stop it, so it is stopped in either
            // case.
            if (!object->IsFadingOut() || object->IsLooping()) object->Stop();
        }
    }
};

}  // namespace

float AudioObject::Fade::Level() const {
    // Also keeps a fade of no length away from the division by zero below.
    if (IsOver()) return to;
    return engine::Lerp(from, to, static_cast<float>((engine::AudioClock::Now() - begin) / (end - begin)));
}

bool AudioObject::Fade::IsOver() const {
    return engine::AudioClock::Now() >= end;
}

// Starts from the level reached so far, so turning a fade round makes no jump: 0.5 s into a fade
// of 2 s from 1 to 0, the next one starts at 0.75.
void AudioObject::Fade::Go(float target, float seconds) {
    const double now = engine::AudioClock::Now();
    *this = {Level(), target, now, now + (seconds > 0 ? seconds : 0)};
}

void AudioObject::Describe(engine::TypeBuilder<AudioObject>& type) {
    type.Class<engine::Component>("AudioObject");
    ENGINE_FIELDS(m_maxPoolSize, m_fullVolumeDistance);
}

void AudioObject::OnCreated() {
    for (Channel* channel : {&m_primary, &m_secondary}) {
        channel->source = sceneObject().AddComponent<engine::AudioSource>();
        channel->source->fullVolumeDistance = m_fullVolumeDistance;
    }
}

void AudioObject::Place(std::optional<engine::Vec3> position, engine::Transform* parent) {
    constexpr float c_lowestHeard = -100;  // canvases lie far below every arena, and have no place there
    const bool hasPlace = position && position->y > c_lowestHeard;
    m_primary.source->spatialBlend = m_secondary.source->spatialBlend = hasPlace ? 1 : 0;
    // Must be set before SetPosition, which works out the offset from it.
    m_sound.parent = parent;
    if (position) SetPosition(*position);
    if (parent && !parent->GetComponent<AudioParent>()) parent->sceneObject().AddComponent<AudioParent>();
}

void AudioObject::SetPosition(engine::Vec3 worldPosition) {
    transform().SetPosition(worldPosition);
    // With an unturned, unscaled parent at x = 10 and a sound at x = 12 the offset is 2, and when
    // the parent moves to 20, Step puts the sound at 22.
    if (m_sound.parent) m_sound.offset = m_sound.parent->InverseTransformPoint(worldPosition);
}

void AudioObject::Detach() {
    m_sound.parent = nullptr;
}

// Leaves the fades, the pause and the parent as they are, because PlayNow uses it to put a second
// sound under the same ones.
void AudioObject::Begin(const AudioController::Definition& sound, float volume, float delay, float startTime) {
    const AudioItem& item = *sound.item;
    m_sound.id = item.id;
    m_sound.category = sound.category->name;
    m_sound.controller = sound.controller;
    m_sound.startedAt = engine::AudioClock::Now();
    m_sound.ownFadeOut = item.fadeOut;
    m_sound.loops = item.loop;
    m_primary.itemVolume = item.volume;
    m_primary.factor = volume;

    engine::AudioSource& source = *m_primary.source;
    // Needs at least one clip, which holds for each item that FindToPlay can answer.
    source.SetClip(item.clips[SoundRandom().Range(0, static_cast<int>(item.clips.size()))].clip);
    source.loop = item.loop;
    source.pitch = 1;
    source.group = sound.category->group;
    if (delay > 0) {
        source.PlayScheduled(m_sound.startedAt + delay, startTime);
    } else {
        source.Play(startTime);
    }
    // Without this the source would keep the volume of its last sound until the next step.
    TellSources();
}

void AudioObject::SwitchAudioSources() {
    // Whole channels change places, so each source keeps its item volume and factor.
    std::swap(m_primary, m_secondary);
}

void AudioObject::PlayNow(std::string_view audioID, float volume) {
    if (const auto sound = AudioController::FindToPlay(audioID)) Begin(*sound, volume, 0, 0);
}

float AudioObject::ClipLength() const {
    const engine::AudioClip* const clip = m_primary.source->Clip();
    return clip ? static_cast<float>(clip->Length()) : 0;
}

float AudioObject::EndWithThisRound() {
    engine::AudioSource& source = *m_primary.source;
    // Read once, so that the scheduled end and the answer agree.
    const double left = source.TimeLeft();
    if (source.loop) source.SetScheduledEnd(engine::AudioClock::Now() + left);
    return static_cast<float>(left);
}

void AudioObject::Stop(float fadeOutLength) {
    const float seconds = fadeOutLength < 0 ? m_sound.ownFadeOut : fadeOutLength;
    // A paused sound can't be heard fading, so it ends at once.
    if (seconds > 0 && IsPlaying() && !IsPaused()) return FadeOut(seconds, true);
    Recycle();
}

void AudioObject::FadeIn(float seconds) {
    // With no fade under way, the level would be 1 and there would be nothing to fade in. Setting
    // the target to 0 makes Go start from silence.
    if (m_sound.fade.IsOver() && !IsFadingOut()) m_sound.fade.to = 0;
    m_sound.fade.Go(1, seconds);
    m_sound.stopAfterFadeOut = false;
    TellSources();
}

void AudioObject::FadeOut(float seconds, bool stopAfterFadeOut) {
    m_sound.fade.Go(0, seconds);
    m_sound.stopAfterFadeOut = stopAfterFadeOut;
}

void AudioObject::Pause(float fadeOutLength) {
    // A second pause does nothing, so it can't start the fade again.
    if (std::exchange(m_sound.paused, true)) return;
    m_sound.pauseFade.Go(0, fadeOutLength);
    TellSources();
}

void AudioObject::Unpause(float fadeInLength) {
    if (!std::exchange(m_sound.paused, false)) return;
    m_sound.pauseFade.Go(1, fadeInLength);
    TellSources();
}

void AudioObject::Step() {
    if (!IsPlaying() || (m_sound.stopAfterFadeOut && m_sound.fade.IsOver())) return Recycle();
    // The object is no child of its parent, so it is moved here each frame.
    if (m_sound.parent) transform().SetPosition(m_sound.parent->TransformPoint(m_sound.offset));
    TellSources();
}

void AudioObject::TellSources() {
    const float level = AudioController::IsSoundOn() ? m_sound.fade.Level() * m_sound.pauseFade.Level() : 0;
    for (const Channel* channel : {&m_primary, &m_secondary}) {
        // An item volume of 0.8, a factor of 0.5 and a level of 0.5 give 0.2.
        channel->source->volume = channel->itemVolume * channel->factor * level;
        // The source is held only once the pause has faded out, but let go at once when it is
        // lifted.
        channel->source->SetPaused(m_sound.paused && m_sound.pauseFade.IsOver());
    }
}

void AudioObject::Recycle() {
    for (const Channel* channel : {&m_primary, &m_secondary}) {
        if (channel->source) channel->source->Stop();
    }
    m_sound = {};
    ++m_usageCount;
    // Comes last, so that the pool gets back an object that is already reset.
    AudioObjectPool::Return(*this);
}
