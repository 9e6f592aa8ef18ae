/*
 * Schedules music on the audio clock so that changes fall on beats and bars. Staging finds a layer
 * and a clip, works out a time, queues the clip and files a sync point; OnUpdate waits for
 * m_syncTimer and passes one point at a time, taking over its tempo for the grid. The state goes
 * from InActive to SyncStaged, to Playing when no point is left, and through Stopping back to
 * InActive. SetupLayers has to supply the layers, and the stores the music, before anything can be
 * queued.
 */
#include "game/audio/music/music_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/audio_clock.h"
#include "game/audio/playback/sound_random.h"
#include "game/core/services/module_log.h"

namespace {

constexpr double c_leadWithoutGrid = 0.1f;

}  // namespace

void MusicController::Describe(engine::TypeBuilder<MusicController>& type) {
    type.Class<QM::Singleton<MusicController>>("MusicController");
    ENGINE_FIELDS(m_transitionBuffer);
}

void MusicController::OnCreated() {
    OnAwake(this);
    m_prevSyncTime = engine::AudioClock::Now();
}

// --- The grid

double MusicController::GetQuantisedTime(float barSync, int beatsInBar, float bpm, double prevTime) {
    const double now = engine::AudioClock::Now();
    float quantum = beatsInBar * barSync;
    if (!(quantum > 0)) return now + c_leadWithoutGrid;
    // From one beat up, steps are whole beats: half a bar of 3 beats is 1.5 and becomes 1. Smaller
    // steps, such as half a beat, stay as they are.
    if (quantum >= 1) quantum = std::floor(quantum);
    const float beatsASecond = bpm / 60;
    const float elapsed = static_cast<float>(now) - static_cast<float>(prevTime);
    return prevTime + quantum * std::ceil(beatsASecond * elapsed / quantum) / beatsASecond;
}

double MusicController::GridTime(float barSync) const {
    return GetQuantisedTime(barSync, m_beatsInBar, m_masterBPM, m_prevSyncTime);
}

double MusicController::StartTime(float barSync) const {
    return m_state == State::InActive ? engine::AudioClock::Now() + c_leadWithoutGrid : GridTime(barSync);
}

float MusicController::BeatsUntil(double time) const {
    return (static_cast<float>(time) - static_cast<float>(engine::AudioClock::Now())) * m_masterBPM / 60;
}

float MusicController::GetBarSyncFromTimeRemaining(float time) const {
    // Rounded down to whole beats so that the result still fits into the time: 3.2 s at 120 BPM
    // are 6.4 beats, taken as 6, which is 1.5 bars of 4 beats.
    return std::floor(time / 60 * m_masterBPM) / m_beatsInBar;
}

// --- Staging

double MusicController::StageLoop(std::string_view layerID, std::string_view clipID, float barSync, bool clearQueue,
                                  LayerStageBehaviour layerBehaviour, std::string_view transitionID,
                                  Callback onMusicPlayed) {
    MusicLayer* const layer = GetMusicLayer(layerID);
    MusicData* const music = FindMusic(clipID);
    // A clip that the layer is playing and has queued last isn't started again. In all these cases
    // onMusicPlayed is dropped uncalled, and the time returned is just the current one.
    if (!layer || !music || (layer->IsPlaying() && layer->LastQueuedClipID() == clipID)) {
        return engine::AudioClock::Now();
    }
    if (clearQueue) ClearQueues();
    // Has to come before m_state changes below, because an inactive controller starts shortly from
    // now and not on the grid.
    const double time = StartTime(barSync);
    layer->AddClipToQueue(*music, time);
    AddSyncPoint({time, BeatsUntil(time), music->BPM(), music->BeatsPerBar(), std::string(transitionID),
                  music->MusicID(), std::move(onMusicPlayed)});
    LayerBehaviourOnStage(layerBehaviour, {layer}, time);
    m_state = State::SyncStaged;
    return time;
}

void MusicController::StageOneShot(std::string_view layerID, std::string_view clipID, float barSync) {
    MusicLayer* const layer = GetMusicLayer(layerID);
    MusicData* const music = FindMusic(clipID);
    // There is no sync point and no new state, so a one-shot leaves the tempo and the grid alone.
    if (layer && music) layer->AddClipToQueue(*music, StartTime(barSync));
}

