#pragma once

#include <string_view>

#include "server/data/game_data.h"

// What quests and achievements have in common: a deed that they count, and which of it.
namespace server {

struct Deed {
    std::string_view name;
    int64_t amount = 1;
    std::string_view with = {};
};

// A goal is {"deed", "target"}. With "only" it counts what was done with one of "any", or with a card of an "alliance",
// a "category" or a "rarity". It adds up unless it "keeps" the "highest"; achievements can also keep "each", which
// counts everything once that the deed was done with.
bool IsAbout(const GameData& data, const Json& goal, const Deed& deed);
int64_t ScoreAfter(const Json& goal, int64_t score, const Deed& deed);  // never beyond the target

void CheckGoal(const DataCheck& goal, const GameData& data);
void CheckDeed(const DataCheck& deed, const GameData& data);

}  // namespace server
