#include "server/rules/quests/quest_set.h"

#include <algorithm>

#include "server/data/day.h"
#include "server/rules/reward_items.h"

namespace server {
namespace {

constexpr int64_t kClaimsADay = 2;  // of one slot
constexpr int64_t kDaysToFinish = 3;
constexpr int64_t kDaysUntilSubjectReturns = 3;

}  // namespace

QuestSet::QuestSet(Turn& turn, Player& player) : m_turn(turn), m_player(player), m_today(turn.now / kMillisecondsADay) {
    Load();
    BringUpToDate();
}

bool QuestSet::HasAny(const Turn& turn, const Player& player) {
    return turn.database.First("SELECT 1 FROM quests WHERE player = ?", {player.Id()}).has_value();
}

std::string QuestSet::NameOf(size_t slot) {
    return IsDaily(slot) ? "daily" + std::to_string(slot + 1) : "journey" + std::to_string(slot - kDifficulties + 1);
}

void QuestSet::Load() {
    for (const Row& row : m_turn.database.All(
             "SELECT slot, quest, score, claimed, given_on, claimed_on, claims FROM quests WHERE player = ?",
             {m_player.Id()})) {
        m_slots.at(static_cast<size_t>(row.Int(0))) = {
            Json::Parse(row.Text(1)).value(), row.Int(2), row.Int(3) != 0, row.Int(4), row.Int(5), row.Int(6)};
    }
    for (const Row& row :
         m_turn.database.All("SELECT quest FROM claimed_journey_quests WHERE player = ?", {m_player.Id()})) {
        m_claimedJourneys.insert(row.Text(0));
    }
}

void QuestSet::Save(size_t slot) {
    const Slot& one = m_slots[slot];
    m_turn.database.Run("INSERT OR REPLACE INTO quests VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
                        {m_player.Id(), static_cast<int64_t>(slot), one.quest.ToText(), one.score, int64_t{one.claimed},
                         one.givenOn, one.claimedOn, one.claims});
}

// --- Which quest lies where

void QuestSet::BringUpToDate() {
    const bool isBeginner = !HasAny(m_turn, m_player) && m_player.Load().won == 0;
    for (size_t slot = 0; slot < kSlots; ++slot) {
        const Slot& one = m_slots[slot];
        if (!IsDaily(slot)) {
            const std::string& unitId = one.quest["record"]["extraParams"]["unitId"].AsString();
            const bool isLost = !unitId.empty() && !IsComplete(one) && !m_turn.data.FindCard(unitId);
            if (isLost) m_slots[slot].quest = Json();  // it is drawn anew, with a card that is still there
            if (one.quest.IsNull() || one.claimed) PutNextJourney(slot);
        } else if (isBeginner) {
            Put(slot, FirstQuest(m_turn.data, static_cast<int>(slot)));
        } else if (one.quest.IsNull() || IsOver(one)) {
            PutNextDaily(slot);
        }
    }
}

bool QuestSet::IsOver(const Slot& daily) const {
    if (daily.claimed) return daily.claimedOn < m_today;
    const bool lasts = daily.quest["record"]["type"].AsString() == "fixed_ftue" || IsComplete(daily);
    return !lasts && m_today >= daily.givenOn + kDaysToFinish;
}

void QuestSet::Put(size_t slot, Json quest) {
    Slot& one = m_slots[slot];
    for (const Json& subject : one.quest["subjects"].Items()) {
        m_turn.database.Run("INSERT OR REPLACE INTO quest_subjects VALUES (?, ?, ?)",
                            {m_player.Id(), subject.AsString(), m_today});
    }
    one = {.quest = std::move(quest), .givenOn = m_today, .claimedOn = one.claimedOn, .claims = one.claims};
    Save(slot);
}

// No kind stands there twice, nor comes twice in a row.
Json QuestSet::DrawNextDaily(size_t slot) {
    Barred barred;
    for (size_t other = 0; other < kDifficulties; ++other) {
        const Json& quest = m_slots[other].quest;
        barred.kinds.insert(quest["kind"].AsString());
        for (const Json& subject : quest["subjects"].Items()) barred.subjects.insert(subject.AsString());
    }
    m_turn.database.Run("DELETE FROM quest_subjects WHERE player = ? AND day <= ?",
                        {m_player.Id(), m_today - kDaysUntilSubjectReturns});
    for (const Row& row : m_turn.database.All("SELECT subject FROM quest_subjects WHERE player = ?", {m_player.Id()})) {
        barred.subjects.insert(row.Text(0));
    }
    return DrawDailyQuest(m_turn, m_player, static_cast<int>(slot), barred, NewNumber());
}

void QuestSet::PutNextDaily(size_t slot) {
    Json quest = DrawNextDaily(slot);
    if (!quest.IsNull()) Put(slot, std::move(quest));
}

int64_t QuestSet::NewNumber() {
    return m_turn.database
        .First(R"(INSERT INTO quest_players (player, last_number) VALUES (?, 1)
                   ON CONFLICT DO UPDATE SET last_number = last_number + 1 RETURNING last_number)",
               {m_player.Id()})
        ->Int(0);
}

