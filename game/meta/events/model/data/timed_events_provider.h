#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/events/model/data/event_requests.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/player/model/data_owner.h"

// Speaks with the server about timed events: fetches them, enters, buys lives, claims rungs and ends entries. All that
// it learns goes into the data store.
class TimedEventsProvider : public AutoRefetchProvider<TimedEventsProvider> {
public:
    static void Describe(engine::TypeBuilder<TimedEventsProvider>& type);
    using ClaimCallback = std::function<void(bool success, const std::vector<RewardItem>& awarded)>;
    using FinalizeCallback = std::function<void(bool success)>;

    static engine::Ref<TimedEventsDataStore> DataStore() { return TimedEventsDataStore::Instance(); }
    bool IsFetchingOrDeferringFetch() const { return IsFetching() || m_deferredFetchTime; }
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
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return false; }
    bool FetchIsDue() const override { return m_wantToFetchNow; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) override;
    void OnGotFetchError() override;
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    using Answer = services::BackendAnswer;

    // --- The next fetch. Many players would ask in the moment in which an event begins: each waits for a while.
    bool HasExpectedRefreshTimeCome() const;
    bool IsEventRefreshDue() const;
    void DeferDueFetch(bool isKeen);
    void CheckHourStamp(ReceivedTimedEvents& received);

    // --- One fetch, entry or purchase of a life at a time
    void SendAndWait(const BaseRequest& request, const std::string& eventInstanceId,
                     std::function<void(const Answer&)> onAnswer);
    void EndWaiting();
    void RenewIndividualPlayerEventRecord(const PlayerEventRecord_Server& record);
    void FetchWhatMayHaveChanged(const std::string& eventInstanceId);
    void TellOfEntriesInDoubt();

    // --- What is heard
    void OnBackEndResponseOrMessageReceived(const std::string& json);
    void OnBackEndServerMessageReceived(const services::ScriptMessage& message);
    void OnMatchStateBecomeUnreliable() { DataStore()->InvalidateTimedDeals(); }
    void OnMatchStateBecomeReliable() { m_wantToFetchNow = true; }
    void OnCatalogueReceived();

    DataOwner m_owner;  // whose entries the data store holds
    bool m_waitingForServerResponse = false;
    GSRequestTracker::Callback m_fetchToSend;  // it fell due while an answer was awaited
    std::set<std::string> m_eventsInDoubt;     // whose entry may have changed by a request without an answer
    bool m_lacksCatalogue = false;             // the last fetch came before the store's goods

    std::optional<QM::DateTime> m_nextExpectedServerRefresh;
    std::optional<QM::DateTime> m_deferredFetchTime;
    bool m_attemptingToRefreshToSpecificHourstamp = false;
    bool m_wantToFetchNow = false;
    bool m_lastDeferralWasLazy = false;
    QM::Listening m_listening;
};
