#include "game/social/ui/panels/card_donation_request_panel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/text/wording.h"
#include "game/widgets/parts.h"

void FeedEventPanel_CardDonationRequest::Describe(engine::TypeBuilder<FeedEventPanel_CardDonationRequest>& type) {
    using Self = FeedEventPanel_CardDonationRequest;
    type.Class<FeedEventPanel>("FeedEventPanel_CardDonationRequest");
    ENGINE_FIELDS(m_headerLabel, m_unitNameLabel, m_unitCardView, m_localCountText, m_progressBar, m_progressText,
                  m_timer, m_remainingDonationsText, m_donationButton, m_enableWhenIncomplete, m_enableWhenComplete,
                  m_donateAutoTapIntervalCurve, m_donateFinalizeInterval, m_audioOnCardGiven, m_audioOnFilled);
    type.Operation("OnDonateButtonPressed", &Self::OnDonateButtonPressed);
    type.Operation("OnDonateButtonReleased", &Self::OnDonateButtonReleased);
}

// --- Its life

void FeedEventPanel_CardDonationRequest::OnEnabled() {
    FeedEventPanel::OnEnabled();
    m_inventory.To(Messages::OnInventoryChanged, this, &FeedEventPanel_CardDonationRequest::OnInventoryChanged);
}

void FeedEventPanel_CardDonationRequest::OnDisabled() {
    FeedEventPanel::OnDisabled();
    m_inventory.Stop();
    m_totalTimesTapped = 0;
    m_donateButtonIsPressed = false;
}

// The backend tells of an own request's end once somebody asks.
void FeedEventPanel_CardDonationRequest::OnDestroyed() {
    constexpr std::chrono::seconds c_justBefore(5);
    const auto request = Request();
    if (request && ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() > request->EndTime() - c_justBefore) {
        CardDonationHelper::TryCleanupDonationAndDisplayCompletionDialog<SocialScreen>();
    }
    FeedEventPanel::OnDestroyed();
}

std::shared_ptr<FeedEventCardDonationRequest> FeedEventPanel_CardDonationRequest::Request() const {
    return std::dynamic_pointer_cast<FeedEventCardDonationRequest>(FeedEvent());
}

bool FeedEventPanel_CardDonationRequest::IsOwnRequest() const {
    return GameServerBackend::IsInstanceValid() && FeedEvent()->PlayerId() == GameServerBackend::Instance()->UserId();
}

bool FeedEventPanel_CardDonationRequest::IsComplete(const FeedEventCardDonationRequest& request) {
    return request.ReceivedCount() >= request.RequestedCount();
}

bool FeedEventPanel_CardDonationRequest::HasExpired(const FeedEventCardDonationRequest& request) {
    return !IsComplete(request) &&
           (!ServerTime::IsServerTimeValid() || ServerTime::UTCTimeNow() >= request.ExpiryTime());
}

// --- What it shows

// While cards are being given, it shows more than the backend knows.
void FeedEventPanel_CardDonationRequest::Refresh() {
    FeedEventPanel::Refresh();
    if (m_totalTimesTapped == 0 && !m_waitingForServerResponse) PopulateInFull(false);
}

void FeedEventPanel_CardDonationRequest::PopulateInFull(bool inventoryChanged) {
    const auto request = Request();
    if (!request || !request->UnitDef()) return;
    if (!m_hasPreviouslyRefreshedUi) ShowWhatStays(*request);
    const bool isComplete = IsComplete(*request);
    for (const auto& part : m_enableWhenIncomplete) ShowPart(part, !isComplete);
    for (const auto& part : m_enableWhenComplete) ShowPart(part, isComplete);
    const int owned = ShowOwnedCards(*request, inventoryChanged);
    const int remaining = ShowWhatMayBeGiven(*request, owned);
    ShowProgress(*request);
    ShowPart(m_timer, !isComplete);
    m_timer->SetEndTime(request->ExpiryTime());
    ShowDonateButton(*request, owned, remaining);
    m_hasPreviouslyRefreshedUi = true;

    const bool isOver = ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() >= request->EndTime();
    if (IsOwnRequest() && (isComplete || isOver)) {
        CardDonationHelper::TryCleanupDonationAndDisplayCompletionDialog<SocialScreen>();
    }
}

