/*
 * Steers the whole application from one state to the next. States report that they are finished
 * through UpdateState, often without naming a target, and the current state together with
 * m_frontendFlowState and m_waitingWhatsNewToFinish decides where to go. Login and front end need
 * scenes first, so routines load these and change the state at the end; meanwhile
 * m_loadingNewState stops both polling and further requests. ReloadGame and ExitGame call such
 * routines off and change the state directly. The rest passes requests from the match and other
 * parts on to the systems that answer them.
 */
#include "game/appflow/states/corvane_fsm.h"

#include <algorithm>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/shown/sprite_atlas_loader.h"
#include "game/appflow/root/core.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/appflow/states/arena_loader.h"
#include "game/appflow/states/boot_sequence.h"
#include "game/appflow/states/bundles_check_progress.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/components/scene_proxy.h"
#include "game/core/data/version_number.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/core.h"
#include "game/core/services/global_routine_host.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/settings/settings.h"
#include "game/frontend/whats_new/whats_new_manager.h"
#include "game/match/flow/game_manager_states.h"
#include "game/match/flow/match_phases.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/online/providers/property_provider.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/recording/screen_recording.h"
#include "game/social/presence/presence.h"
#include "game/tutorial/boot/player_progress_handler.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "game/widgets/navigation/locked_carousel_screens.h"

namespace {

constexpr const char* c_genericUIBundle = BundleNames::UIGenericUI;

// Counted again at each entry, and never given back.
constexpr const char* c_frontEndBundles[] = {c_genericUIBundle,
                                             BundleNames::UIRovorod,
                                             BundleNames::UnitsCards,
                                             BundleNames::UnitsMiniCards,
                                             BundleNames::UnitsFtueBattle1Cards,
                                             BundleNames::UnitsStatsContainers,
                                             BundleNames::ShopGeneric};

// A page takes its pictures once, as it is made: it would keep blank cards. A bundle that has failed isn't waited for.
bool AreFrontEndBundlesIn() {
    using AssetBundles::AssetBundleManager;
    // The generic bundle must really be loaded. For the others a reported error ends the wait as
    // well, so that one failed bundle doesn't keep the player out of the front end.
    return AssetBundleManager::IsAssetBundleLoaded(c_genericUIBundle) &&
           std::ranges::all_of(c_frontEndBundles, [](const char* bundle) {
               std::string error;
               return AssetBundleManager::GetLoadedAssetBundle(bundle, error, true) || !error.empty();
           });
}

void ExchangeBundlesForFrontEnd() {
    using AssetBundles::AssetBundleManager;
    // Unloading comes first: a bundle named in both lists would otherwise be taken away again
    // after it was requested.
    for (const std::string& bundle : BundleContents::Instance()->BundlesNotRequiredInFrontend()) {
        if (AssetBundleManager::IsAssetBundleLoaded(bundle)) AssetBundleManager::UnloadAssetBundle(bundle, false);
    }
    for (const char* bundle : c_frontEndBundles) AssetBundleManager::LoadAssetBundle(bundle);
}

}  // namespace

void CorvaneFSM::Describe(engine::TypeBuilder<CorvaneFSM>& type) {
    type.Class<Singleton>("CorvaneFSM");
    ENGINE_FIELDS(m_reloadHandler);
}

// --- Start

void CorvaneFSM::OnCreated() {
    OnAwake(this);
    // Other parts reach the machine through these four interfaces. OnDestroyed clears the same
    // four, so a new one has to be added in both places, or a pointer to a destroyed object
    // remains.
    ApplicationFlow::Set(this);
    ApplicationStatus::Set(this);
    MatchBystanders::Set(this);
    DownloadSurroundings::Set(this);
}

void CorvaneFSM::OnStarted() {
    QM::Core::Init();
    SpriteAtlasLoaderManager::Instance()->Setup();
    AudioDirector_QM::CreateInstance();  // it must hear "OnBootStart"
    engine::Scenes::Load(c_bootSceneName);
    engine::Scenes::Load(c_dialogsSceneName, engine::LoadSceneMode::Additive);
    AddStates();
}

