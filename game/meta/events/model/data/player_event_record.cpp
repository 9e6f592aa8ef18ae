#include "game/meta/events/model/data/player_event_record.h"

PlayerEventRecordPtr PlayerEventRecord::FromServerClass(const PlayerEventRecord_Server& /*received*/,
                                                        const TimedEventInstancePtr& /*linkedInstance*/) {
    return nullptr;
}
bool PlayerEventRecord::UpdateWithServerData(const PlayerEventRecord_Server& /*received*/,
                                             const TimedEventInstancePtr& /*linkedInstance*/) {
    return false;
}
bool PlayerEventRecord::SetStateFromServerData(const std::optional<PlayerEventRecord_Server::State>& /*newState*/) {
    return false;
}
bool PlayerEventRecord::SetStateFromServerData(const std::optional<PlayerEventRecord_Server::State>& /*newState*/,
                                               bool /*isAborted*/) {
    return false;
}

bool PlayerEventRecord::IsActive() const {
    return false;
}
PlayerEventRecord::RunningState PlayerEventRecord::CurrentRunningState() const {
    return RunningState::Unknown;
}
