/*
 * Lists, for each received record, the JSON keys and the members they fill. A nested record has a
 * list of its own, so an event is read from the instance down through its config to the entry,
 * shard, deck and store parts. Most lists only pair names; those for shards and for the preset
 * deck also rework what was read. Status and dates stay text here, and a status is compared only
 * when someone asks whether the record was aborted.
 */
#include "game/meta/events/model/data/event_records.h"

#include "engine/base/letter_case.h"

namespace {

bool SaysAborted(const std::string& status) {
    return engine::CompareIgnoringCase(status, "aborted") == 0;
}

}  // namespace

// Goes through the enum's own table, so a new enum member is found without a change here. A name
// that isn't in it gives nullopt, which TakeLook turns into Unknown and FromServerClass of a
// future event refuses.
std::optional<TimedEventUIType> TimedEventUITypeOf(const std::string& name) {
    for (const engine::EnumMember& member : EnumTableOf(TimedEventUIType{}).members) {
        if (engine::CompareIgnoringCase(member.name, name) == 0) return static_cast<TimedEventUIType>(member.number);
    }
    return std::nullopt;
}

void TimedEventInstance_Server::EntryConfig::Fields(RecordFields& field) {
    field("allowRepeatEntry", allowRepeatEntry)("allowConcurrentEntry", allowConcurrentEntry);
    field("maxLadderCompletions", maxLadderCompletions)("cost", cost)("freeEntries", freeEntries);
}

void TimedEventInstance_Server::ShardCollection::Fields(RecordFields& field) {
    std::string virtualGood;  // of older events, which had only one
    field("currency", currency)("virtualGoods", virtualGoods)("virtualGood", virtualGood);
    // The single id joins the end of the list, so later code has one list to go through: "a" and
    // "b" in the list and "c" alone give a, b, c.
    if (!virtualGood.empty()) virtualGoods.push_back(virtualGood);
}

void TimedEventInstance_Server::PresetDeckData::Fields(RecordFields& field) {
    QM::QMDataObjectPtr deck;
    field("presetDeck", deck)("featuredUnitIndex", featuredUnitIndex);
    // Without a deck in the data presetDeck stays as it was, which in a new record is an
    // empty-built DeckData.
    if (deck) presetDeck = DeckData(*deck);
}

void TimedEventInstance_Server::StoreConfig::Fields(RecordFields& field) {
    field("showDynamicStoreItems", showDynamicStoreItems)("replaceStoreIds", replaceStoreIds);
    field("endEarly_hrs", endEarly_hrs);
}

void TimedEventInstance_Server::Config::Fields(RecordFields& field) {
    field("ui", ui)("progression", progression)("entry", entry)("shardCollection", shardCollection);
    field("presetDeckData", presetDeckData)("store", store);
}

void TimedEventInstance_Server::Fields(RecordFields& field) {
    field("eventInstanceId", eventInstanceId)("status", status)("minClient", minClient);
    field("startDate", startDate)("endDate", endDate)("config", config);
}
bool TimedEventInstance_Server::IsAborted() const {
    return SaysAborted(status);
}

void PlayerEventRecord_Server::Fields(RecordFields& field) {
    // The base reads the record's own id; an entry that isn't aborted is refused later without it.
    DataObjectWithDollarOID::Fields(field);
    field("eventInstanceId", eventInstanceId)("entryNumber", entryNumber)("status", status);
    field("endDate", endDate)("state", state);
}
bool PlayerEventRecord_Server::IsAborted() const {
    return SaysAborted(status);
}

void FutureEventSummary_Server::Fields(RecordFields& field) {
    field("eventId", eventId)("minClient", minClient)("startDate", startDate)("duration_hrs", duration_hrs);
    field("uiConfig", uiConfig);
}