// Login, GameResults and FrontEnd have no behaviour here: their scenes do the work.
void CorvaneFSM::AddStates() {
    m_fsm.AddState<BootSequence::State_Boot>(GameStates::Boot);
    m_fsm.AddState<BootSequence::State_CleanUp>(GameStates::CleanUp);
    m_fsm.AddState<BootSequence::State_BundlePreload>(GameStates::BundlePreload);
    m_fsm.AddState<BootSequence::State_WaitForAuth>(GameStates::WaitForAuth);
    m_fsm.AddState<Bundles_CheckProgress>(GameStates::BundlesCheckProgress);
    m_fsm.AddState<GameManager::State_PrepareGame>(GameStates::PrepareGame);
    m_fsm.AddState<ArenaLoader>(GameStates::ArenaLoader);
    m_fsm.AddState<GameManager::State_WaitForPlayers>(GameStates::WaitForPlayers);
    m_fsm.AddState<GameManager::State_InGame>(GameStates::InGame);
    m_fsm.AddState<GameManager::State_ExitingGame>(GameStates::ExitingGame);
    m_fsm.AddState<GameManager::State_DisconnectedMessage>(GameStates::Disconnected);
}

void CorvaneFSM::OnSceneLoaded(engine::Scene& scene) {
    // The arrival of the boot scene is what sets the machine going. The objects of the dialogs
    // scene move under this one, and so outlast the scene they came with.
    if (scene.Name() == c_bootSceneName) m_fsm.ChangeState(GameStates::Boot);
    if (scene.Name() == c_dialogsSceneName) CorvaneFSMReparenter::FindRelevantSceneBitsAndParent(scene.Name());
    if (scene.Name() == c_frontend3DSceneName) CorvaneFSMReparenter::DestroyRootObjectsWithoutSceneProxy(scene.Name());
}

void CorvaneFSM::OnUpdate() {
    // While a routine loads the next scene, the old state must not go on working or ask for a
    // change a second time.
    if (!m_loadingNewState) m_fsm.Poll();
}

void CorvaneFSM::BattleCountCompleted(int matchesPlayed) {
    AttributionProvider::BattleCountCompleted(matchesPlayed);
}
void CorvaneFSM::PlayerTierUp(int tier) {
    AttributionProvider::PlayerTierUp(tier);
}
// The end of a match waits for nothing else.
void CorvaneFSM::StopRecordingAndPreview() {
    if (ScreenRecording::IsRecording()) ScreenRecording::StopAndPreview({});
}
void CorvaneFSM::ShowDebugText(const std::string& text) {
    if (const PerformanceManager* const performance = PerformanceManager::Instance()) performance->ShowDebugText(text);
}

void CorvaneFSM::OnDestroyed() {
    ApplicationFlow::Set(nullptr);
    ApplicationStatus::Set(nullptr);
    MatchBystanders::Set(nullptr);
    DownloadSurroundings::Set(nullptr);
    Singleton::OnDestroyed();
}

// --- Transitions

bool CorvaneFSM::IsInBootFlow() const {
    // This and the next test compare by the declared order of GameStates, so a state inserted
    // within a range becomes part of it.
    return CurrentState() >= GameStates::Boot && CurrentState() <= GameStates::BundlesCheckProgress;
}

bool CorvaneFSM::IsInGameOrStarting() const {
    return CurrentState() >= GameStates::PrepareGame && CurrentState() <= GameStates::InGame;
}

