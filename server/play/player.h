#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/play/turn.h"

namespace server {

struct Profile {
    std::string displayName;
    bool hasName = false;
    int xp = 0;
    int level = 1;
    int rankPoints = 0;
    int tier = 1;
    int highestRankPoints = 0;
    int highestTier = 1;
    int won = 0;
    int lost = 0;
    int tied = 0;
    int winStreak = 0;
    int loseStreak = 0;
    int desyncs = 0;
    int disconnects = 0;
    int selectedDeck = 0;
};

struct OwnedCard {
    std::string unitId;
    int level = 1;
    int copies = 0;
    bool isNew = false;

    Json ToJson() const;
};

// One player's records during a turn. It holds nothing itself: every call reads or writes the database.
class Player {
public:
    Player(Turn& turn, std::string id) : m_turn(turn), m_id(std::move(id)) {}
    static Player Create(Turn& turn, std::string_view displayName);             // with all that a new player gets
    static std::optional<Profile> Find(const Turn& turn, std::string_view id);  // nothing for nobody
    static bool Exists(const Turn& turn, std::string_view id);                  // residents are no players
    static std::vector<Sql> Tables();

    const std::string& Id() const { return m_id; }
    Profile Load() const;
    void Save(const Profile& profile);
    Json PlayerData() const;

    // Balances and cards change only through these. Spending refuses when there isn't enough. What the answer says was
    // given and paid, the client adds and subtracts itself: if the balances were pushed, too, that would count twice.
    int64_t Balance(std::string_view currency) const;
    void Grant(std::string_view currency, int64_t amount);
    void Spend(std::string_view currency, int64_t amount);
    void GrantCards(const CardDefinition& card, int copies);
    void SpendCardsOnLevel(std::string_view unitId, int copies);
    void TakeCards(std::string_view unitId, int copies);
    Json GrantXp(int64_t xp);  // pays the levels reached; their "playerLevelUp", or null

    void SetRankPoints(int64_t rankPoints);  // within the ladder; the tier and the highest values follow

    // A card whose definition is gone is left out of all these.
    std::vector<OwnedCard> Cards() const;
    std::optional<OwnedCard> FindCard(std::string_view unitId) const;
    bool HasAtHighestLevel(const CardDefinition& card) const;  // more copies are of no use to him
    void MarkSeen(std::string_view unitId);
    Json Inventory() const;
    Json Deck(int index) const;  // {general, units}
    Json EquippedDeck() const { return Deck(Load().selectedDeck); }
    bool HasFullDeck() const;
    void SetDeck(int index, std::string_view general, const Json& unitIds);

    void HoldReward(std::string_view entryType, std::string_view currency, int64_t amount);  // until it is claimed
    // Gives the answer a "trackedResponseId", and keeps it until the client says that the player has seen it.
    // Of a purchase in the store clients expect it within "scriptData", unlike all others.
    void Track(std::string_view prefix, Json& answer);
    void Push(std::string extCode, Json data) { m_turn.Push(m_id, std::move(extCode), std::move(data)); }
    // Has the balances, so it is only for what no answer tells.
    void PushPlayerData() { Push("playerData", Json::Object({{"playerData", PlayerData()}})); }

private:
    Turn& m_turn;
    std::string m_id;
};

}  // namespace server
