/*
 * Holds the client's picture of timed events, the player's entries and the events still to come,
 * and carries into the store what running events change there. A full answer passes through
 * UpdateEntireTimedEventsData, which takes events, future events and entries in turn, adjusts the
 * store and then sends one message; smaller answers touch single entries. Known events and entries
 * are updated in place and moved into the new lists, so pointers held elsewhere show current data.
 * Two lists of store ids remember what was changed there, so that a change isn't repeated and a
 * wipe can take it back.
 */
#include "game/meta/events/model/data/timed_events_data_store.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <tuple>
#include <utility>

#include "game/core/data/version_number.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/requests/server_time.h"
#include "game/widgets/widget_surroundings.h"

using RunningState = TimedEventInstance::RunningState;

namespace {

// A minimum that gives no valid version number shuts nobody out. The minimum itself is enough: if
// 2.5 is asked for, a 2.5 client passes and a 2.4 client doesn't.
bool IsForThisClient(const std::string& minClient) {
    const QM::VersionNumber least = QM::VersionNumber::ConvertFromString(minClient);
    return !least.IsValid() || QM::VersionNumber::GetCurrentVersionNumber() >= least;
}

// The result is a list of its own, in the order of the given one. With shared pointers it leads to
// the same objects, but doesn't follow later changes of the source list.
template <class List, class Condition>
List Those(const List& list, Condition condition) {
    List chosen;
    std::ranges::copy_if(list, std::back_inserter(chosen), condition);
    return chosen;
}

bool Contains(const std::vector<std::string>& list, const std::string& id) {
    return std::ranges::find(list, id) != list.end();
}

}  // namespace

// The numbers have to match the enum's own order, and a new member needs a row here too.
const engine::EnumTable& EnumTableOf(TimedEventsDataStore::ServerDeclinedMsgType) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"BackSoon", 1}};
    static constexpr engine::EnumTable table{"TimedEventsDataStore.ServerDeclinedMsgType", members};
    return table;
}

void TimedEventsDataStore::Describe(engine::TypeBuilder<TimedEventsDataStore>& type) {
    type.Class<Singleton>("TimedEventsDataStore");
}

// --- Questions

std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetActiveGenericUIEvents() const {
    return Those(m_runningEventInstances,
                 [](const auto& event) { return event->UIType() == TimedEventUIType::Generic; });
}

std::vector<FutureTimedEventPtr> TimedEventsDataStore::GetFutureGenericUIEvents() const {
    return Those(m_futureTimedEvents, [](const auto& event) { return event->UIType() == TimedEventUIType::Generic; });
}

// Entries are looked up at the time of the call, so the answer can change between two fetches.
std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetClosedEventsWithActiveEntries() const {
    return Those(m_closedEventInstances, [](const auto& event) { return event->GetHasActiveEntry(); });
}

std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetRunningEnrolledEvents() const {
    return Those(m_runningEventInstances, [](const auto& event) { return event->GetHasActiveEntry(); });
}

// While there is no good data no active entry is found, so running events then count as
// unenrolled.
std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetRunningUnenrolledEvents() const {
    return Those(m_runningEventInstances, [](const auto& event) { return !event->GetHasActiveEntry(); });
}

// Searches the full list, so banners, closed events and those of unknown state are found as well.
TimedEventInstancePtr TimedEventsDataStore::GetEventInstanceFromId(const std::string& eventInstanceId) const {
    const auto found = std::ranges::find(m_allEventInstances, eventInstanceId, &TimedEventInstance::EventInstanceID);
    return found != m_allEventInstances.end() ? *found : nullptr;
}

PlayerEventRecordPtr TimedEventsDataStore::GetPlayerEventRecordFromOID(const std::string& oid) const {
    const auto found = std::ranges::find(m_playerEventRecords, oid, &PlayerEventRecord::DB_OID);
    return found != m_playerEventRecords.end() ? *found : nullptr;
}

