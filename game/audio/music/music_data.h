#pragma once

#include <string>
#include <vector>

#include "engine/sound/audio_clip.h"
#include "game/audio/music/music_ids.h"

// One piece of music: its tempo, its bar, and one or more recordings.
class MusicData : public engine::Asset {
public:
    enum class MusicClipSequenceType { Sequence, Random };
    enum class MusicType { Loop, Transition, OneShot };
    enum class LoadingState { Unloaded, Loading, Loaded, Failed };
    friend const engine::EnumTable& EnumTableOf(MusicClipSequenceType);
    friend const engine::EnumTable& EnumTableOf(MusicType);

    static void Describe(engine::TypeBuilder<MusicData>& type);

    const std::string& MusicID() const { return m_musicID; }
    MusicType ClipType() const { return m_musicType; }
    int BeatsPerBar() const { return m_beatsPerBar; }
    float BeatsLeadIn() const { return m_beatsLeadIn; }  // of a transition: until the change that it leads into
    float BPM() const { return m_bpm; }
    const std::vector<engine::Ref<engine::AudioClip>>& Clips() const { return m_musicClips; }
    bool CanBeStaged() const { return !m_musicClips.empty() && m_bpm > 0 && m_beatsPerBar > 0; }

    engine::AudioClip* MusicClip();  // the next one to play
    void LoadAudioData();
    void UnloadAudioData();
    LoadingState CurrentLoadingState();  // a clip that has failed counts as loaded

    bool IsInactive = true;  // it sounds on no layer

private:
    std::string m_musicID;
    std::vector<engine::Ref<engine::AudioClip>> m_musicClips;
    MusicClipSequenceType m_musicClipSequenceType = MusicClipSequenceType::Sequence;
    MusicType m_musicType = MusicType::Loop;
    int m_beatsPerBar = 4;
    float m_beatsLeadIn = 0;
    float m_bpm = 120;

    int m_currentClipIndex = -1;
    LoadingState m_currentLoadingState = LoadingState::Unloaded;
};

struct MusicSequenceEntry {
    static void Describe(engine::TypeBuilder<MusicSequenceEntry>& type);

    engine::Ref<MusicData> Data;
    MusicLayerID LayerID;
    int BeatsFromStart = 0;  // the first entry with music is the start
    bool Loop = true;        // as that first one: follow what waits on the layer, not the grid
    bool Stop = false;       // without music: stops the layer
    MusicID TransitionID;
};

// Starts and stops on several layers, at fixed beats from each other.
class MusicSequence : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MusicSequence>& type);

    const std::string& SequenceID() const { return m_musicSequenceID; }
    const std::vector<MusicSequenceEntry>& Entries() const { return m_musicSequenceEntries; }

private:
    std::string m_musicSequenceID;
    std::vector<MusicSequenceEntry> m_musicSequenceEntries;
};
