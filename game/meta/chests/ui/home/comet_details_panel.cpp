#include "game/meta/chests/ui/home/comet_details_panel.h"

#include <chrono>

#include "engine/device/input.h"
#include "game/core/components/input_qm.h"
#include "game/core/services/season_pass.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/slots/chest_in_slot.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/model/slots/slot_requests.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/ui/home/slot_texts.h"
#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/online/requests/server_time.h"
#include "game/platform/model/notifications/notification.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/tooltips/notification_toast.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "game/widgets/parts.h"

namespace {

constexpr const char* c_vipScreen = "VictoryRewardProgressionScreen";

bool IsAnotherUnlocking() {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    return inventory && inventory->AnyMatchWinGachaUnlocking();
}

bool TakesLongToUnlock(const MatchWinGachaBox* chest) {
    constexpr auto c_worthANotification = std::chrono::minutes(30);
    return chest && chest->IsActivelyUnlocking() && chest->Definition() &&
           chest->Definition()->UnlockDurationTimeSpan() >= c_worthANotification;
}

// Who has begun a long wait may want to be told of its end.
void OfferNotifications() {
    constexpr auto c_source = QM::Notification::NotificationsRequestSource::FirstTimeUserExperience;
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    if (!TutorialProgress::Get().IsLastSetComplete() || !inventory) return;
    if (!std::ranges::any_of(inventory->GetMatchWinGachaBoxList(), &TakesLongToUnlock)) return;
    QM::Notification& notifications = *QM::Notification::Instance();
    if (notifications.HasValidRemoteToken() && !notifications.CanRequestNotifications(true, c_source)) return;
    notifications.RequestNotificationPermission(
        true, false, c_source, [](int /*attempt*/) { DialogDefinition_CometNotifications().EnqueueNow(); });
}

}  // namespace

void CometDetailsPanel::Describe(engine::TypeBuilder<CometDetailsPanel>& type) {
    type.Class<QM::CachedComponent>("CometDetailsPanel");
    ENGINE_FIELDS(m_tweenerGroup, m_canvasGroup, m_frontEndTimer, m_liveTimerDisplay, m_staticSkipTimeDisplay,
                  m_alreadyUnlockingDisplay, m_pendingUnlockState, m_pendingUnlockRequireSkipState, m_unlockingState,
                  m_rewardsPreview, m_arrows, m_shortBackgroundObject, m_defaultBackgroundObject);
    ENGINE_FIELDS(m_queueState, m_queueButton, m_queueStateText, m_goToVIPObject, m_buttons, m_worldAttachOfs);
    type.Member("CometName", &CometDetailsPanel::CometName);
    type.Member("CometFullDuration", &CometDetailsPanel::CometFullDuration);
    type.Member("CometTimeToOpen", &CometDetailsPanel::CometTimeToOpen);
    type.Member("CometTier", &CometDetailsPanel::CometTier);
    type.Member("CometTierName", [](const CometDetailsPanel& panel) { return NameOfChestTier(panel.CometTier()); });
    type.Member("GetNowLabel", &CometDetailsPanel::GetNowLabel);
    type.Operation("OnClicked", &CometDetailsPanel::OnClicked);
    type.Operation("OnQueueClicked", &CometDetailsPanel::OnQueueClicked);
    type.Operation("OnGoToVIPScreenClicked", &CometDetailsPanel::OnGoToVIPScreenClicked);
}

const MatchWinGachaBox* CometDetailsPanel::GachaBox() const {
    return ChestInSlot(m_shownSlotIndex);
}

// --- Coming and going

void CometDetailsPanel::OnEnabled() {
    if (m_frontEndTimer) m_onRefresh = m_frontEndTimer->OnTimerRequestsRefresh.Add([this] { RefreshUI(true); });
}

void CometDetailsPanel::OnDisabled() {
    if (m_frontEndTimer) m_frontEndTimer->OnTimerRequestsRefresh.Remove(m_onRefresh);
}

void CometDetailsPanel::Show(int slotIndex, engine::Vec3 /*position*/) {
    Messaging::Dispatch(Messages::OnHideAllToasts);
    m_shownSlotIndex = slotIndex;
    m_changed.Note();
    for (int i = 0; i < std::ssize(m_arrows); ++i) ShowPart(m_arrows[static_cast<std::size_t>(i)], i == slotIndex);
    const bool hasLearntAll = TutorialProgress::Get().IsLastSetComplete();
    ShowPart(m_defaultBackgroundObject, hasLearntAll);
    ShowPart(m_shortBackgroundObject, !hasLearntAll);
    RefreshUI(true);
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "ShowCometDetailsPanel");
    if (!m_isShowing && m_tweenerGroup) m_tweenerGroup->Play(ITweenable::Direction::Forward);
    m_isShowing = true;
    m_canvasGroup->SetBlocksRaycasts(true);
}

