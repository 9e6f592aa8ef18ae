#pragma once

#include <functional>
#include <map>
#include <optional>
#include <source_location>
#include <string>

#include "game/core/messages/messaging.h"
#include "game/core/text/date_time_helper.h"
#include "game/core/utilities/while_alive.h"
#include "game/online/requests/base_request.h"

struct GSTrackedRequestSummary {
    float RequestDuration_ms() const;  // 0 while the last send has no answer

    std::optional<std::string> m_eventKey;  // none for the account requests
    QM::DateTime m_lastSendTime = QM::DateTime::min();
    QM::DateTime m_lastReceiveTime = QM::DateTime::min();
    bool m_isRetrying = false;
};

struct AggregatedRequestTrackingData {
    int SentCount = 0;
    int Retries = 0;  // answers to requests that had been sent again
    int ResponseCount = 0;
    float TotalResponseDuration = 0;  // milliseconds
    int TimeoutCount = 0;
    float TotalTimeoutDuration = 0;
};

namespace Messages {
// The script data of an answer, or the data of a push, as JSON.
inline constexpr QM::Message<std::string> OnBackEndResponseOrMessageReceived{"OnBackEndResponseOrMessageReceived"};
inline constexpr QM::Message<GSTrackedRequestSummary> OnBackEndReqSucceeded{"OnBackEndReqSucceeded"};
inline constexpr QM::Message<GSTrackedRequestSummary> OnBackEndReqReturnedWithError{"OnBackEndReqReturnedWithError"};
inline constexpr QM::Message<GSTrackedRequestSummary> OnBackEndReqTimeout{"OnBackEndReqTimeout"};
// Nobody has heard what became of a request: who keeps anything that it may have changed fetches that.
inline constexpr QM::Message<> OnServerMayKnowMore{"OnServerMayKnowMore"};
}  // namespace Messages

// The one way by which a request reaches the backend. It resends on a time-out when asked to, keeps statistics and
// tells every outcome on the bus. Without a backend nothing is sent and no answer comes.
class GSRequestTracker {
public:
    using Callback = std::function<void(const services::BackendAnswer&)>;
    using Place = std::source_location;  // of the call, for tools that watch the line
    using Statistics = std::map<std::string, AggregatedRequestTrackingData>;

    // The callback gets the last answer, once, in a later frame.
    static void Send(services::BackendRequest request, Callback callback = {}, bool retryOnTimeout = false,
                     int maxRetryAttempts = 5, Place from = Place::current());
    static void Send(const BaseRequest& request, Callback callback = {}, bool retryOnTimeout = false,
                     int maxRetryAttempts = 5, Place from = Place::current()) {
        Send(request.Request(), std::move(callback), retryOnTimeout, maxRetryAttempts, from);
    }
    // This form leaves the server's clock alone.
    static void Send(services::BackendRequest request, Callback successCallback, Callback errorCallback,
                     bool retryOnTimeout = false, int maxRetryAttempts = 5, Place from = Place::current());
    // A lambda that captures nothing would pass for a flag.
    template <class OnError>
    requires std::is_class_v<OnError>
    static void Send(services::BackendRequest request, Callback successCallback, OnError errorCallback,
                     Place from = Place::current()) {
        Send(std::move(request), std::move(successCallback), Callback(std::move(errorCallback)), false, 5, from);
    }

    static bool ErrorsRepresentTimeout(const services::Json& errorData);
    static bool IsTimeout(const services::BackendAnswer& answer) {
        return ErrorsRepresentTimeout(answer.body["error"]);
    }

    static AggregatedRequestTrackingData GetRequestTrackingData(const std::string& eventKey);
    static Statistics& GetAllRequestTrackingData();
};
