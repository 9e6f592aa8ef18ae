#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/meta/events/model/data/event_requests.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/online/requests/auto_refetch_provider.h"

// Speaks with the server about timed events: fetches them, enters, buys lives, claims rungs and ends entries. All that
// it learns goes into the data store.
class TimedEventsProvider : public AutoRefetchProvider<TimedEventsProvider> {
public:
    static void Describe(engine::TypeBuilder<TimedEventsProvider>& type);
    using ClaimCallback = std::function<void(bool success, const std::vector<RewardItem>& awarded)>;
    using FinalizeCallback = std::function<void(bool success)>;

    static engine::Ref<TimedEventsDataStore> DataStore() { return TimedEventsDataStore::Instance(); }
    bool IsFetchingOrDeferringFetch() const;
    bool AllowUIInteractions() const { return !IsFetchingOrDeferringFetch(); }  // else taps on events do nothing

    // Without a currency it is free. The data store's messages tell when it was done.
    void RequestEnrollmentInEventInstance(const std::string& eventInstanceId,
                                          std::optional<CurrencyType> currencyToSpend);
    void RequestLifePurchase(const std::string& eventInstanceId, int entryNumber,
                             std::optional<CurrencyType> currencyToSpend);
    // It gives the rewards to the player.
    void ClaimBattleLadderRewards(const PlayerEventRecordPtr& playerEventEntry, int ladderIdx, ClaimCallback callback) {
        ClaimEventRewards(playerEventEntry, TimedEventsClaimData::CreateForBattleLadder(ladderIdx),
                          std::move(callback));
    }
    void ClaimEventRewards(const PlayerEventRecordPtr& playerEventEntry, const TimedEventsClaimData& claimData,
                           ClaimCallback callback);
    void RequestMarkPlayerEntryFinalized(const PlayerEventRecordPtr& playerEventEntry, FinalizeCallback callback = {});

    void SoftRefreshTimedEventsData();  // unless an answer is awaited
    void OnEventsScreenRequestFetch();  // the page opens without good data

    bool ShouldRun() const override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return false; }
    bool FetchIsDue() const override { return false; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) override;
    void OnGotFetchError() override;
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;
};
