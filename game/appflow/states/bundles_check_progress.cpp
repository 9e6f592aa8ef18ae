/*
 * Holds the player back until the content that his progress needs is on the device, then lets the
 * state machine go on. Execute drives the steps: await the player's data, await the phases, fade
 * out, done. Tutorial players wait by the rows of a table, the others by tiers, and both ways end
 * in Progress, either directly or through a watch on the content manager and a fade. Exit must
 * drop that watch, as its callback holds this state. Separately, a provider loads the index of the
 * units' metadata once "init" is present.
 */
#include "game/appflow/states/bundles_check_progress.h"

#include <algorithm>
#include <span>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/online/providers/property_provider.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/social/presence/presence.h"

namespace {

struct TutorialPhase {
    std::string_view set;  // the earliest one that is incomplete; of the front end's sets, how their names begin
    const char* phase;
};

// The order is the order of play. A row's index serves as m_currentPhase: all rows up to it are
// needed for the current set, and the row after it is fetched in advance.
constexpr TutorialPhase s_bundlePhases[] = {
    {TutorialSets::c_firstBattle, "FirstFTUE"},   {"frontend_1", "FirstFTUEFrontend"},
    {TutorialSets::c_secondBattle, "SecondFTUE"}, {"frontend_2", "SecondFTUEFrontend"},
    {TutorialSets::c_lastBattle, "ThirdFTUE"},    {"frontend_3", "Core"},
};
constexpr std::size_t c_pastTheTutorial = std::size(s_bundlePhases);

std::size_t GetCurrentPhase() {
    // A set that begins with "frontend_2" gives index 3. A set that matches no row gives the
    // table's size, 6, which is c_pastTheTutorial, so the result must be checked before it is used
    // as an index.
    const std::string set = TutorialProgress::Get().EarliestIncompleteSet();
    const auto found = std::ranges::find_if(s_bundlePhases, [&](const TutorialPhase& row) {
        return row.set.starts_with("frontend") ? set.starts_with(row.set) : set == row.set;
    });
    return static_cast<std::size_t>(found - std::begin(s_bundlePhases));
}

bool IsPresent(const std::string& phase) {
    return BundledContentManager::Instance()->IsPhaseAvailable(phase);
}

void RequestPhase(const std::string& phase, bool haltable = true) {
    BundledContentManager::Instance()->RequestToDownloadPhase(phase, {}, haltable);
}

// Of a player who is shown as playing at all.
void UpdatePlayerPresenceStatus(bool intoMatch) {
    const std::string presence = OwnPresence::Code();
    // Any other code stays as it is, so that this check doesn't make such a player appear to be
    // playing.
    if (presence != "FE" && presence != "MP" && presence != "RP") return;
    const char* const ofMatch = LockstepManager::Instance()->IsReplay() ? "RP" : "MP";
    OwnPresence::Set(intoMatch ? ofMatch : "FE");
}

}  // namespace

void Bundles_CheckProgress::Enter() {
    m_step = Step::AwaitPlayer;
    m_awaitedPhases.clear();
}

void Bundles_CheckProgress::Execute() {
    switch (m_step) {
        case Step::AwaitPlayer:
            if (PropertyProvider::ArePropertiesLoaded() && PlayerManager::Player().HasLoadedFullPlayerData())
                StartBundleDownload();
            return;
        case Step::AwaitPhases:
            return RequestRefusedPhases();
        case Step::FadeOut:
            if (ScreenFade::Instance()->IsFadedOut()) Progress();
            return;
        case Step::Done:  // the news may still be read
            return;
    }
}

void Bundles_CheckProgress::Exit() {
    // The callbacks of the watch capture this state and would otherwise move the machine on after
    // it was left. Setting 0 keeps a later RemoveWatch from naming an old watch.
    BundledContentManager::Instance()->RemoveWatch(std::exchange(m_watch, 0));
    if (m_sceneLoad) std::exchange(m_sceneLoad, nullptr)->Abandon();
}

