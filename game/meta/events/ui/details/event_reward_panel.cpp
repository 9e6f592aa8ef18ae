/*
 * Shows a store item next to what the player holds of the currency it costs. Its buy button
 * follows what the player can afford, and is refreshed at each inventory message while an item is
 * set.
 */
#include "game/meta/events/ui/details/event_reward_panel.h"

#include "game/player/model/player_messages.h"

void EventRewardCometPanel::Describe(engine::TypeBuilder<EventRewardCometPanel>& type) {
    type.Class<SimpleVirtualGoodDisplay>("EventRewardCometPanel");
    ENGINE_FIELDS(m_shardInventoryDisplay, m_greyButtonIfCantAfford);
}

void EventRewardCometPanel::OnCreated() {
    SimpleVirtualGoodDisplay::OnCreated();
    m_listening.To(Messages::OnInventoryChanged, this, &EventRewardCometPanel::OnInventoryChanged);
}

void EventRewardCometPanel::OnInventoryChanged() {
    if (m_storeItem) RefreshButtonAppearance();
}

void EventRewardCometPanel::SetVirtualGood(const StoreItemPtr& item) {
    SimpleVirtualGoodDisplay::SetVirtualGood(item);
    if (!item || !m_shardInventoryDisplay || !m_displayedCost) return;
    m_shardInventoryDisplay->SetCurrencyType(m_displayedCost->CurrencyType());
    m_shardInventoryDisplay->RefreshUI(true, {}, nullptr);
    // A cost that names no amount counts as 0 here.
    m_shardInventoryDisplay->SetTargetAmount(m_displayedCost->CurrencyAmount().value_or(0));
}

void EventRewardCometPanel::RefreshButtonAppearance() {
    if (!m_displayedCost || !m_buyButton) return;
    const bool canAfford = m_displayedCost->PlayerCanAffordThis();
    // An unaffordable good leaves the button pressable only if greying is switched off; the label
    // changes either way.
    m_buyButton->SetInteractable(canAfford || !m_greyButtonIfCantAfford);
    m_buyButton->SetStringID(canAfford ? "STR_COMET_CLAIM" : "STR_DECK_DETAILS");
}