// The request matters only where a state has more than one way out. None asks for the usual next
// state.
void CorvaneFSM::UpdateState(GameStates requested) {
    if (m_loadingNewState) return;  // it is on its way to the next state already
    switch (CurrentState()) {
        case GameStates::Boot:
        case GameStates::CleanUp:
            return m_fsm.ChangeState(GameStates::BundlePreload);
        case GameStates::BundlePreload:
            m_fsm.ChangeState(GameStates::WaitForAuth);
            return AssetBundles::AssetBundleManager::LoadAssetBundle(c_genericUIBundle);
        case GameStates::WaitForAuth:
            // After this the fall through does nothing more, because CheckProgressIfAsked reacts
            // only to the two requests for a progress check.
            if (requested == GameStates::Login) StartRoutine(EnterLogin());
            if (requested == GameStates::BundlesCheckProgress) LoadingScreen::DismissAndFadeOutLoadingScreen();
            [[fallthrough]];
        case GameStates::Login:
            CheckProgressIfAsked(requested, FrontendFlowState::FromBoot);
            return;
        case GameStates::BundlesCheckProgress:
            // Progress comes here with the news still open, too. GoOnAfterWhatsNew then waits for
            // them to close and calls UpdateState again, which takes one of the other two ways.
            if (!m_waitingWhatsNewToFinish && m_frontendFlowState == FrontendFlowState::NotIntoFrontend) {
                return m_fsm.ChangeState(GameStates::PrepareGame);
            }
            StartRoutine(m_waitingWhatsNewToFinish ? GoOnAfterWhatsNew() : EnterFrontEnd());
            return;
        case GameStates::FrontEnd:
            // With the tutorial finished the match can be prepared at once. Before that, its next
            // battle may need a phase that isn't on the device, so the check comes first.
            if (TutorialProgress::Get().IsLastSetComplete()) return m_fsm.ChangeState(GameStates::PrepareGame);
            return CheckProgress(FrontendFlowState::NotIntoFrontend);
        case GameStates::ExitingGame:
            // Leaving would forget a reload that was asked for after the progress check began.
            if (GameManager::Instance()->ReloadSignaled()) return;
            // The gameplay audio goes only on the way to the front end. When the check leads to
            // another match, it is kept.
            if (CheckProgressIfAsked(requested, FrontendFlowState::FromMatch)) {
                AudioDirector::Instance()->UnloadGameplayAudio();
            }
            return;
        case GameStates::PrepareGame:
            // A match couldn't be prepared. Where it was to come before the front end, that isn't there to go back to.
            if (requested == GameStates::FrontEnd && !engine::Scenes::Find(c_frontendUISceneName)) {
                ShowLoadingScreen();
                return CheckProgress(FrontendFlowState::FromBoot);
            }
            [[fallthrough]];
        default:
            // The remaining states belong to the match, whose own rules name the successor. None
            // means that the request changes nothing.
            const GameStates next = NextStateOfMatch(CurrentState(), requested);
            if (next != GameStates::None) m_fsm.ChangeState(next);
    }
}

// True when the way leads on to the front end.
bool CorvaneFSM::CheckProgressIfAsked(GameStates requested, FrontendFlowState intoFrontEnd) {
    // Both requests enter the same state. The difference survives only in the flow, which decides
    // at the end of the check between a match and the front end.
    if (requested == GameStates::BundlesCheckProgress) CheckProgress(FrontendFlowState::NotIntoFrontend);
    if (requested == GameStates::BundlesCheckProgressFE) CheckProgress(intoFrontEnd);
    return requested == GameStates::BundlesCheckProgressFE;
}

void CorvaneFSM::CheckProgress(FrontendFlowState flow) {
    // Set before the change, since the state reads the flow to choose the presence, the news and
    // the screen to show.
    m_frontendFlowState = flow;
    m_fsm.ChangeState(GameStates::BundlesCheckProgress);
}

void CorvaneFSM::ReloadGame() {
    // First of all, or a routine still under way could finish later and change to the login or the
    // front end in the middle of the reload.
    CallOffLoading();
    for (const char* scene : {c_loginSceneName, c_frontend3DSceneName}) {
        if (engine::Scenes::Find(scene)) engine::Scenes::UnloadAsync(scene);
    }
    // Goes past UpdateState on purpose: a reload has to work from any state, with no regard to
    // that state's usual successor.
    m_fsm.ChangeState(GameStates::CleanUp);
    QM::Messaging::Dispatch(Messages::OnReloadGame);
}

void CorvaneFSM::ExitGame() {
    CallOffLoading();
    // Must come before the change of state, because the test looks at the current one.
    if (IsInGameOrStarting()) LoadingScreen::Dismiss();  // of a match that now never begins
    m_fsm.ChangeState(GameStates::ExitingGame);
}

void CorvaneFSM::CallOffLoading() {
    // The stopped routines can no longer clear the flags themselves. If m_loadingNewState stayed
    // set, the machine would never be polled again and would ignore each UpdateState.
    StopAllRoutines();
    if (m_sceneLoad) std::exchange(m_sceneLoad, nullptr)->Abandon();
    m_loadingNewState = m_waitingWhatsNewToFinish = false;
}

// --- The scenes of the login and the front end

engine::Routine CorvaneFSM::LoadScene(std::string name, engine::LoadSceneMode mode) {
    // Held in a member so that CallOffLoading can abandon the load. The name is taken by value
    // because the routine runs on after its caller's argument may be gone.
    m_sceneLoad = QM::SceneLoader::LoadSceneAsync(name, mode, true);
    co_await m_sceneLoad->Wait();
    m_sceneLoad = nullptr;
    CorvaneFSMReparenter::DestroyRootObjectsWithoutSceneProxy(name);
}

