#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/meta/events/model/data/event_records.h"

// What is asked about timed events, and the answers. TimedEventsProvider sends them; the two DEV_ requests belong to
// the developer tools.

struct TimedEvents_GetTimedEventsRequest : BaseRequest {
    TimedEvents_GetTimedEventsRequest() : BaseRequest("Events_GetEventsData") {}
};
struct ReceivedTimedEvents {
    void Fields(RecordFields& field);

    std::int64_t hourStamp = 0;  // of the data: whole hours since 1970
    // Without both lists it is no answer.
    std::optional<std::vector<TimedEventInstance_Server>> eventInstances;
    std::optional<std::vector<PlayerEventRecord_Server>> playerEntries;
    std::vector<FutureEventSummary_Server> futureEvents;
    bool declined = false;  // there are no events now
    std::string declinedMsg;
};
using TimedEvents_GetTimedEventsResponse = ResponseOf<ReceivedTimedEvents>;

struct TimedEvents_PlayerEnrollRequest : BaseRequest {
    TimedEvents_PlayerEnrollRequest(const std::string& eventInstanceId, std::optional<CurrencyType> currency);
};
struct ReceivedEventEnrollment {
    void Fields(RecordFields& field) { field("newEnrollment", newEnrollment)("costPaid", costPaid); }

    std::optional<PlayerEventRecord_Server> newEnrollment;
    std::optional<ServerCost> costPaid;  // none: it was free
};
using TimedEvents_PlayerEnrollResponse = ResponseOf<ReceivedEventEnrollment>;

struct TimedEvents_PlayerLifePurchaseRequest : BaseRequest {
    TimedEvents_PlayerLifePurchaseRequest(const std::string& eventInstanceId, int entryNumber,
                                          std::optional<CurrencyType> currency);
};
struct ReceivedLifePurchase {
    void Fields(RecordFields& field);

    std::string currencyType;
    int costPaid = 0;
    std::string oid;  // of the entry
    std::optional<PlayerEventRecord_Server::State> newState;
};
using TimedEvents_PlayerLifePurchaseResponse = ResponseOf<ReceivedLifePurchase>;

// What of an entry is claimed.
struct TimedEventsClaimData {
    static TimedEventsClaimData CreateForBattleLadder(int ladderIdx) { return {ladderIdx}; }
    services::Json ToJson() const;

    int ladderIdx = 0;
};
struct TimedEvents_ClaimRewardsRequest : BaseRequest {
    TimedEvents_ClaimRewardsRequest(const std::string& eventInstanceId, int entryNumber,
                                    const TimedEventsClaimData& claimData);
};
struct ReceivedEventRewards {
    struct Result {
        void Fields(RecordFields& field) { field("oid", oid)("awarded", awarded)("newState", newState); }

        std::string oid;  // of the entry
        std::vector<RewardItem> awarded;
        std::optional<PlayerEventRecord_Server::State> newState;
    };
    void Fields(RecordFields& field) { field("result", result); }

    std::optional<Result> result;
};
using TimedEvents_ClaimRewardsResponse = ResponseOf<ReceivedEventRewards>;

struct TimedEvents_UpdateEntryStateRequest : BaseRequest {
    TimedEvents_UpdateEntryStateRequest(const std::string& eventInstanceId, int entryNumber,
                                        std::optional<bool> markFinalized);
};
struct ReceivedEntryUpdate {
    void Fields(RecordFields& field) { field("success", success); }

    bool success = false;
};
using TimedEvents_UpdateEntryStateResponse = ResponseOf<ReceivedEntryUpdate>;

// Ends all entries of the player.
struct TimedEvents_DEV_ClearParticipationsRequest : BaseRequest {
    TimedEvents_DEV_ClearParticipationsRequest() : BaseRequest("DEV_EventWipePlayerEnrollments") {}
};
// As if a match in the event had been won or lost.
struct TimedEvents_DEV_FakeBattleLadderRequest : BaseRequest {
    TimedEvents_DEV_FakeBattleLadderRequest(const std::string& eventInstanceId, bool won);
};
