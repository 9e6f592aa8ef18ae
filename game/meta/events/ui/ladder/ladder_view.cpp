#include "game/meta/events/ui/ladder/ladder_view.h"

// What an event that is over has come to stays to be looked at.
BattleLadderEventProgressPtr BattleLadderView::ProgressionOf(const TimedEventInstancePtr& event) {
    if (!event || !event->BattleLadderProgression) return nullptr;
    const bool isOver = event->CurrentRunningState() == TimedEventInstance::RunningState::Ended;
    const PlayerEventRecordPtr entry = isOver ? event->GetMostRecentEntry() : event->GetPrimaryActiveEntry();
    if (entry && entry->BattleLadderProgression) return {entry, &*entry->BattleLadderProgression};
    return std::make_shared<BattleLadderEventProgress>(
        BattleLadderEventProgress::CreateDefaultFromConfig(*event->BattleLadderProgression));
}
