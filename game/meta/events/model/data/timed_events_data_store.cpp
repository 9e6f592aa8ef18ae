#include "game/meta/events/model/data/timed_events_data_store.h"

const engine::EnumTable& EnumTableOf(TimedEventsDataStore::ServerDeclinedMsgType) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"BackSoon", 1}};
    static constexpr engine::EnumTable table{"TimedEventsDataStore.ServerDeclinedMsgType", members};
    return table;
}

void TimedEventsDataStore::Describe(engine::TypeBuilder<TimedEventsDataStore>& type) {
    type.Class<Singleton>("TimedEventsDataStore");
}

std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetActiveGenericUIEvents() const {
    return {};
}
std::vector<FutureTimedEventPtr> TimedEventsDataStore::GetFutureGenericUIEvents() const {
    return {};
}
std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetClosedEventsWithActiveEntries() const {
    return {};
}
std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetRunningEnrolledEvents() const {
    return {};
}
std::vector<TimedEventInstancePtr> TimedEventsDataStore::GetRunningUnenrolledEvents() const {
    return {};
}
TimedEventInstancePtr TimedEventsDataStore::GetEventInstanceFromId(const std::string& /*eventInstanceId*/) const {
    return nullptr;
}
PlayerEventRecordPtr TimedEventsDataStore::GetPlayerEventRecordFromOID(const std::string& /*oid*/) const {
    return nullptr;
}
int TimedEventsDataStore::GetCountOfClaimableVirtualGoods() const {
    return 0;
}
std::optional<QM::DateTime> TimedEventsDataStore::GetNextDueRefreshTime() const {
    return std::nullopt;
}

void TimedEventsDataStore::UpdateEntireTimedEventsData(const std::vector<TimedEventInstance_Server>& /*eventInstances*/,
                                                       const std::vector<PlayerEventRecord_Server>& /*playerEntries*/,
                                                       const std::vector<FutureEventSummary_Server>& /*futureEvents*/) {
}
void TimedEventsDataStore::AddPlayerEventRecord(const PlayerEventRecordPtr& /*playerEventRecord*/) {}
bool TimedEventsDataStore::UpdateIndividualPlayerEventRecordState(const std::string& /*entryOId*/,
                                                                  const PlayerEventRecord_Server& /*updatedRecord*/) {
    return false;
}
void TimedEventsDataStore::UpdateIndividualPlayerEventRecordState(const std::string& /*entryOId*/,
                                                                  const PlayerEventRecord_Server::State& /*newState*/) {
}
void TimedEventsDataStore::UpdatePlayerEventStats(
    const OrderedMap<std::string, PlayerEventRecord_Server::State>& /*stateByEntryOId*/) {}
void TimedEventsDataStore::RemovePlayerEventRecord(const std::string& /*oid*/) {}
void TimedEventsDataStore::InvalidateAndWipeClientData(bool /*broadcastInvalidation*/,
                                                       ServerDeclinedMsgType /*serverDeclinedMsg*/) {}
void TimedEventsDataStore::UpdateEventControlledStoreItems() {}
