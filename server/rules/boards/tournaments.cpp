#include <algorithm>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/boards.h"
#include "server/rules/boards/rows.h"
#include "server/rules/match_results.h"

// Each weekend whoever gains the most points by victories wins. Residents take part, and who fights a ranked match.
namespace server {
namespace {

struct Tournament {
    int64_t number = 0;
    int64_t start = 0;
    int64_t end = 0;

    bool IsOver(const Turn& turn) const { return turn.now >= end; }
};

Tournament TournamentNumber(const GameData& data, int64_t number) {
    const Json& file = data.File("tournaments");
    const int64_t start =
        MidnightOf(file["firstDay"].AsString()).value() + number * file["everyDays"].AsInt() * kMillisecondsADay;
    return {number, start, start + file["days"].AsInt() * kMillisecondsADay};
}

// The one that runs, or the last one; nothing before the first.
std::optional<Tournament> LatestTournament(const Turn& turn) {
    const Tournament first = TournamentNumber(turn.data, 0);
    if (turn.now < first.start) return std::nullopt;
    const int64_t interval = TournamentNumber(turn.data, 1).start - first.start;
    return TournamentNumber(turn.data, (turn.now - first.start) / interval);
}

// --- Who has gained what

struct Entrant : BoardRow {  // the score is what was gained
    int64_t startScore = 0;
};

// Numbers that are alike become ones that have nothing in common.
uint64_t Scatter(uint64_t number) {
    number = (number ^ number >> 30) * 0xbf58476d1ce4e5b9u;
    number = (number ^ number >> 27) * 0x94d049bb133111ebu;
    return number ^ number >> 31;
}

// Told by id, tournament and clock alone, so that no table has to keep it. The least of four draws counts, so that few
// come near the most; and on quiet weekends everybody gains less.
int64_t GainOfResident(const Turn& turn, const Tournament& tournament, std::string_view id) {
    constexpr int64_t kWhole = 1 << 16;
    const auto part = [](uint64_t bits, int place) { return static_cast<int64_t>(bits >> 16 * place & 0xffff); };
    const uint64_t weekend = Scatter(static_cast<uint64_t>(tournament.number) + 1);
    uint64_t draws = weekend;
    for (const char letter : id) draws = Scatter(draws + static_cast<unsigned char>(letter));
    const int64_t share = std::min({part(draws, 0), part(draws, 1), part(draws, 2), part(draws, 3)});
    const int64_t most = turn.data.File("tournaments")["mostGainOfResidents"].AsInt();
    const int64_t mostNow = most * (kWhole + part(weekend, 0)) / (2 * kWhole);
    const int64_t elapsed = std::clamp<int64_t>(turn.now - tournament.start, 0, tournament.end - tournament.start);
    const int64_t gain = mostNow * share / kWhole * elapsed / (tournament.end - tournament.start);
    return gain - gain % std::max<int64_t>(1, RankPointsFor(turn.data, Outcome::Win));  // whole victories
}

std::vector<Entrant> ResidentEntrants(const Turn& turn, const Tournament& tournament) {
    std::vector<Entrant> entrants;
    for (const Json& resident : turn.data.File("residents")["players"].Items()) {
        const int64_t gain = GainOfResident(turn, tournament, resident["id"].AsString());
        entrants.push_back({RowOfResident(turn.data, resident, gain), resident["rankPoints"].AsInt()});
    }
    return entrants;
}

Entrant EntrantOf(const Row& row) {
    return {{.id = row.Text(0), .name = row.Text(1), .score = row.Int(2), .level = static_cast<int>(row.Int(3))},
            row.Int(4)};
}

std::vector<Entrant> Leaders(Turn& turn, const Tournament& tournament, size_t count) {
    std::vector<Entrant> entrants = ResidentEntrants(turn, tournament);
    for (const Row& row : turn.database.All(
             R"(SELECT id, display_name, gain, level, start_score FROM tournament_entries JOIN players ON id = player
                 WHERE tournament = ? ORDER BY gain DESC, player LIMIT ?)",
             {tournament.number, static_cast<int64_t>(count)})) {
        entrants.push_back(EntrantOf(row));
    }
    std::ranges::sort(entrants, StandsBefore);
    if (entrants.size() > count) entrants.resize(count);
    int rank = 0;
    for (Entrant& entrant : entrants) entrant.rank = ++rank;
    return entrants;
}

std::optional<Entrant> FindEntrant(Turn& turn, const Tournament& tournament, const Player& player) {
    const std::optional<Row> row = turn.database.First(
        R"(SELECT id, display_name, gain, level, start_score FROM tournament_entries JOIN players ON id = player
            WHERE tournament = ? AND player = ?)",
        {tournament.number, player.Id()});
    if (!row) return std::nullopt;
    Entrant entrant = EntrantOf(*row);
    const int64_t better = turn.database
                               .First(R"(SELECT count(*) FROM tournament_entries
                                          WHERE tournament = ?1 AND (gain > ?2 OR (gain = ?2 AND player < ?3)))",
                                      {tournament.number, entrant.score, entrant.id})
                               ->Int(0);
    const auto residents = std::ranges::count_if(
        ResidentEntrants(turn, tournament), [&](const Entrant& resident) { return StandsBefore(resident, entrant); });
    entrant.rank = static_cast<int>(better + residents) + 1;
    return entrant;
}

