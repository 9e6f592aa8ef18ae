#pragma once

#include <optional>

#include "game/player/model/currencies.h"
#include "game/player/model/rewards/told_holdings.h"

// A level that the player has reached. Shared by all who show it, so that its reward is paid once.
class LevelUpInfo {
public:
    void Fields(RecordFields& field);

    // From now on the reward is this player's alone, and counts as paid when the server tells the balances anew.
    // Whoever is owed it already stays so.
    void OweTo(PlayerData& player);
    void AwardCurrencyIfNotYetAwarded();
    void SendAttributionAnalyticsIfNotYetSent();

    int previousLevel = 0;
    int newLevel = 0;
    Currencies currencyReward;

private:
    std::optional<ToldHoldings> m_toldBefore;
    bool m_hasCurrencyBeenAwarded = false;
    bool m_hasAnalyticsBeenSent = false;
};
