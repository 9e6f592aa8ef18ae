/*
 * Loads a match as a state machine: Execute runs the handler of the current step, which returns
 * while its work is pending and calls GoTo when it is finished. The arena's scene names live in
 * process state rather than in the loader, so the static UnloadScenesAsync can still find them
 * after the match. The scenes of the arena and the HUDs are loaded held back and activated
 * explicitly, in a fixed order. Units or scenes that fail lead to Invalid, where the pending loads
 * are abandoned before another try or a reload of the game.
 */
#include "game/appflow/states/arena_loader.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "engine/canvas/frame_renderer.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "engine/window/rehearsal.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/appflow/states/loading_gameplay_provider.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/messages/application_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_phases.h"
#include "game/match/surroundings/match_units.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/social/presence/presence.h"
#include "game/ui/ui_surroundings.h"

namespace {

// Of the match that is loaded, or was last.
ArenaNames& LoadedArena() {
    return engine::ProcessState<ArenaNames>();
}

LoadingGameplayProvider& Diagnostics() {
    return *LoadingGameplayProvider::Instance();
}

}  // namespace

// The numbers have to follow the order of the enumerators, from 0 for LoadLoadingScreen to 13 for
// Invalid.
const engine::EnumTable& EnumTableOf(ArenaLoader::State) {
    static constexpr engine::EnumMember members[] = {{"LoadLoadingScreen", 0},
                                                     {"FadeLoadingScreenIn", 1},
                                                     {"AsyncLoadUnits", 2},
                                                     {"AsyncLoadAudioController", 3},
                                                     {"SyncLoadMusic", 4},
                                                     {"WaitForAudioController", 5},
                                                     {"AsyncLoadArena", 6},
                                                     {"InitArena", 7},
                                                     {"PostInitArena", 8},
                                                     {"AsyncLoadGameplayScene", 9},
                                                     {"LoadUI", 10},
                                                     {"WaitForPlayers", 11},
                                                     {"Done", 12},
                                                     {"Invalid", 13}};
    static constexpr engine::EnumTable table{"ArenaLoader.State", members};
    return table;
}

void ArenaLoader::Enter() {
    // Reset here and not in SetupArenaLoader, which each retry runs again; there the count would
    // never reach the limit.
    m_timesRetried = 0;
    m_flaggedLongStateTime = false;
    SetupArenaLoader();
}

void ArenaLoader::SetupArenaLoader() {
    GoTo(State::LoadLoadingScreen);
    // Taken afresh on each try, which also brings back a gameplay scene name that LoadArtScene has
    // cleared.
    LoadedArena() = ArenaNames::OfMatch();
    LoadingScreen::Dismiss();
    // Passes true where BeginHeldLoad passes false: no later step activates this scene by hand.
    m_loadOperation = QM::SceneLoader::LoadSceneAsync(c_loadingSceneName, engine::LoadSceneMode::Single, true);
    QM::Messaging::Dispatch(Messages::OnArenaLoadingStart);

    PerformanceManager* const performance = PerformanceManager::Instance();
    if (performance && !BattleCameras::Get().IsArActive()) performance->ApplyConfigChanges();
    OwnPresence::Set(LockstepManager::Instance()->IsReplay() ? "RP" : "MP");
}