// The result is the highest count for a single item, not a sum: if the player can afford one item
// twice and another five times, it is 5. The running state is asked afresh, because the sorted-out
// lists date from the last fetch.
int TimedEventsDataStore::GetCountOfClaimableVirtualGoods() const {
    int most = 0;
    for (const TimedEventInstancePtr& event : m_allEventInstances) {
        if (!event->HasAnyLinkedVirtualGoods() || event->CurrentRunningState() != RunningState::Running) continue;
        for (const StoreItemPtr& item : *event->LinkedVirtualGoods()) {
            const UICostPtr cost = item->TryGetOptionalShardCost(false);
            if (cost) most = std::max(most, cost->HowManyCanPlayerAfford());
        }
    }
    return most;
}

// Takes the earliest moment at which the lists become outdated. With events closing at 14:00 and
// 18:00 and one starting at 12:00, that is 12:00. Closed events add nothing, and without any times
// there is no answer.
std::optional<QM::DateTime> TimedEventsDataStore::GetNextDueRefreshTime() const {
    std::vector<QM::DateTime> times;
    for (const TimedEventInstancePtr& event : m_runningEventInstances) times.push_back(event->CloseTimeUTC);
    for (const TimedEventInstancePtr& banner : m_runningBannerEventInstances) times.push_back(banner->CloseTimeUTC);
    for (const FutureTimedEventPtr& event : m_futureTimedEvents) times.push_back(event->StartTimeUTC);
    return times.empty() ? std::nullopt : std::optional(std::ranges::min(times));
}

// --- What a fetch brings

void TimedEventsDataStore::UpdateEntireTimedEventsData(const std::vector<TimedEventInstance_Server>& eventInstances,
                                                       const std::vector<PlayerEventRecord_Server>& playerEntries,
                                                       const std::vector<FutureEventSummary_Server>& futureEvents) {
    m_serverDeclinedMessage = ServerDeclinedMsgType::None;
    // Events come before entries, because TakeEntries looks up the event of each new entry in the
    // list filled here.
    TakeEvents(eventInstances);
    TakeFutureEvents(futureEvents);
    TakeEntries(playerEntries);
    UpdateEventControlledStoreItems();
    // Has to be set before the message goes out, since listeners that ask about entries find none
    // without good data.
    m_hasGoodData = true;
    Messaging::Dispatch(Messages::OnTimedEventsRefreshed);
}

// Those that are known already change in place, for the screens that show them.
void TimedEventsDataStore::TakeEvents(const std::vector<TimedEventInstance_Server>& received) {
    // The old list serves only to find known events again; whatever the answer doesn't mention
    // drops out.
    const std::vector<TimedEventInstancePtr> known = std::exchange(m_allEventInstances, {});
    for (const TimedEventInstance_Server& event : received) {
        if (!IsForThisClient(event.minClient)) continue;
        const auto old = std::ranges::find(known, event.eventInstanceId, &TimedEventInstance::EventInstanceID);
        const bool isKnown = old != known.end();
        // An event that can no longer be shown leaves the lists, even if a screen still holds its
        // pointer.
        if (isKnown && !(*old)->UpdateWithServerData(event)) continue;
        if (TimedEventInstancePtr taken = isKnown ? *old : TimedEventInstance::FromServerClass(event))
            m_allEventInstances.push_back(std::move(taken));
    }
    // Without a value for areBanners the event is compared with itself, so both kinds pass. An
    // event of unknown state gets into none of the three lists and stays in the full one alone.
    const auto list = [this](RunningState state, std::optional<bool> areBanners) {
        return Those(m_allEventInstances, [=](const TimedEventInstancePtr& event) {
            const bool isBanner = event->UIType() == TimedEventUIType::Banner;
            return event->CurrentRunningState() == state && areBanners.value_or(isBanner) == isBanner;
        });
    };
    m_runningEventInstances = list(RunningState::Running, false);
    m_runningBannerEventInstances = list(RunningState::Running, true);
    m_closedEventInstances = list(RunningState::Ended, std::nullopt);
    // The later close comes first, and equal times are ordered by id, so the order doesn't depend
    // on the answer. The lists above were filled before this and keep the order received.
    std::ranges::sort(m_allEventInstances, [](const auto& a, const auto& b) {
        return std::tie(b->CloseTimeUTC, a->EventInstanceID) < std::tie(a->CloseTimeUTC, b->EventInstanceID);
    });
}

