/*
 * Runs the summary after a chest is opened: it hands the payload to the cards, the currencies and
 * the navigation buttons, then settles whether adverts can give more. InitSummary does this in a
 * fixed order, with adverts last, because they build on what the other steps have set up. A click
 * on an advert button arrives as a message and turns off the advert buttons on all cards.
 * CleanupSummary empties the card view and deactivates it.
 */
#include "game/meta/chests/ui/summary/comet_summary_panel.h"

#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/widgets/parts.h"

void CometSummaryPanel::Describe(engine::TypeBuilder<CometSummaryPanel>& type) {
    type.Class<engine::Component>("CometSummaryPanel");
    ENGINE_FIELDS(m_cardView, m_timeline, m_currencyRewards, m_navigationButtons, m_advertMessageObject, m_cometView,
                  m_eventView);
}

void CometSummaryPanel::OnEnabled() {
    m_listening.To(Messages::OnPeriodicAdvertClicked, this, &CometSummaryPanel::OnPeriodicAdvertClicked);
}

void CometSummaryPanel::InitSummary(const CometScreenPayload* payload, UICostPtr& displayedCost,
                                    std::string& displayedOfferId) {
    displayedCost = nullptr;
    displayedOfferId.clear();
    // Without a payload the caller still gets an empty cost and offer, but what the panel shows
    // stays unchanged.
    if (!payload || !m_cardView) return;
    if (m_cometView) m_cometView->SetBoxType(payload->GachaDetails.GachaBoxType);
    if (m_eventView) m_eventView->SetEventUI(payload->EventUI);
    // Plain amounts at first; InitSummaryAdverts replaces them with cards where adverts are
    // supported.
    m_currencyRewards->SetCurrencies(payload->GachaDetails.GachaAwarded.currencies, false);
    m_cardView->InitCardView(payload->GachaDetails);
    m_timeline->Play();
    m_navigationButtons->InitNavButtons(*payload, displayedCost, displayedOfferId);
    // Has to follow InitCardView, which clears the advert flags of the card view.
    InitSummaryAdverts(*payload);
}

void CometSummaryPanel::CleanupSummary() {
    if (m_timeline) m_timeline->Stop();
    if (m_cardView) {
        m_cardView->CleanupCardView();
        // Once inactive, the view can be enabled anew, which is when it makes the cards of the
        // next chest.
        m_cardView->sceneObject().SetActive(false);
    }
    if (m_currencyRewards) m_currencyRewards->DisableAllCurrencyCards();
}

// --- Adverts

void CometSummaryPanel::InitSummaryAdverts(const CometScreenPayload& payload) {
    ShowPart(m_advertMessageObject, false);
    const GachaDefinition* const chest = GachaManager::GetDefinitionByType(payload.GachaDetails.GachaBoxType);
    // For an unknown chest type the message stays hidden and the get-more button keeps its style.
    if (!chest) return;
    const bool supports =
        payload.GachaDetails.GachaVisualBoxType == GachaVisualType::PeriodicFree && !chest->advertPlacementType.empty();
    const bool tutorialDone = TutorialProgress::Get().IsLastSetComplete();
    // The provider is asked only when the tutorial is done and an instance exists.
    const bool ready = tutorialDone && AdvertisingProvider::HasInstance() &&
                       AdvertisingProvider::Instance()->IsAdReady(chest->advertPlacementType);
    // Whether an advert is ready doesn't matter here: if none is, the currencies still appear as
    // cards, but with both advert flags off.
    if (supports && tutorialDone) {
        m_currencyRewards->SetCurrencies(payload.GachaDetails.GachaAwarded.currencies, true);
        m_currencyRewards->SetAdvertButtons(ready, ready);
        m_cardView->SetAdvertButtons(ready, ready);
    } else {
        DisableAllAdvertButtons(false);
    }
    // Only one thing is stressed at a time: get more steps back to secondary while an advert can
    // be watched.
    m_navigationButtons->SetGetMoreCTA(!(supports && ready));
    ShowPart(m_advertMessageObject, supports && ready);
}

void CometSummaryPanel::DisableAllAdvertButtons(bool supportsAdvert) {
    m_cardView->SetAdvertButtons(supportsAdvert, false);
    m_currencyRewards->SetAdvertButtons(supportsAdvert, false);
}

void CometSummaryPanel::OnPeriodicAdvertClicked() {
    // Passing true keeps the adverts marked as supported, while no button can be pressed again.
    DisableAllAdvertButtons(true);
    m_navigationButtons->SetGetMoreCTA(true);
    ShowPart(m_advertMessageObject, false);
}