void ArenaLoader::Execute() {
    m_currentStateTime += engine::Clock::DeltaTime();
    ReportIfSlow();
    switch (m_state) {
        case State::LoadLoadingScreen:
            return LoadLoadingScreen();
        case State::FadeLoadingScreenIn:
            return BeginLoadingUnits();
        case State::AsyncLoadUnits:
            return AwaitUnits();
        case State::AsyncLoadAudioController:
            // Neither this step nor the next waits for its sound to be ready;
            // WaitForAudioController does that before the art scene is loaded.
            AudioDirector::Instance()->LoadGameplayAudio(LoadedArena().audio, "Arena");
            return GoTo(State::SyncLoadMusic, Milestone::AudioControllerDone);
        case State::SyncLoadMusic:
            AudioDirector::Instance()->LoadGameplayMusicStore(LoadedArena().audio);
            return GoTo(State::WaitForAudioController, Milestone::MusicDone);
        case State::WaitForAudioController:
            return LoadArtScene();
        case State::AsyncLoadArena:
            return AwaitArtScene();
        case State::InitArena:
            // Activation takes time, so PostInitArena waits for IsDone before anything is added.
            m_loadOperation->ActivateScene();
            return GoTo(State::PostInitArena);
        case State::PostInitArena:
            return LoadGameplayScene();
        case State::AsyncLoadGameplayScene:
            return AwaitGameplayScene();
        case State::LoadUI:
            return AwaitHUDScenes();
        case State::WaitForPlayers:
            Diagnostics().SendGameplayLoadingLog(static_cast<float>(m_timesRetried), true, LoadedArena().artScene);
            return GoTo(State::Done);
        case State::Done:
            // Polled until exactly one loading screen is queued and that screen agrees to go on.
            if (LoadingScreen::CanContinueAfterLoading()) owner->UpdateState(GameStates::None);
            return;
        case State::Invalid:
            return RetryOrGiveUp();
    }
}

// --- From step to step

void ArenaLoader::GoTo(State next) {
    // Has to come before m_state changes, since both the name and SceneOfStep are read from the
    // step being left. The time logged is then the whole time spent in it.
    if (next != m_state && std::exchange(m_flaggedLongStateTime, false)) {
        const std::string step(engine::EnumName(m_state));
        if (const std::string* const scene = SceneOfStep()) {
            Diagnostics().LogLongLoadingState(step, m_currentStateTime, *scene);
        } else {
            Diagnostics().LogLongLoadingState(step, m_currentStateTime);
        }
    }
    m_state = next;
    m_currentStateTime = 0;
}

// For steps that end in a milestone. The state changes first, then the progress is reported to the
// match.
void ArenaLoader::GoTo(State next, Milestone reached) {
    GoTo(next);
    GameManager::Instance()->SetLoadingProgress(reached);
}

void ArenaLoader::ReportIfSlow() {
    // Twelve seconds in AsyncLoadUnits are over the limit of 10 and get reported; the same twelve
    // in AsyncLoadArena are not, as its limit is 30.
    const float limit = SceneOfStep() ? c_stateMaxTimeLoadingScene : c_stateMaxTime;
    // The flag limits this to one report for each step; GoTo clears it on leaving.
    if (m_flaggedLongStateTime || m_currentStateTime <= limit) return;
    m_flaggedLongStateTime = true;
    Diagnostics().LogStateTakingLong(std::string(engine::EnumName(m_state)));
}

const std::string* ArenaLoader::SceneOfStep() const {
    if (m_state == State::AsyncLoadArena) return &LoadedArena().artScene;
    return m_state == State::AsyncLoadGameplayScene ? &LoadedArena().gameplayScene : nullptr;
}

// --- The steps

void ArenaLoader::LoadLoadingScreen() {
    // Stands before the wait, so it is repeated in each frame of it, and again on a retry, when
    // later milestones may already have been reported.
    GameManager::Instance()->SetLoadingProgress(Milestone::Init);
    if (m_loadOperation->KeepWaiting() || !AudioDirector::Instance()->IsLoadingMusicLoaded()) return;
    LoadingScreen::FadeInFromBlack();
    GoTo(State::FadeLoadingScreenIn);
}

void ArenaLoader::BeginLoadingUnits() {
    // Holds the heavier work back until the fade begun in the step before is over.
    if (ScreenFade::Instance()->IsFadeActive()) return;
    // The pictures of the menus make room for the battle's music.
    engine::FrameRenderer::Current().ForgetUndrawn();
    UIAssetRelease::Get().RequestUnloadUnusedAssets();

    GameManager& match = *GameManager::Instance();
    // On a retry after a scene has failed, the units may already be there and are not loaded a
    // second time.
    if (!match.AreUnitsLoaded()) match.BeginLoadingUnits();
    GoTo(State::AsyncLoadUnits);
}

