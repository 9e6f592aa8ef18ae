#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "server/play/player.h"

// Timed events, for other rules. One that runs is named by its instance's id.
namespace server {

// The entry with which this player may begin a match in the event now; empty: he may not. The event runs, and his entry
// has lives left and no reward to claim, and he has a deck for it.
std::string EntryToFightWith(Turn& turn, const Player& player, std::string_view eventInstanceId);

// How a match in the event differs from others.
struct EventRules {
    Json gameSettings = Json::Object();  // these take the place of the usual ones
    Json deck;                           // {general, units}, with levels, for both sides; null: each plays his own
};
EventRules RulesOfEvent(const Turn& turn, std::string_view eventInstanceId);

// The hidden goods that running events show in the store, or put in the place of others. No other hidden good is sold.
std::vector<std::string> GoodsShownByEvents(const Turn& turn);

}  // namespace server
