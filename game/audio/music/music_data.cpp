/*
 * Picks which recording of a piece of music sounds next and follows the loading of its clips.
 * Loading is polled: LoadAudioData starts the clips and marks the music Loading, and a later call
 * of CurrentLoadingState turns that into Loaded.
 */
#include "game/audio/music/music_data.h"

#include <algorithm>

#include "game/audio/playback/sound_random.h"

const engine::EnumTable& EnumTableOf(MusicData::MusicClipSequenceType) {
    // The numbers repeat the enum's values by hand, so reordering the enum means changing them
    // too.
    static constexpr engine::EnumMember members[] = {{"Sequence", 0}, {"Random", 1}};
    static constexpr engine::EnumTable table{"MusicClipSequenceType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(MusicData::MusicType) {
    static constexpr engine::EnumMember members[] = {{"Loop", 0}, {"Transition", 1}, {"OneShot", 2}};
    static constexpr engine::EnumTable table{"MusicType", members};
    return table;
}

void MusicData::Describe(engine::TypeBuilder<MusicData>& type) {
    type.Class<engine::Asset>("MusicData");
    ENGINE_FIELDS(m_musicID, m_musicClips, m_musicClipSequenceType, m_musicType, m_beatsPerBar, m_beatsLeadIn, m_bpm);
}

// Moves on with each call, so ask once for each start. In Sequence the index begins at -1: three
// clips give 0, 1, 2, then 0 again. An empty list answers null before the modulo could divide by
// zero.
engine::AudioClip* MusicData::MusicClip() {
    const int count = static_cast<int>(m_musicClips.size());
    if (count == 0) return nullptr;
    const bool atRandom = m_musicClipSequenceType == MusicClipSequenceType::Random;
    m_currentClipIndex = atRandom ? SoundRandom().Range(0, count) : (m_currentClipIndex + 1) % count;
    return m_musicClips[m_currentClipIndex].Get();
}

void MusicData::LoadAudioData() {
    // Loading again also rewinds a sequence to its first clip.
    m_currentClipIndex = -1;
    for (const auto& clip : m_musicClips) {
        if (clip) clip->LoadAudioData();
    }
    m_currentLoadingState = LoadingState::Loading;
}

void MusicData::UnloadAudioData() {
    for (const auto& clip : m_musicClips) {
        if (clip) clip->UnloadAudioData();
    }
    m_currentLoadingState = LoadingState::Unloaded;
}

MusicData::LoadingState MusicData::CurrentLoadingState() {
    const auto loads = [](const auto& clip) { return clip && clip->State() == engine::AudioClip::LoadState::Loading; };
    // Music without clips passes too, as none_of holds for an empty list, so a wait on it ends at
    // once.
    if (m_currentLoadingState == LoadingState::Loading && std::ranges::none_of(m_musicClips, loads)) {
        m_currentLoadingState = LoadingState::Loaded;
    }
    return m_currentLoadingState;
}

void MusicSequenceEntry::Describe(engine::TypeBuilder<MusicSequenceEntry>& type) {
    type.Record("MusicSequenceEntry");
    ENGINE_FIELDS(Data, LayerID, BeatsFromStart, Loop, Stop, TransitionID);
}

void MusicSequence::Describe(engine::TypeBuilder<MusicSequence>& type) {
    type.Class<engine::Asset>("MusicSequence");
    ENGINE_FIELDS(m_musicSequenceID, m_musicSequenceEntries);
}
