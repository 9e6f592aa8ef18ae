/*
 * Keeps one entry of the player up to date with what the server sends. A full record goes through
 * UpdateWithServerData, which links the event, sets up the ladder and then takes the state;
 * answers to single actions bring only a state and go straight to SetStateFromServerData. Whether
 * the entry still runs is worked out from the server's clock at each call and not stored.
 */
#include "game/meta/events/model/data/player_event_record.h"

#include "game/online/requests/server_time.h"

PlayerEventRecordPtr PlayerEventRecord::FromServerClass(const PlayerEventRecord_Server& received,
                                                        const TimedEventInstancePtr& linkedInstance) {
    auto entry = std::make_shared<PlayerEventRecord>();
    return entry->UpdateWithServerData(received, linkedInstance) && entry->IsValid() ? entry : nullptr;
}

// One that was called off needs neither an end nor an event.
bool PlayerEventRecord::UpdateWithServerData(const PlayerEventRecord_Server& received,
                                             const TimedEventInstancePtr& linkedInstance) {
    // Cleared first, so that a return halfway leaves the entry invalid until a later update
    // succeeds.
    HasValidConfig = false;
    EventInstanceId = received.eventInstanceId;
    EntryNumber = received.entryNumber;
    IsAborted = received.IsAborted();
    if (!IsAborted) {
        const auto end = QM::DateTimeHelper::ParseISOString(received.endDate);
        const std::string id = received.OID().value_or("");
        // All of this is checked before any of it is stored, so a refused update keeps the former
        // end, id and event.
        if (!end || id.empty() || !linkedInstance || !ServerTime::IsServerTimeValid()) return false;
        EndTimeUTC = *end;
        DB_OID = id;
        LinkedInstance = linkedInstance;
        // Needs LinkedInstance, set just above, for the ladder's config. It must also come before
        // the state is taken below, which passes over the ladder while there is none.
        TakeLadder(received.state ? received.state->progression.battleLadder : std::nullopt);
    }
    return HasValidConfig = SetStateFromServerData(received.state);
}

void PlayerEventRecord::TakeLadder(const std::optional<BattleLadderState>& received) {
    const std::optional<BattleLadderConfig>& config = LinkedInstance->BattleLadderProgression;
    if (!config) return;
    // An entry for which no ladder state was sent gets a default one, so the ladder exists from
    // the start.
    const BattleLadderState state = received.value_or(BattleLadderState());
    if (!BattleLadderProgression) {
        BattleLadderProgression.emplace(*config, state);
        return;
    }
    // The ladder object stays the same and is changed in place, first its rules and then the
    // standing under them.
    BattleLadderProgression->UpdateWithNewConfig(*config);
    BattleLadderProgression->UpdateWithNewState(state);
}

bool PlayerEventRecord::SetStateFromServerData(const std::optional<PlayerEventRecord_Server::State>& newState) {
    HasValidState = newState.has_value();
    // An aborted entry keeps its finished mark and ladder as they were; the result still tells
    // whether a state came.
    if (!newState || IsAborted) return HasValidState;
    IsFinalized = newState->finalized;
    if (newState->progression.battleLadder && BattleLadderProgression)
        BattleLadderProgression->UpdateWithNewState(*newState->progression.battleLadder);
    return true;
}

bool PlayerEventRecord::SetStateFromServerData(const std::optional<PlayerEventRecord_Server::State>& newState,
                                               bool isAborted) {
    // Set first, because the other overload reads it to decide how much of the state to take.
    IsAborted = isAborted;
    return SetStateFromServerData(newState);
}

bool PlayerEventRecord::IsActive() const {
    // Ended counts as active here, so an entry past its end can still be finished. Without the
    // server's clock no entry is active.
    return !IsAborted && !IsFinalized && CurrentRunningState() != RunningState::Unknown;
}

PlayerEventRecord::RunningState PlayerEventRecord::CurrentRunningState() const {
    if (!ServerTime::IsServerTimeValid()) return RunningState::Unknown;
    return ServerTime::UTCTimeNow() >= EndTimeUTC ? RunningState::Ended : RunningState::Running;
}
