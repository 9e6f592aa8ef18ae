// economy_soak [DAYS [BATTLES [SEED]]]: somebody who fights so many real battles a day, claims all there is, opens
// comets, upgrades the cheapest card first and buys what he can pay for; with 10 battles also one who upgrades his deck
// before anything else. Without BATTLES such players with 2, 10 and 30. docs/economy.md tells how to read what it
// prints, and which numbers to turn.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <numeric>
#include <set>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"
#include "game/meta/quests/model/battle/quest_tracker_config.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "server/play/feature.h"
#include "tests/game/client/match/naive_player.h"
#include "tests/server/rules/test_server.h"

namespace {

using server_test::J;
using server_test::kDay;
using server_test::kSecond;
using services::Json;

// Decides the exit code: a single fault, from a Career or from an error in the engine's log, makes
// the run fail, though it goes on to the end.
int s_faults = 0;
void Fault(const std::string& what) {
    ++s_faults;
    std::printf("  %s\n", what.c_str());
}

// Groups quests for the statistics: the id up to its first dot, then the difficulty. An id "a.b"
// of difficulty "hard" counts as "a hard"; an id without a dot is taken whole.
std::string KindOf(const Json& quest) {
    const std::string& id = quest["questId"].AsString();
    return id.substr(0, id.find('.')) + " " + quest["difficulty"].AsString();
}

// What a quest is about, whichever way it says so: one unit, an alliance, or a combination of
// units. ChooseDeck compares these with a card's id and alliance, NoteQuests watches how soon they
// return.
std::vector<std::string> SubjectsOf(const Json& quest) {
    const Json& about = quest["extraParams"];
    std::vector<std::string> subjects;
    for (const char* one : {"unitId", "alliance"}) {
        if (about.Has(one)) subjects.push_back(about[one].AsString());
    }
    for (const Json& unitId : about["unitIdCombo"].Items()) subjects.push_back(unitId.AsString());
    return subjects;
}

// Cards are counted as copies towards the next level, summed over all units. Shards and quest
// points have no place here, so spending them never shows as a loss.
struct Wealth {
    int64_t gold = 0, gems = 0, cards = 0;

    Wealth operator-(const Wealth& other) const { return {gold - other.gold, gems - other.gems, cards - other.cards}; }
    void operator+=(const Wealth& other) {
        gold += other.gold;
        gems += other.gems;
        cards += other.cards;
    }
};

// Where it comes from, in the order of the columns.
constexpr const char* c_sources[] = {"battles", "comets", "free",   "quests", "gifts",
                                     "goals",   "ladder", "season", "levels", "store"};

// TheCheapestFirst sorts by gold alone; TheDeckFirst holds back cards outside the deck, even
// cheaper ones, until those in it are paid for.
enum class Upgrades { TheCheapestFirst, TheDeckFirst };

// One player's life on a server of its own. LiveThrough has to be called with days counting up
// from 0, because weeks, months, waits and quest ages are all reckoned from m_day; the TellOf
// methods then print what has been gathered. Income goes through Earn, which books it by source,
// except for the rewards of a new player level, which Upgrade books itself.
class Career {
public:
    Career(int seed, int battlesADay, Upgrades upgrades) : m_battlesADay(battlesADay), m_upgrades(upgrades) {
        m_host.Levers().Seed(static_cast<uint64_t>(seed));
        // The host is set to teach new players, so every set of the tutorial is reported as done
        // before the first battle.
        for (const Json& set : m_data.File("tutorial")["sets"].Items())
            m_ann.Do("FTUE_SetProgress", Json::Object({{"stageIndex", set["id"]}}));
        std::printf("\n%-50s", (std::to_string(battlesADay) + " battles a day" +
                                (upgrades == Upgrades::TheDeckFirst ? ", the deck first" : ""))
                                   .c_str());
        for (const char* source : c_sources) std::printf("%16s", source);
        std::printf("\n%-50s", "week realm  deck     level cards new  won");
        for (const char* source : c_sources) std::printf("%16s", source ? "gold gems cards" : "");
        std::printf("\n");
    }

