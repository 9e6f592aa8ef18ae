/*
 * Two timeline tracks that turn clips into sounds, keeping what changes during a run in the step's
 * state and not in the track. One remembers which clip indices it has played, so that each sounds
 * once. The other walks through its clips in order on one pooled sound object, whose primary and
 * secondary sources let two neighbours overlap. For both, OnRunStarted has to reset that state
 * before a new run plays.
 */
#include "game/audio/emitters/sound_tracks.h"

#include <set>

#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_reference.h"

namespace {

using PlayedSoundClips = std::set<std::size_t>;

// What one player keeps for a SoundTimelineTrack.
struct SoundTimelineMixerBehaviour {
    // Get can give null, so it is asked and checked anew at each use.
    PooledAudioObject sound;
    // The newest clip begun or stepped over; -1 before the first.
    int currentInputIndex = -1;

    void Begin(const SoundTimelineBehaviour& clip, engine::Transform& parent) {
        AudioObject* const object = sound.Get();
        // If the object is still playing, its sources are switched: the outgoing clip goes on as
        // the secondary one while the new clip starts as the primary. Otherwise there is nothing
        // to blend with, and a new object is taken.
        if (object && object->IsPlaying()) {
            object->SwitchAudioSources();
            object->PlayNow(clip.m_audioID, clip.m_volumeModifier);
        } else {
            sound = AudioController::Play(clip.m_audioID, parent, clip.m_volumeModifier);
        }
    }
};

}  // namespace

void SoundTimelineBehaviour::Describe(engine::TypeBuilder<SoundTimelineBehaviour>& type) {
    type.Record("SoundTimelineBehaviour");
    ENGINE_FIELDS(m_audioID, m_volumeModifier);
}

void SoundObjectBehaviour::Describe(engine::TypeBuilder<SoundObjectBehaviour>& type) {
    type.Record<SoundTimelineBehaviour>("SoundObjectBehaviour");
    ENGINE_FIELDS(m_attachToTransform);
}

void SoundObjectClip::Describe(engine::TypeBuilder<SoundObjectClip>& type) {
    type.Record<engine::TimelineClip>("SoundObjectClip");
    // The stored name is a C++ keyword and can't be the member's name, so this field is registered
    // by hand.
    type.Field("template", &SoundObjectClip::behaviour);
    ENGINE_FIELDS(audioObjectParent);
}

void SoundObjectTrack::Describe(engine::TypeBuilder<SoundObjectTrack>& type) {
    type.Class<engine::TimelineTrack>("SoundObjectTrack");
    type.Field("clips", &SoundObjectTrack::m_clips);
}

void SoundObjectTrack::OnRunStarted(const engine::TimelineStep& step) const {
    // Without this, a second run would find every index already in the set and stay silent.
    step.State<PlayedSoundClips>().clear();
}

void SoundObjectTrack::Play(const engine::TimelineStep& step) const {
    for (std::size_t i = 0; i < m_clips.size(); ++i) {
        const SoundObjectClip& clip = m_clips[i];
        // A long frame may step over a short clip; a run that begins behind one doesn't play it.
        const bool reached = clip.Contains(step.ShownTime()) || (step.from >= 0 && step.Passes(clip.start));
        // The index goes into the set only once its clip is reached. On later frames inside the
        // same clip the insertion fails, and the sound isn't played again.
        if (!reached || !step.State<PlayedSoundClips>().insert(i).second) continue;

        const SoundObjectBehaviour& sound = clip.behaviour;
        // An empty name and a reference that gives null end alike: the sound plays without a
        // position.
        engine::Transform* const place =
            clip.audioObjectParent.empty() ? nullptr : step.player.Reference<engine::Transform>(clip.audioObjectParent);
        if (place) {
            // Without m_attachToTransform the sound starts at the place but gets no parent to
            // follow.
            AudioController::Play(sound.m_audioID, place->Position(), sound.m_attachToTransform ? place : nullptr,
                                  sound.m_volumeModifier);
        } else {
            AudioController::Play(sound.m_audioID, sound.m_volumeModifier);
        }
    }
}

void SoundTimelineClip::Describe(engine::TypeBuilder<SoundTimelineClip>& type) {
    type.Record<engine::TimelineClip>("SoundTimelineClip");
    type.Field("template", &SoundTimelineClip::behaviour);
}

void SoundTimelineTrack::Describe(engine::TypeBuilder<SoundTimelineTrack>& type) {
    type.Class<engine::TimelineTrack>("SoundTimelineTrack");
    type.Field("clips", &SoundTimelineTrack::m_clips);
}

void SoundTimelineTrack::OnRunStarted(const engine::TimelineStep& step) const {
    // Only the index goes back. The sound object is kept, and as long as the index is -1 Play
    // leaves its volumes alone; the first clip of the next run may take it over if it is still
    // playing.
    step.State<SoundTimelineMixerBehaviour>().currentInputIndex = -1;
}

void SoundTimelineTrack::Play(const engine::TimelineStep& step) const {
    auto* const parent = step.Bound<engine::Transform>();
    if (!parent) return;
    auto& mixer = step.State<SoundTimelineMixerBehaviour>();
    int& current = mixer.currentInputIndex;
    // At most one clip is passed in each call, so clips are taken strictly in order and a second
    // one that is due waits for the next step.
    if (current + 1 < std::ssize(m_clips)) {
        if (step.Weight(m_clips, current + 1) > 0) {
            mixer.Begin(m_clips[++current].behaviour, *parent);
        } else if (m_clips[current + 1].End() <= step.ShownTime()) {
            ++current;  // a long frame stepped over it: the clips behind it must not wait for it
        }
    }

    AudioObject* const sound = mixer.sound.Get();
    if (!sound || current < 0) return;
    const auto volumeOf = [&](int index) {
        // A weight of 0.25 and a modifier of 0.8 give 0.2. The first clip has none before it, so
        // index -1 gives 0.
        return index < 0 ? 0 : step.Weight(m_clips, index) * m_clips[index].behaviour.m_volumeModifier;
    };
    if (sound->IsPrimaryPlaying()) sound->SetVolume(volumeOf(current));
    // Begin moved the clip before the current one to the secondary source, so its fading weight
    // belongs there.
    if (sound->IsSecondaryPlaying()) sound->SetSecondaryVolume(volumeOf(current - 1));
}
