/*
 * Builds the progress report as nested JSON, in which each tracker holds its parameters and their
 * counts.
 */
#include "game/meta/quests/model/quests/quest_requests.h"

Quests_SignalProgressRequest::Quests_SignalProgressRequest(const QuestsProvider::ProgressMappings& progress,
                                                           const std::string& eventInstanceId, std::int64_t reportId)
    : BaseRequest("Quests_SignalProgress") {
    services::Json mapping = services::Json::Object();
    for (const auto& [tracker, counts] : progress) {
        // A reference into the mapping, so the counts land in the report itself. A tracker without
        // counts still appears, as an empty object.
        services::Json& own = mapping[tracker] = services::Json::Object();
        for (const auto& [parameter, count] : counts) own[parameter] = count;
    }
    SetEventAttribute("progress", mapping);
    SetEventAttribute("reportId", reportId);
    if (!eventInstanceId.empty()) SetEventAttribute("eventInstanceId", eventInstanceId);
}
