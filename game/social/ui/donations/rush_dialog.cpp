#include "game/social/ui/donations/rush_dialog.h"

#include "game/core/services/internet.h"
#include "game/core/text/text.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/parts.h"

void UIDialog_CardRequestRushTimer::Describe(engine::TypeBuilder<UIDialog_CardRequestRushTimer>& type) {
    using Self = UIDialog_CardRequestRushTimer;
    type.Class<UIDialog>("UIDialog_CardRequestRushTimer");
    ENGINE_FIELDS(m_timer, m_timerSubtraction, m_advertButton, m_currencyButton, m_advertNotice, m_reductionLabel,
                  m_pendingResponseSpinner);
    type.Operation("OnRushViaAdvertClicked", &Self::OnRushViaAdvertClicked);
    type.Operation("OnRushViaCurrencyClicked", &Self::OnRushViaCurrencyClicked);
}

void UIDialog_CardRequestRushTimer::Fill(const DialogDefinition_CardRequestRushTimer& /*definition*/) {
    SetRushMethodBeingProcessed(std::nullopt);
    RefreshUI();
}

void UIDialog_CardRequestRushTimer::OnDismiss() {
    UIDialog::OnDismiss();
    m_latestKnownEndTime.reset();
}

// --- What it shows

void UIDialog_CardRequestRushTimer::RefreshUI() {
    const CardDonationHelper::RequestBlockData wait = CardDonationHelper::GetCardRequestBlockData();
    if (!wait.endTime) return CloseNow();
    m_timer->SetEndTime(*wait.endTime);
    if (m_latestKnownEndTime > wait.endTime) {
        m_timerSubtraction->PlayTimeDifferenceEffect(
            std::chrono::duration_cast<TimeLeft>(*m_latestKnownEndTime - *wait.endTime));
    }
    m_latestKnownEndTime = wait.endTime;
    m_price.reset();
    ShowPrice();
    m_currencyButton->SetInteractable(m_price && !wait.rushedWithCurrency);
    ShowAdvertOffer(wait.rushedWithAdvert);
}

// It falls while one looks at it.
void UIDialog_CardRequestRushTimer::ShowPrice() {
    const auto price = CardDonationHelper::GetRushPrice(*m_latestKnownEndTime);
    if (!price || (m_price && m_price->amount == price->amount)) return;
    m_price = price;
    m_currencyButton->SetTextFormatted("{0} {1}", CurrencyAssets::GetInlineSprite(price->currency), price->amount);
}

void UIDialog_CardRequestRushTimer::ShowAdvertOffer(bool isUsed) {
    const bool isReady = AdvertisingProvider::Instance()->IsAdReady(c_advertPlacementId);
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    ShowPart(m_advertButton, isReady || isUsed);  // where there is none at all, only gems help
    ShowPart(m_advertNotice, isReady || isUsed);
    m_advertButton->SetInteractable(isReady && !isUsed);
    ShowPart(m_reductionLabel, !isUsed);
    if (settings) {
        m_reductionLabel->SetText(QM::Text::GetFormatted(
            "STR_DONATION_SPEEDUP_TIMER_REDUCTION", settings->requestTimeIntervalConfig.rushPercentageToReduceTimeBy));
    }
}

void UIDialog_CardRequestRushTimer::OnUpdate() {
    UIDialog::OnUpdate();
    if (!m_latestKnownEndTime || m_rushMethodBeingProcessed || !IsCurrentlyVisible()) return;
    if (ServerTime::UTCTimeNowOrOfDevice() >= *m_latestKnownEndTime) return CloseNow();
    ShowPrice();
}

void UIDialog_CardRequestRushTimer::SetRushMethodBeingProcessed(std::optional<RushMethod> method) {
    m_rushMethodBeingProcessed = method;
    if (!m_pendingResponseSpinner) return;
    m_pendingResponseSpinner->SkipReverse();
    if (method) m_pendingResponseSpinner->Play(Tweener::Direction::Forward);
}

// --- Shortening it

void UIDialog_CardRequestRushTimer::OnRushViaAdvertClicked() {
    if (m_rushMethodBeingProcessed) return;
    AdvertisingProvider::Instance()->ShowAdvert(c_advertPlacementId,
                                                WhileAlive(this, &UIDialog_CardRequestRushTimer::OnAdvertCompleted));
}

void UIDialog_CardRequestRushTimer::OnAdvertCompleted(AdvertisingProvider::ShowResult result) {
    if (result == AdvertisingProvider::ShowResult::Finished) StartRoutine(RushOnceOnline());
}

// An advert may take long enough for the connection to go.
engine::Routine UIDialog_CardRequestRushTimer::RushOnceOnline() {
    co_await engine::Until([] {
        return QM::Internet::IsConnected() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible() &&
               ServerTime::IsServerTimeValid();
    });
    if (!m_rushMethodBeingProcessed) Rush(RushMethod::Advert);
}

void UIDialog_CardRequestRushTimer::OnRushViaCurrencyClicked() {
    if (m_rushMethodBeingProcessed || !m_price) return;
    if (VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(m_price->currency, m_price->amount, true)) return CloseNow();
    Rush(RushMethod::Payment);
}

void UIDialog_CardRequestRushTimer::Rush(RushMethod method) {
    const bool isSent = CardDonationsRushRequestBlockTimerProvider::Instance()->Send(
        method == RushMethod::Advert, WhileAlive(this, &UIDialog_CardRequestRushTimer::OnRushResponseReceived));
    if (isSent) SetRushMethodBeingProcessed(method);
}

void UIDialog_CardRequestRushTimer::OnRushResponseReceived(bool success, const RushedRequestWait* /*rush*/,
                                                           const std::string& rawError) {
    const std::optional<RushMethod> method = m_rushMethodBeingProcessed;
    SetRushMethodBeingProcessed(std::nullopt);
    if (!success || !rawError.empty() || !method) return CloseNow();
    if (!IsCurrentlyVisible()) return;
    method == RushMethod::Payment ? CloseSelfIfVisible("rushedWithCurrency") : RefreshUI();
}
