/*
 * Decides whether the player is offered another chest below a summary, and at what price.
 * InitNavButtons resets everything, then takes one of two ways: free chests go by the number
 * waiting, the others by what the store asks. Both ways fill in texts and set flags at once, then
 * start RevealGetMore, which makes the button usable and shows the count or the text above it
 * after a delay. If there is nothing to offer, the button is hidden and the done button becomes
 * the primary one.
 */
#include "game/meta/chests/ui/summary/comet_summary_navigation_buttons.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/parts.h"

void CometSummaryNavigationButtons::Describe(engine::TypeBuilder<CometSummaryNavigationButtons>& type) {
    type.Class<engine::Component>("CometSummaryNavigationButtons");
    ENGINE_FIELDS(m_getMoreButton, m_doneButton, m_getMoreLabel, m_corvaniteCostRoot, m_offerCurrentCostLabel,
                  m_offerPrevousCostLabel, m_getMoreNotification, m_textAboveGetMoreBtn, m_buttonRevealDelay);
}

void CometSummaryNavigationButtons::InitNavButtons(const CometScreenPayload& payload, UICostPtr& displayedCost,
                                                   std::string& activeOfferId) {
    // Both results are cleared first, so the ways out for a free chest and for no offer leave them
    // empty.
    displayedCost = nullptr;
    activeOfferId.clear();
    // A reveal still waiting from an earlier summary would enable the button before this summary's
    // own delay is over.
    engine::Routines::Stop(m_reveal);
    m_shouldShowNotificationCounter = m_shouldShowTextAboveButton = false;
    ShowPart(m_getMoreLabel, true);
    ShowPart(m_corvaniteCostRoot, false);
    m_getMoreNotification->SetCounterVisible(false);
    ShowPart(m_textAboveGetMoreBtn, false);
    ShowPart(m_getMoreButton, true);
    m_getMoreButton->SetInteractable(false);
    m_doneButton->SetVisualStyleFromString("Secondary");

    if (payload.GachaDetails.GachaVisualBoxType == GachaVisualType::PeriodicFree) return OfferFreeChest();
    const StorePrice price = PriceOf(payload.StoreID, activeOfferId);
    if (!price.cost) return OfferNothing();
    OfferStoreChest(price);
    // The caller gets the price the player sees: the discounted one if there is one, else the
    // normal cost.
    displayedCost = price.discountedCost ? price.discountedCost : price.cost;
}

void CometSummaryNavigationButtons::OfferNothing() {
    ShowPart(m_getMoreButton, false);
    m_doneButton->SetVisualStyleFromString("Primary");
}

void CometSummaryNavigationButtons::OfferFreeChest() {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    // Without an inventory the count is 0, which ends in offering nothing.
    const int waiting = inventory ? inventory->GetPeriodicCometCount() : 0;
    if (waiting <= 0) return OfferNothing();
    m_getMoreButton->SetTextFormatted(QM::Text::Get("STR_COMET_SUMMARY_OPEN_ANOTHER_FREE"), "");
    ShowCount(waiting);
    m_reveal = StartRoutine(RevealGetMore());
}

CometSummaryNavigationButtons::StorePrice CometSummaryNavigationButtons::PriceOf(const std::string& storeId,
                                                                                 std::string& activeOfferId) {
    // An empty store id gives no item, hence no cost, which InitNavButtons takes as nothing to
    // offer.
    const StoreItemPtr item = storeId.empty() ? nullptr : StoreManager::Instance()->GetStoreItem(storeId);
    const UICostPtr cost = item ? item->GetAffordableShardCostOrFallbackOnPrimary() : nullptr;
    if (!cost) return {};
    // Quests give some that aren't on sale yet.
    const int realm = std::max(1, PlayerManager::Player().HighestTier());
    // The tier counts as at least 1: a player at tier 0 is still offered an item that unlocks at
    // 1, but not one that unlocks at 2.
    if (item->ShouldHideInStore() || item->GetUnlockingTier() > realm) return {};
    // A price in shards is returned alone. No offer is looked up, so activeOfferId stays empty and
    // no discount can apply.
    if (CurrencyHelper::IsShardTypeCurrency(cost->CurrencyType())) return {.cost = cost};
    const OfferPtr offer =
        OffersProvider::HasInstance() ? OffersProvider::Instance()->GetActiveOfferByProductId(storeId) : nullptr;
    if (offer) activeOfferId = offer->offerInstanceId;
    return {cost, item->GetPrimaryCost(), offer ? offer->GetDiscountedCost(storeId, cost) : nullptr};
}

// Needs a price with a cost, as it is read unchecked. The reset in InitNavButtons should come
// first: this only switches the flag for the count or the text on, and replaces m_reveal without
// stopping it.
void CometSummaryNavigationButtons::OfferStoreChest(const StorePrice& price) {
    if (CurrencyHelper::IsShardTypeCurrency(price.cost->CurrencyType())) {
        // For shards the counter tells how many chests the player can afford; other currencies
        // show a price instead.
        ShowCount(price.cost->HowManyCanPlayerAfford());
        m_getMoreButton->SetManualText(QM::Text::Get("STR_COMET_SUMMARY_OPEN_ANOTHER_SHARDS"));
    } else {
        m_textAboveGetMoreBtn->SetText(QM::Text::Get("STR_COMET_SUMMARY_OPEN_ANOTHER"));
        m_shouldShowTextAboveButton = true;
        ShowPrice(price);
    }
    m_reveal = StartRoutine(RevealGetMore());
}

void CometSummaryNavigationButtons::ShowPrice(const StorePrice& price) {
    // The root with two prices and the plain label take turns: exactly one of them is shown,
    // depending on the discount.
    ShowPart(m_corvaniteCostRoot, price.discountedCost != nullptr);
    ShowPart(m_getMoreLabel, !price.discountedCost);
    if (!price.discountedCost) {
        return m_getMoreButton->SetTextManual(price.cost->PreferredPrice(), price.cost->FallbackPrice());
    }
    m_offerCurrentCostLabel->SetText(price.discountedCost->PreferredPrice());
    // The usual price is written as a bare number, such as "500". Without a primary cost or an
    // amount in it, the label is left blank.
    const std::optional<std::int64_t> before = price.primaryCost ? price.primaryCost->CurrencyAmount() : std::nullopt;
    m_offerPrevousCostLabel->SetText(before ? std::to_string(*before) : "");
}

void CometSummaryNavigationButtons::ShowCount(int count) {
    m_getMoreNotification->SetNotificationCounterDisplay(count);
    // Only noted here; the counter stays hidden until RevealGetMore reads this flag.
    m_shouldShowNotificationCounter = true;
}

// Later than the rest, so that nobody who still taps for the next reward buys another chest.
engine::Routine CometSummaryNavigationButtons::RevealGetMore() {
    // Until this is over, 1 second by default, the button can be seen but not pressed.
    co_await engine::Seconds{m_buttonRevealDelay};
    m_getMoreButton->SetInteractable(true);
    m_getMoreNotification->SetCounterVisible(m_shouldShowNotificationCounter);
    ShowPart(m_textAboveGetMoreBtn, m_shouldShowTextAboveButton);
}
