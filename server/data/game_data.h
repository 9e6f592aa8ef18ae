#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "server/data/data_check.h"

namespace server {

inline constexpr std::string_view kSoftCurrency = "softCurrency";
inline constexpr std::string_view kHardCurrency = "hardCurrency";
// Those that an upgrade's answer and a level-up's reward name.
inline constexpr std::array<std::string_view, 7> kMainCurrencies = {
    kHardCurrency, "runes", kSoftCurrency, "shardResource", "shardRare", "shardEpic", "shardGeneral"};
bool IsCurrency(std::string_view code);
void CheckCurrency(const DataCheck& code);

inline constexpr int kDeckCount = 3;
inline constexpr size_t kDeckSize = 7;  // beside the general

// What the rules need of a unit that can lie in a deck.
struct CardDefinition {
    std::string unitId;
    std::string category;
    std::string alliance;
    int rarity = 0;
    int unlockedAtTier = 0;
    bool drops = false;  // can be found by everybody, not only in an event

    bool IsGeneral() const { return category == "general"; }
};

// The data files by name: "properties" is content/server/properties.json, "definitions" the units' definitions.
using DataFiles = std::map<std::string, Json, std::less<>>;

// Where the last one of a list holds for all that follow.
const Json& AtOrLast(const Json& list, int64_t place);

std::string DataFilePath(std::string_view name);  // below the content folder
// The member "data" of that file. Raises std::runtime_error, which names the file.
Json ReadDataFile(const std::filesystem::path& contentFolder, std::string_view name);

// The server's data. The rules read the very numbers that clients are sent.
class GameData {
public:
    explicit GameData(DataFiles files);

    const DataFiles& Files() const { return m_files; }
    const Json& File(std::string_view name) const;
    const Json& Property(std::string_view section) const { return File("properties")[section]; }

    int Revision() const { return m_revision; }  // of the cards' numbers, at every level
    const std::vector<CardDefinition>& Cards() const { return m_cards; }
    const CardDefinition* FindCard(std::string_view unitId) const;
    const Json& Definition(std::string_view unitId) const;       // of any unit; null for an unknown one
    const Json& UpgradeTable(const CardDefinition& card) const;  // {minimumCardLevel, cardLevel []}

    bool AnswersAreTracked() const;  // where the client doesn't say so with its claim
    int LevelForXp(int64_t xp) const;

    int TierCount() const;
    int FirstLeagueTier() const;
    const Json& Tier(int tier) const;  // {rankPointsMin, softCurrencyMatchPlayed}; the nearest, for one that is none
    int TierFor(int rankPoints, int currentTier) const;
    int MaxRankPoints() const;

    void CheckDefinitions(const DataCheck& definitions) const;
    void CheckProperties(const DataCheck& properties) const;
    // Notes a fault, and answers null, unless the value names a card of that sort.
    const CardDefinition* CheckCard(const DataCheck& unitId, bool general) const;

private:
    DataFiles m_files;
    std::vector<CardDefinition> m_cards;
    int m_revision = 0;
};

}  // namespace server
