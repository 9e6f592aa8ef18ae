/*
 * Pairs requests with the records of their answers. A request names its backend event in the
 * constructor and sets its attributes there, so it is complete once built. A record lists its
 * members in Fields, and ResponseOf or BaseMessage wraps it for an answer or a push. Parts that an
 * answer may lack are optionals or pointers, which the receiver must test before use.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/online/requests/base_request.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/catalogue/upgrade_method.h"
#include "game/player/model/cards/inventory.h"
#include "game/player/model/rewards/level_up_info.h"

// What the player's model asks the backend, and the records of its answers.

// --- Profiles

// Of another player.
struct PlayerDataResponse {
    void Fields(RecordFields& field);

    int xp = 0, level = 0, rankPoints = 0, tier = 0;
    int won = 0, lost = 0, tied = 0, winStreak = 0, loseStreak = 0;
    bool hasName = false;
    std::string displayName;
    int highestTier = 0, highestRankPoints = 0, ownedUnitCount = 0, numIAPs = 0;
};

struct PlayerStats {
    void Fields(RecordFields& field);

    int level = 0, xp = 0, rankPoints = 0, tier = 0;
    int played = 0, won = 0, lost = 0, tied = 0, desyncs = 0, disconnects = 0, ownedUnitCount = 0;
};

struct PlayerStats_GetRequest : BaseRequest {
    explicit PlayerStats_GetRequest(const std::string& playerId) : BaseRequest("PlayerStats_Get") {
        SetEventAttribute("id", playerId);
    }
};
struct ReceivedPlayerStats {
    void Fields(RecordFields& field) { field("playerStats", playerStats); }
    // Empty when no stats were read, which differs from a player whose stats are all zero.
    std::optional<PlayerStats> playerStats;
};
using PlayerStats_GetResponse = ResponseOf<ReceivedPlayerStats>;

struct Player_ValidateLevelRequest : BaseRequest {
    Player_ValidateLevelRequest() : BaseRequest("Player_ValidateLevel") {}
};

// --- Decks

struct Player_GetDecksRequest : BaseRequest {
    Player_GetDecksRequest() : BaseRequest("Player_GetDecks") {}
};
struct Player_SetDeckRequest : BaseRequest {
    // The active index travels with the deck, so one request tells both the content of a deck and
    // which one is selected.
    Player_SetDeckRequest(int deckIndex, int activeDeckIndex, const DeckData& deck);
};
// Serves the answers to fetching and to saving alike, so both can bring the whole list.
struct ReceivedDecks {
    void Fields(RecordFields& field);

    std::vector<DeckData> decks;
    int selectedDeck = 0;
};
using Player_GetDecksResponse = ResponseOf<ReceivedDecks>;
using Player_SetDeckResponse = ResponseOf<ReceivedDecks>;

// --- Cards

struct GetUnitDefinitionsRequest : BaseRequest {
    GetUnitDefinitionsRequest() : BaseRequest("GetUnitDefinitions") {}
};

struct Player_GetInventoryRequest : BaseRequest {
    Player_GetInventoryRequest() : BaseRequest("Player_GetInventory") {}
};
// Also the base of answers that bring more than the inventory; their Fields must call this one, or
// the inventory stays empty.
struct ReceivedInventory {
    void Fields(RecordFields& field) { field("playerInventory", playerInventory); }
    std::optional<PlayerInventory> playerInventory;
};

struct Player_MarkNewUnitSeenRequest : BaseRequest {
    // Takes a list, so that many cards can be marked with one request.
    explicit Player_MarkNewUnitSeenRequest(const std::vector<std::string>& targetUnitIds)
        : BaseRequest("Player_MarkNewUnitSeen") {
        SetEventAttribute("targetUnitIds", targetUnitIds);
    }
};

// The push "specificInventoryUnitUpdate".
struct UpdatedInventoryItem {
    void Fields(RecordFields& field) { field("inventoryItem", inventoryItem); }
    std::optional<PlayerInventory::InventoryItem> inventoryItem;
};
using SpecificInventoryUnitUpdateMessage = BaseMessage<UpdatedInventoryItem>;

// Refused when the card has another level by now: the player has agreed to the price of this one.
struct Player_UpgradeUnitRequest : BaseRequest {
    Player_UpgradeUnitRequest(UpgradeMethod method, const std::string& targetUnitId, int fromLevel)
        : BaseRequest("Player_UpgradeUnit") {
        // The method goes out by name, not by number: enumerators may be reordered freely, but
        // renaming one changes what the backend receives.
        SetEventAttribute("upgradeType", engine::EnumName(method));
        SetEventAttribute("targetUnitId", targetUnitId);
        SetEventAttribute("fromLevel", fromLevel);
    }
};
// What an upgrade has led to, with totals beside gains. Currencies are totals and belong in
// UpdateCurrencies, not in ApplyCurrencyDelta: with 500 before, a price of 200 and a level-up
// reward of 50, they say 350. Adding the reward of playerLevelUp to that would pay it twice.
struct UpgradedUnit {
    void Fields(RecordFields& field);

    std::optional<PlayerInventory::InventoryItem> unitData;
    std::optional<Currencies> currencies;  // the balances afterwards, a level-up's reward included
    // Shared, because the flags that keep its reward from being paid twice live in the object;
    // copies would each pay. Null without a level-up.
    std::shared_ptr<LevelUpInfo> playerLevelUp;
    int xpGained = 0;
    std::string upgradeType;
};
using Player_UpgradeUnitResponse = ResponseOf<UpgradedUnit>;

// --- For developers

struct Dev_AwardXPRequest : BaseRequest {
    explicit Dev_AwardXPRequest(int xp) : BaseRequest("DEV_AwardXP") { SetEventAttribute("xp", xp); }
};
struct Dev_AwardRankPointsRequest : BaseRequest {
    explicit Dev_AwardRankPointsRequest(int rankPoints) : BaseRequest("DEV_AwardRankPoints") {
        SetEventAttribute("rankPoints", rankPoints);
    }
};