// --- The end

// Each tournament's prizes wait apart, until their winner has seen its result.
std::string PrizeOf(const Tournament& tournament) {
    return std::string(kTournamentPrize) + " " + std::to_string(tournament.number);
}

// Holds the prizes until their winners claim them. Once for each tournament, when somebody first asks after its end.
void PayPrizes(Turn& turn, const Tournament& tournament) {
    if (turn.database.Run("INSERT OR IGNORE INTO tournaments_paid VALUES (?)", {tournament.number}) == 0) return;
    const Json& prizes = turn.data.File("tournaments")["rewardsByPosition"];
    for (const Entrant& entrant : Leaders(turn, tournament, prizes.Size())) {
        if (!Player::Exists(turn, entrant.id)) continue;
        for (const Json& prize : prizes.At(entrant.rank - 1).Items()) {
            Player(turn, entrant.id)
                .HoldReward(PrizeOf(tournament), prize["currencyType"].AsString(), prize["amountToGive"].AsInt());
        }
    }
}

// Those that the player took part in and has not seen the result of, in their order.
std::vector<Tournament> UnseenResults(Turn& turn, const Player& player) {
    std::vector<Tournament> unseen;
    for (const Row& row : turn.database.All(
             "SELECT tournament FROM tournament_entries WHERE player = ? AND NOT seen ORDER BY tournament",
             {player.Id()})) {
        const Tournament tournament = TournamentNumber(turn.data, row.Int(0));
        if (tournament.IsOver(turn)) unseen.push_back(tournament);
    }
    return unseen;
}

void CountForTournament(Turn& turn, Player& player, const SettledBattle& battle, Json& /*matchResult*/) {
    const std::optional<Tournament> tournament = LatestTournament(turn);
    if (battle.kind != MatchKind::Ranked || !battle.counts || !tournament || tournament->IsOver(turn)) return;
    // Whole at the ladder's end, too, and nothing is lost: in the leagues defeats would eat up all victories.
    const int64_t gain = battle.Own().outcome == Outcome::Win ? RankPointsFor(turn.data, Outcome::Win) : 0;
    turn.database.Run(
        "INSERT INTO tournament_entries VALUES (?, ?, ?3, ?4, 0) ON CONFLICT DO UPDATE SET gain = gain + ?4",
        {tournament->number, player.Id(), battle.Own().rankPoints, gain});
}

void CheckTournaments(const DataCheck& file, const GameData&) {
    file["firstDay"].Day();
    file["days"].Int(1, file["everyDays"].Int(1, 366));
    file["mostGainOfResidents"].Int(0, 100'000);
    for (const DataCheck& place : file["rewardsByPosition"].Items(0, 25)) {
        for (const DataCheck& prize : place.Items(1)) {
            CheckCurrency(prize["currencyType"]);  // nothing else can be held
            prize["amountToGive"].Int(1);
        }
    }
}

}  // namespace

