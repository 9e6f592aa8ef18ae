/*
 * Runs the server's side of a match against a computer opponent, from drawing the opponent to
 * settling the result. StartBotMatch closes what the player left open, draws a resident and a
 * deck, and writes one row per player into computer_matches. OnMatchLoaded marks that row as
 * begun, and EndBotMatch or ResolveMatchState deletes it before the battle goes to SettleBattle.
 * The row carries as JSON what settling needs, so an open match outlives a restart. The lobby
 * keeps only the steady time of the start, which guards against battles that end too soon.
 */
#include "server/rules/computer_matches.h"

#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/events.h"
#include "server/rules/guilds.h"
#include "server/rules/match_results.h"
#include "server/rules/residents.h"

namespace server {
namespace {

// --- The opponent

// What may fill a place of a deck's pattern, of the cards that a tier has unlocked.
std::vector<const CardDefinition*> CardsForPlace(const GameData& data, std::string_view place, int tier) {
    std::vector<const CardDefinition*> cards;
    for (const CardDefinition& card : data.Cards()) {
        // A card that is neither general, hero nor spell counts as a troop, whatever its own
        // category. One of category "summon" is found under "troop", and nothing is found under
        // "summon".
        const bool isTroop = !card.IsGeneral() && card.category != "hero" && card.category != "spell";
        // A card without drops stays out at every tier. Since the tier is only an upper bound, a
        // higher tier offers all that a lower one does, and CheckOpponents relies on that.
        if (card.drops && card.unlockedAtTier <= tier && place == (isTroop ? "troop" : card.category)) {
            cards.push_back(&card);
        }
    }
    return cards;
}

// A row may say that its opponents grow with the player: a level for so many points beyond the realm's beginning. What
// lies between two levels is that share of the cards.
int64_t DrawLevel(World& world, const CardDefinition& card, const Json& row, int64_t pointsBeyond) {
    const int64_t level = world.AnyOf(row["cardLevels"].Items()).AsInt();
    // CheckOpponents lets a row go without this, and demands at least 1 where it is given. Zero
    // therefore means no growth, and has to leave before the division.
    const int64_t pointsPerLevel = row["pointsPerLevel"].AsInt();
    if (pointsPerLevel == 0) return level;
    // The random part turns the remainder into a chance. With 100 points per level and 250 beyond,
    // a draw of 0 to 49 gives 2 more levels and one of 50 to 99 gives 3, so about half of the
    // cards are a level higher.
    const int64_t more = (pointsBeyond + world.Random(0, pointsPerLevel - 1)) / pointsPerLevel;
    // The table has one entry for each step up from level 1, so the highest level is one more than
    // its entries: 12 entries end at level 13.
    return std::min(level + more, std::ssize(world.data.UpgradeTable(card)["cardLevel"].Items()) + 1);
}

// Draws a general first, then fills the places of one random pattern. Levels are drawn card by
// card, so the cards of one deck may differ in level.
Json DrawOpponentDeck(World& world, int tier, const Json& row, int64_t pointsBeyond) {
    Json deck = Json::Object();
    const auto draw = [&](std::vector<const CardDefinition*>& cards) {
        const CardDefinition* const card = world.AnyOf(cards);
        const Json entry =
            Json::Object({{"unitId", card->unitId}, {"unitLevel", DrawLevel(world, *card, row, pointsBeyond)}});
        // A drawn card leaves the candidates, so a deck holds no card twice. The list only points
        // into the game data, and the card itself stays.
        std::erase(cards, card);
        return entry;
    };
    std::vector<const CardDefinition*> generals = CardsForPlace(world.data, "general", tier);
    deck["general"] = draw(generals);
    // A pattern maps places to counts: with 4 for troop, 1 for hero and 2 for spell, the loop adds
    // 7 units in the order of the pattern's members.
    for (const auto& [place, count] : world.AnyOf(world.data.File("opponents")["deckPatterns"].Items()).Members()) {
        // Fetched once for each place and not for each draw, or the erased cards would come back.
        std::vector<const CardDefinition*> cards = CardsForPlace(world.data, place, tier);
        for (int64_t drawn = 0; drawn < count.AsInt(); ++drawn) deck["units"].Add(draw(cards));
    }
    return deck;
}

// None of the last three whom the player has met, as long as others remain. His feed doesn't name those whom he left.
const Json& DrawResident(Call& call, int tier) {
    // Starts from all residents of the tier and strikes out those met lately, newest first.
    // Residents of other tiers among the three strike out nobody.
    std::vector<const Json*> residents = ResidentsOfTier(call.data, tier);
    for (const Row& met :
         call.database.All("SELECT resident FROM computer_opponents WHERE player = ? ORDER BY rowid DESC LIMIT 3",
                           {call.player.Id()})) {
        // The last one stays, even if he was just met, so that striking out can't leave the draw
        // without a candidate. With three residents who have all been met, the one met longest ago
        // remains.
        if (residents.size() == 1) break;
        std::erase_if(residents, [&](const Json* one) { return (*one)["id"].AsString() == met.Text(0); });
    }
    const Json& drawn = *call.world.AnyOf(residents);
    // Replacing deletes the old row and inserts one with a new, highest rowid. A resident who is
    // met again thus becomes the latest in the query above, without a second row.
    call.database.Run("INSERT OR REPLACE INTO computer_opponents VALUES (?, ?)",
                      {call.player.Id(), drawn["id"].AsString()});
    return drawn;
}

// Puts together what the client is told of its opponent. Name, points and guild are the
// resident's, while level, behaviour and card levels come from the row of the tier.
Json DrawOpponent(Call& call, const Profile& player, const std::string& sessionId) {
    World& world = call.world;
    // Tiers count from 1 and rows from 0. A player beyond the last tier of the data meets
    // opponents of the last one.
    const int tier = std::min(player.tier, world.data.TierCount());
    const Json& row = world.data.File("opponents")["tiers"].At(tier - 1);
    const Json& resident = DrawResident(call, tier);
    // A resident without a guild is sent with an empty name and emblem, so the members are there
    // either way.
    const std::optional<GuildMembership> membership = GuildOf(call, resident["id"].AsString());
    Json opponent = Json::Object({{"aiDef", row["aiDef"]},
                                  {"botGuildName", membership ? membership->guild.name : ""},
                                  {"botGuildEmblem", membership ? membership->guild.emblem : ""},
                                  {"botDisplayName", resident["name"]},
                                  {"botRank", resident["rankPoints"]},
                                  {"botLevel", row["level"]},
                                  {"botTier", tier},
                                  {"difficultyIndex", tier - 1},
                                  {"botMatchSessionId", sessionId}});
    const int64_t pointsBeyond = player.rankPoints - world.data.Tier(tier)["rankPointsMin"].AsInt();
    // A player may have fewer points than his tier begins with. If it begins at 300, then 450
    // points are 150 beyond and 280 count as 0; a negative number would lower the cards below the
    // row's levels.
    opponent["botDeck"] = DrawOpponentDeck(world, tier, row, std::max<int64_t>(pointsBeyond, 0));
    return opponent;
}

// Makes sure beforehand that the draws above can't run out of cards. Testing tier 1 is enough,
// because later tiers only add to its cards.
void CheckOpponents(const DataCheck& file, const GameData& data) {
    file.Require(!CardsForPlace(data, "general", 1).empty(), "tier 1 has unlocked no general");
    for (const DataCheck& pattern : file["deckPatterns"].Items(1)) {
        int64_t cards = 0;
        for (const auto& [place, count] : pattern.Members()) {
            count.Require(place == "troop" || place == "hero" || place == "spell", "expected troop, hero or spell");
            // Cards of a place are drawn without repeats, so a pattern can't ask for more than
            // tier 1 has.
            cards += count.Int(0, std::ssize(CardsForPlace(data, place, 1)));
        }
        pattern.Require(cards == kDeckSize, "a deck has 7 cards");
    }
    // Exactly one row for each tier, as DrawOpponent picks the row by the tier's number.
    for (const DataCheck& tier : file["tiers"].Items(data.TierCount(), data.TierCount())) {
        tier["aiDef"].Text();
        tier["level"].Int(1);
        for (const DataCheck& level : tier["cardLevels"].Items(1)) level.Int(1);
        if (tier.Value().Has("pointsPerLevel")) tier["pointsPerLevel"].Int(1);
    }
}

// --- The open match

struct OpenMatch {
    SettledBattle battle;  // without scores and outcome
    // Set once the client has reported the match as loaded. Before that, leaving costs nothing.
    bool hasBegun = false;
    // Tells a match that the player came back from apart from one that this very connection is
    // playing.
    bool isOfEarlierConnection = false;
    double gameSpeed = 1;
    // By the date, in milliseconds, as the steady clock means nothing to a later run.
    int64_t openedAt = 0;
};

// What the end has to know again.
Json DescribeBattle(const Battle& battle, const Json& opponent) {
    // StartBotMatch adds the entry to the event and the game speed. Nothing of the player is kept
    // here, since ReadBattle asks for his side anew.
    return Json::Object({{"kind", static_cast<int>(battle.kind)},
                         {"tier", battle.tier},
                         {"specialArena", battle.specialArena},
                         {"opponentName", opponent["botDisplayName"]},
                         {"opponentGuild", opponent["botGuildName"]},
                         {"opponentRankPoints", opponent["botRank"]}});
}

SettledBattle ReadBattle(const Turn& turn, const Player& player, const std::string& sessionId, const Json& described) {
    SettledBattle battle;
    battle.sessionId = sessionId;
    // The column's default is an empty object, which reads as a ranked match of tier 1.
    battle.kind = static_cast<MatchKind>(described["kind"].AsInt(static_cast<int>(MatchKind::Ranked)));
    battle.tier = static_cast<int>(described["tier"].AsInt(1));
    battle.specialArena = described["specialArena"].AsString();
    battle.eventEntry = described["eventEntry"].AsString();
    // The player's side is as he is now, not as he was when the match began.
    battle.sides[0] = SideOf(turn, player);
    battle.sides[1] = {.id = std::string(SettledBattle::kComputerId),
                       .name = described["opponentName"].AsString(),
                       .guild = described["opponentGuild"].AsString(),
                       .rankPoints = static_cast<int>(described["opponentRankPoints"].AsInt())};
    return battle;
}

std::optional<OpenMatch> FindOpenMatch(Call& call) {
    // Another run of the server makes a row an earlier one, whatever its connection. Within the
    // same run the lower number does: a row of connection 7 is earlier for caller 9, but not for
    // caller 7.
    const std::optional<Row> row = call.database.First(
        "SELECT session, battle, begun, run != ? OR connection < ?, opened_at FROM computer_matches WHERE player = ?",
        {call.world.runId, static_cast<int64_t>(call.caller.id), call.player.Id()});
    if (!row) return std::nullopt;
    const Json described = Json::Parse(row->Text(1)).value();
    return OpenMatch{ReadBattle(call, call.player, row->Text(0), described), row->Int(2) != 0, row->Int(3) != 0,
                     described["gameSpeed"].AsDouble(1), row->Int(4)};
}

// Both ways to end a match go through here before they settle. A repeated request then finds no
// row and can't settle the same match twice.
void CloseOpenMatch(Call& call) {
    call.database.Run("DELETE FROM computer_matches WHERE player = ?", {call.player.Id()});
}

// The steady clock of an earlier run is gone; the date has to do for it.
bool IsOverTooSoon(const Call& call, const OpenMatch& match) {
    if (call.world.settings.development) return false;
    const auto& opened = call.world.lobby.computerMatchesOpenedAt;
    const auto found = opened.find(call.player.Id());
    // Time on the steady clock isn't moved when the date is set. Only a match that was opened in
    // an earlier run has no entry and falls back to the date.
    const int64_t foughtFor =
        found == opened.end() ? call.now - match.openedAt : call.world.SteadyNow() - found->second;
    // Counts time within the game: at speed 2, 20 seconds on the clock are 40 seconds of battle.
    return static_cast<double>(foughtFor) * match.gameSpeed < kShortestBattleSeconds * 1000;
}

void Settle(Call& call, SettledBattle battle, Outcome outcome, int playerScore, int opponentScore) {
    // Indexed by the value of the player's outcome, so the order has to mirror that of the enum: a
    // win at the place of Loss, a loss at that of Win.
    constexpr Outcome kOfTheOther[] = {Outcome::Win, Outcome::Loss, Outcome::Tie};
    battle.sides[0].outcome = outcome;
    battle.sides[0].score = playerScore;
    battle.sides[1].outcome = kOfTheOther[static_cast<int>(outcome)];
    battle.sides[1].score = opponentScore;
    SettleBattle(call, call.player, battle);
}

// Counts a match that was left as a loss by 0 to 1, but only if it had begun. One that never
// loaded just disappears.
void CloseAsLeft(Call& call, OpenMatch match) {
    CloseOpenMatch(call);
    if (!match.hasBegun) return;
    match.battle.leftEarly = true;
    Settle(call, match.battle, Outcome::Loss, 0, 1);
}

Json StartBotMatch(Call& call) {
    const std::optional<OpenMatch> left = FindOpenMatch(call);
    // Has to come first. The table takes one row per player, so the insert below would fail, and
    // the entry and the profile have to be read after the loss has been counted.
    if (left) CloseAsLeft(call, *left);
    const auto kind = static_cast<MatchKind>(call.Int("type"));
    const std::string& event = call.Text("eventInstanceId");
    const std::string entry = kind == MatchKind::Event ? EntryToFightWith(call, call.player, event) : std::string();
    if (kind == MatchKind::Event && entry.empty()) {
        // Without a match that was left, this call has changed nothing that a refusal could undo.
        if (!left) throw Refusal("NO_ENTRY_TO_FIGHT_WITH");
        // That one may have cost the last life. A refusal would undo it, again and again.
        return Json::Object({{"contextAgnosticPayloads", Json::Object({{"invalidateTimedEvents", true}})}});
    }
    const EventRules rules = kind == MatchKind::Event ? RulesOfEvent(call, event) : EventRules();

    const std::string sessionId = NewId();
    const Profile profile = call.player.Load();
    Json answer = Json::Object({{"botData", DrawOpponent(call, profile, sessionId)}});
    // An event may prescribe the deck. It then replaces the drawn one whole, levels included.
    if (rules.deck.IsObject()) answer["botData"]["botDeck"] = rules.deck;
    answer["gameSettings"] = NewGameSettings(call, profile.tier, rules.gameSettings);
    const Json& settings = answer["gameSettings"];
    // Taken from the settings that the client gets, so that settling goes by the tier and arena
    // that were really played.
    const Battle battle{.kind = kind,
                        .tier = static_cast<int>(settings["matchTier"].AsInt()),
                        .specialArena = settings["arenaEnvOverride"].AsString()};
    // An unranked match leaves no row. EndBotMatch then finds nothing to settle and answers
    // without success.
    if (kind != MatchKind::Unranked) {
        Json described = DescribeBattle(battle, answer["botData"]);
        described["eventEntry"] = entry;
        described["gameSpeed"] = settings["gameSpeedMultiplier"];
        // The values follow the columns of the table, with the added battle column last. The 0
        // says that the match hasn't begun.
        call.database.Run("INSERT INTO computer_matches VALUES (?, ?, 0, ?, ?, ?, ?)",
                          {call.player.Id(), sessionId, call.now, call.world.runId,
                           static_cast<int64_t>(call.caller.id), described.ToText()});
    }
    // The lobby lives in memory, where undoing the database's changes wouldn't reach. It is
    // touched only once the row is certain to stay.
    call.AfterCommit([&call] {
        call.world.lobby.EndSearchOf(call.player.Id());
        call.world.lobby.awaitedReplays.erase(call.player.Id());  // the next one is of this match
        call.world.lobby.computerMatchesOpenedAt[call.player.Id()] = call.world.SteadyNow();
    });
    return answer;
}

// Also sent for matches between people, which name no open match.
Json OnMatchLoaded(Call& call) {
    // The session has to fit as well, so a late report of an earlier match doesn't mark the
    // present one as begun.
    call.database.Run("UPDATE computer_matches SET begun = 1 WHERE player = ? AND session = ?",
                      {call.player.Id(), call.Text("matchId")});
    return {};
}

Json EndBotMatch(Call& call) {
    const auto isScore = [&](std::string_view name) { return call.Int(name) >= 0 && call.Int(name) <= kMostScore; };
    // 0 is the player, 1 the computer and -1 a tie.
    const int64_t winner = call.Int("winnerIdx");
    const std::optional<OpenMatch> match = FindOpenMatch(call);
    // All of this is tested before the row is deleted, so a report that is turned down leaves the
    // match open and a later one can still settle it.
    if (!match || IsOverTooSoon(call, *match) || winner < -1 || winner > 1 || !isScore("playerScore") ||
        !isScore("opponentScore")) {
        return Json::Object({{"success", false}});
    }
    CloseOpenMatch(call);
    const Outcome outcome = winner == 0 ? Outcome::Win : winner == 1 ? Outcome::Loss : Outcome::Tie;
    Settle(call, match->battle, outcome, static_cast<int>(call.Int("playerScore")),
           static_cast<int>(call.Int("opponentScore")));
    return Json::Object({{"success", true}});
}

// Who started again, or signed in elsewhere, has left his match against a person.
bool LeaveMatchOfEarlierConnection(Call& call) {
    for (const auto& [matchId, match] : call.world.lobby.matches) {
        for (const int side : {0, 1}) {
            // A side with the caller's own connection or a newer one is still being played, and
            // doesn't count as left.
            if (match.userIds[side] != call.player.Id() || match.connections[side] >= call.caller.id) continue;
            // Runs after the loop has ended, so it takes a copy of the match's id.
            call.AfterCommit([&call, matchId] { call.world.rooms.Abandon(matchId, call.player.Id()); });
            return true;
        }
    }
    return false;
}

// A client that knows which match was left names it. Without a name this may be a retry that falls into a running
// match, so only those of earlier connections count as left.
Json ResolveMatchState(Call& call) {
    const std::optional<OpenMatch> match = FindOpenMatch(call);
    const std::string& named = call.Text("matchId");
    // A name has to be that of the open match; any other leaves the match alone, even one of an
    // earlier connection.
    const bool wasLeft = match && (named.empty() ? match->isOfEarlierConnection : match->battle.sessionId == named);
    if (wasLeft) CloseAsLeft(call, *match);
    const bool leftPerson = named.empty() && LeaveMatchOfEarlierConnection(call);
    // A match that never loaded was ended but not left early. The match against a person is
    // abandoned only after the commit, so the lobby still lists it here and leftPerson has to
    // overrule that.
    const Json result = Json::Object({{"matchWasEnded", wasLeft || leftPerson},
                                      {"matchWasLeftEarly", leftPerson || (wasLeft && match->hasBegun)},
                                      {"stillInPVPMatch", !leftPerson && call.world.lobby.IsInMatch(call.player.Id())},
                                      {"report", Json::Object({{"eventResolved", false}})}});
    return Json::Object({{"result", result}});
}

}  // namespace

// Goes by the row alone: an unranked match doesn't count, nor does one that was opened 11 minutes
// ago and is still open.
bool IsFightingTheComputer(Turn& turn, const std::string& userId) {
    constexpr int64_t kLongestMatch = 10 * 60 * 1000;  // one that was left stays open until the player returns to it
    return turn.database
        .First("SELECT 1 FROM computer_matches WHERE player = ? AND opened_at > ?", {userId, turn.now - kLongestMatch})
        .has_value();
}

Feature ComputerMatchesFeature() {
    // Any number of 32 bits gets through, so that EndBotMatch itself can answer one out of range
    // with success false.
    const auto number = [](std::string_view name) { return Attribute::Int(name, INT32_MIN, INT32_MAX); };
    return {
        .name = "computer matches",
        .rules = {{"Matchmaking_StartBotMatch",
                   {Attribute::Int("type", 0, 2), Attribute::Text("eventInstanceId").Optional()},
                   StartBotMatch},
                  {"Matchmaking_OnMatchLoaded", {Attribute::Text("matchId").Optional()}, OnMatchLoaded},
                  {"Matchmaking_EndBotMatch",
                   {number("winnerIdx"), number("playerScore"), number("opponentScore")},
                   EndBotMatch},
                  {"MatchMonitor_ResolveMatchState", {Attribute::Text("matchId").Optional()}, ResolveMatchState}},
        .tables = {R"(CREATE TABLE computer_matches (player TEXT PRIMARY KEY, session TEXT, begun INTEGER,
                       opened_at INTEGER, run TEXT, connection INTEGER))",
                   "ALTER TABLE computer_matches ADD COLUMN battle TEXT DEFAULT '{}'",
                   "CREATE TABLE computer_opponents (player TEXT, resident TEXT, PRIMARY KEY (player, resident))"},
        .dataFile = "opponents",
        .checkData = CheckOpponents,
    };
}

}  // namespace server
