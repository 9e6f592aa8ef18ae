/*
 * Lets an animation's events start and stop sounds. AnimAudio plays a single sound at a transform,
 * while AnimAudioArray looks an entry up by name in its arrays and plays it on the parent of those
 * that have it. An array remembers just the sound it played last, and stopping acts on that one.
 */
#include "game/audio/emitters/anim_audio.h"

#include <algorithm>

#include "game/audio/playback/audio_object.h"

void AnimAudio::Describe(engine::TypeBuilder<AnimAudio>& type) {
    type.Class<engine::Component>("AnimAudio");
    ENGINE_FIELDS(m_transform, m_audioClipID, m_attachToTransform);
    type.Operation("PlayAnimAudio", &AnimAudio::PlayAnimAudio);
}

void AnimAudio::PlayAnimAudio(const std::string& overrideAudioID) {
    // The position is taken at the moment of the event; the transform itself is passed along only
    // if the sound is to be attached.
    engine::Transform& place = m_transform ? *m_transform : transform();
    AudioController::Play(overrideAudioID.empty() ? m_audioClipID : overrideAudioID, place.Position(),
                          m_attachToTransform ? &place : nullptr);
}

void AnimAudioArray::TransformArrayEntry::Describe(engine::TypeBuilder<TransformArrayEntry>& type) {
    type.Record("AnimAudioArray.TransformArrayEntry");
    ENGINE_FIELDS(EntryID, AudioID, VolumeModifier, StopAudioObjectOnPlay, FadeOutPrev);
}

void AnimAudioArray::TransformArray::Describe(engine::TypeBuilder<TransformArray>& type) {
    type.Record("AnimAudioArray.TransformArray");
    ENGINE_FIELDS(ParentTransform, Entries);
}

// The first of several entries with the same id wins. The pointer leads into Entries and holds
// until that vector changes.
const AnimAudioArray::TransformArrayEntry* AnimAudioArray::TransformArray::Find(const std::string& entryID) const {
    const auto found = std::ranges::find(Entries, entryID, &TransformArrayEntry::EntryID);
    return found == Entries.end() ? nullptr : &*found;
}

// Flag and fade come from the entry passed in, not from the one that started the sound: an entry
// with FadeOutPrev 0.5 ends its predecessor with 0.5, whatever that one's own value is.
void AnimAudioArray::TransformArray::StopLast(const TransformArrayEntry& entry) {
    if (entry.StopAudioObjectOnPlay && last.Get()) last.Get()->Stop(entry.FadeOutPrev);
}

void AnimAudioArray::Describe(engine::TypeBuilder<AnimAudioArray>& type) {
    type.Class<engine::Component>("AnimAudioArray");
    ENGINE_FIELDS(Array);
    type.Operation("PlayAnimAudio", &AnimAudioArray::PlayAnimAudio);
    type.Operation("StopAnimAudio", &AnimAudioArray::StopAnimAudio);
}

// One event can start several sounds, one in each array that has the entry.
void AnimAudioArray::PlayAnimAudio(const std::string& entryID) {
    for (TransformArray& array : Array) {
        const TransformArrayEntry* const entry = array.Find(entryID);
        if (!entry) continue;
        // Must come before last is overwritten, or the previous sound could no longer be reached
        // from here.
        array.StopLast(*entry);
        engine::Transform& parent = array.ParentTransform ? *array.ParentTransform : transform();
        array.last = AudioController::Play(entry->AudioID, parent, entry->VolumeModifier);
    }
}

void AnimAudioArray::StopAnimAudio(const std::string& entryID) {
    for (TransformArray& array : Array) {
        if (const TransformArrayEntry* const entry = array.Find(entryID)) array.StopLast(*entry);
    }
}