void Bundles_CheckProgress::StartBundleDownload() {
    UpdatePlayerPresenceStatus(owner->FEFlowState() == CorvaneFSM::FrontendFlowState::NotIntoFrontend);

    if (!TutorialProgress::Get().IsLastSetComplete()) {
        m_currentPhase = GetCurrentPhase();
        if (m_currentPhase == c_pastTheTutorial || IsPresent(s_bundlePhases[m_currentPhase].phase)) return Progress();
        WaitForBundles();
        // Earlier rows are included because one may still be missing. At index 3, rows 0 to 3 are
        // looked at, and the absent ones are requested and awaited.
        for (const TutorialPhase& row : std::span(s_bundlePhases).first(m_currentPhase + 1)) {
            if (!IsPresent(row.phase)) RequestPhase(m_awaitedPhases.emplace_back(row.phase));
        }
        return WatchQueue();
    }

    m_currentPhase = c_pastTheTutorial;
    if (DownloadStagesToTier(m_awaitedPhases, true, false)) return Progress();
    // With the news open the screen must not fade to black over them, so the end of the downloads
    // leads straight to Progress, where the state machine waits for the dialog to close.
    const auto next =
        owner->WaitingWhatsNewToFinish() ? &Bundles_CheckProgress::Progress : &Bundles_CheckProgress::StartFadingOut;
    m_watch =
        BundledContentManager::Instance()->WatchForMultiplePhases(m_awaitedPhases, [this, next] { (this->*next)(); });
    WaitForBundles();
}

bool Bundles_CheckProgress::DownloadStagesToTier(std::vector<std::string>& phases, bool checkForFlowState,
                                                 bool allHaltable) {
    phases.clear();
    // Each phase is requested, but only one that is both awaited and absent goes on the list. The
    // others load in the background.
    const auto request = [&](const std::string& phase, bool awaited) {
        RequestPhase(phase, awaited);
        if (awaited && !IsPresent(phase)) phases.push_back(phase);
    };
    const KillSwitches* const switches = PropertyProvider::KillSwitches();
    // Settings that aren't there count as switched off: everything then comes as one phase,
    // without tiers and without the news.
    if (!switches || !switches->progressiveBundlesEnabled) {
        if (!IsPresent(c_allBundlesPhase)) request(c_allBundlesPhase, true);
        return phases.empty();
    }

    request(c_corePhase, true);
    CorvaneFSM& application = *CorvaneFSM::Instance();
    const bool fromBoot = checkForFlowState && application.FEFlowState() == CorvaneFSM::FrontendFlowState::FromBoot;
    if (fromBoot) application.ShowWhatsNewDialogIfNeeded();

    const ProgressionSettings* const progression = PropertyProvider::ProgressionSettings();
    // With a highest tier of 3 and 10 tiers in all, top is 4: Tier2 and Tier3 are awaited, while
    // Tier4 is only requested unless allHaltable is set. Without progression settings top is 0 and
    // the loop doesn't run.
    const int top = std::min(PlayerManager::Player().HighestTier() + 1, progression ? progression->NumTiers() : 0);
    for (int tier = 2; tier <= top; ++tier) request("Tier" + std::to_string(tier), allHaltable || tier != top);
    // Coming from boot counts as a wait even with an empty list, since the news may have just been
    // opened.
    return phases.empty() && !fromBoot;
}

void Bundles_CheckProgress::WaitForBundles() {
    m_step = Step::AwaitPhases;
    LoadingScreen::Dismiss();
    // It is also the ground on which the news are read: the boot screen has gone.
    if (!IsPresent(c_allBundlesPhase) || owner->WaitingWhatsNewToFinish()) {
        LoadingScreenGeneralPurpose::Instance()->HideNoMessage();
        m_sceneLoad = QM::SceneLoader::LoadSceneAsync(c_bundleLoadSceneName, engine::LoadSceneMode::Single, true);
    }
    LoadingScreen::FadeInFromBlack();
}

// The queue is empty, too, while a phase is refused.
void Bundles_CheckProgress::WatchQueue() {
    // One queue watch at a time, as RequestRefusedPhases comes here again and again. Its callback
    // has to look at the phases themselves, because an empty queue doesn't prove that they
    // arrived.
    BundledContentManager::Instance()->RemoveWatch(m_watch);
    m_watch = BundledContentManager::Instance()->AddWatch(BundledContentManager::Watch::Type::Queue, "", [this] {
        if (std::ranges::all_of(m_awaitedPhases, IsPresent)) StartFadingOut();
    });
}

