#include "game/frontend/shell/ui_scene.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/process_state.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/frontend/home/reward_reveal.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/model/player_requests.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/currency/display_provider.h"

namespace {

constexpr std::string_view c_deviceSizeChanged = "OnSimulatedDeviceSizeChange_Editor";
constexpr float c_frontEndShadowDistance = 17.5f;

struct FrontEndVisits : FrontEndPresence {
    // A reload closes the dialogs before the front end hears of it, and some open a comet as they close.
    bool IsActive() const override { return isActive && !GameConfigurationProvider::GameIsReloading(); }

    bool isActive = false;
    bool previouslyEntered = false;
};

FrontEndVisits& Visits() {
    return engine::ProcessState<FrontEndVisits>();
}

void DrawForFrontEnd(bool inFrontEnd) {
    PerformanceManager* const performance = PerformanceManager::Instance();
    if (!performance) return;
    performance->SetShadowDistanceOverride(inFrontEnd ? c_frontEndShadowDistance : 0);
    performance->EnableBestQualitySkinning(inFrontEnd);
    if (inFrontEnd) performance->ApplyConfigChanges();
}

bool ScreensRest() {
    return !ScreenManager::Instance()->IsActiveTransition();
}

void FollowClickedNotification() {
    QM::Notification& notifications = *QM::Notification::Instance();
    const std::string address = notifications.ClickedNotificationURL();
    QM::Notification::Follow(address);
    notifications.SetClickedNotificationURL("");
}

}  // namespace

void FrontEndUIScene::Describe(engine::TypeBuilder<FrontEndUIScene>& type) {
    type.Class<engine::Component>("FrontEndUIScene");
    ENGINE_FIELDS(m_defaultScreen, m_scrollListIndex, m_screenScroller, m_canvasFader);
}

int FrontEndUIScene::GetScreenIndex(std::string_view screenName) {
    const auto found = std::ranges::find(s_scrollingScreenNames, screenName);
    return found == s_scrollingScreenNames.end() ? -1 : static_cast<int>(found - s_scrollingScreenNames.begin());
}

bool FrontEndUIScene::IsActive() {
    return Visits().isActive;
}

void FrontEndUIScene::SetReturnScreen(const std::string& returnScreenName) {
    ApplicationFlow::Get().SetReturnScreen(returnScreenName);
}

// --- Coming up

void FrontEndUIScene::OnStarted() {
    if (!CorvaneFSM::IsInstanceValid()) return;  // the scene is only looked at
    Visits().isActive = true;
    FrontEndPresence::Set(&Visits());
    m_listening.To(c_deviceSizeChanged, this, &FrontEndUIScene::OnDeviceSizeChanged);
    DrawForFrontEnd(true);

    const bool isFirstEntry = !std::exchange(Visits().previouslyEntered, true);
    if (isFirstEntry) GSRequestTracker::Send(Player_ValidateLevelRequest());
    Messaging::Dispatch(Messages::OnFEStart, isFirstEntry);
    if (!TutorialProgress::Get().IsLastSetComplete()) {
        for (const char* trigger :
             {"EnterFrontend", "StartCometClaimTutorial", "StartUpgradeUnitTutorial", "StartSquad1Tutorial"})
            Messaging::Dispatch(Messages::OnRequestTriggerTutorial, trigger);
    }
    QM::Notification::Instance()->AllowNotificationChecking(true);
    AssetBundles::AssetBundleManager::LoadAssetBundle(BundleNames::UIGachaBoxes);
    StartRoutine(LoadScreenManager());
}

engine::Routine FrontEndUIScene::LoadScreenManager() {
    m_waitingFor = "the inventory and the catalogue";
    co_await engine::Until([] {
        return PlayerManager::Player().HasReceivedInventory() &&
               UnitDefinitionsProvider::Instance()->HasGotUnitDefinitions();
    });
    m_waitingFor = "the pages";
    co_await LoadPages();
    m_scrollListIndex->Init();
    m_scrollListIndex->ToggleInteractivityEnabled(false);
    ShowFirstScreens();
    UpdateAllNotificationCounters();
    CorvaneCarouselScreen::SharedOverlay()->Init();
    if (PlayerManager::Player().PendingTierChange() != 0)
        Messaging::Dispatch(Messages::OnPlayerTierChangeInFrontEnd, PlayerManager::Player().ActualTier());

    m_waitingFor = "the season";
    co_await engine::Until([] { return SeasonsProvider::Instance()->IsReady(); });
    m_waitingFor = "the first screen";
    co_await InterruptIfDue();
    m_waitingFor = "the music";
    co_await StartMusic();
    m_waitingFor = "the first screen";
    FrontEndRewardFSM::Instance()->HasEnteredFrontEnd();
    m_fullyInitialised = true;
}

engine::Routine FrontEndUIScene::LoadPages() {
    for (const std::string_view page : s_scrollingScreenNames)
        engine::Scenes::Load(std::string(page), engine::LoadSceneMode::Additive);
    co_await engine::NextFrame{};
    co_await engine::NextFrame{};
}

FrontEndUIScene::FirstScreens FrontEndUIScene::TakeFirstScreens() const {
    const std::string wanted = CorvaneFSM::Instance()->TakeReturnScreen();
    const std::size_t plus = wanted.find('+');
    FirstScreens first{wanted.substr(0, plus), {}};
    if (!TutorialProgress::Get().IsLastSetComplete() || GetScreenIndex(first.page) < 0) return {m_defaultScreen, {}};
    if (plus != std::string::npos) first.subScreen = wanted.substr(plus + 1, wanted.find('+', plus + 1) - plus - 1);
    if (first.subScreen == "EventDetailsScreen" && !TimedEventsDataStore::Instance()->HasGoodData())
        first.subScreen.clear();
    return first;
}

