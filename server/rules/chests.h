#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/play/feature.h"

// Chests, for every rule that pays with one. Each call draws from the contents that clients preview, at the player's
// tier, within the caller's transaction.
namespace server {

// Draws a chest and gives what was in it. Answers it as clients get it: "units" and "currencies".
Json OpenChest(Turn& turn, Player& player, std::string_view boxType);

// Puts one into the first free match-win slot. Answers the slot; nothing while all are full.
std::optional<int> PutChestIntoFreeSlot(Turn& turn, Player& player, std::string_view boxType);

enum class ChestState { Locked, Unlocked };

// Puts one into the first slot. A chest that lay there moves to a free one; while all are full, it stands for the new
// one.
void PutChestIntoFirstSlot(Turn& turn, Player& player, std::string_view boxType, ChestState state);

void EmptyMatchWinSlots(Turn& turn, const Player& player);

// What clients know of the player's chests, as members of the inventory and of answers.
Json MatchWinSlots(Turn& turn, Player& player);  // "matchWinGachaBoxList"

// Lets another feature answer claims of a type, as "GuildChest". The rule takes the chest from where it lay and tells
// its kind, which is then opened; a Refusal says that none is due. Call it where the feature is described.
using ChestClaimRule = std::string (*)(Call& call);
void AnswerChestClaims(std::string_view claimType, ChestClaimRule rule);

// For a data file that names a chest: notes a fault unless there is such a kind.
void CheckChestKind(const DataCheck& boxType, const GameData& data);

}  // namespace server