    // The order within a round matters. NoteQuests must run before Fight raises m_battles, or a
    // new quest would seem to be given one battle too late. The deck is chosen from the quests
    // still open, claims follow the battle that may have filled them, and buying and upgrading
    // come last, when the round's income is there.
    void LiveThrough(int day) {
        m_day = day;
        m_claimed = 0;
        for (int battle = 0; battle < m_battlesADay; ++battle) {
            // Spreads the battles evenly over the waking hours from 8:00. With 10 a day they are
            // 84 minutes apart, the last at 20:36; with 2 they are at 8:00 and 15:00.
            m_host.now = (m_firstDay + day) * kDay + 8 * 3600 * kSecond + battle * c_awake / m_battlesADay;
            if (battle == 0) BeginDay();
            NoteQuests();
            // From the fourth battle of a day without a claimed quest, even weak cards go into the
            // deck for a quest. Somebody with 2 battles a day never gets that far.
            ChooseDeck(m_claimed == 0 && battle >= c_patience);
            Fight();
            OpenComets();
            ClaimQuests();
            ClaimLadderAndSeason();
            Buy();
            Upgrade();
            m_ann.inbox.clear();
        }
        // Somebody with fewer than 10 battles a day may well end a day without a finished quest,
        // so that is no fault for him.
        if (m_claimed == 0 && m_battlesADay >= 10) Fault("no quest to claim on day " + std::to_string(day + 1));
        // Days count from 0, so day 6 ends the first week and day 29 the first month. An
        // unfinished week or month at the end of the run isn't printed.
        if (day % 7 == 6) TellOfWeek();
        if (day % 30 == 29) NoteMonth();
    }

    void TellOfAll() const {
        Wealth all;
        for (const auto& [source, wealth] : m_earned) all += wealth;
        // Prints each source's share of one kind of wealth. Shares are cut to whole percents, so a
        // row may add up to less than 100; the max keeps a kind that was never earned from
        // dividing by zero.
        const auto tell = [&](const char* name, int64_t Wealth::*what) {
            std::printf("%s:", name);
            for (const char* source : c_sources) {
                const auto found = m_earned.find(source);
                const int64_t earned = found == m_earned.end() ? 0 : found->second.*what;
                std::printf("  %s %lld %%", source,
                            static_cast<long long>(earned * 100 / std::max<int64_t>(all.*what, 1)));
            }
            std::printf("\n");
        };
        tell("gold", &Wealth::gold);
        tell("gems", &Wealth::gems);
        tell("cards", &Wealth::cards);
        // The realm is the opponent's, as Fight books it. Levels are summed over seven cards and
        // all battles: 210 after 10 battles make an average of 3.0.
        for (const auto& [tier, record] : m_byTier) {
            std::printf("realm %d: won %d %% of %d battles, with cards of level %.1f\n", tier,
                        record.won * 100 / record.fought, record.fought, record.levels / 7.0 / record.fought);
        }
        std::printf("place (and points) in each weekend's tournament:%s\n", m_places.c_str());
        std::printf("levels reached on day:");
        for (const auto& [level, day] : m_levelOn) std::printf("  %d: %d", level, day + 1);
        std::printf("\n%zu cards, the last new one on day %d; %d passes; upgrades at least every %d days\n",
                    m_owned.size(), m_lastNewCard + 1, m_passes, m_longestWait);
    }

    // One row for each full 30 days; a shorter run prints the heading alone and can't raise the
    // fault below.
    void TellOfMonths() const {
        std::printf("%-8s%14s%9s%6s%18s%16s\n", "on day", "levels of deck", "general", "won", "waiting for gold",
                    "highest points");
        for (const Month& month : m_months) {
            std::printf("%-8d%14d%9d%4d %%%18d%16d\n", month.day, month.levels, month.general, month.won, month.waiting,
                        month.highestPoints);
            if (month.highestPoints >= m_data.MaxRankPoints()) Fault("at the ladder's end a victory brings nothing");
        }
    }

    void TellOfQuests() const {
        std::printf("%-26s %6s %8s %8s\n", "quest", "given", "done", "battles");
        for (const auto& [kind, record] : m_quests) {
            // A kind given fewer than four times may have been bad luck; from the fourth on, never
            // having finished one counts as a fault.
            if (record.given >= c_enoughToJudge && record.done == 0) Fault("nobody can do " + kind);
            std::printf("%-26s %6d %8d %8.1f\n", kind.c_str(), record.given, record.done,
                        record.done ? static_cast<double>(record.battles) / record.done : 0.0);
        }
    }

private:
    static constexpr int c_enoughToJudge = 4;
    static constexpr int c_patience = 3;                     // battles without a quest to claim
    static constexpr int64_t c_awake = 14 * 3600 * kSecond;  // on each day
    // The battles are summed over finished quests, from the one a quest was given before to the
    // one it was claimed after, so that battles divided by done is the average.
    struct QuestRecord {
        int given = 0;
        int done = 0;
        int battles = 0;
    };
    struct Month {
        int day;
        int levels;   // of the seven best cards
        int general;  // the best one's
        int won;      // percent
        int waiting;  // cards that have their copies, and no gold
        int highestPoints;
    };
    struct TierRecord {
        int fought = 0;
        int won = 0;
        int levels = 0;  // of the deck's seven cards, in all battles
    };

