#include "game/meta/chests/ui/opening/comet_screen.h"

#include "engine/base/process_state.h"
#include "engine/window/rehearsal.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/requests/server_time.h"
#include "game/platform/memory_monitor.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/presence/presence.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/parts.h"

using AssetBundles::AssetBundleManager;

namespace {

constexpr float c_secondsUntilUnloaded = 3;

struct CreatedCometScreen {
    engine::Ref<CometScreen> screen;
};

bool IsOnItsWay(const std::string& bundle) {
    return AssetBundleManager::IsManifestDownloaded() && !AssetBundleManager::IsAssetBundleLoaded(bundle) &&
           !AssetBundleManager::WillNeverCome(bundle);
}

}  // namespace

void CometScreen::Describe(engine::TypeBuilder<CometScreen>& type) {
    type.Class<BaseScreen>("CometScreen");
    ENGINE_FIELDS(m_gachaTapSequence, m_uiTweener, m_cometSummary, m_openingStage);
    type.Operation("OnDoneButtonClicked", &CometScreen::OnDoneButtonClicked);
    type.Operation("GetAnotherComet", &CometScreen::GetAnotherComet);
}

CometScreen* CometScreen::Instance() {
    return engine::ProcessState<CreatedCometScreen>().screen.Get();
}

void CometScreen::OnCreated() {
    BaseScreen::OnCreated();
    engine::ProcessState<CreatedCometScreen>().screen = this;
}

void CometScreen::OnDestroyed() {
    OpeningComet::SetIsOpeningComet(false);
    MemoryMonitor::MarkAfter(c_secondsUntilUnloaded);
    BaseScreen::OnDestroyed();
}

// --- Coming

engine::Routine CometScreen::LoadExtras() {
    AssetBundleManager::LoadAssetBundle(BundleNames::CometScreen);
    while (IsOnItsWay(BundleNames::CometScreen)) co_await engine::NextFrame{};
    m_allCometScenesAreLoaded = true;
    m_displayedRebuyCost = nullptr;
    if (m_uiTweener) m_uiTweener->Play(Tweener::Direction::Reverse);
}

void CometScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    ShowPart(m_gachaTapSequence, false);
    ShowPart(m_cometSummary, false);
    m_listening.Stop();
    m_listening.To(Messages::OnGachaSequenceEnded, this, &CometScreen::OnGachaSequenceEnded);
    const auto* const chest = payload.As<CometScreenPayload>();
    m_gachaPayload = chest ? std::optional(*chest) : std::nullopt;
    m_currentGachaOpeningInstance.reset();
    Comet3DSceneController::PrewarmSceneForGachaType(chest ? std::optional(chest->GachaDetails.GachaVisualBoxType)
                                                           : std::nullopt);
}

void CometScreen::OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowCompleted(payload, stackInteraction);
    MatchInviteLocks::Add(*this);
    StartRoutine(m_gachaPayload ? StartOpening() : GoBackAfterTransition());
    const auto onShown = m_gachaPayload ? m_gachaPayload->ActionOnShowCompleted : nullptr;
    if (onShown) onShown();
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, std::string("EnterCometScreen"));
}

// The manager refuses a step back while screens change.
engine::Routine CometScreen::GoBackAfterTransition() {
    while (m_screenManager->IsActiveTransition()) co_await engine::NextFrame{};
    m_screenManager->GoBack();
    if (!m_screenManager->IsActiveTransition()) FadeInFromBlack();  // there is nothing to go back to
}

engine::Routine CometScreen::StartOpening() {
    SetScreenState(ScreenState::TapSequence);
    co_await engine::NextFrame{};
    while (!m_allCometScenesAreLoaded) co_await engine::NextFrame{};
    PrepareOpening();
    engine::RehearseDrawing(sceneObject());
    if (m_cometScene) engine::RehearseDrawing(*m_cometScene);
    if (m_uiTweener) m_uiTweener->Play(Tweener::Direction::Forward);
    FadeInFromBlack();
    m_gachaTapSequence->StartSequence(*m_currentGachaOpeningInstance);
    if (m_gachaPayload) TrackedResponsesProvider::Instance()->OnBeginOpeningGacha(m_gachaPayload->TrackedResponseId);
}

