#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/audio/music/music_layer.h"
#include "game/audio/music/music_store.h"
#include "game/core/services/singleton.h"

// Plays the music as layers that change on the beat. Nothing starts at once: it is staged, and scheduled for the next
// point of the grid of what plays. `barSync` is that grid in bars; times are the audio clock's.
class MusicController : public QM::Singleton<MusicController> {
public:
    enum class State { InActive, Playing, SyncStaged, Stopping, SettingUp };
    // What becomes of the other active layers. A layer that was staged with Stop or Reset is no longer among them.
    enum class LayerStageBehaviour { None, Stop, Reset };
    using Callback = std::function<void()>;

    static void Describe(engine::TypeBuilder<MusicController>& type);

    // --- Staging. Those that answer a time answer now when nothing was staged. The callback is dropped when the
    // queues are cleared before its time, or another one waits for that same time.
    double StageLoop(std::string_view layerID, std::string_view clipID, float barSync, bool clearQueue,
                     LayerStageBehaviour layerBehaviour, std::string_view transitionID = {},
                     Callback onMusicPlayed = {});
    void StageOneShot(std::string_view layerID, std::string_view clipID, float barSync);
    double StageSequence(std::string_view sequenceID, float barSync, bool clearQueue,
                         LayerStageBehaviour layerBehaviour, Callback onMusicPlayed = {});
    void StageStop(std::string_view layerID, float barSync, std::string_view transitionID);
    void StageStop(std::string_view layerID, double scheduleTime);
    void StageStopAll(float barSync, std::string_view transitionID);

    float GetBarSyncFromTimeRemaining(float time) const;  // the whole beats that fit into it, in bars
    static double GetQuantisedTime(float barSync, int beatsInBar, float bpm, double prevTime);
    State CurrentState() const { return m_state; }

    // --- Layers
    engine::Routine SetupLayers(Callback onSetupComplete);  // one that still runs gives way
    MusicLayer* GetMusicLayer(std::string_view layerID) const;
    void AddSceneMusicLayer(MusicLayer& layer) { m_musicLayersInScene.push_back(layer); }
    void ActiveMusicLayer(MusicLayer& layer) { m_activeMusicLayers.push_back(layer); }
    void InactiveMusicLayer(MusicLayer& layer) { std::erase(m_activeMusicLayers, &layer); }

    // --- Stores. A load answers the loader, or none for a store that isn't set or listed. One that is known already
    // keeps its loader, and the callback is dropped.
    MusicStoreLoaderPtr LoadMusicStore(const QM::AssetResource& musicStore,
                                       MusicStoreLoader::Callback onLoadedCallback = {});
    MusicStoreLoaderPtr LoadBundledMusicStore(const std::string& musicStorePrefix,
                                              MusicStoreLoader::Callback onLoadedCallback = {});
    void OnMusicStoreAssetLoaded(MusicStore& store);
    void UnloadMusicStore(std::string_view loaderName);
    void UnloadMusicStore(MusicStoreLoaderPtr& loader);  // clears it
    void UnloadAllMusicStores();
    std::vector<std::string> KnownStores() const;  // loading or loaded, by name
    std::set<std::string> Missing() const;         // music and sequences that were staged in vain, and still would be

    void OnCreated() override;
    void OnUpdate() override;
    void OnSceneUnloaded(engine::Scene&) override { m_musicLayersInScene.clear(); }

private:
    using Layers = std::vector<engine::Ref<MusicLayer>>;

    // A change that has been scheduled and hasn't come yet.
    struct MusicSyncEntry {
        double StageTime;
        float BeatsUntilPlay;
        float BPM;
        int BeatsPerBar;
        std::string TransitionID;
        std::string MusicID;  // empty for a stop
        Callback OnMusicPlayed;
    };

    MusicData* FindMusic(std::string_view clipID);
    Layers AllLayers() const;  // in the order in which they are searched
    double GridTime(float barSync) const;
    double StartTime(float barSync) const;
    float BeatsUntil(double time) const;
    bool AddSyncPoint(MusicSyncEntry entry);  // false: there is one at that time
    void StageTransition(float beatsUntilPlay, double loopTime, std::string_view transitionID);
    void LayerBehaviourOnStage(LayerStageBehaviour behaviour, const Layers& layers, double scheduleTime);
    void ClearQueues();
    void PassSyncPoint();
    void FinishStopping();
    void Unregister(const MusicStore& store);

    float m_transitionBuffer = 2;  // seconds from the start of one transition to the end of the next

    std::map<std::string, engine::Ref<MusicData>, std::less<>> m_musicDataDict;
    std::map<std::string, engine::Ref<MusicSequence>, std::less<>> m_musicSequenceDict;
    std::map<std::string, MusicStoreLoaderPtr, std::less<>> m_loadedStores;  // one that failed counts as absent
    std::vector<engine::Ref<MusicData>> m_transitions;
    std::set<std::string, std::less<>> m_stagedInVain;

    Layers m_musicLayers;
    Layers m_musicLayersInScene;
    Layers m_activeMusicLayers;
    Layers m_oneShotMusicLayers;
    engine::Ref<MusicLayer> m_transitionLayer;
    int m_setUps = 0;

    State m_state = State::SettingUp;
    double m_syncTimer = 0;
    double m_prevSyncTime = 0;  // where the grid is anchored
    std::map<double, MusicSyncEntry> m_syncTimesList;
    float m_masterBPM = 120;
    int m_beatsInBar = 4;
};
