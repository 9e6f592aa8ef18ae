#pragma once

#include <memory>
#include <optional>

#include "game/player/model/currencies.h"

class PlayerData;

// A level that the player has reached. Shared by all who show it, so that its reward is paid once.
class LevelUpInfo {
public:
    void Fields(RecordFields& field);

    // From now on the reward is this player's alone, and counts as paid when the server tells the balances anew.
    void OweTo(PlayerData& player);
    void AwardCurrencyIfNotYetAwarded();
    void SendAttributionAnalyticsIfNotYetSent();

    int previousLevel = 0;
    int newLevel = 0;
    Currencies currencyReward;

private:
    struct Debt {
        std::weak_ptr<PlayerData> player;
        int timesBalancesWereRead;
    };

    std::optional<Debt> m_debt;
    bool m_hasCurrencyBeenAwarded = false;
    bool m_hasAnalyticsBeenSent = false;
};