void CometDetailsPanel::Hide(bool instant) {
    m_changed.Note();
    if (m_tweenerGroup) m_tweenerGroup->PlayOrSkip(false, instant);
    m_isShowing = false;
    m_canvasGroup->SetBlocksRaycasts(false);
    if (instant) return sceneObject().SetActive(false);
    StartRoutine(DeactivateOnceHidden());
}

bool CometDetailsPanel::CloseIfOpen() {
    if (!m_isShowing) return false;
    Hide(false);
    return true;
}

engine::Routine CometDetailsPanel::DeactivateOnceHidden() {
    while (m_canvasGroup->Alpha() > 0) co_await engine::NextFrame{};
    if (!m_isShowing) sceneObject().SetActive(false);
}

void CometDetailsPanel::OnUpdate() {
    if (!m_isShowing) return;
    if (ScreenManager::IsInstanceCreated() && ScreenManager::Instance()->IsActiveTransition()) return Hide(true);
    if (!engine::Input::PointerReleased() || IsStillTapped()) return;
    const engine::Vec3 released = QM::Input_QM::PrimaryTouchPosition();
    if (!cachedRectTrans()->ContainsScreenPoint({released.x, released.y}, UICamera::GetMainUICamera())) Hide(false);
}

void CometDetailsPanel::SetPanelPosition(engine::Vec2 position) {
    cachedRectTrans()->SetAnchoredPosition(position + m_worldAttachOfs);
}

// --- What it shows

void CometDetailsPanel::RefreshUI(bool showNewBoxes) {
    const MatchWinGachaBox* const chest = GachaBox();
    if (!chest) return Hide(false);
    RefreshQueue(*chest);
    if (chest->IsUnlockCompleted()) {
        Hide(false);
        Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, showNewBoxes);
        return;
    }
    ShowActions(*chest);
    ShowPart(m_rewardsPreview, chest->gachaGuaranteedContents.has_value());
    if (m_rewardsPreview && chest->gachaGuaranteedContents) m_rewardsPreview->Populate(*chest->gachaGuaranteedContents);
    DataBinding::MarkChanged(*this);
}

void CometDetailsPanel::RefreshQueue(const MatchWinGachaBox& chest) {
    const bool vip = SeasonPass::IsVip();
    const bool hasVipScreen =
        ScreenManager::IsInstanceCreated() && ScreenManager::Instance()->GetScreenTypeByName(c_vipScreen);
    ShowPart(m_goToVIPObject, !vip && hasVipScreen && TutorialProgress::Get().IsLastSetComplete());
    ShowPart(m_queueState, vip);
    if (!vip) return;
    if (m_queueButton) {
        m_queueButton->SetInteractable(!m_gachaActionPending && IsAnotherUnlocking() && !chest.isQueued &&
                                       !chest.isUnlocking);
        m_queueButton->SetTextManual(
            QM::Text::Get(chest.isQueued ? "STR_COMET_HOMESCREEN_IS_QUEUED" : "STR_COMET_HOMESCREEN_QUEUE"));
    }
    if (m_queueStateText) {
        m_queueStateText->SetText(QM::Text::Get(chest.IsActivelyUnlocking()
                                                    ? "STR_COMET_HOMESCREEN_IS_UNLOCKING_EXPLAIN"
                                                : chest.isQueued ? "STR_COMET_HOMESCREEN_IS_QUEUED_EXPLAIN"
                                                                 : "STR_COMET_HOMESCREEN_QUEUE_EXPLAIN"));
    }
}

void CometDetailsPanel::ShowActions(const MatchWinGachaBox& chest) {
    const bool mayStart = !chest.isUnlocking && !IsAnotherUnlocking();
    ShowPart(m_alreadyUnlockingDisplay, false);
    ShowPart(m_unlockingState, false);
    ShowPart(m_liveTimerDisplay, chest.isUnlocking);
    ShowPart(m_staticSkipTimeDisplay, mayStart);
    ShowPart(m_pendingUnlockState, mayStart);
    ShowPart(m_pendingUnlockRequireSkipState, !mayStart);
    if (chest.isUnlocking && m_frontEndTimer) m_frontEndTimer->Start(chest.EndTime());
}

std::string CometDetailsPanel::CometName() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest ? CometDefinition::Get(chest->gachaBoxType).LocalizedName() : std::string();
}

std::string CometDetailsPanel::CometFullDuration() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest ? CountdownText(chest->UnlockDuration()) : std::string();
}

std::string CometDetailsPanel::CometTimeToOpen() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest ? UnlockTimeText(*chest) : std::string();
}

int CometDetailsPanel::CometTier() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest && chest->gachaGuaranteedContents ? chest->gachaGuaranteedContents->GachaTier : 0;
}

std::string CometDetailsPanel::GetNowLabel() const {
    const MatchWinGachaBox* const chest = GachaBox();
    return chest ? GetNowText(*chest) : std::string();
}

// --- What the player does

