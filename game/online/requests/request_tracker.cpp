#include "game/online/requests/request_tracker.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <string_view>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/core/services/match_dialogs.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/request_disruption.h"
#include "game/online/requests/server_time.h"
#include "services/backend/backend_client.h"
#include "services/backend/traffic.h"

namespace {

struct RequestNumbers {
    std::int64_t last = 0;
};

// One request on its way. It lives as long as the backend's client holds its completion.
struct GSTrackedRequest : std::enable_shared_from_this<GSTrackedRequest> {
    void Start(services::BackendRequest request);
    void Hand(services::BackendRequest request);
    void OnCompleted(const services::BackendAnswer& answer);
    bool TryRetryRequest();
    void TrackReceivedResponse() const;
    void TrackRequestTimedOut() const;

    GSRequestTracker::Callback callback;
    std::optional<GSRequestTracker::Callback> errorCallback;  // in the form with two callbacks
    int retriesLeft = 0;
    std::int64_t number = 0;
    std::source_location from;
    services::BackendRequest cachedRequest;
    GSTrackedRequestSummary summary;
};

void GSTrackedRequest::Start(services::BackendRequest request) {
    if (!services::BackendClient::IsInstalled()) return;
    if (retriesLeft > 0) cachedRequest = request;
    number = ++engine::ProcessState<RequestNumbers>().last;
    summary.m_eventKey = request.EventKey();
    summary.m_lastSendTime = engine::Clock::UtcNow();
    Hand(std::move(request));
}

void GSTrackedRequest::Hand(services::BackendRequest request) {
    services::Traffic::Instance().requestSent.Raise(number, request, from);
    const std::string key = request.key;
    RequestDisruption::Get().Carry(
        key,
        [request = std::move(request)](RequestDisruption::Answered answered) {
            services::BackendClient::Current().Send(request, std::move(answered));
        },
        [self = shared_from_this()](const auto& answer) { self->OnCompleted(answer); });
}

// Nothing else on the screen would answer these taps when the server can't write, as on a full disk.
void TellIfNotSaved(const std::string& eventKey, const services::BackendAnswer& answer) {
    constexpr std::string_view c_taps[] = {"Matchmaking_Search",
                                           "Matchmaking_VerifiedSearch",
                                           "Matchmaking_StartBotMatch",
                                           "Player_UpgradeUnit",
                                           "Player_SetDeck",
                                           "Events_EnrollPlayer",
                                           "Events_PurchaseLife",
                                           "CardDonation_OpenNewRequest",
                                           "DailyLoginRewards_PayForRestore",
                                           "Quests_Reroll"};
    if (!FailureWords::WasNotSaved(answer) || std::ranges::find(c_taps, eventKey) == std::end(c_taps)) return;
    const FailureWords words = FailureWords::OfNotSaved();
    MatchDialogs::Get().EnqueueGeneralDialog(words.title, "", words.body, "STR_OK", {});
}

void GSTrackedRequest::OnCompleted(const services::BackendAnswer& answer) {
    services::Traffic::Instance().requestAnswered.Raise(number, answer);
    const auto tellScriptData = [&] {
        if (!answer.HasScriptData()) return;
        Messaging::Dispatch(Messages::OnBackEndResponseOrMessageReceived, answer.ScriptDataJson());
    };
    const bool scriptDataComesLast = errorCallback && !answer.HasErrors();

    summary.m_lastReceiveTime = engine::Clock::UtcNow();
    if (!scriptDataComesLast) tellScriptData();
    if (!errorCallback) ServerTime::SetServerTime(answer.ScriptData()["SERVER_TIME"].AsInt());

    if (GSRequestTracker::IsTimeout(answer)) {
        const bool resent = TryRetryRequest();
        TrackRequestTimedOut();
        Messaging::Dispatch(Messages::OnBackEndReqTimeout, summary);
        if (resent) return;
    } else {
        TrackReceivedResponse();
        Messaging::Dispatch(
            answer.HasErrors() ? Messages::OnBackEndReqReturnedWithError : Messages::OnBackEndReqSucceeded, summary);
    }

    if (scriptDataComesLast) tellScriptData();
    const GSRequestTracker::Callback& told = errorCallback && answer.HasErrors() ? *errorCallback : callback;
    if (told) told(answer);
    TellIfNotSaved(summary.m_eventKey.value_or(""), answer);
}

bool GSTrackedRequest::TryRetryRequest() {
    if (retriesLeft <= 0) return false;
    --retriesLeft;
    summary.m_isRetrying = true;
    if (!errorCallback) summary.m_lastSendTime = engine::Clock::UtcNow();
    Hand(cachedRequest);
    return true;
}

void GSTrackedRequest::TrackReceivedResponse() const {
    if (!summary.m_eventKey) return;
    AggregatedRequestTrackingData& data = GSRequestTracker::GetAllRequestTrackingData()[*summary.m_eventKey];
    ++data.SentCount;
    ++data.ResponseCount;
    data.TotalResponseDuration += summary.RequestDuration_ms();
    if (summary.m_isRetrying) ++data.Retries;
}

void GSTrackedRequest::TrackRequestTimedOut() const {
    if (!summary.m_eventKey) return;
    AggregatedRequestTrackingData& data = GSRequestTracker::GetAllRequestTrackingData()[*summary.m_eventKey];
    ++data.SentCount;
    ++data.TimeoutCount;
    data.TotalTimeoutDuration += summary.RequestDuration_ms();
}

}  // namespace

float GSTrackedRequestSummary::RequestDuration_ms() const {
    if (m_lastSendTime >= m_lastReceiveTime) return 0;
    return std::chrono::duration<float, std::milli>(m_lastReceiveTime - m_lastSendTime).count();
}

void GSRequestTracker::Send(services::BackendRequest request, Callback callback, bool retryOnTimeout,
                            int maxRetryAttempts, Place from) {
    const auto tracked = std::make_shared<GSTrackedRequest>();
    tracked->from = from;
    tracked->callback = std::move(callback);
    tracked->retriesLeft = retryOnTimeout ? maxRetryAttempts : 0;
    tracked->Start(std::move(request));
}

void GSRequestTracker::Send(services::BackendRequest request, Callback successCallback, Callback errorCallback,
                            bool retryOnTimeout, int maxRetryAttempts, Place from) {
    const auto tracked = std::make_shared<GSTrackedRequest>();
    tracked->from = from;
    tracked->callback = std::move(successCallback);
    tracked->errorCallback = std::move(errorCallback);
    tracked->retriesLeft = retryOnTimeout ? maxRetryAttempts : 0;
    tracked->Start(std::move(request));
}

bool GSRequestTracker::ErrorsRepresentTimeout(const services::Json& errorData) {
    const std::string& error = errorData["error"].AsString();
    return error == "timeout" || error == "408" || error == "504";
}

AggregatedRequestTrackingData GSRequestTracker::GetRequestTrackingData(const std::string& eventKey) {
    const Statistics& all = GetAllRequestTrackingData();
    const auto found = all.find(eventKey);
    return found == all.end() ? AggregatedRequestTrackingData() : found->second;
}

GSRequestTracker::Statistics& GSRequestTracker::GetAllRequestTrackingData() {
    return engine::ProcessState<Statistics>();
}
