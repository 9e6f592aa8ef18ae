#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/appflow/states/corvane_fsm.h"
#include "game/match/flow/loading_progress.h"
#include "game/match/flow/match_phases.h"

// Brings a prepared match to where it can start: loading screen, units, sound, the arena's scenes, the HUDs. Each step
// reports a milestone. What fails begins again from the loading screen; the third failure reloads the game.
class ArenaLoader : public QM::SimpleStateClass<CorvaneFSM> {
public:
    enum class State {
        LoadLoadingScreen,
        FadeLoadingScreenIn,
        AsyncLoadUnits,
        AsyncLoadAudioController,
        SyncLoadMusic,
        WaitForAudioController,
        AsyncLoadArena,
        InitArena,
        PostInitArena,
        AsyncLoadGameplayScene,
        LoadUI,
        WaitForPlayers,
        Done,
        Invalid,
    };
    friend const engine::EnumTable& EnumTableOf(State);

    static constexpr const char* c_loadingSceneName = "Loading";
    static constexpr auto c_hudSceneNames = HUDScenes::c_all;
    static constexpr int c_maxTimesToRetry = 3;
    // Seconds after which a step is reported. It is not cut short.
    static constexpr float c_stateMaxTime = 10;
    static constexpr float c_stateMaxTimeLoadingScene = 30;

    static engine::Routine UnloadScenesAsync(std::function<void()> callback);  // the two of the last arena
    static void OnUnloadArena();

    State CurrentState() const { return m_state; }

    void Enter() override;
    void Execute() override;
    void Exit() override { AbandonSceneLoads(); }

private:
    using Milestone = LoadingProgress;

    void SetupArenaLoader();
    void GoTo(State next);
    void GoTo(State next, Milestone reached);
    void ReportIfSlow();
    const std::string* SceneOfStep() const;  // none for a step that loads no scene of the arena

    void LoadLoadingScreen();
    void BeginLoadingUnits();
    void AwaitUnits();
    void LoadArtScene();
    void AwaitArtScene();
    void LoadGameplayScene();
    void AwaitGameplayScene();
    void LoadHUDScenes();
    void AwaitHUDScenes();
    void RetryOrGiveUp();

    QM::SceneLoadPtr BeginHeldLoad(const std::string& scene, engine::LoadSceneMode mode);  // none: it has failed
    bool HasArrived(const QM::SceneLoadOperation& load, const std::string& scene);
    void FailScene(const std::string& scene);
    void AbandonSceneLoads();

    State m_state = State::LoadLoadingScreen;
    int m_timesRetried = 0;  // in this match
    float m_currentStateTime = 0;
    bool m_flaggedLongStateTime = false;
    QM::SceneLoadPtr m_loadOperation;
    std::vector<QM::SceneLoadPtr> m_hudScenes;
};