double MusicController::StageSequence(std::string_view sequenceID, float barSync, bool clearQueue,
                                      LayerStageBehaviour layerBehaviour, Callback onMusicPlayed) {
    const auto found = m_musicSequenceDict.find(sequenceID);
    if (sequenceID.empty() || found == m_musicSequenceDict.end() || !found->second) {
        m_stagedInVain.emplace(sequenceID);
        return engine::AudioClock::Now();
    }
    if (clearQueue) ClearQueues();

    float tempo = m_masterBPM;
    int bar = m_beatsInBar;
    Layers staged;
    double start = 0;
    for (const MusicSequenceEntry& entry : found->second->Entries()) {
        float beats = static_cast<float>(entry.BeatsFromStart);
        if (!entry.Data) {
            if (!entry.Stop) continue;
            const double time = start + beats * 60 / tempo;
            StageStop(entry.LayerID, time);
            AddSyncPoint({time, beats, tempo, bar, entry.TransitionID, "", nullptr});
            continue;
        }
        MusicData& music = *entry.Data;
        MusicLayer* const layer = GetMusicLayer(entry.LayerID);
        if (!layer || !music.CanBeStaged()) continue;

        const bool first = staged.empty();
        // A loop on a layer that still has a queue follows the last queued clip instead of the
        // grid: with 4 beats, barSync 2 and 120 BPM it comes 8 beats, or 4 s, after that clip's
        // queued time.
        if (first && entry.Loop && layer->QueueLength() > 0) {
            beats = std::floor(music.BeatsPerBar() * barSync);
            start = layer->LastQueuedTime() + beats * 60 / music.BPM();
        } else if (first) {
            start = StartTime(barSync);
            beats = BeatsUntil(start);
        }
        const double time = first ? start : start + beats * 60 / music.BPM();
        staged.push_back(layer);
        layer->AddClipToQueue(music, time);
        // The exchange leaves null behind, so the callback goes with the first music entry alone.
        if (AddSyncPoint({time, beats, music.BPM(), music.BeatsPerBar(), entry.TransitionID, music.MusicID(),
                          std::exchange(onMusicPlayed, nullptr)})) {
            tempo = music.BPM();
            bar = music.BeatsPerBar();
        }
    }
    LayerBehaviourOnStage(layerBehaviour, staged, start);
    m_state = State::SyncStaged;
    return start;
}

void MusicController::StageStop(std::string_view layerID, float barSync, std::string_view transitionID) {
    MusicLayer* const layer = GetMusicLayer(layerID);
    if (!layer) return;
    layer->ClearQueue();
    if (m_state == State::InActive || m_state == State::Stopping) return;
    const double time = GridTime(barSync);
    StageTransition(BeatsUntil(time), time, transitionID);
    layer->Stop(time);
}

// Takes a time on the audio clock in seconds, where the other overload takes bars.
void MusicController::StageStop(std::string_view layerID, double scheduleTime) {
    MusicLayer* const layer = GetMusicLayer(layerID);
    if (!layer) return;
    layer->ClearQueue();
    layer->Stop(scheduleTime);
    m_syncTimer = scheduleTime;
}

void MusicController::StageStopAll(float barSync, std::string_view transitionID) {
    // Comes before the transition is staged, whose clip would otherwise be cleared with the rest.
    ClearQueues();
    if (m_state == State::InActive || m_state == State::Stopping) return;
    const double time = GridTime(barSync);
    StageTransition(BeatsUntil(time), time, transitionID);
    for (const auto& layer : AllLayers()) layer->Stop(time);
    m_state = State::Stopping;
}

// There is one entry for each time: a second one for the same time is dropped, along with its
// tempo and callback. If the new entry is the earliest, its transition is staged now; otherwise
// that waits until PassSyncPoint gets to it.
bool MusicController::AddSyncPoint(MusicSyncEntry entry) {
    const auto [point, added] = m_syncTimesList.try_emplace(entry.StageTime, entry);
    if (added && point == m_syncTimesList.begin()) {
        StageTransition(entry.BeatsUntilPlay, entry.StageTime, entry.TransitionID);
    }
    return added;
}

void MusicController::StageTransition(float beatsUntilPlay, double loopTime, std::string_view transitionID) {
    MusicLayer* const layer = m_transitionLayer.Get();
    // Within m_transitionBuffer seconds of the last queued transition no other is queued, and
    // m_syncTimer keeps its value too.
    const bool tooSoon =
        layer && layer->HasEverQueued() && m_transitionBuffer > static_cast<float>(loopTime - layer->LastQueuedTime());
    if (tooSoon) return;

    std::vector<MusicData*> candidates;
    for (const auto& music : m_transitions) {
        // The tempo must equal the current one, and the lead-in has to fit into the beats that are
        // left.
        if (music && music->CanBeStaged() && music->MusicID() == transitionID && music->BPM() == m_masterBPM &&
            music->BeatsLeadIn() < beatsUntilPlay) {
            candidates.push_back(music.Get());
        }
    }
    if (layer && !candidates.empty()) {
        MusicData& music = *candidates[SoundRandom().Range(0, static_cast<int>(candidates.size()))];
        // Starts early by its lead-in: 4 beats at 120 BPM begin 2 s before loopTime.
        layer->AddClipToQueue(music, loopTime - music.BeatsLeadIn() * 60 / m_masterBPM);
    }
    // Set even when no transition was found, since OnUpdate waits for this time.
    m_syncTimer = loopTime;
}

