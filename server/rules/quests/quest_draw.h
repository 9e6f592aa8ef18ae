#pragma once

#include <set>
#include <string>

#include "server/play/player.h"

// Makes quests of what content/server/quests.json describes. Each is
//     {"kind", "subjects": [...], "goal": {...}, "record": {...}}
// with the members in "record" that clients read and that never change.
namespace server {

inline constexpr int kDifficulties = 3;

// What the new quest must not be: of a kind that stands beside it, or about a card, alliance or general of late.
struct Barred {
    std::set<std::string> kinds;
    std::set<std::string> subjects;
};

// One that fits this player's cards; null if nothing does. The number makes its id unique.
Json DrawDailyQuest(Turn& turn, const Player& player, int difficulty, const Barred& barred, int64_t number);
Json FirstQuest(const GameData& data, int difficulty);                                // for who has won no battle yet
bool CanBegin(const GameData& data, const Player& player, const Json& journeyQuest);  // as it is described
Json JourneyQuest(const GameData& data, const Player& player, const Json& described);
Json OverallQuest(const GameData& data);  // counts the journey quests

void CheckQuests(const DataCheck& file, const GameData& data);

}  // namespace server
