#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_types.h"
#include "game/player/model/rewards/reward_item.h"

// The whole answer to a purchase in the store.
struct BuyVirtualGoodResponseIntercepted {
    struct BuyResult {
        void Fields(RecordFields& field);

        bool IsAGachaTypeResult() const {  // one chest, which is opened at once
            return rewardItems.size() == 1 && !rewardItems.front().InstantGachaBoxId().empty();
        }

        std::string virtualGoodCode;  // the store id
        std::vector<RewardItem> rewardItems;
        std::string offerInstanceId;  // may be empty
        std::string currencyShortCode;
        std::int64_t currencyConsumed = 0;
    };
    struct ScriptDataClass : TrackableScriptData {
        void Fields(RecordFields& field) {
            TrackableScriptData::Fields(field);
            field("result", result);
        }

        std::optional<BuyResult> result;
    };
    void Fields(RecordFields& field) { field("scriptData", scriptData); }

    std::optional<ScriptDataClass> scriptData;
};
