#pragma once

#include <functional>
#include <string>
#include <utility>

#include "game/appflow/bundles/scene_loader.h"
#include "game/appflow/downloads/runtime_downloader.h"
#include "game/appflow/root/reload_required.h"
#include "game/core/messages/simple_fsm.h"
#include "game/core/services/singleton.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/online/providers/online_surroundings.h"

// The state machine of the whole client: from the boot through the sign-in to the front end, into a match and back. It
// decides every transition, and loads the scenes that frame the phases. docs/flow.md has the map.
class CorvaneFSM : public QM::Singleton<CorvaneFSM>,
                   public ApplicationFlow,
                   private ApplicationStatus,
                   private DownloadSurroundings,
                   private MatchBystanders {
public:
    static void Describe(engine::TypeBuilder<CorvaneFSM>& type);

    using GameStates = ::GameStates;
    // Why BundlesCheckProgress was entered, and so where it leads.
    enum class FrontendFlowState { FromBoot, FromMatch, NotIntoFrontend };

    static constexpr const char* c_bootSceneName = "BootSequence";
    static constexpr const char* c_dialogsSceneName = "Dialogs";
    static constexpr const char* c_loginSceneName = "LoginScreen";
    static constexpr const char* c_frontend3DSceneName = "FrontEnd_3D";
    static constexpr const char* c_frontendUISceneName = "FrontEnd_UI";

    // None asks for whatever follows. A request that the present state doesn't know changes nothing.
    void UpdateState(GameStates requestedNextState) override;
    // Both call off whatever the machine was loading. Others ask for a reload with "OnRequestReloadGame".
    void ReloadGame() override;
    void ExitGame();

    GameStates CurrentState() const { return m_fsm.CurrentState(); }
    bool IsInBootFlow() const;
    bool IsInGameOrStarting() const;
    FrontendFlowState FEFlowState() const { return m_frontendFlowState; }
    ReloadRequired& ReloadHandler() const { return *m_reloadHandler; }
    std::function<void(GameStates previous, GameStates current)>& OnStateChange() { return m_fsm.OnStateChange; }
    // Where the last match wants the front end to open; empty: where it always does.
    std::string TakeReturnScreen() { return std::exchange(m_returnScreen, {}); }

    void ShowWhatsNewDialogIfNeeded();
    bool WaitingWhatsNewToFinish() const { return m_waitingWhatsNewToFinish; }

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnSceneLoaded(engine::Scene& scene) override;
    void OnDestroyed() override;

private:
    void AddStates();
    bool CheckProgressIfAsked(GameStates requested, FrontendFlowState intoFrontEnd);
    void CheckProgress(FrontendFlowState flow);
    void CallOffLoading();

    engine::Routine LoadScene(std::string name, engine::LoadSceneMode mode);
    engine::Routine EnterLogin();
    engine::Routine EnterFrontEnd();
    engine::Routine GoOnAfterWhatsNew();
    engine::Routine CoverAfterWhatsNew();
    void OnWhatsNewClosed();

    // --- ApplicationFlow
    void DelayReloadsUntilExit() override;
    void StartProgressCheck() override;
    void SetReturnScreen(const std::string& screen) override { m_returnScreen = screen; }
    void UnloadArena(std::function<void()> unloaded) override;
    void OnUnloadArena() override;
    void DismissLoadingScreen(bool fadeOut) override;
    void ShowLoadingScreen() override;
    bool IsLoadingScreenFading() const override;

    // --- ApplicationStatus, DownloadSurroundings, MatchBystanders
    std::string GameStateName() const override;
    float SecondsSinceFocus() const override;
    bool IsInFrontEnd() const override { return CurrentState() == GameStates::FrontEnd; }
    bool IsScreenUnlocked(const std::string& screenName) const override;
    std::vector<BundlesSet_QM> DataRequiredForRunningEvents() const override;
    void SetPresence(const std::string& code) override;
    void CountOutcomeForStarterPack(MatchResult::Outcome outcome) override;
    void BattleCountCompleted(int matchesPlayed) override;
    void PlayerTierUp(int tier) override;
    void StopRecordingAndPreview() override;
    void ShowDebugText(const std::string& text) override;

    engine::Ref<ReloadRequired> m_reloadHandler;

    QM::SimpleFSM<ApplicationFlow, GameStates> m_fsm{*this};
    bool m_loadingNewState = false;  // no state is polled meanwhile
    QM::SceneLoadPtr m_sceneLoad;
    FrontendFlowState m_frontendFlowState = FrontendFlowState::FromBoot;
    bool m_waitingWhatsNewToFinish = false;
    std::string m_returnScreen;
};

// What becomes of the root objects of a scene that has just been loaded: those without a SceneProxy are destroyed.
class CorvaneFSMReparenter {
public:
    static void DestroyRootObjectsWithoutSceneProxy(const std::string& sceneName);
    static void FindRelevantSceneBitsAndParent(const std::string& sceneName);  // the others outlive it, and it goes
};
