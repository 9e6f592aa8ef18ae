/*
 * Starts a timeline and makes sure that its two arrival actions run even if it can't start or
 * never reports back. The timeline's callbacks and a time limit share one Flight, and whichever
 * comes first uses up the actions.
 */
#include "game/widgets/display/timelines/flight.h"

#include <memory>
#include <utility>

#include "engine/time/routine.h"
#include "game/core/services/tutorial_progress.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_longestFlight = 5;  // real seconds

struct Flight {
    void OnFirstArrived() { CallOnce(onFirstArrived); }
    void OnAllArrived() {
        // Keeps the order when the end comes without a first arrival, as it may from the time
        // limit.
        OnFirstArrived();
        CallOnce(onAllArrived);
    }

    std::function<void()> onFirstArrived, onAllArrived;
};

// The routine holds its own share of the flight, so the actions outlive LetFly. It isn't cancelled
// on arrival; it then finds the actions already used up.
engine::Routine LandAtTheLatest(std::shared_ptr<Flight> flight) {
    co_await engine::RealSeconds{c_longestFlight};
    flight->OnAllArrived();
}

}  // namespace

void LetFly(std::string_view timelineID, std::function<void()> onFirstArrived, std::function<void()> onAllArrived) {
    const auto flight = std::make_shared<Flight>(Flight{std::move(onFirstArrived), std::move(onAllArrived)});
    MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find();
    // The checks run from left to right, so before the last tutorial set is complete no timeline
    // is triggered.
    const bool flies = timelines && TutorialProgress::Get().IsLastSetComplete() &&
                       timelines->TriggerTimeline(
                           timelineID, [flight] { flight->OnFirstArrived(); }, [flight] { flight->OnAllArrived(); }) ==
                           MetaAnimTimelineManager::TriggerTimelineResult::Success;
    // Without Success the manager never calls the actions, so they run here, before LetFly
    // returns.
    if (!flies) return flight->OnAllArrived();
    engine::Routines::Start(LandAtTheLatest(flight));
}
