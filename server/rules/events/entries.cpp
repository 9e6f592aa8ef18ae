#include "server/rules/events/entries.h"

#include <algorithm>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/reward_items.h"

namespace server {

bool EventEntry::HasRewardToClaim(const Json& ladder) const {
    return std::ssize(claimed) < std::min(wins, ladder["maxWins"].AsInt());
}

Json EventEntry::StateToJson() const {
    Json rungs = Json::Array();
    for (const int64_t rung : claimed) rungs.Add(rung);
    const Json ladder =
        Json::Object({{"wins", wins}, {"losses", losses}, {"claimedRewards", rungs}, {"purchasedLives", boughtLives}});
    return Json::Object({{"finalized", finalized}, {"progression", Json::Object({{"battleLadder", ladder}})}});
}

Json EventEntry::ToJson(const EventRun& run) const {
    return Json::Object({{"_id", Json::Object({{"$oid", id}})},
                         {"eventInstanceId", eventInstanceId},
                         {"entryNumber", number},
                         {"status", "active"},
                         {"endDate", IsoTime(run.Time().end)},
                         {"state", StateToJson()}});
}

std::vector<EventEntry> EntriesOf(Turn& turn, const Player& player) {
    std::vector<EventEntry> entries;
    for (const Row& row : turn.database.All(
             R"(SELECT id, event, number, wins, losses, bought_lives, finalized FROM event_entries WHERE player = ?
                ORDER BY rowid)",
             {player.Id()})) {
        entries.push_back(
            {row.Text(0), row.Text(1), row.Int(2), row.Int(3), row.Int(4), row.Int(5), row.Int(6) != 0, {}});
        for (const Row& claim :
             turn.database.All("SELECT rung FROM event_claims WHERE entry = ? ORDER BY rung", {entries.back().id})) {
            entries.back().claimed.push_back(claim.Int(0));
        }
    }
    return entries;
}

std::vector<EventEntry> EntriesOf(Turn& turn, const Player& player, std::string_view eventInstanceId) {
    std::vector<EventEntry> entries = EntriesOf(turn, player);
    std::erase_if(entries, [&](const EventEntry& entry) { return entry.eventInstanceId != eventInstanceId; });
    return entries;
}

std::optional<EventEntry> ActiveEntry(Turn& turn, const Player& player, std::string_view eventInstanceId) {
    for (EventEntry& entry : EntriesOf(turn, player, eventInstanceId)) {
        if (!entry.finalized) return std::move(entry);
    }
    return std::nullopt;
}

EventEntry AddEntry(Turn& turn, const Player& player, std::string_view eventInstanceId, int64_t number) {
    EventEntry entry{.id = NewId(), .eventInstanceId = std::string(eventInstanceId), .number = number};
    turn.database.Run("INSERT INTO event_entries VALUES (?, ?, ?, ?, 0, 0, 0, 0)",
                      {entry.id, player.Id(), eventInstanceId, number});
    return entry;
}

void SaveEntry(Turn& turn, const EventEntry& entry) {
    turn.database.Run("UPDATE event_entries SET wins = ?, losses = ?, bought_lives = ?, finalized = ? WHERE id = ?",
                      {entry.wins, entry.losses, entry.boughtLives, int64_t{entry.finalized}, entry.id});
}

void CountEventBattle(Turn& turn, EventEntry& entry, const Json& ladder, bool isWon, Json& told) {
    if (!entry.IsInPlay(ladder)) return;
    if (isWon) {
        ++entry.wins;
    } else if (entry.boughtLives > 0) {
        --entry.boughtLives;  // goes first: clients take an entry for one in play as long as it has any
    } else {
        ++entry.losses;
    }
    SaveEntry(turn, entry);
    told["contextAgnosticPayloads"]["playerEventStateUpdate"][entry.id] = entry.StateToJson();
}

Json ClaimRung(Turn& turn, Player& player, EventEntry& entry, const Json& ladder, int64_t rung) {
    const std::optional<Row> given =
        turn.database.First("SELECT awarded FROM event_claims WHERE entry = ? AND rung = ?", {entry.id, rung});
    if (given) return Json::Parse(given->Text(0)).value();
    if (rung >= entry.wins || rung >= ladder["maxWins"].AsInt()) throw Refusal("RUNG_NOT_REACHED");
    Json awarded = GrantRewards(turn, player, ladder["rewards"].At(rung));
    turn.database.Run("INSERT INTO event_claims VALUES (?, ?, ?)", {entry.id, rung, awarded.ToText()});
    entry.claimed.insert(std::ranges::lower_bound(entry.claimed, rung), rung);
    return awarded;
}

}  // namespace server
