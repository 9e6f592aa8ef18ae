#include "game/meta/events/model/data/timed_event_instance.h"

int TimedEventEntryConfig::RemainingFreeEntries() const {
    return c_infiniteFreeEntries;
}
UICostPtr TimedEventEntryConfig::NextEntryCostOrNull() const {
    return nullptr;
}

TimedEventInstancePtr TimedEventInstance::FromServerClass(const TimedEventInstance_Server& /*received*/) {
    return nullptr;
}
bool TimedEventInstance::UpdateWithServerData(const TimedEventInstance_Server& /*received*/) {
    return false;
}

TimedEventInstance::RunningState TimedEventInstance::CurrentRunningState() const {
    return RunningState::Unknown;
}

std::shared_ptr<PlayerEventRecord> TimedEventInstance::GetPrimaryActiveEntry() const {
    return nullptr;
}
std::shared_ptr<PlayerEventRecord> TimedEventInstance::GetMostRecentEntry() const {
    return nullptr;
}
int TimedEventInstance::CountSuccessfulInactiveEntries() const {
    return 0;
}
int TimedEventInstance::GetPreviousEntryCount() const {
    return 0;
}

std::optional<RewardItem> TimedEventInstance::GetFinalGachaRewardInLadder() const {
    return std::nullopt;
}
BundlesSet_QM TimedEventInstance::DataRequiredForEvent() const {
    return {};
}