// A phase for which there was no room is in no queue: nobody else would ask for it again.
void Bundles_CheckProgress::RequestRefusedPhases() {
    constexpr float c_secondsBetweenChecks = 1;
    BundledContentManager& content = *BundledContentManager::Instance();
    if (!content.IsQueueFinished() || engine::Clock::SinceStartUnscaled() < m_nextStorageCheck) return;
    m_nextStorageCheck = engine::Clock::SinceStartUnscaled() + c_secondsBetweenChecks;

    // One request per check: the first absent phase for which there is room. If the first doesn't
    // fit but the second does, the second is fetched now and the first is looked at again when the
    // queue has finished.
    for (const std::string& phase : m_awaitedPhases) {
        if (IsPresent(phase) || content.Refuses(content.GetStorageStateForPhase(phase, false))) continue;
        RequestPhase(phase);
        break;
    }
    if (m_currentPhase != c_pastTheTutorial) WatchQueue();  // also when they have come by another way
}

void Bundles_CheckProgress::StartFadingOut() {
    ScreenFade::Instance()->StartScreenFade(ScreenFade::Direction::Out, ScreenFade::Style::FadeToBlack,
                                            LoadingScreen::c_fadeRate);
    m_step = Step::FadeOut;
}

void Bundles_CheckProgress::Progress() {
    // Reached directly from AwaitPlayer, no waiting scene was set up and there is nothing to clear
    // away. While the news are open the scene stays, as they are read on it.
    const bool hasWaited = std::exchange(m_step, Step::Done) != Step::AwaitPlayer;
    if (hasWaited && !owner->WaitingWhatsNewToFinish()) {
        if (m_sceneLoad) std::exchange(m_sceneLoad, nullptr)->Abandon();
        const bool intoFrontEnd = owner->FEFlowState() != CorvaneFSM::FrontendFlowState::NotIntoFrontend;
        if (intoFrontEnd) LoadingScreenGeneralPurpose::Instance()->Show();
        if (engine::Scenes::Find(c_bundleLoadSceneName)) engine::Scenes::UnloadAsync(c_bundleLoadSceneName);
    }
    // From index 1 this requests row 2, "SecondFTUE", without waiting for it. From the last row,
    // or past the tutorial, the index leaves the table and nothing is requested.
    if (++m_currentPhase < c_pastTheTutorial) RequestPhase(s_bundlePhases[m_currentPhase].phase);
    owner->UpdateState(GameStates::None);
}

// --- The index of the cards' pictures

void BundlePreLoaderProvider::Describe(engine::TypeBuilder<BundlePreLoaderProvider>& type) {
    type.Class<Provider>("BundlePreLoaderProvider");
}

bool BundlePreLoaderProvider::ShouldRun() const {
    return BundledContentManager::IsInstanceCreated() && !IsDone();
}

void BundlePreLoaderProvider::PerformOperation() {
    if (m_bundlePreloadState == BundlePreLoadState::InitBundleContentManager) {
        if (!IsPresent("init")) return;
        BundledContentManager::Instance()->LogCacheSize();
        m_loadAssetOp = AssetBundles::AssetBundleManager::LoadAssetAsync<UnitMetaDataIndex>(
            "units/metadata", c_unitMetadataIndexAssetName, false);
        // If no load could be started the state stays as it is, and the next call tries again. The
        // other branch can therefore rely on m_loadAssetOp.
        if (m_loadAssetOp) m_bundlePreloadState = BundlePreLoadState::LoadUnitMetadata;
    } else if (m_loadAssetOp->IsDone()) {
        // Done means that the attempt is over: without the asset no index is installed, and it
        // isn't tried again.
        if (auto* const index = m_loadAssetOp->GetAsset<UnitMetaDataIndex>()) index->Init();
        m_bundlePreloadState = BundlePreLoadState::Done;
    }
}
