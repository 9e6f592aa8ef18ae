/*
 * The state of one slot's chest is shown here, and its unlocking is shortened with gems or an
 * advert. Set binds the panel to a slot and starts or stops the timer; the timer's refresh then
 * keeps button and labels current and reports when the chest is done. Gems and adverts both end in
 * OnRushed, which tells of failures and calls Set again to show the new state. The chest is looked
 * up by slot number at each use, so no pointer to it outlives a call.
 */
#include "game/meta/chests/ui/opening/comet_overview_panel.h"

#include <algorithm>
#include <chrono>

#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/slots/chest_in_slot.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/meta/chests/ui/home/advert_offer.h"
#include "game/meta/chests/ui/home/slot_texts.h"
#include "game/meta/chests/ui/opening/stage/comet_camera_controller.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/parts.h"

void CometOverviewPanel::Describe(engine::TypeBuilder<CometOverviewPanel>& type) {
    type.Class<engine::Component>("CometOverviewPanel");
    ENGINE_FIELDS(m_canvasGroup, m_frontEndTimer, m_worldAttachPoint, m_worldAttachOffset, m_getNowButton,
                  m_timeReducedTween, m_timeOldText, m_timeDifferenceText, m_timeDifferenceTweener);
    type.Member("StatusStringID", &CometOverviewPanel::StatusStringID);
    type.Member("GetNowLabel", &CometOverviewPanel::GetNowLabel);
    type.Operation("OnGetNowClicked", &CometOverviewPanel::OnGetNowClicked);
    type.Operation("AttemptShowAdvertDialog", &CometOverviewPanel::AttemptShowAdvertDialog);
}

// --- The chest. Every answer replaces the slots, so the panel remembers its number alone.

const MatchWinGachaBox* CometOverviewPanel::GachaBox() const {
    return ChestInSlot(m_slotIndex);
}

const MatchWinGachaBox* CometOverviewPanel::UnlockingBox() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest && chest->IsActivelyUnlocking() ? chest : nullptr;
}

const MatchWinGachaBox* CometOverviewPanel::ReducibleBox() const {
    const MatchWinGachaBox* const chest = UnlockingBox();
    // Without a valid server time no chest counts as reducible, whatever time it has left.
    const bool pays = chest && ServerTime::IsServerTimeValid() &&
                      chest->GetTimeRemaining() >= std::chrono::seconds(c_minimumAdvertUnlockTime);
    return pays ? chest : nullptr;
}

// --- What it shows

void CometOverviewPanel::OnEnabled() {
    // The token is kept because OnDisabled needs it to take this handler off again.
    m_onRefresh = m_frontEndTimer->OnTimerRequestsRefresh.Add([this] { OnTimerRequestsRefresh(); });
}

void CometOverviewPanel::OnDisabled() {
    m_frontEndTimer->OnTimerRequestsRefresh.Remove(m_onRefresh);
    // Disabling may cut the tween short, and its end would otherwise be what hides these labels.
    ShowTimeDifference(false);
}

void CometOverviewPanel::Set(int slotIndex) {
    m_slotIndex = slotIndex;
    const MatchWinGachaBox* const chest = GachaBox();
    const bool hasNothingToDo = !chest || chest->IsUnlockCompleted();
    SetInteractive(!hasNothingToDo);
    if (hasNothingToDo) {
        // An empty slot or a finished chest ends the round, so the next chest in this slot may
        // offer an advert again.
        m_hasShownAdvertDialog = m_advertWasSuccessful = false;
        m_frontEndTimer->Stop();
    } else if (ServerTime::IsServerTimeValid()) {
        m_frontEndTimer->Start(chest->EndTime());
    }
    // The timer's parent is switched, so what stands around the timer goes with it. A stored chest
    // shows none.
    m_frontEndTimer->transform().Parent()->sceneObject().SetActive(UnlockingBox() != nullptr);
    Refresh();
}

void CometOverviewPanel::SetInteractive(bool interactive) {
    m_canvasGroup->SetBlocksRaycasts(interactive);
    m_canvasGroup->SetInteractable(interactive);
}

void CometOverviewPanel::Refresh() {
    // The button also waits until the last tutorial set is complete.
    ShowPart(m_getNowButton, UnlockingBox() && TutorialProgress::Get().IsLastSetComplete());
    DataBinding::MarkChanged(*this);
}

void CometOverviewPanel::OnTimerRequestsRefresh() {
    Refresh();
    const MatchWinGachaBox* const chest = GachaBox();
    // The timer may run out without an answer from a request, so the change is announced from
    // here.
    if (chest && chest->IsUnlockCompleted()) Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
}

std::string CometOverviewPanel::StatusStringID() const {
    const MatchWinGachaBox* const chest = GachaBox();
    if (!chest) return "STR_COMET_SCREEN_EMPTY";
    // Tested before the unlocking state, so a finished chest reads as unlocked in either case.
    if (chest->IsUnlockCompleted()) return "STR_COMET_SCREEN_UNLOCKED";
    return chest->IsActivelyUnlocking() ? "STR_COMET_SCREEN_UNLOCKING" : "STR_COMET_SCREEN_STORED";
}