void ArenaLoader::AwaitUnits() {
    GameManager& match = *GameManager::Instance();
    if (match.AreUnitsLoaded()) return GoTo(State::AsyncLoadAudioController, Milestone::UnitsDone);

    const std::string failure = match.GetUnitLoader()->LoadingFailure();
    if (failure.empty()) return;
    engine::Log(engine::LogLevel::Warning, "the match's units could not be loaded: " + failure);
    GoTo(State::Invalid);
}

void ArenaLoader::LoadArtScene() {
    if (!AudioDirector::Instance()->IsGameplayAudioReady()) return;
    // An empty name stands for an arena without a gameplay scene, and LoadGameplayScene then goes
    // straight to the HUDs. A missing art scene, in contrast, is a failure.
    if (!QM::SceneLoader::Exists(LoadedArena().gameplayScene)) LoadedArena().gameplayScene.clear();
    m_loadOperation = BeginHeldLoad(LoadedArena().artScene, engine::LoadSceneMode::Single);
    // On null, FailScene has already moved to Invalid; an unconditional GoTo would overwrite that
    // and leave the next step without an operation to wait for.
    if (m_loadOperation) GoTo(State::AsyncLoadArena, Milestone::WaitForAudioDone);
}

void ArenaLoader::AwaitArtScene() {
    if (!HasArrived(*m_loadOperation, LoadedArena().artScene)) return;
    QM::Messaging::Dispatch(Messages::OnArenaLoadingComplete);
    GoTo(State::InitArena, Milestone::ArenaDone);
}

// The art scene replaces every other: nothing may be added before it has.
void ArenaLoader::LoadGameplayScene() {
    if (!m_loadOperation->IsDone()) return;
    UIAssetRelease::Get().RequestUnloadUnusedAssets();
    GameManager::Instance()->SetLoadingProgress(Milestone::InitDone);
    // On this path m_loadOperation is still that of the art scene, already activated and done,
    // when LoadHUDScenes uses it.
    if (LoadedArena().gameplayScene.empty()) return LoadHUDScenes();

    m_loadOperation = BeginHeldLoad(LoadedArena().gameplayScene, engine::LoadSceneMode::Additive);
    if (m_loadOperation) GoTo(State::AsyncLoadGameplayScene);
}

void ArenaLoader::AwaitGameplayScene() {
    if (HasArrived(*m_loadOperation, LoadedArena().gameplayScene)) LoadHUDScenes();
}

// The gameplay scene is activated only now that nothing is missing: its arena starts the match's players, which can't
// be done twice.
void ArenaLoader::LoadHUDScenes() {
    for (const char* scene : c_hudSceneNames) {
        const QM::SceneLoadPtr load = BeginHeldLoad(scene, engine::LoadSceneMode::Additive);
        // The state is already Invalid here. The loads collected so far stay in m_hudScenes, where
        // RetryOrGiveUp abandons them, and the gameplay scene has not been activated.
        if (!load) return;
        m_hudScenes.push_back(load);
    }
    m_loadOperation->ActivateScene();
    GoTo(State::LoadUI, Milestone::GameplayDone);
}

void ArenaLoader::AwaitHUDScenes() {
    for (std::size_t i = 0; i < m_hudScenes.size(); ++i) {
        // The loads were pushed in the order of c_hudSceneNames, so one index serves both. The
        // first that is still loading, or has failed, ends this pass.
        if (!HasArrived(*m_hudScenes[i], c_hudSceneNames[i])) return;
    }
    // Reached again in each frame until all scenes are done, so ActivateScene has to bear repeated
    // calls.
    for (const QM::SceneLoadPtr& load : m_hudScenes) load->ActivateScene();
    if (!m_loadOperation->IsDone() || !std::ranges::all_of(m_hudScenes, &QM::SceneLoadOperation::IsDone)) return;
    // Can only be asked once the scenes are active. A match without an arena counts as a failed
    // load under the name of the art scene, and so gets another try.
    if (!GameManager::Instance()->GetArena()) return FailScene(LoadedArena().artScene);

    for (const char* scene : c_hudSceneNames) CorvaneFSMReparenter::DestroyRootObjectsWithoutSceneProxy(scene);
    engine::RehearseDrawing();  // most of it, while the other player can still wait for us
    GoTo(State::WaitForPlayers, Milestone::UIDone);
}

