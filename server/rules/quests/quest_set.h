#pragma once

#include <array>
#include <set>
#include <string>
#include <string_view>

#include "server/rules/quests/goal.h"
#include "server/rules/quests/quest_draw.h"

namespace server {

// A player's quests. Each lies in a slot of its own and stays there, claimed, until another takes its place. They are
// brought up to this moment whenever they are read: nothing has to run while the player is away.
class QuestSet {
public:
    QuestSet(Turn& turn, Player& player);
    static bool HasAny(const Turn& turn, const Player& player);  // false until they were first read

    Json ToJson() const;           // "quests", as clients read them
    int NextJourneyLevel() const;  // at which another one unlocks; 0 for never

    bool Count(const Deed& deed);                                 // whether any score has risen
    Json Claim(std::string_view questId, std::string_view slot);  // the rewards, which the player has then
    void Reroll(std::string_view questId, std::string_view slot);
    void RerollAll();   // of the day, claimed or not
    Json DrawUnkept();  // what the next ones might be

private:
    static constexpr size_t kJourneySlots = 3;
    static constexpr size_t kSlots = kDifficulties + kJourneySlots;

    struct Slot {
        Json quest;  // null while there is none
        int64_t score = 0;
        bool claimed = false;
        int64_t givenOn = 0;  // the day, since 1970
        int64_t claimedOn = 0;
        int64_t claims = 0;  // of that day
    };

    static bool IsDaily(size_t slot) { return slot < kDifficulties; }
    static std::string NameOf(size_t slot);
    static bool IsComplete(const Slot& slot) { return slot.score >= slot.quest["goal"]["target"].AsInt(); }
    bool IsOver(const Slot& daily) const;

    void Load();
    void Save(size_t slot);
    void BringUpToDate();
    void Put(size_t slot, Json quest);
    Json DrawNextDaily(size_t slot);
    void PutNextDaily(size_t slot);
    void PutNextJourney(size_t slot);
    bool IsClaimedOrStands(const Json& journeyQuest) const;
    int64_t NewNumber();
    size_t Find(std::string_view questId, std::string_view slot) const;
    Json Describe(size_t slot) const;

    Turn& m_turn;
    Player& m_player;
    const int64_t m_today;
    std::array<Slot, kSlots> m_slots;
    std::set<std::string> m_claimedJourneys;
};

}  // namespace server
