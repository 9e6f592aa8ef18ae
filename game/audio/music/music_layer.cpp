/*
 * Plays one layer of music on two decks that swap roles. A start is scheduled on the idle deck,
 * and the playing one gets its end a cross-fade later. OnUpdate waits until the audio clock
 * reaches the time in m_nextEntry, then swaps the decks and stages what is first in the queue.
 * Setup has to find the settings before anything is staged, since the decks and the cross-fade
 * time depend on them.
 */
#include "game/audio/music/music_layer.h"

#include "engine/sound/audio_clock.h"
#include "game/audio/music/music_controller.h"

void MusicLayerData::Describe(engine::TypeBuilder<MusicLayerData>& type) {
    type.Class<engine::Asset>("MusicLayerData");
    ENGINE_FIELDS(MusicLayerID, LayerMixerGroup, CrossFadeTime, SpatialBlend, MusicType);
}

void MusicLayer::Describe(engine::TypeBuilder<MusicLayer>& type) {
    type.Class<engine::Component>("MusicLayer");
    ENGINE_FIELDS(m_musicLayerData);
}

engine::Routine MusicLayer::Setup() {
    // The layer may be destroyed during the wait below, so this is checked before any member is
    // touched.
    const engine::Ref<MusicLayer> alive = this;
    co_await StartRoutine(m_musicLayerData.LoadASync());
    if (!alive) co_return;
    m_data = dynamic_cast<MusicLayerData*>(m_musicLayerData.Asset());
    if (m_data) SetUpDecks();
    if (m_currentMusicData) m_currentMusicData->IsInactive = true;
    m_currentMusicData = nullptr;
    m_clipQueue.clear();
    m_state = State::InActive;
}

void MusicLayer::SetUpDecks() {
    for (std::size_t i = 0; i < m_decks.size(); ++i) {
        engine::Ref<engine::AudioSource>& deck = m_decks[i];
        // A repeated Setup keeps the decks it has, and just stops them and applies the settings
        // again.
        if (!deck) {
            const std::string name = Name() + "_MusicDeck_" + std::to_string(i);
            deck = engine::SceneObject::New(name, &sceneObject()).AddComponent<engine::AudioSource>();
        }
        deck->Stop();
        deck->spatialBlend = m_data->SpatialBlend;
        deck->group = m_data->LayerMixerGroup;
    }
}

void MusicLayer::AddToSceneMusicLayers() {
    MusicController::Instance()->AddSceneMusicLayer(*this);
}

// While a change is pending the clip goes to the queue, because m_nextEntry and the idle deck hold
// just one change at a time.
void MusicLayer::AddClipToQueue(MusicData& data, double t0) {
    const MusicClipQueueEntry entry{data, t0, data.ClipType() == MusicData::MusicType::Loop};
    if (m_state == State::InActive || m_state == State::Playing) {
        Stage(entry);
        // Only a layer that was silent registers, or a playing one would be listed twice. The
        // state has to be read before it is set below.
        if (m_state == State::InActive) MusicController::Instance()->ActiveMusicLayer(*this);
        m_state = State::SyncStaged;
    } else {
        m_clipQueue.push_back(entry);
    }
    m_hasEverQueued = true;
    m_lastQueuedTime = t0;
    m_lastQueuedClipID = data.MusicID();
}

void MusicLayer::Stage(const MusicClipQueueEntry& entry) {
    m_nextEntry = entry;
    if (!entry.Data) return;  // its bundle went while it waited
    IdleDeck().SetClip(entry.Data->MusicClip());
    IdleDeck().loop = entry.Loop;
    IdleDeck().PlayScheduled(entry.StageTime);
    // With a start at 10 and a cross-fade of 0.01, the old clip ends at 10.01.
    PlayingDeck().SetScheduledEnd(entry.StageTime + m_data->CrossFadeTime);
    entry.Data->IsInactive = false;
}

void MusicLayer::Stop(double t0) {
    if (!IsPlaying()) return;
    const double fade = m_data->CrossFadeTime;
    // The staged clip sits on the idle deck, and the playing deck got its end when the change was
    // staged. So the stop goes to the idle one.
    if (m_state == State::SyncStaged) {
        IdleDeck().SetScheduledEnd(t0 + fade);
    } else {
        PlayingDeck().SetScheduledEnd(t0 + fade);
        IdleDeck().SetScheduledEnd(engine::AudioClock::Now() + fade);
    }
    // Without music and without Loop, this entry leads OnUpdate to InActive at t0, unless clips
    // still wait in the queue.
    m_nextEntry = {nullptr, t0, false};
    m_state = State::Stopping;
}

void MusicLayer::ResetLayer(double scheduleTime) {
    switch (m_state) {
        case State::Playing:
            IdleDeck().SetClip(PlayingDeck().Clip());
            IdleDeck().loop = PlayingDeck().loop;
            IdleDeck().PlayScheduled(scheduleTime);
            PlayingDeck().SetScheduledEnd(scheduleTime + m_data->CrossFadeTime);
            // The entry still holds the music and Loop of the last change, so a new time is enough
            // for OnUpdate to treat the restart as a start.
            m_nextEntry.StageTime = scheduleTime;
            m_state = State::SyncStaged;
            return;
        case State::SyncStaged:
            return IdleDeck().SetScheduledStart(scheduleTime);
        case State::Stopping:
            return PlayingDeck().SetScheduledEnd(scheduleTime + m_data->CrossFadeTime);
        case State::InActive:
            return;
    }
}

void MusicLayer::OnUpdate() {
    const bool waits = m_state == State::SyncStaged || m_state == State::Stopping;
    if (!waits || engine::AudioClock::Now() < m_nextEntry.StageTime) return;

    // Has to come before m_currentMusicData changes, as it captures the outgoing music.
    MarkCurrentInactiveSoon();
    if (m_state == State::SyncStaged) m_playingDeckIdx = 1 - m_playingDeckIdx;
    m_currentMusicData = m_nextEntry.Data;
    if (!m_clipQueue.empty()) {
        Stage(m_clipQueue.front());
        m_clipQueue.pop_front();
        m_state = State::SyncStaged;
    } else if (m_nextEntry.Loop) {
        m_state = State::Playing;
    } else {
        // A one-shot ends up here as soon as it starts: the layer counts as inactive while the
        // deck plays the clip out.
        m_state = State::InActive;
        MusicController::Instance()->InactiveMusicLayer(*this);
    }
}

void MusicLayer::MarkCurrentInactiveSoon() {
    if (!m_currentMusicData) return;
    // The old clip sounds until the cross-fade is over. If the same music is current by then, as
    // after a reset, it stays marked as sounding.
    CallLater(static_cast<float>(m_data->CrossFadeTime), [this, data = m_currentMusicData] {
        if (data && data != m_currentMusicData) data->IsInactive = true;
    });
}