void MusicController::LayerBehaviourOnStage(LayerStageBehaviour behaviour, const Layers& layers, double scheduleTime) {
    if (behaviour == LayerStageBehaviour::None) return;
    // What remains are the layers that must give way. Those just staged, the one-shots and the
    // transition layer are taken off the member list itself, not just skipped.
    std::erase_if(m_activeMusicLayers, [&](const engine::Ref<MusicLayer>& layer) {
        return !layer || layer == m_transitionLayer || std::ranges::count(layers, layer) > 0 ||
               std::ranges::count(m_oneShotMusicLayers, layer) > 0;
    });
    for (const auto& layer : m_activeMusicLayers) {
        behaviour == LayerStageBehaviour::Reset ? layer->ResetLayer(scheduleTime) : layer->Stop(scheduleTime);
    }
}

void MusicController::ClearQueues() {
    m_syncTimesList.clear();
    for (const auto& layer : AllLayers()) layer->ClearQueue();
}

void MusicController::OnUpdate() {
    if (engine::AudioClock::Now() < m_syncTimer) return;
    if (m_state == State::SyncStaged && !m_syncTimesList.empty()) return PassSyncPoint();
    if (m_state == State::Stopping) FinishStopping();
}

void MusicController::PassSyncPoint() {
    // Off the list before the callback, which may stage something and clear it.
    const MusicSyncEntry passed = std::move(m_syncTimesList.extract(m_syncTimesList.begin()).mapped());
    // The planned time and not the current one, so that a late frame doesn't shift the grid.
    m_prevSyncTime = m_syncTimer;
    m_masterBPM = passed.BPM;
    m_beatsInBar = passed.BeatsPerBar;
    if (m_syncTimesList.empty()) {
        // Set before the callback runs, so that a callback that stages something new isn't
        // overruled.
        m_state = State::Playing;
    } else {
        const MusicSyncEntry& next = m_syncTimesList.begin()->second;
        // Needs the new m_masterBPM from above, by which the transition is picked.
        StageTransition(next.BeatsUntilPlay, next.StageTime, next.TransitionID);
    }
    if (passed.OnMusicPlayed) passed.OnMusicPlayed();
}

void MusicController::FinishStopping() {
    if (!m_syncTimesList.empty()) {
        m_masterBPM = m_syncTimesList.begin()->second.BPM;
        m_beatsInBar = m_syncTimesList.begin()->second.BeatsPerBar;
    }
    m_syncTimer = 0;
    m_prevSyncTime = engine::AudioClock::Now();
    m_state = State::InActive;
}

// --- Layers

engine::Routine MusicController::SetupLayers(Callback onSetupComplete) {
    // A later call raises the counter. This run then sees another number after its wait and ends
    // without the callback, leaving the lists to the newer run.
    const int setUp = ++m_setUps;
    m_syncTimesList.clear();  // what waited for the music before a reload must not be told after it
    m_musicLayers.clear();
    m_musicLayersInScene.clear();
    m_activeMusicLayers.clear();
    m_oneShotMusicLayers.clear();
    m_transitionLayer = nullptr;

    const std::vector<MusicLayer*> found = sceneObject().GetComponentsBelow<MusicLayer>();
    const Layers layers(found.begin(), found.end());
    for (const engine::Ref<MusicLayer>& layer : layers) {
        co_await layer->Setup();
        if (setUp != m_setUps) co_return;
        if (!layer->Data()) {
            QM::ModuleLog::Get("QM.AudioDirector").Warning("The music layer " + layer->Name() + " has no settings");
            continue;
        }
        m_musicLayers.push_back(layer);
        if (layer->Data()->MusicType == MusicData::MusicType::OneShot) m_oneShotMusicLayers.push_back(layer);
        if (layer->Data()->MusicType == MusicData::MusicType::Transition) m_transitionLayer = layer;
    }
    if (onSetupComplete) onSetupComplete();
}

MusicController::Layers MusicController::AllLayers() const {
    // The latest come first, so of two layers in a list with the same ID the later one is found.
    // Entries without settings are taken out below, which lets callers use Data() unchecked.
    Layers layers(m_musicLayers.rbegin(), m_musicLayers.rend());
    layers.insert(layers.end(), m_musicLayersInScene.rbegin(), m_musicLayersInScene.rend());
    std::erase_if(layers, [](const auto& layer) { return !layer || !layer->Data(); });
    return layers;
}

