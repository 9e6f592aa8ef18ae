/*
 * Maps the backend's field names to the members of the answers and fills the request that saves a
 * deck. Decks take a detour: they are read into local records first, and ReceivedDecks then builds
 * DeckData from these.
 */
#include "game/player/model/player_requests.h"

namespace {

// Derives from UnitStatsInfo so that pointers to it convert to the UnitStatsInfoPtr that DeckData
// takes.
struct DeckCardRecord : UnitStatsInfo {
    void Fields(RecordFields& field) { field("unitId", unitId)("unitLevel", unitLevel); }
};

struct DeckRecord {
    void Fields(RecordFields& field) {
        field("general", general)("units", units)("idx", idx)("isMirrored", isMirrored);
    }

    std::shared_ptr<DeckCardRecord> general;
    std::vector<std::shared_ptr<DeckCardRecord>> units;
    int idx = 0;
    bool isMirrored = false;
};

}  // namespace

void PlayerDataResponse::Fields(RecordFields& field) {
    field("xp", xp)("level", level)("rankPoints", rankPoints)("tier", tier);
    field("won", won)("lost", lost)("tied", tied)("winStreak", winStreak)("loseStreak", loseStreak);
    field("hasName", hasName)("displayName", displayName);
    field("highestTier", highestTier)("highestRankPoints", highestRankPoints);
    field("ownedUnitCount", ownedUnitCount)("numIAPs", numIAPs);
}

void PlayerStats::Fields(RecordFields& field) {
    field("level", level)("xp", xp)("rankPoints", rankPoints)("tier", tier);
    field("played", played)("won", won)("lost", lost)("tied", tied);
    field("desyncs", desyncs)("disconnects", disconnects)("ownedUnitCount", ownedUnitCount);
}

Player_SetDeckRequest::Player_SetDeckRequest(int deckIndex, int activeDeckIndex, const DeckData& deck)
    : BaseRequest("Player_SetDeck") {
    SetEventAttribute("deckIdx", deckIndex);
    SetEventAttribute("activeDeckIdx", activeDeckIndex);
    // Only the ids of the cards are sent, not their levels.
    SetEventAttribute("generalId", deck.GeneralUnitId());
    SetEventAttribute("unitIds", deck.UnitIds());
}

void ReceivedDecks::Fields(RecordFields& field) {
    std::vector<std::optional<DeckRecord>> records;
    field("decks", records)("selectedDeck", selectedDeck);
    // The decks are appended, so this is meant for a fresh object. Empty entries are skipped, and
    // the others keep their own idx: with the second of three empty, 0 and 2 may remain.
    for (std::optional<DeckRecord>& deck : records) {
        if (!deck) continue;
        // Null units are removed before the list is copied into the deck; the general is passed on
        // even if null.
        std::erase(deck->units, nullptr);
        decks.emplace_back(deck->general, std::vector<UnitStatsInfoPtr>(deck->units.begin(), deck->units.end()),
                           deck->idx, deck->isMirrored);
    }
}

void UpgradedUnit::Fields(RecordFields& field) {
    field("unitData", unitData)("currencies", currencies)("playerLevelUp", playerLevelUp);
    field("xpGained", xpGained)("upgradeType", upgradeType);
}