// Its rows carry the whole score, of which clients take away that of the start; but the player's own row, which may lie
// outside of them, is shown as it comes.
Json DescribeTournament(Turn& turn, const Player& player, size_t rowCount) {
    // An unseen result goes before a tournament that runs: who plays only at weekends would never get a prize.
    const std::vector<Tournament> unseen = UnseenResults(turn, player);
    const std::optional<Tournament> tournament = unseen.empty() ? LatestTournament(turn) : unseen.front();
    if (!tournament) return Json::Object({{"entries", Json::Array()}});
    const bool isOver = tournament->IsOver(turn);
    if (isOver) PayPrizes(turn, *tournament);
    Json players = Json::Object(), entries = Json::Array();
    const auto addScores = [&](const Entrant& entrant) {
        const int64_t endScore = isOver ? entrant.startScore + entrant.score : -1;
        players[entrant.id] = Json::Object({{"startScore", entrant.startScore}, {"endScore", endScore}});
    };
    for (const Entrant& entrant : Leaders(turn, *tournament, rowCount)) {
        addScores(entrant);
        BoardRow row = entrant;
        row.score += entrant.startScore;
        entries.Add(DescribePlayerRow(turn, row, player.Id()));
    }
    const std::optional<Entrant> local = FindEntrant(turn, *tournament, player);
    if (local) addScores(*local);
    const bool isSeen = turn.database
                            .First("SELECT 1 FROM tournament_entries WHERE tournament = ? AND player = ? AND seen",
                                   {tournament->number, player.Id()})
                            .has_value();
    const Json record = Json::Object({{"resultsSeen", isSeen},
                                      {"startTime", tournament->start},
                                      {"endTime", tournament->end},
                                      {"players", players}});
    Json answer = Json::Object({{"entries", entries},
                                {"tournamentRecord", record},
                                {"rewardsByPosition", turn.data.File("tournaments")["rewardsByPosition"]}});
    if (local) answer["localEntry"] = DescribePlayerRow(turn, *local, player.Id());
    return answer;
}

void SeeTournamentResult(Turn& turn, Player& player, int64_t end) {
    const std::vector<Tournament> unseen = UnseenResults(turn, player);
    const auto seen = end == 0 ? unseen.begin() : std::ranges::find(unseen, end, &Tournament::end);
    if (seen == unseen.end()) return;
    PayPrizes(turn, *seen);
    turn.database.Run("UPDATE tournament_entries SET seen = 1 WHERE player = ? AND tournament = ?",
                      {player.Id(), seen->number});
    for (const Row& prize :
         turn.database.All("DELETE FROM pending_rewards WHERE player = ? AND entry_type = ? RETURNING currency, amount",
                           {player.Id(), PrizeOf(*seen)})) {
        player.HoldReward(kTournamentPrize, prize.Text(0), prize.Int(1));
    }
}

Feature TournamentsFeature() {
    return {
        .name = "tournaments",
        .tables = {R"(CREATE TABLE tournament_entries (tournament INTEGER, player TEXT, start_score INTEGER,
                       gain INTEGER, seen INTEGER, PRIMARY KEY (tournament, player)))",
                   "CREATE INDEX tournament_entries_by_gain ON tournament_entries (tournament, gain, player)",
                   "CREATE INDEX tournament_entries_by_player ON tournament_entries (player)",
                   "CREATE TABLE tournaments_paid (tournament INTEGER PRIMARY KEY)",
                   // When residents began to gain more: results that nobody has seen yet keep their places.
                   "UPDATE tournament_entries SET gain = 4 * max(gain, 0) WHERE NOT seen"},
        .dataFile = "tournaments",
        .checkData = CheckTournaments,
        .onBattleSettled = CountForTournament,
    };
}

}  // namespace server