void TimedEventsDataStore::TakeFutureEvents(const std::vector<FutureEventSummary_Server>& received) {
    m_futureTimedEvents.clear();
    for (const FutureEventSummary_Server& summary : received) {
        // Events hidden until they are active count neither in TotalScheduledEvents nor in the
        // next refresh time.
        if (!IsForThisClient(summary.minClient) || (summary.uiConfig && summary.uiConfig->hideUntilActive)) continue;
        if (FutureTimedEventPtr event = FutureTimedEvent::FromServerClass(summary))
            m_futureTimedEvents.push_back(std::move(event));
    }
    std::ranges::stable_sort(m_futureTimedEvents, {}, &FutureTimedEvent::StartTimeUTC);
}

void TimedEventsDataStore::TakeEntries(const std::vector<PlayerEventRecord_Server>& received) {
    const std::vector<PlayerEventRecordPtr> known = std::exchange(m_playerEventRecords, {});
    for (const PlayerEventRecord_Server& record : received) {
        const std::string id = record.OID().value_or("");
        const auto old = std::ranges::find(known, id, &PlayerEventRecord::DB_OID);
        // A record without an id can't be matched, so a new entry is made from it.
        const bool isKnown = !id.empty() && old != known.end();
        // A known entry that refuses its new state is dropped from the list.
        if (isKnown && !(*old)->SetStateFromServerData(record.state, record.IsAborted())) continue;
        PlayerEventRecordPtr entry =
            isKnown ? *old : PlayerEventRecord::FromServerClass(record, GetEventInstanceFromId(record.eventInstanceId));
        if (entry) m_playerEventRecords.push_back(std::move(entry));
    }
    SortEntries();
}

void TimedEventsDataStore::SortEntries() {
    std::ranges::stable_sort(m_playerEventRecords, std::ranges::greater(), &PlayerEventRecord::EndTimeUTC);
}

// --- Single entries

void TimedEventsDataStore::AddPlayerEventRecord(const PlayerEventRecordPtr& playerEventRecord) {
    m_playerEventRecords.push_back(playerEventRecord);
    // Sorted before the message, so that listeners already find the entry in its place. Nothing
    // here looks for duplicates; the caller has to.
    SortEntries();
    Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, playerEventRecord);
}

bool TimedEventsDataStore::UpdateIndividualPlayerEventRecordState(const std::string& entryOId,
                                                                  const PlayerEventRecord_Server& updatedRecord) {
    const PlayerEventRecordPtr entry = GetPlayerEventRecordFromOID(entryOId);
    // An unknown id or a refused state ends in false, without a message.
    if (!entry || !entry->SetStateFromServerData(updatedRecord.state, updatedRecord.IsAborted())) return false;
    Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, entry);
    return true;
}

void TimedEventsDataStore::UpdateIndividualPlayerEventRecordState(const std::string& entryOId,
                                                                  const PlayerEventRecord_Server::State& newState) {
    const PlayerEventRecordPtr entry = GetPlayerEventRecordFromOID(entryOId);
    if (!entry) return;
    // Unlike the overload above, this one passes no word on an abort and sends the message
    // whatever the entry makes of the state.
    entry->SetStateFromServerData(newState);
    Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, entry);
}

void TimedEventsDataStore::UpdatePlayerEventStats(
    const OrderedMap<std::string, PlayerEventRecord_Server::State>& stateByEntryOId) {
    for (const auto& [id, state] : stateByEntryOId) UpdateIndividualPlayerEventRecordState(id, state);
}