bool CometDetailsPanel::IgnoresClicks() const {
    return !ServerTime::IsServerTimeValid() || (m_tweenerGroup && m_tweenerGroup->IsTweening()) || !GachaBox() ||
           m_gachaActionPending;
}

CometDetailsPanel::GachaClaimAction CometDetailsPanel::NextAction(const MatchWinGachaBox& chest) {
    using enum GachaClaimAction;
    if (chest.IsUnlockCompleted()) return ClaimNowTimerAtZero;
    if (!chest.isUnlocking && !IsAnotherUnlocking()) return StartCountdownTimer;
    if (!PlayerManager::Player().CanAfford(CurrencyType::hardCurrency, GetNowHardCurrencyCost(chest)))
        return CantAffordInstantClaim;
    return chest.isUnlocking ? RushUsingCurrency : ClaimNowUsingCurrency;
}

void CometDetailsPanel::OnClicked() {
    if (IgnoresClicks()) return;
    // The other slots may have changed since the buttons were drawn: nobody pays by one that says "Start".
    const bool starts = NextAction(*GachaBox()) == GachaClaimAction::StartCountdownTimer;
    if (m_pendingUnlockState && m_pendingUnlockState->IsActive() != starts) return RefreshUI(true);
    const int price = GetNowHardCurrencyCost(*GachaBox());
    switch (NextAction(*GachaBox())) {
        case GachaClaimAction::None:
            break;
        case GachaClaimAction::StartCountdownTimer:
            StartUnlock();
            break;
        case GachaClaimAction::ClaimNowTimerAtZero:
            SetActionPending(true);
            Claim(m_shownSlotIndex);
            break;
        case GachaClaimAction::CantAffordInstantClaim:
            VirtualCurrencyTopupChecker::DisplayTopup(CurrencyType::hardCurrency, price, false);
            break;
        case GachaClaimAction::ClaimNowUsingCurrency:
        case GachaClaimAction::RushUsingCurrency:
            Rush(price);
            break;
    }
    Hide(false);
}

void CometDetailsPanel::OnQueueClicked() {
    if (IgnoresClicks()) return;
    if (SeasonPass::IsVip() && !GachaBox()->isQueued && IsAnotherUnlocking()) StartUnlock();
}

void CometDetailsPanel::OnGoToVIPScreenClicked() {
    ScreenManager::Instance()->Show(c_vipScreen);
}

void CometDetailsPanel::StartUnlock() {
    SetActionPending(true);
    StartMatchWinBoxUnlock(m_shownSlotIndex, [self = engine::Ref(this), slot = m_shownSlotIndex](SlotAnswer answer) {
        if (self) self->OnUnlockStarted(slot, answer);
    });
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "GachaUnlock");
}

void CometDetailsPanel::OnUnlockStarted(int slotIndex, SlotAnswer answer) {
    SetActionPending(false);
    if (m_isShowing) RefreshUI(true);  // "Queue" leaves it open
    if (answer != SlotAnswer::Done && answer != SlotAnswer::Outdated)
        TellOfSlotFailure(answer, "STR_COMET_DIALOG_ERRORUNLOCK");
    if (answer != SlotAnswer::Done) return;
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "ReadyToRushComet");
    Messaging::Dispatch(Messages::OnCometUnlockRegular, slotIndex);
    OfferNotifications();
}

void CometDetailsPanel::Rush(int price) {
    SetActionPending(true, true);
    RushMatchWinBox(m_shownSlotIndex, price, [self = engine::Ref(this), slot = m_shownSlotIndex](SlotAnswer answer) {
        if (self) self->OnRushed(slot, answer);
    });
}

void CometDetailsPanel::OnRushed(int slotIndex, SlotAnswer answer) {
    if (answer != SlotAnswer::Done) {
        SetActionPending(false);
        TellOfSlotFailure(answer, "STR_COMET_DIALOG_CLAIMINGFAIL");
        return;
    }
    if (!TutorialProgress::Get().IsLastSetComplete() && TutorialsManager_QM::HasInstance())
        TutorialsManager_QM::Instance()->SetCometRushed(true);
    Claim(slotIndex);
}

void CometDetailsPanel::Claim(int slotIndex) {
    const auto onAnswer = [self = engine::Ref(this)](bool /*gotData*/) {
        if (self) self->SetActionPending(false);
    };
    if (!GachaManager::Instance()->ClaimAndOpen(GachaClaimType::MatchWin, slotIndex, onAnswer)) SetActionPending(false);
}

void CometDetailsPanel::SetActionPending(bool pending, bool spinner) {
    m_gachaActionPending = pending;
    for (const engine::Ref<UIButton_Cor>& button : m_buttons) {
        if (button) button->SetInteractable(!pending);
    }
    if (pending && spinner) m_claimInProgressBlockingSpinner.Show("STR_CLAIMING");
    if (!pending) m_claimInProgressBlockingSpinner.Clear();
}
