#include "game/meta/events/ui/details/active_event_controller.h"

#include <algorithm>

#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/runtime_downloader.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/dialogs.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/model/ladder/battle_ladder_claims.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/meta/events/ui/ladder/mode_toggler.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "game/widgets/parts.h"
#include "game/widgets/widget_surroundings.h"

namespace {

bool AllowsTaps() {
    return TimedEventsProvider::HasInstance() && TimedEventsProvider::Instance()->AllowUIInteractions();
}

std::optional<CurrencyType> CurrencyOf(const UICostPtr& cost) {
    return cost ? std::optional(cost->CurrencyType()) : std::nullopt;
}

}  // namespace

void ActiveEventController::Describe(engine::TypeBuilder<ActiveEventController>& type) {
    using Controller = ActiveEventController;
    type.Class<engine::Component>("ActiveEventController");
    type.Operation("OnClicked", &Controller::OnClicked);
    type.Operation("OnRequestEnrollClicked", &Controller::OnRequestEnrollClicked);
    type.Operation("OnRequestPurchaseLifeClicked", &Controller::OnRequestPurchaseLifeClicked);
    type.Operation("OnGiveUpClicked", &Controller::OnGiveUpClicked);
    type.Operation("OnStartAgainClicked", &Controller::OnStartAgainClicked);
    type.Operation("OnFinalize", &Controller::OnFinalize);
    type.Operation("OnRulesClicked", &Controller::OnRulesClicked);
    type.Operation("OnClaimFinalLadderGachaClicked", &Controller::OnClaimFinalLadderGachaClicked);
}

void ActiveEventController::OnEnabled() {
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &ActiveEventController::OnEntryUpdated);
}

// --- Into the event

void ActiveEventController::OnClicked() {
    if (!AllowsTaps() || !m_activeEvent) return;
    if (!BundledContentManagerRuntime::CheckEventDataDownloaded(m_activeEvent->DataRequiredForEvent()))
        return OfferDownload();
    TimedEventsDataStore::Instance()->SetLastViewedEventInstance(m_activeEvent->EventInstanceID);
    ScreenManager::Instance()->Show<EventDetailsScreen>(m_activeEvent);
}

void ActiveEventController::OfferDownload() {
    const auto onAnswer = [needed = m_activeEvent->DataRequiredForEvent()](bool yes) {
        if (!yes) return;
        const auto storage = BundledContentManager::PollStorageSpace(c_totalAmountOfMegabytesOfDownload);
        if (BundledContentManager::Refuses(storage)) {
            BundledContentManager::Instance()->DisplayStorageStateMessageIfNeeded(storage,
                                                                                  c_totalAmountOfMegabytesOfDownload);
        } else {
            BundledContentManagerRuntime::Instance()->RequestToDownloadBundleSet(needed, true);
        }
    };
    Ask({.title = "STR_USER_ERROR_MISSING_CONTENT_TITLE",
         .body = "STR_USER_ERROR_MISSING_CONTENT_EVENT_BODY",
         .buttons = {No("STR_BUTTON_NOT_NOW"), Yes("STR_BUTTON_DOWNLOAD_NOW")}},
        onAnswer);
}

void ActiveEventController::OnRequestEnrollClicked() {
    if (!AllowsTaps() || !m_activeEvent) return;
    const UICostPtr cost = m_activeEvent->EntryConfig.NextEntryCostOrNull();
    if (cost && !cost->PlayerCanAffordThis()) {
        DialogDefinition_MiniStore(cost->CurrencyType(), cost->CurrencyAmount().value_or(0), true).EnqueueNow();
        return;
    }
    TimedEventsProvider::Instance()->RequestEnrollmentInEventInstance(m_activeEvent->EventInstanceID, CurrencyOf(cost));
}

// --- Lives

void ActiveEventController::OnRequestPurchaseLifeClicked() {
    if (!AllowsTaps() || BattleLadderModeStateToggler::ScreenTransitionActive()) return;
    const PlayerEventRecordPtr entry = m_activeEvent ? m_activeEvent->GetPrimaryActiveEntry() : nullptr;
    if (!entry || !entry->BattleLadderProgression || !m_activeEvent->BattleLadderProgression) return;
    const LadderPurchaseLifeItem* const offer =
        m_activeEvent->BattleLadderProgression->GetLifePrice(entry->BattleLadderProgression->CurrentWins());
    if (!offer) return;
    const UICostPtr price = UICost::FromKVP(offer->currencyType, offer->cost);
    if (price && VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(price->CurrencyType(), offer->cost, false)) return;
    TimedEventsProvider::Instance()->RequestLifePurchase(m_activeEvent->EventInstanceID, entry->EntryNumber,
                                                         CurrencyOf(price));
}

