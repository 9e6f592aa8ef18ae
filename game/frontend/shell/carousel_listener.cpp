#include "game/frontend/shell/carousel_listener.h"

#include <utility>

#include "game/appflow/states/corvane_fsm.h"
#include "game/core/messages/application_messages.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_messages.h"
#include "game/sim/replay/replay.h"
#include "game/social/presence/presence.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

void FrontEndCarouselListener::Describe(engine::TypeBuilder<FrontEndCarouselListener>& type) {
    type.Class<ButtonHandlerState>("FrontEndCarouselListener");
    ENGINE_FIELDS(m_frontendUIController);
}

void FrontEndCarouselListener::Listen() {
    m_listening.To(Messages::OnFENotificationCountChange, this, &FrontEndCarouselListener::OnFENotificationCountChange);
    m_listening.To(Messages::OnStartMatchmaking, this, &FrontEndCarouselListener::OnStartMatchmaking);
    m_listening.To(Messages::OnPrepareGameComplete, this, &FrontEndCarouselListener::OnPrepareGameComplete);
    m_listening.To(Messages::OnFetchedReplayData, this, &FrontEndCarouselListener::OnFetchedReplayData);
    m_listening.To(Messages::OnShopButtonClicked, this, &FrontEndCarouselListener::OnShopButtonClicked);
    m_listening.To(Messages::OnReloadGame, this, &FrontEndCarouselListener::Finish);
}

void FrontEndCarouselListener::OnStarted() {
    if (!CorvaneFSM::IsInstanceValid()) return;  // the scene is only looked at
    ButtonHandlerState::OnStarted();
    CorvaneFSM::Instance()->ReloadHandler().SetReloadType(ReloadRequired::ReloadType::FadingOut);
    Listen();
    OwnPresence::Set("FE");
    m_running = true;
}

void FrontEndCarouselListener::OnUpdate() {
    if (MatchmakingManager::IsInstanceValid()) MatchmakingManager::Instance()->Refresh();
}

void FrontEndCarouselListener::OnFENotificationCountChange(const std::string& screenID) {
    m_frontendUIController->UpdateNotificationCounter(screenID);
}

// --- Leaving

void FrontEndCarouselListener::OnStartMatchmaking(const std::string& /*endPoint*/) {
    ApplicationFlow::Get().UpdateState(GameStates::None);
}

void FrontEndCarouselListener::OnPrepareGameComplete() {
    m_exitViaMatchMaking = true;
    if (const engine::Ref<ScreenFade> fade = ScreenFade::Instance()) fade->FadeOutImmediate();
    Finish();
}

void FrontEndCarouselListener::Finish() {
    if (!std::exchange(m_running, false)) return;
    ButtonHandlerState::Finish();
    SimpleCanvasFader* const fader = m_frontendUIController->CanvasFader();
    if (!std::exchange(m_exitViaMatchMaking, false) && fader) fader->Hide();
    m_listening.Stop();
    m_frontendUIController->Exit();
}

// --- The store

bool FrontEndCarouselListener::OnButtonClicked(const std::string& buttonID, ButtonHandler* /*button*/) {
    if (buttonID != "buyCurrency_soft" && buttonID != "buyCurrency_hard") return false;
    if (UIDialogManager::Instance()->IsDialogActiveOrQueued() || OpeningComet::IsOpeningComet()) return false;
    const CurrencyType currency =
        buttonID == "buyCurrency_soft" ? CurrencyType::softCurrency : CurrencyType::hardCurrency;
    DialogDefinition_MiniStore(currency, 0, false).EnqueueNow();
    return true;
}

void FrontEndCarouselListener::OnShopButtonClicked(const StoreItemPtr& storeItem, const UICostPtr& displayedCost) {
    if (!storeItem) return;
    if (storeItem->IsDailyDeal()) {
        FrontEndUIScene::ShowDailyDealDetailsDialog(storeItem, displayedCost);
    } else if (storeItem->IsComet()) {
        FrontEndUIScene::ShowCometDetailsDialog(storeItem, displayedCost);
    } else if (!storeItem->IsCurrencyPack()) {
        FrontEndUIScene::ShowPackDetailsDialog(storeItem, displayedCost, true);
    } else {
        ExplainCurrencyPack(*storeItem);
    }
    Messaging::Dispatch(Messages::OnOpenDetailsClicked);
}

void FrontEndCarouselListener::ExplainCurrencyPack(const StoreItem& pack) {
    if (!CorvaneTooltip::Instance()) return;
    const CurrencyType currency = CurrencyHelper::GetCurrencyTypeFromString(pack.RewardItems().front().CurrencyType());
    const CurrencyAssetSet& assets = CurrencyAssets::GetAssets(currency);
    CorvaneTooltip::Instance()->ShowStandardMode(assets.GetNameString(),
                                                 CurrencyHelper::GetTooltipDescription(currency), assets.UISprite,
                                                 engine::RectTransform::Of(sceneObject()), {}, true);
}

// --- Replays

// By now the player may be on the way into a battle, or into another replay.
void FrontEndCarouselListener::StartLocalMatch_Replay(std::shared_ptr<GameReplay> replay) {
    const MatchmakingState search = MatchmakingManager::Instance()->State();
    const bool isFree = search == MatchmakingState::Idle || search == MatchmakingState::Cancelling;
    if (!isFree || !GameManager::Instance()->IsInIdleState()) return;
    Messaging::Dispatch(Messages::OnAutoRejectAllPrivateMatchInvites);
    GameManager::Instance()->SetReplay(std::move(replay));
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Replay,
                                               MatchmakingManager::MatchEntryPoint::Replay);
}

void FrontEndCarouselListener::OnFetchedReplayData(const QM::QMDataObjectPtr& replayData) {
    if (!replayData) return;
    const auto replay = std::make_shared<GameReplay>(replayData);
    if (replay->IsValid() && replay->IsCompatible()) StartLocalMatch_Replay(replay);
}

void FrontEndCarouselListener::LaunchDebugReplay(const std::string& sessionId) {
    GSRequestTracker::Send(Replay_RequestDataRequest(sessionId), &OnRequestReplayDataComplete);
}

void FrontEndCarouselListener::OnRequestReplayDataComplete(const services::BackendAnswer& response) {
    if (response.HasErrors()) {
        UIDialogManager::Instance()->EnqueueInfoDialog(true, "#Error#", "#Error requesting replay data.#",
                                                       QM::Text::Get("STR_OK"));
        return;
    }
    Messaging::Dispatch(Messages::OnFetchedReplayData, ToDataObject(response.ScriptData().Get("replayData")));
}
