/*
 * Notes the player and two of that player's counters when made, and later compares them with the
 * present player's, so that Give can choose between adding a payment here and fetching the
 * inventory again.
 */
#include "game/player/model/rewards/told_holdings.h"

#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"

ToldHoldings::ToldHoldings() : ToldHoldings(PlayerManager::Player()) {}

ToldHoldings::ToldHoldings(PlayerData& player)
    : m_player(player.weak_from_this()),
      m_balances(player.TimesBalancesWereRead()),
      m_cards(player.TimesInventoryWasTold()) {}

bool ToldHoldings::IsPlayerThere() const {
    return PlayerManager::IsCurrent(m_player);
}

bool ToldHoldings::AreBalancesLatest() const {
    return IsPlayerThere() && PlayerManager::Player().TimesBalancesWereRead() == m_balances;
}

bool ToldHoldings::AreCardsLatest() const {
    return IsPlayerThere() && PlayerManager::Player().TimesInventoryWasTold() == m_cards;
}

void ToldHoldings::Give(const std::function<void()>& add) const {
    if (!IsPlayerThere()) return;
    // One counter that has moved is enough to fetch: adding to holdings that already include the
    // payment would count it twice.
    AreBalancesLatest() && AreCardsLatest() ? add() : PlayerInventoryProvider::FetchAgain();
}