    // Asks the server rather than keeping its own books. It also notes cards seen for the first
    // time, and on which day, so a new card enters m_owned with the next call after it arrives.
    Wealth Have() {
        const Json currencies = m_ann.PlayerData()["currencies"];
        Wealth wealth{currencies["softCurrency"].AsInt(), currencies["hardCurrency"].AsInt()};
        const Json cards = m_ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        for (const Json& card : cards.Items()) {
            wealth.cards += card["levelProgress"].AsInt();
            if (m_owned.insert(card["unitId"].AsString()).second) m_lastNewCard = m_day;
        }
        return wealth;
    }
    // Whether the server says yes; what it brings beyond its price is booked.
    bool Earn(const std::string& source, std::string_view key, const Json& attributes = {}, Wealth price = {}) {
        // Books the difference between two looks at the player's wealth. A price paid in gems is
        // part of that difference, so it is added back: a good for 150 gems that brings 500 gold
        // counts as 500 gold and 0 gems, not as a loss of 150.
        const Wealth before = Have();
        const Json answer = m_ann.Ask(key, attributes);
        // A refusal books nothing and is no fault. Many callers rely on this: they ask for
        // whatever might be due and let the server decide.
        if (answer.Has("error")) return false;
        Wealth gained = Have() - before;
        gained += price;
        m_earned[source] += gained;
        m_ofWeek[source] += gained;
        return true;
    }

    // --- A day

    void BeginDay() {
        Earn("gifts", "DailyLoginRewards_ClaimReward");
        Earn("gifts", "ConsumePendingRewards", J("{'rewardEntryType': 'CSCustomReward'}"));
        SeeTournament();
        const Json season = m_ann.Do("Seasons_GetCurrentSeason")["currentSeason"];
        // Sent every morning, whether or not the season is new; the outcome is dropped on purpose.
        m_ann.ErrorOf("Seasons_EnrollPlayer", Json::Object({{"seasonIndex", season["seasonIndex"]}}));
        const Json chapters = m_ann.Do("Player_GetAchievements")["achievementTiers"];
        // Nothing looks up which goals have been reached: in each chapter five places are tried
        // every morning, then the chapter's chest, and Earn books those that the server grants.
        for (size_t chapter = 0; chapter < chapters.Size(); ++chapter) {
            for (int place = 0; place < 5; ++place) {
                Earn("goals", "Player_ClaimAchievementReward",
                     Json::Object({{"tierIndex", static_cast<int>(chapter)}, {"achievementIndex", place}}));
            }
            Earn("goals", "Gacha_ClaimBoxContents",
                 Json::Object({{"claimType", "AchievementTierChest"},
                               {"useResponseTracking", 0},
                               {"slotIndex", static_cast<int>(chapter)}}));
        }
    }

    void SeeTournament() {
        const Json board = m_ann.Do("Leaderboard_Get",
                                    J("{'leaderboardType': 'playerTournament', 'aroundMe': 0, 'entryListSize': 10}"));
        const Json& record = board["tournamentRecord"];
        // Only a tournament that is over, that the player took part in and whose results haven't
        // been seen is noted. Its rewards are then collected as gifts.
        if (!board.Has("localEntry") || record["resultsSeen"].AsBool() || record["endTime"].AsInt() > m_host.now)
            return;
        m_places += " " + board["localEntry"]["rank"].ToText() + " (" + board["localEntry"]["score"].ToText() + ")";
        Earn("gifts", "ConsumePendingRewards", J("{'context': 'TournamentComplete'}"));
    }

    Json Quests() { return m_ann.Do("Quests_GetDailyQuests")["quests"]; }

