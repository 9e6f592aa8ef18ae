#pragma once

#include <string>

#include "game/online/requests/base_request.h"

// What a soak test tells the server, which keeps it for whoever looks for the cause of a fault.

struct DsyncTest_BeginSessionRequest : BaseRequest {
    explicit DsyncTest_BeginSessionRequest(const std::string& deviceModel) : BaseRequest("DsyncTest_BeginSession") {
        SetEventAttribute("deviceModel", deviceModel);
    }
};
struct DsyncTestSession {
    void Fields(RecordFields& field) { field("sessionId", sessionId); }
    int sessionId = 0;
};
using DsyncTest_BeginSessionResponse = ResponseOf<DsyncTestSession>;

struct DsyncTest_AddEventRequest : BaseRequest {
    DsyncTest_AddEventRequest(const std::string& sessionId, const std::string& event, const std::string& info,
                              const std::string& details)
        : BaseRequest("DsyncTest_AddEvent") {
        SetEventAttribute("sessionId", sessionId);
        SetEventAttribute("event", event);
        SetEventAttribute("info", info);
        SetEventAttribute("details", details);
    }
};
