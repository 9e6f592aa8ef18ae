#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/rules/events/runs.h"

namespace server {

// A player's way up the ladder of one event.
struct EventEntry {
    std::string id;
    std::string eventInstanceId;
    int64_t number = 1;  // of the player's entries in this event
    int64_t wins = 0;
    int64_t losses = 0;
    int64_t boughtLives = 0;  // that are left
    bool finalized = false;
    std::vector<int64_t> claimed = {};

    bool HasLivesLeft(const Json& ladder) const { return losses < ladder["lives"].AsInt() || boughtLives > 0; }
    bool HasRewardToClaim(const Json& ladder) const;
    bool IsInPlay(const Json& ladder) const {
        return !finalized && HasLivesLeft(ladder) && wins < ladder["maxWins"].AsInt();
    }

    Json StateToJson() const;
    Json ToJson(const EventRun& run) const;  // the whole record
};

// All entries, or those in one event; oldest first.
std::vector<EventEntry> EntriesOf(Turn& turn, const Player& player);
std::vector<EventEntry> EntriesOf(Turn& turn, const Player& player, std::string_view eventInstanceId);
std::optional<EventEntry> ActiveEntry(Turn& turn, const Player& player, std::string_view eventInstanceId);

EventEntry AddEntry(Turn& turn, const Player& player, std::string_view eventInstanceId, int64_t number);
void SaveEntry(Turn& turn, const EventEntry& entry);
// Adds a battle's result, and puts the new state where clients look for it in any answer or push.
void CountEventBattle(Turn& turn, EventEntry& entry, const Json& ladder, bool isWon, Json& told);

// What the claim of a rung gave. It is given once; whoever asks again is told the same.
Json ClaimRung(Turn& turn, Player& player, EventEntry& entry, const Json& ladder, int64_t rung);

}  // namespace server
