/*
 * Gives the rest of the game one place to ask about timed events, and the provider one place to
 * write what the server says. Readers get either references to the store's own lists or new lists
 * filtered from them. A full update, a wipe or an invalidation decides whether the data counts as
 * good, which is separate from whether the lists are empty. The same object also keeps account of
 * which store items events have changed and when that must be looked at again.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/meta/events/model/data/future_timed_event.h"
#include "game/meta/events/model/data/player_event_record.h"

// All that is known of timed events, and what they change in the store. TimedEventsProvider writes it; everybody else
// reads, and hears of changes by "OnTimedEventsRefreshed".
class TimedEventsDataStore : public QM::Singleton<TimedEventsDataStore> {
public:
    static void Describe(engine::TypeBuilder<TimedEventsDataStore>& type);
    enum class ServerDeclinedMsgType { None, BackSoon };

    // False doesn't mean empty: after InvalidateButPreserveClientData the lists are still filled.
    bool HasGoodData() const { return m_hasGoodData; }  // the last fetch succeeded
    ServerDeclinedMsgType ServerDeclinedMessage() const { return m_serverDeclinedMessage; }

    // This is the live list, which a fetch or a wipe replaces. Copy it before calling anything
    // that may lead to one.
    const std::vector<TimedEventInstancePtr>& AllEvents() const {
        return m_allEventInstances;
    }  // the last to close first
    const std::vector<TimedEventInstancePtr>& RunningEvents() const { return m_runningEventInstances; }  // no banners
    const std::vector<TimedEventInstancePtr>& RunningBanners() const { return m_runningBannerEventInstances; }
    const std::vector<TimedEventInstancePtr>& ClosedEvents() const { return m_closedEventInstances; }
    const std::vector<FutureTimedEventPtr>& FutureEvents() const {
        return m_futureTimedEvents;
    }  // the first to come first
    const std::vector<PlayerEventRecordPtr>& PlayerEntries() const { return m_playerEventRecords; }
    // Includes closed events and banners that the last answer still contained.
    int TotalScheduledEvents() const {
        return static_cast<int>(m_allEventInstances.size() + m_futureTimedEvents.size());
    }

    std::vector<TimedEventInstancePtr> GetActiveGenericUIEvents() const;
    std::vector<FutureTimedEventPtr> GetFutureGenericUIEvents() const;
    std::vector<TimedEventInstancePtr> GetClosedEventsWithActiveEntries() const;
    std::vector<TimedEventInstancePtr> GetRunningEnrolledEvents() const;
    std::vector<TimedEventInstancePtr> GetRunningUnenrolledEvents() const;
    TimedEventInstancePtr GetEventInstanceFromId(const std::string& eventInstanceId) const;  // none for an unknown one
    PlayerEventRecordPtr GetPlayerEventRecordFromOID(const std::string& oid) const;
    // Counts how often the best affordable item could be bought, over running events with goods of
    // their own.
    int GetCountOfClaimableVirtualGoods() const;
    std::optional<QM::DateTime> GetNextDueRefreshTime() const;  // the next start or close

    const std::string& LastViewedEventInstance() const { return m_lastViewedEventInstance; }
    void SetLastViewedEventInstance(std::string eventInstanceId) {
        m_lastViewedEventInstance = std::move(eventInstanceId);
    }

    // --- For TimedEventsProvider
    void UpdateEntireTimedEventsData(const std::vector<TimedEventInstance_Server>& eventInstances,
                                     const std::vector<PlayerEventRecord_Server>& playerEntries,
                                     const std::vector<FutureEventSummary_Server>& futureEvents);
    void AddPlayerEventRecord(const PlayerEventRecordPtr& playerEventRecord);
    // Returns whether the entry was found and took the state; the overload for a bare state
    // doesn't tell.
    bool UpdateIndividualPlayerEventRecordState(const std::string& entryOId,
                                                const PlayerEventRecord_Server& updatedRecord);
    void UpdateIndividualPlayerEventRecordState(const std::string& entryOId,
                                                const PlayerEventRecord_Server::State& newState);
    void UpdatePlayerEventStats(const OrderedMap<std::string, PlayerEventRecord_Server::State>& stateByEntryOId);
    // Sends no message, so the caller has to tell whoever shows the entry.
    void RemovePlayerEventRecord(const std::string& oid);
    // The reason given stays readable through ServerDeclinedMessage until the next full update or
    // wipe.
    void InvalidateAndWipeClientData(bool broadcastInvalidation, ServerDeclinedMsgType serverDeclinedMsg);
    void InvalidateTimedDeals() { InvalidateAndWipeClientData(true, ServerDeclinedMsgType::None); }
    // Used when a fetch fails or its answer is still being read: screens keep their events, but
    // the data no longer counts as current.
    void InvalidateButPreserveClientData() { m_hasGoodData = false; }

    // --- The goods that running events show in the store, or put in the place of others
    void UpdateEventControlledStoreItems();
    std::optional<QM::DateTime> TimeToRefreshStoreItems() const { return m_timeToRefreshStoreItems; }
    // A time set here lasts until the next UpdateEventControlledStoreItems, which works it out
    // anew.
    void SetTimeToRefreshStoreItems(std::optional<QM::DateTime> time) { m_timeToRefreshStoreItems = time; }
    bool IsCurrentlyShowingOrHidingStoreItems() const { return !m_storeItemsShown.empty(); }
    bool IsCurrentlyReplacingStoreItems() const { return !m_storeItemsReplaced.empty(); }

private:
    void TakeEvents(const std::vector<TimedEventInstance_Server>& received);
    void TakeFutureEvents(const std::vector<FutureEventSummary_Server>& received);
    void TakeEntries(const std::vector<PlayerEventRecord_Server>& received);
    void SortEntries();
    // Brings the list of ids in line with isOn and returns true if that changed it, which is the
    // caller's sign to tell the store.
    static bool NoteChange(std::vector<std::string>& ids, const std::string& id, bool isOn);  // false: it is so already
    void RevertAllModifiedStoreItems();

    bool m_hasGoodData = false;
    // Before the first answer the state is the same as after a refusal that promises a return.
    ServerDeclinedMsgType m_serverDeclinedMessage = ServerDeclinedMsgType::BackSoon;
    // The running and closed lists share their objects with the full one. They are sorted out when
    // a fetch arrives and don't move an event by themselves when its time comes.
    std::vector<TimedEventInstancePtr> m_allEventInstances, m_runningEventInstances, m_closedEventInstances;
    std::vector<TimedEventInstancePtr> m_runningBannerEventInstances;
    std::vector<FutureTimedEventPtr> m_futureTimedEvents;
    std::vector<PlayerEventRecordPtr> m_playerEventRecords;  // the last to end first
    // Ids of items whose visibility or replacement is in force through an event. They must match
    // what the store was told, or a revert would miss some.
    std::vector<std::string> m_storeItemsShown, m_storeItemsReplaced;
    std::optional<QM::DateTime> m_timeToRefreshStoreItems;
    std::string m_lastViewedEventInstance;
};
const engine::EnumTable& EnumTableOf(TimedEventsDataStore::ServerDeclinedMsgType);
