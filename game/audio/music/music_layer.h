#pragma once

#include <array>
#include <deque>
#include <string>

#include "engine/sound/audio_source.h"
#include "game/audio/music/music_data.h"
#include "game/core/services/asset_resource.h"

class MusicLayerData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MusicLayerData>& type);

    std::string MusicLayerID;
    engine::AudioMixerGroup LayerMixerGroup;
    double CrossFadeTime = 0.01f;  // seconds that the old clip goes on under the new
    float SpatialBlend = 0;
    MusicData::MusicType MusicType = MusicData::MusicType::Loop;
};

// One voice of the music. Its two decks take turns: the next clip is scheduled on the idle one.
class MusicLayer : public engine::Component {
public:
    enum class State { InActive, Playing, SyncStaged, Stopping };

    struct MusicClipQueueEntry {
        engine::Ref<MusicData> Data;  // none: a stop
        double StageTime = 0;
        bool Loop = false;
    };

    static void Describe(engine::TypeBuilder<MusicLayer>& type);

    engine::Routine Setup();  // leaves it silent and empty; without Data when its settings can't be had
    void AddToSceneMusicLayers();

    MusicLayerData* Data() const { return m_data.Get(); }
    State CurrentState() const { return m_state; }
    bool IsPlaying() const { return m_state == State::Playing || m_state == State::SyncStaged; }
    int QueueLength() const { return static_cast<int>(m_clipQueue.size()); }
    bool HasEverQueued() const { return m_hasEverQueued; }
    double LastQueuedTime() const { return m_lastQueuedTime; }
    const std::string& LastQueuedClipID() const { return m_lastQueuedClipID; }

    // Times are the audio clock's.
    void AddClipToQueue(MusicData& data, double t0);  // waits behind a start or a stop that hasn't come yet
    void Stage(const MusicClipQueueEntry& entry);
    void Stop(double t0);
    void ResetLayer(double scheduleTime);  // its clip begins again
    void ClearQueue() { m_clipQueue.clear(); }

    void OnUpdate() override;

private:
    engine::AudioSource& PlayingDeck() const { return *m_decks[m_playingDeckIdx]; }
    engine::AudioSource& IdleDeck() const { return *m_decks[1 - m_playingDeckIdx]; }
    void SetUpDecks();
    void MarkCurrentInactiveSoon();

    QM::AssetResource m_musicLayerData;

    engine::Ref<MusicLayerData> m_data;
    State m_state = State::InActive;
    std::array<engine::Ref<engine::AudioSource>, 2> m_decks;
    int m_playingDeckIdx = 0;
    bool m_hasEverQueued = false;
    std::string m_lastQueuedClipID;
    double m_lastQueuedTime = 0;
    MusicClipQueueEntry m_nextEntry;
    engine::Ref<MusicData> m_currentMusicData;
    std::deque<MusicClipQueueEntry> m_clipQueue;
};
