/*
 * Declares the requests that fetch the daily quests and report progress on them, with the record
 * that both answers fill. The mapping type comes from QuestsProvider, and the helper builds the
 * smallest such mapping for callers with a single thing to report.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/online/requests/base_request.h"

struct Quests_GetDailyQuestsRequest : BaseRequest {
    Quests_GetDailyQuestsRequest() : BaseRequest("Quests_GetDailyQuests") {}
};

// Tells what the player did; see QuestsProvider::SignalQuestProgress.
struct Quests_SignalProgressRequest : BaseRequest {
    Quests_SignalProgressRequest(const QuestsProvider::ProgressMappings& progress, const std::string& eventInstanceId,
                                 std::int64_t reportId);
};

// The answer to both; the second brings quests alone.
struct ReceivedQuests {
    void Fields(RecordFields& field) {
        field("quests", quests)("cycledCometDetail", cycledCometDetail)("rerolls", rerolls);
        field("lastRerollEndTime", lastRerollEndTime)("nextJourneyQuestLevel", nextJourneyQuestLevel);
    }

    std::vector<Quest> quests;
    CycledCometDetail cycledCometDetail;
    // After a progress report this stays 0 because the answer leaves it out, so 0 there does not
    // mean that no reroll is left.
    int rerolls = 0;
    std::int64_t lastRerollEndTime = 0;
    int nextJourneyQuestLevel = 0;
};
using Quests_GetDailyQuestsResponse = ResponseOf<ReceivedQuests>;

// For what the player does outside of battles.
struct Quests_SignalProgressRequestHelper {
    static QuestsProvider::ProgressMappings CreateProgressMapping(const std::string& trackerType,
                                                                  const std::string& trackerParameter, int value) {
        // Tracker "a", parameter "b" and value 2 give {a: {b: 2}}.
        return {{trackerType, {{trackerParameter, value}}}};
    }
};
