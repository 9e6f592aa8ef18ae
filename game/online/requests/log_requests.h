/*
 * Shapes the client's reports as requests: a constructor hands the event name to BaseRequest and
 * then adds the payload as named attributes. The logs arrive as finished JSON and are moved on
 * unchanged, while analytics events spread their facts over numbered texts and numbers.
 * AnalyticsState is what the answer to such an event is read into.
 */
#pragma once

#include <optional>
#include <string>

#include "game/online/requests/base_request.h"

// What the client tells the backend about itself. Nobody waits for the answers.

struct LogDisconnectRequest : BaseRequest {
    explicit LogDisconnectRequest(services::Json log) : BaseRequest("LogDisconnect") {
        SetEventAttribute("log", std::move(log));
    }
};

struct LogLoadingGameplayRequest : BaseRequest {
    explicit LogLoadingGameplayRequest(services::Json log) : BaseRequest("LogLoadingGameplay") {
        SetEventAttribute("log", std::move(log));
    }
};

struct LogMatchmakingRetryRequest : BaseRequest {
    LogMatchmakingRetryRequest() : BaseRequest("LogMatchmakingRetry") {}
};

struct GenericLogRequest : BaseRequest {
    // A null extraJson leaves its attribute out; the other two are set even when empty.
    GenericLogRequest(const std::string& bucketName, const std::string& logMessage, services::Json extraJson = {})
        : BaseRequest("GenericLogMessage") {
        SetEventAttribute("bucketName", bucketName);
        SetEventAttribute("logMessage", logMessage);
        if (!extraJson.IsNull()) SetEventAttribute("extraJson", std::move(extraJson));
    }
};

// One fact for the backend's analytics: a type, six texts and two numbers, always all of them.
class Tideglass_Analytics_EventRequest : public BaseRequest {
public:
    Tideglass_Analytics_EventRequest() = default;
    // For events with two texts: texts three and four go out empty through the longer constructor.
    Tideglass_Analytics_EventRequest(const std::string& analyticsType, const std::string& stringArg1,
                                     const std::string& stringArg2, int numberArg1, int numberArg2)
        : Tideglass_Analytics_EventRequest(analyticsType, stringArg1, stringArg2, "", "", numberArg1, numberArg2) {}
    Tideglass_Analytics_EventRequest(const std::string& analyticsType, const std::string& stringArg1,
                                     const std::string& stringArg2, const std::string& stringArg3,
                                     const std::string& stringArg4, int numberArg1, int numberArg2);

    // The first four arguments become texts one to four, os and deviceDetails five and six; both
    // numbers are 0.
    static BaseRequest CreateDeviceAndBuildInfo(const std::string& country, const std::string& backEndState,
                                                const std::string& releaseVersion, const std::string& deviceModel,
                                                const std::string& os, const std::string& deviceDetails);
};

// A fresh state says not to send analytics, until an answer sets the switch.
struct AnalyticsState {
    void Fields(RecordFields& field) { field("numIAPs", numIAPs)("shouldSendAnalytics", shouldSendAnalytics); }
    int numIAPs = 0;
    bool shouldSendAnalytics = false;
};
using Tideglass_Analytics_EventResponse = ResponseOf<AnalyticsState>;