void ActiveEventController::OnGiveUpClicked() {
    if (BattleLadderModeStateToggler::ScreenTransitionActive() || !m_activeEvent) return;
    const UICostPtr again = m_activeEvent->EntryConfig.NextEntryCostOrNull();
    std::string body;
    if (again && again->CurrencyAmount().value_or(0) > 0)
        body = QM::Text::GetFormatted("STR_EVENTS_DEFEAT_CONTINUE_OFFER_NEW", again->IconAndNumberString());
    const auto onAnswer = [controller = engine::Ref(this)](const DialogChoice& choice) {
        if (controller && choice == "button1") controller->GiveUp();
    };
    UIDialogManager::Instance()->EnqueueGeneralDialog(true, QM::Text::Get("STR_EVENT_USER_WARNING_ONGIVEUP"), "", body,
                                                      QM::Text::Get("STR_NO"), QM::Text::Get("STR_YES"), onAnswer,
                                                      false);
}

void ActiveEventController::OnStartAgainClicked() {
    if (!BattleLadderModeStateToggler::ScreenTransitionActive()) GiveUp();
}

void ActiveEventController::GiveUp() {
    StartRoutine(GiveUpRoutine());
}

// The ladder empties before the eyes of the player.
engine::Routine ActiveEventController::GiveUpRoutine() {
    Messaging::Dispatch(Messages::OnTimedEventPlayerLivesDeclined);
    co_await engine::Until(&BattleLadderModeStateToggler::IsAtRest);
    OnFinalize();
}

void ActiveEventController::OnFinalize() {
    const PlayerEventRecordPtr entry = m_activeEvent ? m_activeEvent->GetPrimaryActiveEntry() : nullptr;
    if (entry) BattleLadderClaimProvider::Instance()->FinalizeWhenClaimed(entry);
}

// --- Rules and comet

void ActiveEventController::OnRulesClicked() {
    if (AllowsTaps() && m_activeEvent && m_activeEvent->UIType() == TimedEventUIType::Generic)
        DialogDefinition_EventRules(m_activeEvent).EnqueueNow();
}

void ActiveEventController::OnClaimFinalLadderGachaClicked() {
    const auto claims = BattleLadderClaimProvider::Instance();
    const int rung = claims->PendingGachaRung();
    const std::vector<RewardItem> granted = claims->GetMostRecentRewardsForPip(rung, true);
    const RewardItem* const chest = FindInstantChest(granted);
    if (!chest) return;
    const GachaDefinition* const kind = GachaManager::GetDefinitionByType(chest->InstantGachaBoxId());
    if (!kind) return claims->OnFinalGachaClaimed();
    CometScreenPayload payload(kind->gachaBoxType, kind->GetVisualDisplayId(),
                               chest->GachaAwarded().value_or(GachaAwarded()), "", false, "", [claims] {
                                   if (claims) claims->OnFinalGachaClaimed();
                               });
    payload.ToldBefore = claims->ToldBeforeGacha();
    CometScreenPayload::ShowWithScreenManager(payload);
    Messaging::Dispatch(Messages::OnTimedEventsBattleLadderRewardsClaimed, rung, granted, true);
}

// --- Entered or not

void ActiveEventStateToggler::Describe(engine::TypeBuilder<ActiveEventStateToggler>& type) {
    type.Class<engine::Component>("ActiveEventStateToggler");
    ENGINE_FIELDS(m_hasEntry, m_noEntry, m_eventRewardCometPanel, m_ladderFinalGachaContentsPanel);
}

void ActiveEventStateToggler::OnEnabled() {
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &ActiveEventStateToggler::OnEntryUpdated);
}

void ActiveEventStateToggler::Populate(const TimedEventInstancePtr& event) {
    m_displayedInstance = event;
    RefreshStates();
}

// Between a failed fetch and the next one nobody knows whether the player has an entry.
void ActiveEventStateToggler::RefreshStates() {
    if (!m_displayedInstance || !TimedEventsDataStore::Instance()->HasGoodData()) return;
    const PlayerEventRecordPtr latest = m_displayedInstance->GetMostRecentEntry();
    const bool isOver = m_displayedInstance->CurrentRunningState() == TimedEventInstance::RunningState::Ended;
    const bool isEntered = (latest && latest->IsActive()) || isOver;
    ShowPart(m_hasEntry, isEntered);
    ShowPart(m_noEntry, !isEntered);
    ShowPart(m_eventRewardCometPanel, m_displayedInstance->HasAnyLinkedVirtualGoods());
    ShowPart(m_ladderFinalGachaContentsPanel, m_displayedInstance->HasFinalGachaInLadder());
}
