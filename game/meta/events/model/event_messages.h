#pragma once

#include <string>
#include <vector>

#include "game/core/messages/messaging.h"
#include "game/player/model/rewards/reward_item.h"

class EventsRewardLadderNotificationToast;

inline constexpr const char* c_eventsScreenName = "EventsScreen";  // the page

// What timed events tell. "OnTimedEventPlayerEntryUpdated" is heard below, too, and stands in
// game/widgets/widget_surroundings.h.
namespace Messages {

inline constexpr QM::Message<> OnTimedEventsRefreshed{"OnTimedEventsRefreshed"};
inline constexpr QM::Message<> OnTimedEventsInvalidate{"OnTimedEventsInvalidate"};  // nothing is known any more

// --- An entry: the event instance's id, and the entry's number
inline constexpr QM::Message<std::string, int> OnTimedEventPlayerEntryFinalized{"OnTimedEventPlayerEntryFinalized"};
inline constexpr QM::Message<> OnTimedEventPlayerLivesOffered{"OnTimedEventPlayerLivesOffered"};
inline constexpr QM::Message<int> OnTimedEventPlayerLivesPurchased{"OnTimedEventPlayerLivesPurchased"};  // how many
inline constexpr QM::Message<> OnTimedEventPlayerLivesDeclined{"OnTimedEventPlayerLivesDeclined"};

// --- The ladder
// The rung, what it gave (nothing after a failure), and whether it is shown as claimed whatever it gave.
inline constexpr QM::Message<int, std::vector<RewardItem>, bool> OnTimedEventsBattleLadderRewardsClaimed{
    "OnTimedEventsBattleLadderRewardsClaimed"};
inline constexpr QM::Message<EventsRewardLadderNotificationToast*> OnEventLadderToastShown{"OnEventLadderToastShown"};

}  // namespace Messages