    void NoteQuests() {
        const Json quests = Quests();
        for (const Json& quest : quests.Items()) {
            if (quest["type"].AsString() != "daily") continue;
            // The quests are looked at before each battle, but try_emplace keeps the first entry,
            // so a quest is new just once and its age isn't reset later.
            const bool isNew = m_givenAt.try_emplace(quest["questId"].AsString(), m_battles).second;
            m_givenOn.try_emplace(quest["questId"].AsString(), m_day);
            m_quests[KindOf(quest)].given += isNew;
            for (const std::string& subject : SubjectsOf(quest)) {
                const auto seen = m_lastSeen.find(subject);
                // A new quest may not be about something that was on show in the last two days.
                // Last seen on day 4, a unit is too soon on day 6 and fine on day 7. As m_lastSeen
                // moves on while a quest stays, the gap counts from the last day it was seen, not
                // from the day it was given.
                if (isNew && seen != m_lastSeen.end() && m_day - seen->second < 3) Fault(subject + " is back too soon");
                m_lastSeen[subject] = m_day;
            }
        }
    }

    bool IsOnItsThirdDay(const Json& quest) const {
        const auto given = m_givenOn.find(quest["questId"].AsString());
        // Given on day 5, a quest is on its third day on day 7. Quests that aren't daily are never
        // noted, so for them the answer is no.
        return given != m_givenOn.end() && m_day - given->second >= 2;
    }

    // The cards that quests ask for, then the best ones. A weak card waits until its quest's third and last day, or
    // until a day has brought nothing else to claim.
    void ChooseDeck(bool needsAnyQuest) {
        const Json cards = m_ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        const Json quests = Quests();
        std::vector<std::pair<int, std::string>> troops, generals;
        for (const Json& card : cards.Items()) {
            const std::string& unitId = card["unitId"].AsString();
            // A level is worth 10, so the small extras decide between near equals. A card of level
            // 3 has 30; one open quest for it makes 41, which beats a plain level 4 but not a
            // level 5. A quest for its alliance adds 5, less than a level. The 1000 lifts a card
            // over a hundred levels. Several quests for one card add up.
            int worth = static_cast<int>(card["level"].AsInt()) * 10 + (unitId.starts_with('h') ? 1 : 0);
            for (const Json& quest : quests.Items()) {
                const std::vector<std::string> subjects = SubjectsOf(quest);
                const bool isOpen =
                    !quest["claimed"].AsBool() && quest["currentScore"].AsInt() < quest["targetScore"].AsInt();
                if (isOpen && std::ranges::count(subjects, unitId) > 0)
                    worth += needsAnyQuest || IsOnItsThirdDay(quest) ? 1000 : 11;
                if (isOpen && std::ranges::count(subjects, m_data.FindCard(unitId)->alliance) > 0) worth += 5;
            }
            (unitId.starts_with("general") ? generals : troops).emplace_back(-worth, unitId);
        }
        // The worth was stored negative, so ascending order puts the best first; equal ones go by
        // their id, which keeps a run repeatable.
        std::ranges::sort(troops);
        std::ranges::sort(generals);
        Json units = Json::Array();
        // Relies on the player owning at least seven troops and a general; nothing here checks
        // that.
        for (size_t place = 0; place < 7; ++place) units.Add(troops[place].second);
        const Json deck = Json::Object(
            {{"deckIdx", 0}, {"activeDeckIdx", 0}, {"generalId", generals.front().second}, {"unitIds", units}});
        // The server's answer is kept rather than the request, since it carries the units' levels,
        // which Fight and TellOfWeek read.
        m_deck = m_ann.Do("Player_SetDeck", deck)["decks"].At(0);
    }