MusicLayer* MusicController::GetMusicLayer(std::string_view layerID) const {
    for (const auto& layer : AllLayers()) {
        if (!layerID.empty() && layer->Data()->MusicLayerID == layerID) return layer.Get();
    }
    return nullptr;
}

// --- Stores

MusicData* MusicController::FindMusic(std::string_view clipID) {
    const auto found = m_musicDataDict.find(clipID);
    MusicData* const music = found == m_musicDataDict.end() || clipID.empty() ? nullptr : found->second.Get();
    if (music && music->CanBeStaged()) return music;
    m_stagedInVain.emplace(clipID);
    return nullptr;
}

std::set<std::string> MusicController::Missing() const {
    std::set<std::string> missing;
    for (const std::string& id : m_stagedInVain) {
        // An ID whose store has been loaded since is no longer missing.
        if (!id.empty() && !m_musicDataDict.contains(id) && !m_musicSequenceDict.contains(id)) missing.insert(id);
    }
    return missing;
}

MusicStoreLoaderPtr MusicController::LoadMusicStore(const QM::AssetResource& musicStore,
                                                    MusicStoreLoader::Callback onLoadedCallback) {
    if (!musicStore.IsSet()) return nullptr;
    MusicStoreLoaderPtr& known = m_loadedStores[musicStore.AssetName()];
    // A loader that is still at work or done is handed out again, without using the callback; a
    // failed one is replaced.
    if (known && known->CurrentState != MusicStoreLoader::State::Failed) return known;

    const MusicStoreLoaderPtr loader = known = std::make_shared<MusicStoreLoader>(musicStore);
    loader->OnMusicStoreAssetLoaded = [this](MusicStore& store) { OnMusicStoreAssetLoaded(store); };
    loader->LoadOperation = StartRoutine(loader->Load(std::move(onLoadedCallback)));
    return loader;
}

MusicStoreLoaderPtr MusicController::LoadBundledMusicStore(const std::string& musicStorePrefix,
                                                           MusicStoreLoader::Callback onLoadedCallback) {
    const auto listed = QM::BundleDelivery::Get().FindBundledMusicStore(musicStorePrefix);
    return listed ? LoadMusicStore(*listed, std::move(onLoadedCallback)) : nullptr;
}

void MusicController::OnMusicStoreAssetLoaded(MusicStore& store) {
    for (const auto& music : store.MusicData) {
        if (!music) continue;
        // Transitions go into a list, since several may share an ID and StageTransition draws one
        // of them. For other music and for sequences the first entry under an ID stays.
        if (music->ClipType() == MusicData::MusicType::Transition) {
            m_transitions.push_back(music);
        } else {
            m_musicDataDict.emplace(music->MusicID(), music);
        }
    }
    for (const auto& sequence : store.MusicSequences) {
        if (sequence) m_musicSequenceDict.emplace(sequence->SequenceID(), sequence);
    }
}

void MusicController::Unregister(const MusicStore& store) {
    for (const auto& music : store.MusicData) {
        if (!music) continue;
        if (music->ClipType() != MusicData::MusicType::Transition) {
            m_musicDataDict.erase(music->MusicID());
        } else if (const auto once = std::ranges::find(m_transitions, music); once != m_transitions.end()) {
            // Takes out a single entry: another store may have added the same transition, and that
            // one stays.
            m_transitions.erase(once);
        }
    }
    for (const auto& sequence : store.MusicSequences) {
        if (sequence) m_musicSequenceDict.erase(sequence->SequenceID());
    }
}

void MusicController::UnloadMusicStore(std::string_view loaderName) {
    const auto found = m_loadedStores.find(loaderName);
    if (found == m_loadedStores.end()) return;
    // A copy, as the map may hold the last pointer. loaderName may be a view of the map's own key,
    // as it can be in UnloadAllMusicStores, so it must not be used after the erase.
    const MusicStoreLoaderPtr loader = found->second;
    m_loadedStores.erase(found);
    // Done while the store is still loaded, because its entries tell what to take out.
    if (loader->MusicStore) Unregister(*loader->MusicStore);
    loader->Unload();
}

void MusicController::UnloadMusicStore(MusicStoreLoaderPtr& loader) {
    if (loader) UnloadMusicStore(std::exchange(loader, nullptr)->Name());
}

// Takes the first entry anew each time, since each unload removes it from the map.
void MusicController::UnloadAllMusicStores() {
    while (!m_loadedStores.empty()) UnloadMusicStore(m_loadedStores.begin()->first);
}

std::vector<std::string> MusicController::KnownStores() const {
    std::vector<std::string> names;
    for (const auto& [name, loader] : m_loadedStores) {
        if (loader->CurrentState != MusicStoreLoader::State::Failed) names.push_back(name);
    }
    return names;
}