void TimedEventsDataStore::RemovePlayerEventRecord(const std::string& oid) {
    std::erase_if(m_playerEventRecords, [&](const PlayerEventRecordPtr& entry) { return entry->DB_OID == oid; });
}

void TimedEventsDataStore::InvalidateAndWipeClientData(bool broadcastInvalidation,
                                                       ServerDeclinedMsgType serverDeclinedMsg) {
    // This clears the lists, not the objects: an event that a screen still holds lives on until it
    // is let go.
    for (auto* const events :
         {&m_allEventInstances, &m_runningEventInstances, &m_closedEventInstances, &m_runningBannerEventInstances})
        events->clear();
    m_playerEventRecords.clear();
    m_futureTimedEvents.clear();
    m_serverDeclinedMessage = serverDeclinedMsg;
    m_hasGoodData = false;
    // The store is put right before the broadcast, so listeners find it without the events'
    // changes.
    RevertAllModifiedStoreItems();
    if (broadcastInvalidation) Messaging::Dispatch(Messages::OnTimedEventsInvalidate);
}

// --- The store

void TimedEventsDataStore::UpdateEventControlledStoreItems() {
    const QM::DateTime now = ServerTime::UTCTimeNowOrOfDevice();
    if (!StoreManager::Instance()->HasAllData()) {
        // PerformOperation of the provider calls again once this time has passed, so the attempt
        // is repeated until the store has its data.
        m_timeToRefreshStoreItems = now + std::chrono::seconds(2);
        return;
    }
    m_timeToRefreshStoreItems.reset();
    const std::vector<TimedEventInstancePtr> events = m_allEventInstances;  // the store tells others of each change
    for (const TimedEventInstancePtr& event : events) {
        // An event that controls no goods is skipped altogether, its replacements included.
        if (event->ControlledVirtualGoods.empty()) continue;
        const QM::DateTime stop = event->StopAffectingVirtualGoodsAtTime;
        // Keeps the earliest stop still ahead: at 13:00, stops at 12:00, 15:00 and 18:00 leave
        // 15:00, when this method has to run again.
        if (now < stop) m_timeToRefreshStoreItems = std::min(m_timeToRefreshStoreItems.value_or(stop), stop);
        // An aborted event is off at once, whatever its times say, and at the stop time itself the
        // goods are off already.
        const bool isOn = !event->IsAborted && event->CurrentRunningState() == RunningState::Running && now < stop;
        for (const std::string& id : event->ControlledVirtualGoods) {
            if (NoteChange(m_storeItemsShown, id, isOn))
                StoreManager::Instance()->SetCustomVisibility(id, isOn, stop, true);
        }
        for (const auto& replacement : event->ReplacedVirtualGoods) {
            if (!NoteChange(m_storeItemsReplaced, replacement.replace, isOn)) continue;
            isOn ? StoreManager::Instance()->SetReplacementStoreId(replacement.replace, replacement.with)
                 : StoreManager::Instance()->ClearReplacementStoreId(replacement.replace);
        }
    }
}

bool TimedEventsDataStore::NoteChange(std::vector<std::string>& ids, const std::string& id, bool isOn) {
    // The list holds the ids that are on now. An id that is absent and should be off gives false
    // == false, so nothing is done and the store isn't called.
    if (Contains(ids, id) == isOn) return false;
    // Both branches need the same type, and std::erase returns a count, hence the cast to void.
    isOn ? ids.push_back(id) : void(std::erase(ids, id));
    return true;
}

void TimedEventsDataStore::RevertAllModifiedStoreItems() {
    // The list is emptied before the store is called, so whatever the store sets off in turn finds
    // the ids already gone.
    for (const std::string& id : std::exchange(m_storeItemsShown, {}))
        StoreManager::Instance()->SetCustomVisibility(id, false, std::nullopt, true);
    for (const std::string& id : std::exchange(m_storeItemsReplaced, {}))
        StoreManager::Instance()->ClearReplacementStoreId(id);
}
