/*
 * Fills in the requests about timed events and reads the larger answers. Each request hands its
 * event code to BaseRequest and then sets its attributes one by one, with the event instance id as
 * the common one and the entry number where a single entry is meant. The answer with all events is
 * read record by record, so that it is still of use when some of its records are not.
 */
#include "game/meta/events/model/data/event_requests.h"

namespace {

// No currency becomes an empty text, so the attribute currencyCode is set in either case.
std::string CodeOf(std::optional<CurrencyType> currency) {
    return currency ? std::string(engine::EnumName(*currency)) : std::string();
}

// A record that can't be read costs only itself.
template <class Record>
std::optional<std::vector<Record>> ReadEach(RecordFields& field, std::string_view name) {
    // The list is first taken as raw JSON and each element then read by itself. Of three records
    // with an unreadable second one, the first and third are kept, in that order.
    std::optional<std::vector<services::Json>> list;
    field(name, list);
    // A missing list stays none and doesn't become an empty one, since an empty list is a proper
    // answer: no events, or no entries.
    if (!list) return std::nullopt;
    std::vector<Record> records;
    for (const services::Json& json : *list) {
        if (auto record = TryReadRecord<Record>(json)) records.push_back(std::move(*record));
    }
    return records;
}

}  // namespace

void ReceivedTimedEvents::Fields(RecordFields& field) {
    field("hourStamp", hourStamp)("declined", declined)("declinedMsg", declinedMsg);
    eventInstances = ReadEach<TimedEventInstance_Server>(field, "eventInstances");
    playerEntries = ReadEach<PlayerEventRecord_Server>(field, "playerEntries");
    // Unlike the two lists above, this one may be missing without spoiling the answer; value_or
    // then keeps the list already there.
    futureEvents = ReadEach<FutureEventSummary_Server>(field, "futureEvents").value_or(futureEvents);
}

TimedEvents_PlayerEnrollRequest::TimedEvents_PlayerEnrollRequest(const std::string& eventInstanceId,
                                                                 std::optional<CurrencyType> currency)
    : BaseRequest("Events_EnrollPlayer") {
    SetEventAttribute("eventInstanceId", eventInstanceId);
    SetEventAttribute("currencyCode", CodeOf(currency));
}

TimedEvents_PlayerLifePurchaseRequest::TimedEvents_PlayerLifePurchaseRequest(const std::string& eventInstanceId,
                                                                             int entryNumber,
                                                                             std::optional<CurrencyType> currency)
    : BaseRequest("Events_PurchaseLife") {
    SetEventAttribute("eventInstanceId", eventInstanceId);
    SetEventAttribute("currencyCode", CodeOf(currency));
    SetEventAttribute("entryNumber", entryNumber);
}

void ReceivedLifePurchase::Fields(RecordFields& field) {
    field("currencyType", currencyType)("costPaid", costPaid)("oid", oid)("newState", newState);
}

// The index sits inside an object named for the kind of progress, so 3 gives {"battleLadder":
// {"ladderIdx": 3}}.
services::Json TimedEventsClaimData::ToJson() const {
    return services::Json::Object({{"battleLadder", services::Json::Object({{"ladderIdx", ladderIdx}})}});
}

TimedEvents_ClaimRewardsRequest::TimedEvents_ClaimRewardsRequest(const std::string& eventInstanceId, int entryNumber,
                                                                 const TimedEventsClaimData& claimData)
    : BaseRequest("Events_ClaimReward") {
    SetEventAttribute("eventInstanceId", eventInstanceId);
    SetEventAttribute("entryNumber", entryNumber);
    SetEventAttribute("claimData", claimData.ToJson());
}

TimedEvents_UpdateEntryStateRequest::TimedEvents_UpdateEntryStateRequest(const std::string& eventInstanceId,
                                                                         int entryNumber,
                                                                         std::optional<bool> markFinalized)
    : BaseRequest("Events_UpdateEntryState") {
    SetEventAttribute("eventInstanceId", eventInstanceId);
    SetEventAttribute("entryNumber", entryNumber);
    // Set only when the caller gave a value, so false can be told from nothing said about it.
    if (markFinalized) SetEventAttribute("markFinalized", *markFinalized);
}

TimedEvents_DEV_FakeBattleLadderRequest::TimedEvents_DEV_FakeBattleLadderRequest(const std::string& eventInstanceId,
                                                                                 bool won)
    : BaseRequest("DEV_EventsFakeProgress") {
    SetEventAttribute("progressEventCode", "BATTLE_COMPLETE");
    SetEventAttribute("eventInstanceId", eventInstanceId);
    // The object is turned into text first, so this attribute is a string that holds JSON, while
    // claimData above is passed as a JSON value.
    SetEventAttribute("progressData", services::Json::Object({{"battleResult", won ? "WIN" : "LOSS"}}).ToText());
}