    // Plays a whole battle in this process, frame by frame, against the opponent the server
    // picked, then reports score, rewards and quest progress back to it. The outcome is thus the
    // real game's, not a guess from levels.
    void Fight() {
        const Json start = m_ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
        m_ann.Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", start["botData"]["botMatchSessionId"]}}));
        const BotMatch opponent = ReadRecord<BotMatch>(start);
        engine::Content::Open();
        // The battle's number is its seed, raised here, so the NaivePlayer below gets the same
        // one. The SEED of the command line goes to the server alone.
        OfflineMatch match({.seed = ++m_battles,
                            .decks = {DeckData(*ToDataObject(m_deck))},
                            .byHand = true,
                            .playerLevel = m_level,
                            .opponent = opponent.botData,
                            .gameSettings = opponent.gameSettings});
        // Built before the first frame and read after the last, so that they are there for the
        // whole battle.
        const QuestTrackers trackers = QuestTrackerConfig::Instance()->BuildQuestTrackerList();
        NaivePlayer player(m_battles);
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) player.Step(OfflineMatch::c_frameSeconds);
        const OfflineMatch::Result& result = match.GetResult();
        TierRecord& record = m_byTier[opponent.botData.botTier];
        ++record.fought;
        // Index 0 is our player; any other outcome counts as not won.
        record.won += result.winnerIdx == 0;
        for (const Json& unit : m_deck["units"].Items()) record.levels += static_cast<int>(unit["unitLevel"].AsInt());
        m_wonThisWeek += result.winnerIdx == 0;
        m_wonThisMonth += result.winnerIdx == 0;
        ++m_foughtThisWeek;
        // Battles run at 30 frames a second, so 2700 frames are 90 seconds.
        m_host.foughtFor += result.frames * kSecond / 30;

        // Progress is nested as the server gets it: tracker, then unit, then count.
        Json progress = Json::Object();
        for (const auto& [key, tracker] : trackers) {
            progress[key] = Json::Object();
            for (const auto& [unitId, count] : tracker->TrackerData()) progress[key][unitId] = count;
        }
        const std::string& general = m_deck["general"]["unitId"].AsString();
        // These two don't come from the trackers. One emote is reported for every battle, whatever
        // the player did, and a quick win is a victory in fewer than 2550 frames, that is 85
        // seconds.
        progress["emoteSent"][general] = 1;
        if (result.winnerIdx == 0 && result.frames < 85 * 30) progress["quickWin"][general] = 1;
        Earn("battles", "Matchmaking_EndBotMatch",
             Json::Object({{"winnerIdx", result.winnerIdx},
                           {"playerScore", result.victoryPoints[0]},
                           {"opponentScore", result.victoryPoints[1]}}));
        Earn("battles", "ConsumePendingRewards", J("{'rewardEntryType': 'MatchPlayed'}"));
        m_ann.Do("Quests_SignalProgress", Json::Object({{"progress", progress}}));
    }

    // The free comets are claimed until the server refuses, which is the loop's only way out. For
    // the comets won in battles there are two rounds over the four slots: first all that are ready
    // are opened, then an unlock is asked for in each. The other way round, the asking would
    // happen while finished comets still lay in their slots.
    void OpenComets() {
        Json claim = J("{'claimType': 'Periodic', 'useResponseTracking': 0}");
        while (Earn("free", "Gacha_ClaimBoxContents", claim)) continue;
        claim["claimType"] = "MatchWin";
        for (const bool opens : {true, false}) {
            for (int slot = 0; slot < 4; ++slot) {
                claim["slotIndex"] = slot;
                if (opens) Earn("comets", "Gacha_ClaimBoxContents", claim);
                if (!opens) m_ann.ErrorOf("Gacha_StartMatchWinBoxUnlock", Json::Object({{"slotIndex", slot}}));
            }
        }
    }

    void ClaimQuests() {
        const Json quests = Quests();
        for (const Json& quest : quests.Items()) {
            // Quests that were claimed earlier still pass this test if they are listed; the
            // server's refusal below keeps them from being counted twice.
            if (quest["currentScore"].AsInt() < quest["targetScore"].AsInt()) continue;
            Json claim = Json::Object({{"questId", quest["questId"]}, {"slot", quest["slot"]}});
            claim["rewardId"] = -1;
            claim["claimAllRewards"] = 1;
            if (!Earn("quests", "Quests_ClaimCompletedQuest", claim)) continue;
            // Quests of any type count towards the day's claims, but only daily ones go into the
            // statistics, as in NoteQuests.
            ++m_claimed;
            if (quest["type"].AsString() != "daily") continue;
            QuestRecord& record = m_quests[KindOf(quest)];
            ++record.done;
            // A quest noted after 4 battles and claimed after the sixth took 2.
            record.battles += m_battles - m_givenAt[quest["questId"].AsString()];
        }
        // Tries to buy the comet whose turn it is with quest points. They aren't part of Wealth,
        // so what it brings is booked without a price, as income from quests.
        Purchase("quests", m_ann.Do("Quests_AdvanceCometCycle")["cycledCometDetail"]["cometType"].AsString(),
                 "questPoints");
    }

