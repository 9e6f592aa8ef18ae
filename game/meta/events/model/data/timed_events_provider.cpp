#include "game/meta/events/model/data/timed_events_provider.h"

void TimedEventsProvider::Describe(engine::TypeBuilder<TimedEventsProvider>& type) {
    type.Class<AutoRefetchProvider>("TimedEventsProvider");
}

bool TimedEventsProvider::IsFetchingOrDeferringFetch() const {
    return IsFetching();
}

void TimedEventsProvider::RequestEnrollmentInEventInstance(const std::string& /*eventInstanceId*/,
                                                           std::optional<CurrencyType> /*currencyToSpend*/) {}
void TimedEventsProvider::RequestLifePurchase(const std::string& /*eventInstanceId*/, int /*entryNumber*/,
                                              std::optional<CurrencyType> /*currencyToSpend*/) {}
void TimedEventsProvider::ClaimEventRewards(const PlayerEventRecordPtr& /*playerEventEntry*/,
                                            const TimedEventsClaimData& /*claimData*/, ClaimCallback callback) {
    if (callback) callback(false, {});
}
void TimedEventsProvider::RequestMarkPlayerEntryFinalized(const PlayerEventRecordPtr& /*playerEventEntry*/,
                                                          FinalizeCallback callback) {
    if (callback) callback(false);
}
void TimedEventsProvider::SoftRefreshTimedEventsData() {}
void TimedEventsProvider::OnEventsScreenRequestFetch() {}

bool TimedEventsProvider::ShouldRun() const {
    return false;
}
void TimedEventsProvider::OnAboutToFetch(AutoRefetchProviderFetchReason /*fetchReason*/) {}
void TimedEventsProvider::OnGotFetchError() {}
void TimedEventsProvider::OnGotFetchData(const std::string& /*responseJSON*/) {}
void TimedEventsProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(TimedEvents_GetTimedEventsRequest(), std::move(handler));
}