engine::Routine CorvaneFSM::EnterLogin() {
    using enum engine::LoadSceneMode;
    m_loadingNewState = true;
    // At the first start the boot scene is still there and the login is laid over it. Where that
    // scene is gone, the login replaces what is loaded.
    co_await LoadScene(c_loginSceneName, engine::Scenes::Find(c_bootSceneName) ? Additive : Single);
    m_loadingNewState = false;
    m_fsm.ChangeState(GameStates::Login);
}

engine::Routine CorvaneFSM::EnterFrontEnd() {
    using AssetBundles::AssetBundleManager;
    m_loadingNewState = true;
    ExchangeBundlesForFrontEnd();
    // Shared with the callback, which may still come after the routine has been called off and its
    // own variables are gone.
    const auto hasAudio = std::make_shared<bool>(false);
    AudioDirector::Instance()->TransitionToLoadingSnapshot();
    AudioDirector::Instance()->LoadFrontendAudio([hasAudio] { *hasAudio = true; });
    BundledContentManagerRuntime::Instance()->PreDownloadEventData();
    co_await engine::Until([&] { return *hasAudio; });

    co_await LoadScene(c_frontend3DSceneName, engine::LoadSceneMode::Single);
    ArenaLoader::OnUnloadArena();  // a match that was left before its arena came has had nobody to say so
    AssetBundleManager::LoadAssetBundle(c_genericUIBundle);
    // The pages are made with the UI scene below, so the bundles with their pictures have to be
    // in, or have failed, before it is loaded.
    co_await engine::Until(AreFrontEndBundlesIn);

    co_await LoadScene(c_frontendUISceneName, engine::LoadSceneMode::Additive);
    // Cleared only now that both scenes are in, so that the front end's state is polled and can
    // ask for changes.
    m_loadingNewState = false;
    m_fsm.ChangeState(GameStates::FrontEnd);
}

// --- What is new

void CorvaneFSM::ShowWhatsNewDialogIfNeeded() {
    const KillSwitches* const switches = PropertyProvider::KillSwitches();
    if (!switches || !switches->whatsNewEnabled) return;

    const std::string saved = WhatsNewManager::TryGetSavedVersionNumber();
    const std::string& newest = QM::Settings::Instance().WhatsNewVersion;
    // The news are switched on when the running version is the one they describe, or when no
    // version was ever saved. They are still not shown if the saved version is already the newest.
    if (QM::VersionNumber::GetCurrentVersionNumberStr() == newest || saved.empty()) {
        WhatsNewManager::EnableDisplayNewFeatures();
    }
    if (!WhatsNewManager::GetDisplayNewFeatures() || saved == newest) return;
    if (!TutorialProgress::Get().IsLastSetComplete() || TutorialsManager_QM::IsFirstBoot()) return;
    // The dialog isn't kept for later: if something else is open or input is restricted, this call
    // simply shows nothing.
    if (UIDialogManager::Instance()->IsDialogActive() || PointerInputModule_QM::IsInputRestricted()) return;

    // The dialog can outlive this object, so the callback holds a reference that it tests first.
    DialogDefinition_WhatsNew(false).EnqueueNow([self = engine::Ref(this)](const DialogChoice&) {
        if (self) self->OnWhatsNewClosed();
    });
    // Only a progress check is held up by the dialog. Opened in another state, it leaves the flow
    // alone, and OnWhatsNewClosed then has nothing to do.
    m_waitingWhatsNewToFinish = CurrentState() == GameStates::BundlesCheckProgress;
}

void CorvaneFSM::OnWhatsNewClosed() {
    // Also ends here when a reload has cleared the flag in the meantime, so that an old dialog
    // can't cover the new start.
    if (!std::exchange(m_waitingWhatsNewToFinish, false)) return;
    // With no download left the front end is what comes next, and the change is covered. While
    // downloads run, the waiting scene stays in view.
    if (BundledContentManager::Instance()->IsIdle()) StartRoutine(CoverAfterWhatsNew());
}

engine::Routine CorvaneFSM::GoOnAfterWhatsNew() {
    // Leaves m_loadingNewState unset, as the UpdateState below would be ignored otherwise.
    co_await engine::Until([&] { return !m_waitingWhatsNewToFinish; });
    UpdateState(GameStates::None);
}