std::string CometOverviewPanel::GetNowLabel() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest ? GetNowText(*chest) : std::string();
}

// Beside its comet, wherever the camera sees that.
void CometOverviewPanel::OnLateUpdate() {
    const CometCameraController* const camera = CometCameraController::Instance();
    auto* const place = dynamic_cast<engine::RectTransform*>(&transform());
    const auto* const screen = dynamic_cast<engine::RectTransform*>(transform().Parent());
    if (!camera || !camera->Camera() || !place || !screen || !m_worldAttachPoint) return;
    // The viewport position is a share of the view, scaled here to the parent's size: 0.5 across a
    // parent 1920 wide gives 960.
    const engine::Vec3 seen = camera->Camera()->WorldToViewport(m_worldAttachPoint->Position() + m_worldAttachOffset);
    place->SetAnchoredPosition({seen.x * screen->GetRect().width, seen.y * screen->GetRect().height});
}

// --- Gems

void CometOverviewPanel::OnGetNowClicked() {
    const MatchWinGachaBox* const chest = UnlockingBox();
    // A second click is ignored until OnRushed has cleared the mark, so one chest isn't paid for
    // twice.
    if (m_requestPending || !chest) return;
    // Worked out at the click, and the same price is used for the check, the top-up and the
    // request.
    const int price = GetNowHardCurrencyCost(*chest);
    if (!PlayerManager::Player().CanAfford(CurrencyType::hardCurrency, price))
        return VirtualCurrencyTopupChecker::DisplayTopup(CurrencyType::hardCurrency, price, false);
    // Set before the request goes out; if the answer came within the call, setting it afterwards
    // would leave the panel blocked.
    m_requestPending = true;
    RushMatchWinBox(m_slotIndex, price, WhileAlive(this, &CometOverviewPanel::OnRushed));
}

void CometOverviewPanel::OnRushed(SlotAnswer answer) {
    m_requestPending = false;
    // Read and cleared in one step, so that a later answer to gems isn't taken for one to an
    // advert.
    const bool fromAdvert = std::exchange(m_advertWasSuccessful, false);
    if (answer != SlotAnswer::Done) TellOfSlotFailure(answer, "STR_COMET_DIALOG_CLAIMINGFAIL");
    // Goes before Set, which restarts the timer with the new end, while the effect reads the time
    // from before the cut.
    if (answer == SlotAnswer::Done && fromAdvert) PlayTimeDifferenceEffect();
    Set(m_slotIndex);
}

// --- An advert

bool CometOverviewPanel::AttemptShowAdvertDialog() {
    // The chest must have more than the minimum time left, adverts to spare and an ad that is
    // ready; while a comet is being opened nothing is offered.
    const MatchWinGachaBox* const chest = ReducibleBox();
    if (!chest || m_hasShownAdvertDialog || OpeningComet::IsOpeningComet() || chest->askedForAdvert ||
        chest->advertsWatched >= chest->MaximumAdverts() ||
        chest->GetTimeRemaining() <= std::chrono::seconds(c_minimumAdvertUnlockTime) ||
        !AdvertisingProvider::Instance()->IsAdReady(chest->AdvertPlacementType())) {
        return false;
    }
    // Marked when offered, not when watched, so declining also uses up the one offer for this
    // chest.
    m_hasShownAdvertDialog = true;
    OfferAdvertFor(m_slotIndex, [panel = engine::Ref(this)](std::optional<SlotAnswer> answer) {
        // The panel may be gone by the time the advert ends, and without an answer there is
        // nothing to update.
        if (!panel || !answer) return;
        panel->m_advertWasSuccessful = true;
        panel->OnRushed(*answer);
    });
    return true;
}

void CometOverviewPanel::PlayTimeDifferenceEffect() {
    if (m_timeReducedTween) m_timeReducedTween->Play(Tweener::Direction::Forward);
    const MatchWinGachaBox* const chest = GachaBox();
    if (!chest || !m_timeOldText || !m_timeDifferenceText) return;
    const TimeLeft before = m_frontEndTimer->TimeRemainingLastFrame();
    m_timeOldText->SetText(CountdownText(before));
    // Capped at what was left: if 20 minutes remained and the advert takes off 30, the label shows
    // 20.
    m_timeDifferenceText->SetText("-" + CountdownText(std::min(before, TakenOffByAdvert(*chest))));
    ShowTimeDifference(true);
    // Assigned, not added, so playing the effect again doesn't pile up handlers.
    if (m_timeDifferenceTweener) m_timeDifferenceTweener->OnTweenFinish = [this] { ShowTimeDifference(false); };
}

void CometOverviewPanel::ShowTimeDifference(bool shown) {
    ShowPart(m_timeOldText, shown);
    ShowPart(m_timeDifferenceText, shown);
}