void CometScreen::PrepareOpening() {
    if (!m_cometScene) {
        if (auto* const stage = m_openingStage.Load<engine::SceneObject>()) m_cometScene = engine::Instantiate(*stage);
    }
    if (m_cometScene) {
        m_comet3DSceneController = m_cometScene->GetComponentBelow<Comet3DSceneController>();
        m_comet3DTouchController = m_cometScene->GetComponentBelow<Comet3DTouchController>();
    }
    const AwardableGachaBox& chest = m_gachaPayload->GachaDetails;
    m_currentGachaOpeningInstance.emplace(
        chest.GachaBoxType, chest.GachaVisualBoxType, chest.GachaAwarded, chest.AlreadyInClientInventory,
        m_comet3DSceneController ? m_comet3DSceneController->LookupGachaOpeningSetup(chest.GachaVisualBoxType)
                                 : Gacha3DOpeningSetup());
    if (const std::optional<ToldHoldings>& before = m_gachaPayload->ToldBefore) {
        m_currentGachaOpeningInstance->BalancesHoldIt |= !before->AreBalancesLatest();
        m_currentGachaOpeningInstance->InventoryHoldsIt |= !before->AreCardsLatest();
    }
    if (m_comet3DTouchController)
        m_comet3DTouchController->OpenGachaOpenInstant(*m_currentGachaOpeningInstance, *m_gachaPayload);
}

// --- The states

void CometScreen::SetScreenState(ScreenState state) {
    CleanUpCurrentState();
    m_screenState = state;
    OpeningComet::SetIsOpeningComet(state != ScreenState::Overview);
}

void CometScreen::CleanUpCurrentState() {
    if (m_screenState == ScreenState::Summary && m_cometSummary) m_cometSummary->CleanupSummary();
}

void CometScreen::OnGachaSequenceEnded() {
    if (m_gachaPayload) TrackedResponsesProvider::Instance()->OnFinishOpeningGacha(m_gachaPayload->TrackedResponseId);
    SetScreenState(ScreenState::Summary);
    ShowPart(m_gachaTapSequence, false);
    if (m_gachaPayload && m_gachaPayload->SkipSummary && m_gachaPayload->GachaDetails.GachaAwarded.RewardCount() <= 1)
        return OnDoneButtonClicked();
    if (!m_cometSummary) return;
    ShowPart(m_cometSummary, true);
    m_cometSummary->InitSummary(m_gachaPayload ? &*m_gachaPayload : nullptr, m_displayedRebuyCost, m_displayedOfferId);
}

void CometScreen::OnDoneButtonClicked() {
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, std::string("CometScreenClosed"));
    StartRoutine(GoBackAfterTransition());  // an empty chest ends at once
}

void CometScreen::GoBack() {
    if (m_screenState == ScreenState::TapSequence) return;
    m_screenState == ScreenState::Summary ? OnDoneButtonClicked() : BaseScreen::GoBack();
}

// --- Another one

void CometScreen::GetAnotherComet() {
    if (!m_gachaPayload) return;
    if (m_gachaPayload->GachaDetails.GachaVisualBoxType != GachaVisualType::PeriodicFree) return BuyAnotherComet();
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    if (!inventory || inventory->GetPeriodicCometCount() <= 0 || !ServerTime::IsServerTimeValid()) return;
    GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic);
}

void CometScreen::BuyAnotherComet() {
    PurchaseProvider::Instance()->StartPurchase(m_gachaPayload->StoreID, m_displayedRebuyCost, m_displayedOfferId, {});
}

// --- Going

void CometScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideStarted(payload, stackInteraction);
    m_listening.Stop();
    CleanUpCurrentState();
    if (m_screenState == ScreenState::TapSequence) LeaveTapSequence();
    MatchInviteLocks::Remove(*this);
}

// What was not seen yet is the player's all the same; the server shows the chest again.
void CometScreen::LeaveTapSequence() {
    StopAllRoutines();
    if (!m_currentGachaOpeningInstance) PlayerInventoryProvider::FetchAgain();  // nothing was counted yet
    m_gachaTapSequence->Abandon();
    PlayerManager::Player().ConsumeAllPendingCurrencies();
    Messaging::Dispatch(Messages::OnInventoryChanged);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    TrackedResponsesProvider::Instance()->OnLeaveCometScreenUncleanly();
    TrackedResponsesProvider::Instance()->RequestResolutionOnHomescreen();  // else it bars the next claim
}

engine::Routine CometScreen::UnLoadExtras() {
    if (m_cometScene) engine::Destroy(m_cometScene.Get());
    co_await engine::NextFrame{};
    UIAssetRelease::Get().RequestUnloadUnusedAssets();
    m_openingStage.UnLoad();
    AssetBundleManager::UnloadAssetBundle(BundleNames::CometScreen, true);
    AssetBundleManager::ForceUnloadAnAssetBundle(BundleNames::CometScreen);
    m_allCometScenesAreLoaded = false;
}

void CometScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    SetScreenState(ScreenState::Overview);
}
