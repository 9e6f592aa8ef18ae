#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/meta/chests/records/chest_slots.h"
#include "game/online/requests/base_request.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/player/model/rewards/victory_rewards_slot.h"

// What the client asks the backend about the lessons, and the records of its answers. Sets go by their ids.

struct TutorialProgressRecord {
    void Fields(RecordFields& field);

    std::vector<int> stageArray;  // completed sets; what can't be an id is left out
    bool isComplete = false;      // all of them, whatever the list says
};
struct RecordedTutorialProgress {
    void Fields(RecordFields& field) { field("progressRecord", progressRecord); }
    TutorialProgressRecord progressRecord;
};

struct FTUE_GetProgressRequest : BaseRequest {
    FTUE_GetProgressRequest() : BaseRequest("FTUE_GetProgress") {}
};
using FTUE_GetProgressResponse = ResponseOf<RecordedTutorialProgress>;

struct FTUE_SetProgressRequest : BaseRequest {
    static constexpr const char* c_key = "FTUE_SetProgress";
    explicit FTUE_SetProgressRequest(int stageId) : BaseRequest(c_key) { SetEventAttribute("stageIndex", stageId); }
};
// What a completed set gives.
struct TutorialSetRewards {
    void Fields(RecordFields& field) {
        field("matchWinGachaBoxList", matchWinGachaBoxList)("rewardItems", rewardItems);
        field("victoryRewardsSlots", victoryRewardsSlots)("rankPoints", rankPoints);
    }
    std::optional<MatchWinGachaSlots> matchWinGachaBoxList;
    std::vector<RewardItem> rewardItems;
    std::vector<VictoryRewardsSlot> victoryRewardsSlots;
    int rankPoints = 0;  // the new ones; 0: as before
};
using FTUE_SetProgressResponse = ResponseOf<TutorialSetRewards>;

// The battles that the progress widget has shown. Nobody asks for them yet.
struct FTUE_GetWidgetProgressRequest : BaseRequest {
    FTUE_GetWidgetProgressRequest() : BaseRequest("FTUE_GetWidgetProgress") {}
};
using FTUE_GetWidgetProgressResponse = ResponseOf<RecordedTutorialProgress>;
struct FTUE_SetWidgetProgressRequest : BaseRequest {
    explicit FTUE_SetWidgetProgressRequest(int stageId) : BaseRequest("FTUE_SetWidgetProgress") {
        SetEventAttribute("stageIndex", stageId);
    }
};
struct FTUE_SetWidgetProgressResponse {
    void Fields(RecordFields& /*field*/) {}
};