void FrontEndUIScene::ShowFirstScreens() {
    const FirstScreens first = TakeFirstScreens();
    m_screenScroller->GoToPage(GetScreenIndex(first.page), true);
    ScreenManager::Instance()->Show(first.page);
    if (!first.subScreen.empty()) ScreenManager::Instance()->Show(first.subScreen);
}

engine::Routine FrontEndUIScene::InterruptIfDue() {
    const PlayerDataPtr player = PlayerManager::Instance()->PlayerData();
    if (player->PendingTierChange() > 0 || SeasonsProvider::Instance()->ShouldShowAnySeasonTransition()) {
        co_await engine::Until([] { return ScreensRest(); });
        TierLadder::Get().ShowTierChange(player->Tier(), player->ActualTier(), player->IsNewTier(),
                                         StackInteraction::PushOnto);
    } else if (RovorodRewardsProgressProvider::Instance()->HasRewardBecomeAvailable()) {
        co_await engine::Until([] { return ScreensRest(); });
        TierLadder::Get().HighlightTier(player->ActualTier(), StackInteraction::PushOnto);
    } else if (!QM::Notification::Instance()->ClickedNotificationURL().empty()) {
        co_await engine::Until([] { return ScreensRest(); });  // or the first page would fetch the carousel back
        FollowClickedNotification();
    }
}

engine::Routine FrontEndUIScene::StartMusic() {
    co_await engine::Until([] { return AudioDirector::Instance()->IsFrontendAudioReady(); });
    AudioDirector::Instance()->StageFrontendMusicSequence();
    co_await engine::Until([] { return AudioDirector::Instance()->HasFrontendMusicPlayed(); });
}

void FrontEndUIScene::OnUpdate() {
    if (!m_fullyInitialised || m_loadingScreenDismissed || !IsActive() || !ScreensRest()) return;
    m_loadingScreenDismissed = true;
    m_waitingFor = {};
    LoadingScreen::DismissAndFadeOutLoadingScreen();
    m_scrollListIndex->ToggleInteractivityEnabled(true);
}

// --- While it is up

void FrontEndUIScene::UpdateAllNotificationCounters() {
    for (const std::string_view page : s_scrollingScreenNames) UpdateNotificationCounter(page);
}

void FrontEndUIScene::UpdateNotificationCounter(std::string_view screenName) {
    if (!ScreenManager::Instance()) return;
    const BaseScreen* const screen = ScreenManager::Instance()->GetLoadedScreenByName(screenName);
    if (const auto* const page = dynamic_cast<const CorvaneCarouselScreen*>(screen))
        m_scrollListIndex->SetChildNotifyCounter(GetScreenIndex(screenName), page->GetNotificationDisplay());
}

void FrontEndUIScene::ShowDailyDealDetailsDialog(const StoreItemPtr& item, const UICostPtr& cost) {
    DialogDefinition_StoreItemDetails_Deal(item, cost).EnqueueNow();
}

void FrontEndUIScene::ShowCometDetailsDialog(const StoreItemPtr& item, const UICostPtr& cost) {
    DialogDefinition_StoreItemDetails_Comet(item, cost, true).EnqueueNow();
}

void FrontEndUIScene::ShowPackDetailsDialog(const StoreItemPtr& item, const UICostPtr& cost, bool displayPurchaseUI) {
    DialogDefinition_StoreItemDetails_Pack(item, cost, displayPurchaseUI).EnqueueNow();
}

void FrontEndUIScene::ShowDailyLoginRewards() {
    PlayerData& player = PlayerManager::Player();
    const std::shared_ptr<RewardItem> reward = std::exchange(player.CachedDailyLoginRewards_ActiveReward, nullptr);
    const ToldHoldings told = std::exchange(player.ToldBeforeDailyLoginReward, {}).value_or(ToldHoldings());
    if (!reward) return;
    if (const std::optional<CurrencyType> currency = CurrencyHelper::Find(reward->CurrencyType())) {
        CurrencyDisplayProvider::Instance()->RefreshCurrencyDisplay(*currency, "", false);
        if (told.AreBalancesLatest()) player.ApplyCurrencyDelta(*currency, reward->AmountToGive());
    }
    FrontEndRewardFSM::Instance()->IsShowingDailyReward();
}

// --- Leaving

void FrontEndUIScene::Exit() {
    if (!std::exchange(Visits().isActive, false)) return;
    StopAllRoutines();  // a reload may come while it starts
    DrawForFrontEnd(false);
    FrontEndUnitLoader::Instance()->UnloadAll();
    if (UnitMetaDataIndex::Instance()) UnitMetaDataIndex::Instance()->ClearSpriteCacheAndUnload();
    StoreManager::Instance()->ClearCachedImages();
    AssetBundles::AssetBundleManager::UnloadAssetBundle(BundleNames::UIGachaBoxes, true);
    UIAssetRelease::Get().RequestUnloadUnusedAssets();
    QM::Notification::Instance()->AllowNotificationChecking(false);
    OnDisabled();
}

void FrontEndUIScene::OnDisabled() {
    m_listening.Stop();
}