    void ClaimLadderAndSeason() {
        const Json track = m_ann.Do("Player_GetRovorodRewardProgress")["playerRovorodProgressData"];
        const Json player = m_ann.PlayerData();
        // The highest points ever reached count, not the present ones, so a losing streak doesn't
        // take away a reward.
        const int64_t highest = player["highestRankPoints"].AsInt();
        for (const Json& reward : track["rovorodRewardProgress"].Items()) {
            if (reward["claimed"].AsBool() || reward["rankPointsRequired"].AsInt() > highest) continue;
            Earn("ladder", "Player_ClaimRovorodReward",
                 Json::Object({{"rewardId", reward["rewardId"]}, {"useResponseTracking", 0}}));
        }
        const Json answer = m_ann.Do("Seasons_GetCurrentSeason");
        const Json& season = answer["currentSeason"]["seasonIndex"];
        if (answer.Has("currentSeasonEntryRecord")) {
            for (const auto& [set, rewards] : m_data.File("rank_track")["leagues"].Members()) {
                for (const Json& reward : rewards.Items()) {
                    // No look at what has been claimed before: each league reward within reach is
                    // tried again in every round, and the server turns down the repeats.
                    if (reward["rankPointsRequired"].AsInt() > highest) continue;
                    Earn("ladder", "Seasons_ClaimLeagueReward",
                         Json::Object(
                             {{"rewardId", reward["rewardId"]}, {"rewardSetId", set}, {"seasonIndex", season}}));
                }
            }
        }
        const int64_t needed = m_data.Property("VictoryChestSettings")["victoryPointRequirement"].AsInt();
        int place = 0;
        for (const Json& slot : answer["victoryRewardsSlots"].Items()) {
            const Json claim = Json::Object({{"slotIndex", place++}, {"vip", 0}});
            // The slots are taken to fill in order, so the first one short of the requirement ends
            // the search. The claim is made before this test so that place keeps step with the
            // slot.
            if (slot["progress"].AsInt() < needed) break;
            if (!slot["attachedFreeRewardClaimed"].AsBool())
                Earn("season", "VictoryRewards_ClaimAttachedReward", claim);
            Json ofPass = claim;
            ofPass["vip"] = 1;
            if (!slot["attachedVipRewardClaimed"].AsBool() && m_hasPass)
                Earn("season", "VictoryRewards_ClaimAttachedReward", ofPass);
        }
        // A pass lasts for one season. Once the index changes it is forgotten here, and Buy, which
        // comes next in the round, tries to get a new one.
        if (season != m_season) m_hasPass = false;
        m_season = season;
    }

    // Returns true only if the server accepts. The price comes from the store's own data and is
    // sent along; a good that the store doesn't list is never asked for. Of the currencies used
    // here only gems are part of Wealth, so only they are passed on as a price.
    bool Purchase(const std::string& source, const std::string& good, const char* currency) {
        for (const Json& one : m_data.File("store")["goods"].Items()) {
            if (one["shortCode"].AsString() != good) continue;
            const Json& price = one["currencyCosts"][currency];
            Wealth paid;
            if (std::string_view(currency) == "hardCurrency") paid.gems = price.AsInt();
            return Earn(source, "Store_PurchaseItemRequest",
                        Json::Object({{"shortCode", good},
                                      {"quantity", 1},
                                      {"currencyShortCode", currency},
                                      {"currencyToSpend", price}}),
                        paid);
        }
        return false;
    }

    // The season's pass comes first; what is left over goes to comets.
    void Buy() {
        constexpr int c_spare = 300;  // what the next pass will cost
        // If the player can't pay yet, m_hasPass stays false and the next round tries again. The
        // purchase adds one to m_passes when it succeeds.
        if (!m_hasPass && m_level >= 2) {
            m_hasPass = Purchase("store", "vipPass", "hardCurrency");
            m_passes += m_hasPass;
        }
        // Asks only with more than 450 gems in hand, and only while the pass is held, so that
        // comets never compete with a pass still to be bought.
        if (m_hasPass && Have().gems > c_spare + 150) Purchase("store", "shopComet3", "hardCurrency");
        // Each comet is tried once a round with its own shards, without first counting them.
        for (const auto& [comet, shard] :
             {std::pair{"shopComet1", "shopShard1"}, {"shopComet3", "shopShard3"}, {"shopComet5", "shopShard5"}}) {
            Purchase("store", comet, shard);
        }
    }

