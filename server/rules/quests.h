#pragma once

#include <array>
#include <string>
#include <string_view>

#include "server/play/player.h"

// Quests and achievements count what players do.
namespace server {

// What the rules tell; content/server/ names these beside the trackers of the client's battles.
namespace deeds {
inline constexpr std::string_view kBattleWon = "battleWon";
inline constexpr std::string_view kCometOpened = "cometOpened";        // with: its kind
inline constexpr std::string_view kCometHurried = "cometHurried";      // with: its kind
inline constexpr std::string_view kDealBought = "dealBought";          // with: its code in the store
inline constexpr std::string_view kCardUpgraded = "cardUpgraded";      // with: the card
inline constexpr std::string_view kCardLevel = "cardLevel";            // with: the card; the level reached
inline constexpr std::string_view kCardOwned = "cardOwned";            // with: the card
inline constexpr std::string_view kDeckChanged = "deckChanged";        // with: its number, from 0
inline constexpr std::string_view kTrophiesEarned = "trophiesEarned";  // how many
inline constexpr std::string_view kTierReached = "tierReached";        // its number
inline constexpr std::string_view kGiftClaimed = "giftClaimed";        // the streak, in days
inline constexpr std::string_view kQuestClaimed = "questClaimed";      // with: the quest
inline constexpr std::string_view kQuestCometOpened = "questCometOpened";
inline constexpr std::string_view kInvitedFriend = "inviteFriendToGame";  // the client's word
inline constexpr std::string_view kTrainingCompleted = "trainingCompleted";

inline constexpr std::array kAll = {kBattleWon,   kCometOpened,      kCometHurried,  kDealBought,   kCardUpgraded,
                                    kCardLevel,   kCardOwned,        kDeckChanged,   kTierReached,  kTrophiesEarned,
                                    kGiftClaimed, kQuestCometOpened, kInvitedFriend, kQuestClaimed, kTrainingCompleted};
}  // namespace deeds

// Tells the player's quests and achievements of something that the server itself has seen; each decides whether it adds
// up the amounts or keeps the highest. The player hears of what has moved with the answer to this request or, where
// there is none, by a push.
void CountDeed(Turn& turn, Player& player, std::string_view deed, int64_t amount = 1, std::string_view with = {});

// Quest points buy one comet after the other. The store sells for them only the one whose turn it is, named by its
// store id, and tells when it has.
std::string CometForQuestPoints(Turn& turn, const Player& player);
void OnCometBoughtForQuestPoints(Turn& turn, Player& player);

}  // namespace server
