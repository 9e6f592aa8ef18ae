#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/meta/chests/records/gacha_definition.h"
#include "game/player/model/rewards/reward_item.h"

// The catalogue, as the server sends it.

struct VirtualGood {
    void Fields(RecordFields& field);

    std::string shortCode;  // its store id
    std::string name, description;
    std::string type;               // goes back to the server with a purchase
    std::vector<std::string> tags;  // what StoreItem knows of it
    bool disabled = false;
    OrderedMap<std::string, std::int64_t> currencyCosts;  // by the currency's code; one of them is paid
};

// What a good gives.
struct RewardDefinition {
    void Fields(RecordFields& field) { field("rewardId", rewardId)("rewardItems", rewardItems); }

    std::string rewardId;  // a store id
    std::vector<RewardItem> rewardItems;
};

// When the goods that this player was shown will leave the store.
struct StoreTimersList {
    struct StoreTimer {
        void Fields(RecordFields& field) { field("timerEnd", timerEnd); }
        std::int64_t timerEnd = 0;  // Unix milliseconds
    };
    void Fields(RecordFields& field) { field("expiry", expiry); }

    OrderedMap<std::string, StoreTimer> expiry;  // by store id
};

// A good with all that belongs to it, as an offer brings it along.
struct VirtualGoodCompleteData {
    void Fields(RecordFields& field);

    std::optional<GachaDefinition> gachaDef;  // of the chest that it opens
    std::optional<VirtualGood> virtualGood;
    std::optional<RewardDefinition> rewardDef;
    OrderedMap<std::string, StoreTimersList::StoreTimer> storeTimer;  // by store id
};