void FeedEventPanel_CardDonationRequest::ShowWhatStays(const FeedEventCardDonationRequest& request) {
    m_headerLabel->SetText(Wording("STR_DONATION_PLAYERNAME", ShortName(request.PlayerDisplayName())).ForLabel());
    m_unitNameLabel->SetText(request.UnitDef()->UnitName());
    m_unitCardView->Setup(request.UnitDef(), SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    m_unitCardView->RefreshUI(0);
}

int FeedEventPanel_CardDonationRequest::ShowOwnedCards(const FeedEventCardDonationRequest& request,
                                                       bool inventoryChanged) {
    const PlayerData& player = PlayerManager::Player();
    const std::string unitId = request.UnitDef()->UnitId();
    const bool isOwned = player.IsUnitOwned(unitId);
    const PlayerData::InventoryItem card = player.GetUnitOrDefault(unitId);
    // A change of the inventory tells what is left of them.
    const int given = inventoryChanged ? 0 : m_totalTimesTapped;
    const int owned = isOwned ? std::max(card.levelProgress - given, 0) : 0;
    m_localCountText->SetText(
        isOwned && card.IsMaxLevel()
            ? QM::Text::GetFormatted("STR_DONATION_YOUHAVE_MAXLEVEL", owned)
            : QM::Text::GetFormatted("STR_DONATION_YOUHAVE", owned,
                                     PlayerInventory::UnitUpgradeSettings().GetLevelUpgradeCardCost(card)));
    return owned;
}

int FeedEventPanel_CardDonationRequest::ShowWhatMayBeGiven(const FeedEventCardDonationRequest& request, int owned) {
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    const float part = settings ? settings->maxContributionPerDonator : 0;
    // Halves to even, as the backend rounds.
    const int share =
        std::max(1, static_cast<int>(std::nearbyint(part * static_cast<float>(request.RequestedCount()))));
    const int remaining = std::max(share - request.GetCountDonatedByLocalPlayer() - m_totalTimesTapped, 0);

    const bool isOpen = !IsComplete(request) && !HasExpired(request);
    ShowPart(m_remainingDonationsText, !isOpen || !IsOwnRequest());  // nobody gives to himself
    if (isOpen && owned > 0) {
        m_remainingDonationsText->SetText(QM::Text::GetFormatted(
            remaining == 1 ? "STR_DONATION_DONATIONSREMAINING_SINGULAR" : "STR_DONATION_DONATIONSREMAINING_PLURAL",
            remaining));
    } else {
        m_remainingDonationsText->SetText(
            QM::Text::Get(IsComplete(request)   ? "STR_DONATION_CONFIRMATION_HEADER_COMPLETED"
                          : HasExpired(request) ? "STR_DONATION_CONFIRMATION_HEADER_EXPIRED"
                                                : "STR_DONATION_NO_CARDS_LEFT"));
    }
    return remaining;
}

void FeedEventPanel_CardDonationRequest::ShowProgress(const FeedEventCardDonationRequest& request) {
    const int requested = request.RequestedCount();
    const int shown = std::min(request.ReceivedCount() + m_totalTimesTapped, requested);
    const float part = requested > 0 ? static_cast<float>(shown) / static_cast<float>(requested) : 0.0f;
    m_progressBar->FillToTargetValue(std::clamp(part, 0.0f, 1.0f), !m_hasPreviouslyRefreshedUi);
    m_progressText->SetText(QM::Format("{0}/{1}", shown, requested));
}

void FeedEventPanel_CardDonationRequest::ShowDonateButton(const FeedEventCardDonationRequest& request, int owned,
                                                          int remaining) {
    ShowPart(m_donationButton, !IsComplete(request) && !IsOwnRequest());
    const bool isBlocked = IsComplete(request) || HasExpired(request) || remaining < 1 || owned < 1;
    if (isBlocked) m_donateButtonIsPressed = false;
    if (m_donationButton->Interactable() != isBlocked) return;
    m_donationButton->SetInteractable(!isBlocked);
    m_donationButton->ForceRefreshButtonVisualState();
}

// In the first hour as a member it only looks locked: whoever presses it is told the reason.
void FeedEventPanel_CardDonationRequest::DimDonateButton() {
    using enum ButtonVisualState_New;
    if (!m_donationButton->Interactable() || m_donationButton->VisualState() == Pressed) return;
    const auto look = CardDonationHelper::MeetsCardDonationRequestRequirements() ? Default : Inactive;
    if (m_donationButton->VisualState() != look) m_donationButton->SetButtonVisualState(look);
}

// --- Giving

void FeedEventPanel_CardDonationRequest::OnDonateButtonPressed() {
    if (!CardDonationHelper::MeetsCardDonationRequestRequirements()) {
        return TellWhyNoCards("DONATION_GUILD_MEMBER_DURATION_TOO_SHORT");
    }
    m_donateButtonIsPressed = true;
    m_donateButtonTimePressed = m_donateAutoTapTimer = 0;
}

// A button that scrolls out of view, or that a dialog covers, hears no release.
bool FeedEventPanel_CardDonationRequest::ButtonIsHeld() const {
    return m_donationButton->IsEnabled() && m_donationButton->VisualState() == ButtonVisualState_New::Pressed;
}

void FeedEventPanel_CardDonationRequest::OnUpdate() {
    FeedEventPanel::OnUpdate();
    DimDonateButton();
    if (m_waitingForServerResponse) return;
    const float seconds = engine::Clock::UnscaledDeltaTime();
    m_donateButtonIsPressed = m_donateButtonIsPressed && ButtonIsHeld();
    if (m_donateButtonIsPressed) {
        m_donateFinalizeTimer = m_donateFinalizeInterval;
        CountTaps(seconds);
    } else if (m_totalTimesTapped > 0 && m_donateFinalizeTimer >= 0) {
        m_donateFinalizeTimer -= seconds;
        if (m_donateFinalizeTimer < 0) SendTaps();
    }
}

void FeedEventPanel_CardDonationRequest::CountTaps(float seconds) {
    constexpr float c_fewestTaps = 0.1f;  // a second
    m_donateAutoTapTimer -= seconds;
    if (m_donateAutoTapTimer < 0) {
        if (m_totalTimesTapped < std::numeric_limits<std::uint16_t>::max()) ++m_totalTimesTapped;
        PlayTap();
        PopulateInFull(false);
        m_donateAutoTapTimer =
            1 / std::max(m_donateAutoTapIntervalCurve.Evaluate(m_donateButtonTimePressed), c_fewestTaps);
    }
    m_donateButtonTimePressed += seconds;
}

// Each card sounds a semitone higher than the one before, up to an octave.
void FeedEventPanel_CardDonationRequest::PlayTap() const {
    constexpr int c_octave = 12;
    const auto request = Request();
    const bool fillsIt = request && request->ReceivedCount() + m_totalTimesTapped == request->RequestedCount();
    if (fillsIt) AudioController::Play(m_audioOnFilled);
    AudioObject* const sound = AudioController::Play(m_audioOnCardGiven);
    if (sound) sound->SetPitch(std::exp2(static_cast<float>(std::min(m_totalTimesTapped - 1, c_octave)) / c_octave));
}

// Refused, as another one is under way, they wait for the next press.
void FeedEventPanel_CardDonationRequest::SendTaps() {
    const auto request = Request();
    if (!request || !request->UnitDef()) return;
    m_waitingForServerResponse = CardDonationsMakeDonationProvider::Instance()->Send(
        request->PlayerId(), request->UnitDef()->UnitId(), m_totalTimesTapped,
        WhileAlive(this, &FeedEventPanel_CardDonationRequest::OnDonationAnswered));
}

void FeedEventPanel_CardDonationRequest::OnDonationAnswered(bool success, const DonationMade* donation,
                                                            const std::string& /*rawError*/) {
    m_totalTimesTapped = 0;
    m_waitingForServerResponse = false;
    const auto request = Request();
    if (request && success && donation && donation->userErrorLocCode.empty()) {
        request->OverrideReceivedCount(donation->receivedCount);
    }
    PopulateInFull(false);
}