engine::Routine CorvaneFSM::CoverAfterWhatsNew() {
    const engine::Ref<ScreenFade> fade = ScreenFade::Instance();
    fade->FadeOut();
    co_await engine::Until([&] { return fade->IsFadedOut(); });
    // A front end that came sooner has taken the overlay away already, and wouldn't do so again.
    if (CurrentState() == GameStates::BundlesCheckProgress && !engine::Scenes::Find(c_frontendUISceneName))
        ShowLoadingScreen();
    // Done in either case: without it the screen would stay black even where no loading screen was
    // needed.
    fade->FadeIn();
}

// --- For the match

void CorvaneFSM::DelayReloadsUntilExit() {
    m_reloadHandler->SetReloadType(ReloadRequired::ReloadType::ExitingGame);
}

void CorvaneFSM::StartProgressCheck() {
    PlayerProgressHandler::StartCheck();
}

// Not among the machine's own routines: a reload must not call it off.
void CorvaneFSM::UnloadArena(std::function<void()> unloaded) {
    // Takes ownership of the callback, which travels with the routine until the scenes are
    // unloaded.
    QM::GlobalRoutineHost::Instance()->StartRoutine(ArenaLoader::UnloadScenesAsync(std::move(unloaded)));
}

void CorvaneFSM::OnUnloadArena() {
    ArenaLoader::OnUnloadArena();
}

void CorvaneFSM::DismissLoadingScreen(bool fadeOut) {
    fadeOut ? LoadingScreen::DismissAndFadeOutLoadingScreen() : LoadingScreen::Dismiss();
}

void CorvaneFSM::ShowLoadingScreen() {
    LoadingScreenGeneralPurpose::Instance()->Show();
}

bool CorvaneFSM::IsLoadingScreenFading() const {
    return LoadingScreenGeneralPurpose::Instance()->IsFading();
}

bool CorvaneFSM::IsScreenUnlocked(const std::string& screenName) const {
    return LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel(screenName);
}

std::vector<BundlesSet_QM> CorvaneFSM::DataRequiredForRunningEvents() const {
    std::vector<BundlesSet_QM> required;
    for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents()) {
        // An event without a preset deck adds nothing, so the result may be empty while events are
        // running.
        if (event->PresetDeck) required.push_back(event->DataRequiredForEvent());
    }
    return required;
}

void CorvaneFSM::SetPresence(const std::string& code) {
    OwnPresence::Set(code);
}

void CorvaneFSM::CountOutcomeForStarterPack(MatchResult::Outcome outcome) {
    StorePackInterstitialManager& packs = *StorePackInterstitialManager::Instance();
    // Outcomes count only while the starter pack is on offer; those of other matches are dropped,
    // not kept for later.
    if (packs.IsStarterPackAvailable()) packs.UpdateMatchResults(outcome);
}

std::string CorvaneFSM::GameStateName() const {
    return std::string(engine::EnumName(CurrentState()));
}

float CorvaneFSM::SecondsSinceFocus() const {
    // Measured on the unscaled clock, so that a slowed or paused game time doesn't shorten the
    // result.
    return engine::Clock::SinceStartUnscaled() - Core::EngineTimeOfLastAppFocus();
}

// --- Roots

void CorvaneFSMReparenter::DestroyRootObjectsWithoutSceneProxy(const std::string& sceneName) {
    const engine::Scene* const scene = engine::Scenes::Find(sceneName);
    if (!scene) return;
    for (const engine::Ref<engine::SceneObject>& root : scene->Roots()) {
        // The reference is tested because a root may be gone by the time its turn comes.
        // Destruction is immediate, so whoever reads the roots next finds only those with a
        // SceneProxy.
        if (root && !root->GetComponent<SceneProxy>()) engine::DestroyNow(root.Get());
    }
}

void CorvaneFSMReparenter::FindRelevantSceneBitsAndParent(const std::string& sceneName) {
    // The order matters: first the roots that aren't wanted go, then the rest leave the scene for
    // this object, and only then is the scene unloaded, which would take them along otherwise. The
    // scene must be loaded when this is called.
    DestroyRootObjectsWithoutSceneProxy(sceneName);
    for (const engine::Ref<engine::SceneObject>& root : engine::Scenes::Find(sceneName)->Roots()) {
        root->SetParent(&CorvaneFSM::Instance()->sceneObject(), engine::Keep::LocalValues);
    }
    engine::Scenes::UnloadAsync(sceneName);
}
