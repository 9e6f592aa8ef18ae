#pragma once

#include <filesystem>
#include <string>

// A player's name, level, rank, record, balances, cards, decks, purchases and open entries in events, as a text to
// compare: a line for each thing.
std::string BelongingsInTheClient();
std::string BelongingsOnTheServer(const std::filesystem::path& database,
                                  const std::string& playerId);  // while it rests