void ArenaLoader::RetryOrGiveUp() {
    // Comes before SetupArenaLoader, which overwrites m_loadOperation and would lose the load it
    // held.
    AbandonSceneLoads();
    // After the last try, too: an error that stayed in the table would cost the next match one of its own.
    BundledContentManager::Instance()->HandleDownloadingErrors();
    // Counts the failure first: with a limit of 3, the first and second give 1 and 2 and start
    // again, the third gives 3 and falls through. That makes three tries in all.
    if (++m_timesRetried < c_maxTimesToRetry) return SetupArenaLoader();

    Diagnostics().SendGameplayLoadingLog(static_cast<float>(m_timesRetried), false, LoadedArena().artScene);
    LoadingScreen::DismissAndFadeOutLoadingScreen();
    owner->ReloadHandler().SetReloadType(ReloadRequired::ReloadType::ExitingGame);
    owner->ReloadHandler().Reload();
}

// --- Scenes

QM::SceneLoadPtr ArenaLoader::BeginHeldLoad(const std::string& scene, engine::LoadSceneMode mode) {
    // The false holds the scene back until ActivateScene is called, so the steps decide when its
    // objects come to life.
    if (QM::SceneLoader::Exists(scene)) return QM::SceneLoader::LoadSceneAsync(scene, mode, false);
    FailScene(scene);
    return nullptr;
}

// False while it is on its way, and when it has failed.
bool ArenaLoader::HasArrived(const QM::SceneLoadOperation& load, const std::string& scene) {
    if (load.KeepWaiting()) return false;
    // The error is looked at only after the waiting has ended. FailScene changes the state, so
    // callers just return on false.
    if (!load.Error().empty()) FailScene(scene);
    return load.Error().empty();
}

void ArenaLoader::FailScene(const std::string& scene) {
    engine::Log(engine::LogLevel::Warning, "the match's scene \"" + scene + "\" could not be loaded");
    Diagnostics().LogFailedToLoadScene(scene);
    GoTo(State::Invalid);
}

void ArenaLoader::AbandonSceneLoads() {
    // The members are emptied as the loads are abandoned, so a second call finds nothing. Exit
    // calls this too, so after a successful match load it is handed operations that are already
    // done.
    if (m_loadOperation) std::exchange(m_loadOperation, nullptr)->Abandon();
    for (const QM::SceneLoadPtr& load : std::exchange(m_hudScenes, {})) load->Abandon();
}

engine::Routine ArenaLoader::UnloadScenesAsync(std::function<void()> callback) {
    bool unloadedAny = false;
    // Copies, because the routine is suspended during each unload and the shared names may be
    // those of another match by the time it resumes.
    const std::vector<std::string> scenes{LoadedArena().gameplayScene, LoadedArena().artScene};
    for (const std::string& scene : scenes) {
        // The last loaded scene is never unloaded. If only the arena's two are loaded, the
        // gameplay scene goes and the art scene stays.
        if (scene.empty() || engine::Scenes::LoadedNames().size() <= 1 || !engine::Scenes::Find(scene)) continue;
        co_await engine::Scenes::UnloadAsync(scene);
        unloadedAny = true;
    }
    if (unloadedAny) {
        if (UnitMetaDataIndex* const pictures = UnitMetaDataIndex::Instance()) pictures->ClearSpriteCacheAndUnload();
        UIAssetRelease::Get().RequestUnloadUnusedAssets();
    }
    // Called even when there was nothing to unload, so the caller can rely on it to go on.
    callback();
}

void ArenaLoader::OnUnloadArena() {
    QM::SceneLoader::ReleaseBundledScenes();
}
