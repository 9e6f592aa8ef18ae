#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/meta/events/model/data/timed_event_instance.h"

// One entry of the player in an event, until it is finished or called off. Later answers change it in place.
struct PlayerEventRecord : IExpirable {
    enum class RunningState { Unknown, Running, Ended };

    // None for one that can't be shown, as of an unknown event.
    static std::shared_ptr<PlayerEventRecord> FromServerClass(const PlayerEventRecord_Server& received,
                                                              const TimedEventInstancePtr& linkedInstance);
    bool UpdateWithServerData(const PlayerEventRecord_Server& received, const TimedEventInstancePtr& linkedInstance);
    bool SetStateFromServerData(const std::optional<PlayerEventRecord_Server::State>& newState);
    bool SetStateFromServerData(const std::optional<PlayerEventRecord_Server::State>& newState, bool isAborted);
    void SetFinalized(bool isFinalized) { IsFinalized = isFinalized; }

    bool IsValid() const { return HasValidConfig && HasValidState; }
    bool IsActive() const;                     // also after its end, until it is finished
    RunningState CurrentRunningState() const;  // unknown without the server's clock
    bool IsExpiryTimeKnownAndActive() const override { return true; }
    QM::DateTime ExpiryTimeUTC() const override { return EndTimeUTC; }
    std::string UniqueEntryId() const { return GetUniqueEntryId(EventInstanceId, EntryNumber); }
    static std::string GetUniqueEntryId(const std::string& eventInstanceId, int entryNumber) {
        return eventInstanceId + "_" + std::to_string(entryNumber);
    }

    bool HasValidConfig = false, HasValidState = false;
    std::string DB_OID;  // of its record in the server's database
    std::string EventInstanceId;
    int EntryNumber = 0;
    bool IsAborted = false;
    bool IsFinalized = false;
    QM::DateTime EndTimeUTC;
    TimedEventInstancePtr LinkedInstance;
    std::optional<BattleLadderEventProgress> BattleLadderProgression;  // none without a ladder

private:
    void TakeLadder(const std::optional<BattleLadderState>& received);
};
using PlayerEventRecordPtr = std::shared_ptr<PlayerEventRecord>;
