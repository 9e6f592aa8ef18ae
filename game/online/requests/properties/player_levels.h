#pragma once

#include <string>
#include <vector>

#include "game/online/requests/record.h"

struct PlayerLevelCurrencyReward {
    void Fields(RecordFields& field) {
        field("currency", currency);
        field("quantity", quantity);
    }

    std::string currency;
    int quantity = 0;
};

struct PlayerLevelInfo {
    void Fields(RecordFields& field) {
        field("cumulativeXpRequired", cumulativeXpRequired);
        field("currencyReward", currencyReward);
    }

    int cumulativeXpRequired = 0;
    std::vector<PlayerLevelCurrencyReward> currencyReward;
};

struct PlayerLevels {
    void Fields(RecordFields& field) { field("levels", levels); }

    std::vector<PlayerLevelInfo> levels;  // the first is level 1
};