    struct Choice {
        bool waits;  // for the deck
        int64_t gold;
        Json unitId;
    };
    bool IsInDeck(const Json& unitId) const {
        const auto isIt = [&](const Json& card) { return card["unitId"] == unitId; };
        return isIt(m_deck["general"]) || std::ranges::any_of(m_deck["units"].Items(), isIt);
    }
    // What has its copies, the next one to pay for first.
    std::vector<Choice> Upgradable() {
        // Gold is left out of this on purpose of the callers: Upgrade finds out by asking, and
        // NoteMonth counts what is left over as waiting for gold.
        const Json cards = m_ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        std::vector<Choice> choices;
        for (const Json& card : cards.Items()) {
            // The table's first row is the step from level 1, so a card of level 3 reads row 2. A
            // card without a row has nothing more to buy.
            const Json& price = m_data.UpgradeTable(*m_data.FindCard(card["unitId"].AsString()))["cardLevel"].At(
                card["level"].AsInt() - 1);
            if (price.IsNull() || price["cardsNeeded"].AsInt() > card["levelProgress"].AsInt()) continue;
            choices.push_back({m_upgrades == Upgrades::TheDeckFirst && !IsInDeck(card["unitId"]),
                               price["softCurrency"].AsInt(), card["unitId"]});
        }
        // False sorts before true, so with TheDeckFirst a deck card for 400 gold precedes another
        // for 50. With TheCheapestFirst nobody waits and gold alone decides.
        std::ranges::sort(choices, {}, [](const Choice& one) { return std::pair(one.waits, one.gold); });
        return choices;
    }

    void Upgrade() {
        // An upgrade uses up gold and copies and raises the next price, so the list is made anew
        // until a pass brings nothing.
        for (bool any = true; any;) {
            any = false;
            for (const Choice& choice : Upgradable()) {
                const Json answer = m_ann.Ask(
                    "Player_UpgradeUnit", Json::Object({{"upgradeType", "Level"}, {"targetUnitId", choice.unitId}}));
                // Stops at the first refusal instead of trying the next card. The rest of the same
                // group costs at least as much, and with TheDeckFirst the gold is saved for the
                // deck rather than spent on a cheaper card outside it.
                if (answer.Has("error")) break;
                any = true;
                // The wait is measured when an upgrade succeeds, from the day of the one before,
                // or from day 0 for the first.
                m_longestWait = std::max(m_longestWait, m_day - m_lastUpgrade);
                m_lastUpgrade = m_day;
                const Json& levelUp = answer["scriptData"]["playerLevelUp"];
                if (levelUp.IsNull()) continue;
                m_level = static_cast<int>(levelUp["newLevel"].AsInt());
                m_levelOn.try_emplace(m_level, m_day);
                // The reward is read from the answer. A comparison of wealth before and after, as
                // in Earn, would mix it with the gold and copies the upgrade cost.
                const Wealth paid{levelUp["currencyReward"]["softCurrency"].AsInt(),
                                  levelUp["currencyReward"]["hardCurrency"].AsInt()};
                m_earned["levels"] += paid;
                m_ofWeek["levels"] += paid;
            }
        }
    }

    // Runs after the day's last Upgrade, so what Upgradable still finds is what the gold didn't
    // reach. The sum takes the seven highest levels, whether or not those cards are in the deck.
    // The share won is out of 30 days' battles: 165 victories at 10 a day are 55 percent.
    void NoteMonth() {
        std::vector<int> levels, generals;
        const Json cards = m_ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        for (const Json& card : cards.Items()) {
            (card["unitId"].AsString().starts_with("general") ? generals : levels)
                .push_back(static_cast<int>(card["level"].AsInt()));
        }
        std::ranges::sort(levels, std::greater());
        m_months.push_back({.day = m_day + 1,
                            .levels = std::accumulate(levels.begin(), levels.begin() + 7, 0),
                            .general = std::ranges::max(generals),
                            .won = m_wonThisMonth * 100 / (30 * m_battlesADay),
                            .waiting = static_cast<int>(Upgradable().size()),
                            .highestPoints = static_cast<int>(m_ann.PlayerData()["highestRankPoints"].AsInt())});
        m_wonThisMonth = 0;
    }