void QuestSet::PutNextJourney(size_t slot) {
    for (const Json& described : m_turn.data.File("quests")["journey"].Items()) {
        if (IsClaimedOrStands(described) || !CanBegin(m_turn.data, m_player, described)) continue;
        return Put(slot, JourneyQuest(m_turn.data, m_player, described));
    }
}

bool QuestSet::IsClaimedOrStands(const Json& journeyQuest) const {
    const auto isIn = [&](const Slot& slot) { return slot.quest["record"]["questId"] == journeyQuest["id"]; };
    return std::ranges::any_of(m_slots, isIn) || m_claimedJourneys.contains(journeyQuest["id"].AsString());
}

int QuestSet::NextJourneyLevel() const {
    const int64_t level = m_player.Load().level;
    for (const Json& described : m_turn.data.File("quests")["journey"].Items()) {
        if (described["level"].AsInt() > level) return static_cast<int>(described["level"].AsInt());
    }
    return 0;
}

// --- What the player does with them

bool QuestSet::Count(const Deed& deed) {
    bool hasRisen = false;
    for (size_t slot = 0; slot < kSlots; ++slot) {
        Slot& one = m_slots[slot];
        if (one.quest.IsNull() || one.claimed || !IsAbout(m_turn.data, one.quest["goal"], deed)) continue;
        const int64_t score = ScoreAfter(one.quest["goal"], one.score, deed);
        if (score == one.score) continue;
        one.score = score;
        Save(slot);
        hasRisen = true;
    }
    return hasRisen;
}

size_t QuestSet::Find(std::string_view questId, std::string_view slot) const {
    for (size_t place = 0; place < kSlots; ++place) {
        if (NameOf(place) == slot && m_slots[place].quest["record"]["questId"].AsString() == questId) return place;
    }
    throw Refusal("NO_SUCH_QUEST");
}

Json QuestSet::Claim(std::string_view questId, std::string_view slot) {
    const size_t place = Find(questId, slot);
    Slot& one = m_slots[place];
    if (one.claimed) throw Refusal("ALREADY_CLAIMED");
    if (!IsComplete(one)) throw Refusal("QUEST_IS_NOT_COMPLETE");
    Json rewards = GrantRewards(m_turn, m_player, one.quest["record"]["rewardOptions"].At(0));
    one.claimed = true;
    one.claims = one.claimedOn == m_today ? one.claims + 1 : 1;
    one.claimedOn = m_today;
    Save(place);
    if (!IsDaily(place)) {
        m_claimedJourneys.emplace(questId);
        m_turn.database.Run("INSERT INTO claimed_journey_quests VALUES (?, ?)", {m_player.Id(), questId});
        PutNextJourney(place);
    } else if (one.claims < kClaimsADay) {
        PutNextDaily(place);
    }
    return rewards;
}

void QuestSet::Reroll(std::string_view questId, std::string_view slot) {
    const size_t place = Find(questId, slot);
    if (!IsDaily(place) || m_slots[place].claimed || IsComplete(m_slots[place])) throw Refusal("NOT_TO_BE_REROLLED");
    PutNextDaily(place);
}

void QuestSet::RerollAll() {
    for (size_t slot = 0; slot < kDifficulties; ++slot) PutNextDaily(slot);
}

Json QuestSet::DrawUnkept() {
    Json quests = Json::Array();
    for (size_t slot = 0; slot < kDifficulties; ++slot) {
        if (const Json quest = DrawNextDaily(slot); !quest.IsNull()) quests.Add(quest["record"]);
    }
    return quests;
}

// --- As clients read them

Json QuestSet::Describe(size_t slot) const {
    const Slot& one = m_slots[slot];
    Json described = one.quest["record"];
    described["slot"] = NameOf(slot);
    described["currentScore"] = one.score;
    described["claimed"] = one.claimed;
    // A claimed one rests until midnight.
    const int64_t lastDay = one.claimed ? m_today + 1 : one.givenOn + kDaysToFinish;
    if (IsDaily(slot)) described["expiryTimestamp"] = lastDay * kMillisecondsADay;
    return described;
}

Json QuestSet::ToJson() const {
    Json quests = Json::Array();
    for (size_t slot = 0; slot < kSlots; ++slot) {
        if (!m_slots[slot].quest.IsNull()) quests.Add(Describe(slot));
    }
    Json& overall = quests.Add(OverallQuest(m_turn.data)["record"]);
    overall["slot"] = "overall";
    overall["currentScore"] = std::min(m_claimedJourneys.size(), m_turn.data.File("quests")["journey"].Size());
    overall["claimed"] = false;
    return quests;
}

}  // namespace server