    void TellOfWeek() {
        const Json player = m_ann.PlayerData();
        std::string levels;
        // The levels are strung together without a gap, so seven cards print as something like
        // 4433322, with the general's level after the plus.
        for (const Json& unit : m_deck["units"].Items()) levels += std::to_string(unit["unitLevel"].AsInt());
        // Day 13 ends week 2, and a card first seen on days 7 to 13 makes "yes". The share won
        // needs at least one battle in the week.
        std::printf("%4d %d %5d %s+%d %5d %5zu %3s %3d%%%5s", m_day / 7 + 1, static_cast<int>(player["tier"].AsInt()),
                    static_cast<int>(player["rankPoints"].AsInt()), levels.c_str(),
                    static_cast<int>(m_deck["general"]["unitLevel"].AsInt()), m_level, m_owned.size(),
                    m_lastNewCard > m_day - 7 ? "yes" : "no", m_wonThisWeek * 100 / m_foughtThisWeek, "");
        for (const char* source : c_sources) {
            const Wealth& wealth = m_ofWeek[source];
            // 7, 4 and 5 characters make the 16 of each heading.
            std::printf("%7lld%4lld%5lld", static_cast<long long>(wealth.gold), static_cast<long long>(wealth.gems),
                        static_cast<long long>(wealth.cards));
        }
        std::printf("\n");
        // A long run shows its weeks as they pass, even when the output goes to a file or a pipe.
        std::fflush(stdout);
        m_ofWeek.clear();
        m_wonThisWeek = m_foughtThisWeek = 0;
    }

    // The order of these members counts: the player is made on the host, and m_firstDay reads the
    // host's clock, so the host has to come first.
    server_test::TestServer m_host{false, [](server::Settings& settings) { settings.teachesNewPlayers = true; }};
    server_test::NewPlayer m_ann{m_host, "Ann"};
    const int64_t m_firstDay = m_host.now / kDay;
    const int m_battlesADay;
    const Upgrades m_upgrades;
    const server::GameData m_data = server::LoadGameData(engine::Content::DefaultFolder());
    // The deck as the server last confirmed it, and the season of the last round, null before the
    // first.
    Json m_deck, m_season;
    std::map<std::string, Wealth> m_earned, m_ofWeek;  // by source
    std::map<int, TierRecord> m_byTier;
    std::map<std::string, QuestRecord> m_quests;  // by kind
    std::map<std::string, int> m_givenAt;         // by quest: after how many battles
    std::map<std::string, int> m_givenOn;         // by quest: on which day
    std::map<std::string, int> m_lastSeen;        // by subject: on which day
    std::map<int, int> m_levelOn;                 // by level: on which day
    std::set<std::string> m_owned;
    std::string m_places;
    int m_day = 0;
    // The player's level, learned from the answers to upgrades; it goes into each battle and
    // decides whether Buy may look at the pass.
    int m_level = 1;
    int m_battles = 0;
    int m_wonThisWeek = 0;
    int m_foughtThisWeek = 0;
    int m_wonThisMonth = 0;
    std::vector<Month> m_months;
    int m_claimed = 0;  // quests, today
    int m_passes = 0;
    bool m_hasPass = false;
    int m_lastNewCard = 0;
    int m_lastUpgrade = 0;
    int m_longestWait = 0;
};

}  // namespace

int main(int argc, char** argv) {
    // A missing argument takes the default; atoi turns text that isn't a number into 0.
    const auto argument = [&](int place, int otherwise) { return argc > place ? std::atoi(argv[place]) : otherwise; };
    const int days = argument(1, 90);
    // Errors that the engine logs count as faults as well, so a run that prints good numbers can
    // still fail. Set before the types and the content so that errors in these are caught too.
    engine::SetLogSink([](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::Error) Fault(std::string(line));
    });
    RegisterGameTypes();
    engine::Content::Open();
    // Each call starts a new Career with the same seed, so the players differ in their habits and
    // not in the luck they begin with.
    const auto live = [&](int battles, Upgrades upgrades) {
        Career career(argument(3, 1), battles, upgrades);
        for (int day = 0; day < days; ++day) career.LiveThrough(day);
        career.TellOfAll();
        career.TellOfMonths();
        if (battles == 10) career.TellOfQuests();
    };
    // A given number of battles runs just that player; without one there are four careers, as 10
    // is lived through twice.
    for (const int battles : argc > 2 ? std::vector{argument(2, 10)} : std::vector{2, 10, 30}) {
        live(battles, Upgrades::TheCheapestFirst);
        if (battles == 10) live(battles, Upgrades::TheDeckFirst);
    }
    return s_faults == 0 ? 0 : 1;
}
