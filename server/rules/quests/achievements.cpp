/*
 * Keeps score on the achievements of the data file, pays for finished ones and gives one comet for
 * each finished chapter. An Achievements object loads the player's rows, adds those that are
 * missing and writes each later change to the database at once, so the next object built in the
 * same turn sees it. Deeds raise scores; a claim needs an open chapter and a reached target;
 * claiming a whole chapter opens the next. The column "told" holds the score that the client last
 * heard of, and where it differs from "score" before the commit, the player gets a push.
 */
#include "server/rules/quests/achievements.h"

#include <algorithm>
#include <set>

#include "server/play/feature.h"
#include "server/rules/chests.h"
#include "server/rules/quests.h"
#include "server/rules/reward_items.h"
#include "server/rules/tutorial.h"

namespace server {
namespace {

const Json& Chapters(const GameData& data) {
    return data.File("achievements")["chapters"];
}

// What the player did before there were achievements, or before this one: as far as the records tell.
std::vector<Deed> DeedsOnRecord(Turn& turn, const Player& player, const std::vector<OwnedCard>& cards) {
    const Profile profile = player.Load();
    // These two are stored totals, so one deed carries the whole amount: 30 battles won become a
    // single deed with 30, not thirty deeds.
    std::vector<Deed> known{{deeds::kBattleWon, profile.won}, {deeds::kTierReached, profile.highestTier}};
    if (HasCompletedTraining(turn, player)) known.push_back({deeds::kTrainingCompleted});
    // A card at level 4 yields two deeds: owned with 1 and level with 4. Deed::with is only a view
    // of the card's id, so the caller must keep the cards for as long as it uses the deeds.
    for (const OwnedCard& card : cards) {
        known.push_back({deeds::kCardOwned, 1, card.unitId});
        known.push_back({deeds::kCardLevel, card.level, card.unitId});
    }
    return known;
}

// Has to name exactly the deeds that DeedsOnRecord yields. One that is missing here would count
// twice for an achievement that has just begun, from the record and as the deed itself; one too
// many would not count at all in that turn.
bool IsOnRecord(std::string_view deed) {
    constexpr std::array kKnown = {deeds::kBattleWon, deeds::kTierReached, deeds::kTrainingCompleted, deeds::kCardOwned,
                                   deeds::kCardLevel};
    return std::ranges::count(kKnown, deed) > 0;
}

// How far a player is with each achievement, and what he has claimed.
class Achievements {
public:
    // The rows must be loaded before BeginNewOnes, which takes every achievement without an entry
    // for a new one and would start it again. Afterwards each achievement of the data has an
    // entry; IsComplete and DescribeProgress rely on that, as they look entries up with at(). Even
    // a request that only reads can therefore write rows. Turn and player are kept by reference
    // and must outlive the object.
    Achievements(Turn& turn, const Player& player) : m_turn(turn), m_player(player) {
        for (const Row& row : turn.database.All(
                 "SELECT id, score, claimed, done_with FROM achievements WHERE player = ?", {player.Id()})) {
            m_entries[row.Text(0)] = {row.Int(1), row.Int(2) != 0, Json::Parse(row.Text(3)).value()};
        }
        for (const Row& row :
             turn.database.All("SELECT chapter FROM claimed_chapters WHERE player = ?", {player.Id()})) {
            m_claimedChapters.insert(row.Text(0));
        }
        BeginNewOnes();
    }

    // The caller must have put a deed on the player's record before it is counted here, as an
    // achievement that began in this object already took it from there. The flag isNew is not
    // stored: the next object loads the entry as an ordinary one and counts the same kinds of
    // deeds again.
    void Count(const Deed& deed) {
        for (const Json& chapter : Chapters(m_turn.data).Items()) {
            for (const Json& achievement : chapter["achievements"].Items()) {
                Entry& entry = m_entries[achievement["id"].AsString()];
                if (entry.isNew && IsOnRecord(deed.name)) continue;  // is in the score it began with
                if (CountIn(entry, achievement, deed)) Save(achievement["id"].AsString(), entry);
            }
        }
    }

    // Changes nothing until every test is passed, and leaves the granting to the caller. The test
    // for null comes before the entry is looked up, because operator[] would otherwise create one
    // under the id of something that does not exist. What it returns belongs to the chapter: each
    // of its achievements pays the same.
    Json Claim(size_t chapterIndex, size_t index) {
        const Json& chapter = Chapters(m_turn.data).At(chapterIndex);
        const Json& achievement = chapter["achievements"].At(index);
        if (achievement.IsNull()) throw Refusal("NO_SUCH_ACHIEVEMENT");
        Entry& entry = m_entries[achievement["id"].AsString()];
        if (IsLocked(chapterIndex)) throw Refusal("CHAPTER_IS_LOCKED");
        if (entry.claimed) throw Refusal("ALREADY_CLAIMED");
        if (entry.score < achievement["target"].AsInt()) throw Refusal("ACHIEVEMENT_IS_NOT_COMPLETE");
        entry.claimed = true;
        Save(achievement["id"].AsString(), entry);
        return chapter["pays"];
    }

    // The order of the tests matters. IsComplete is true for a chapter without achievements, so
    // the test for an id has to turn away an index beyond the data. The insertion comes last
    // because it does two things: it fails if the comet was taken before, and it marks it as
    // taken, which DescribeChapter then shows.
    void ClaimChapter(size_t index) {
        const std::string& id = Chapters(m_turn.data).At(index)["id"].AsString();
        if (id.empty() || !IsComplete(index) || !m_claimedChapters.insert(id).second) throw Refusal("NO_CHEST_IS_DUE");
        m_turn.database.Run("INSERT INTO claimed_chapters VALUES (?, ?)", {m_player.Id(), id});
    }

    // Moves only the scores. What was claimed stays claimed, so completing everything still leaves
    // the rewards to be claimed one by one, and chapters stay locked until that is done.
    void CompleteAll(bool complete) {
        for (const Json& chapter : Chapters(m_turn.data).Items()) {
            for (const Json& achievement : chapter["achievements"].Items()) {
                Entry& entry = m_entries[achievement["id"].AsString()];
                entry.score = complete ? achievement["target"].AsInt() : 0;
                Save(achievement["id"].AsString(), entry);
            }
        }
    }

    // --- As clients read them
    Json Definitions() const {
        // Each tier and each quest starts from its state, as DescribeChapter and DescribeProgress
        // give it, and the fixed parts from the data are added to the same object. The text of a
        // description has the key of the name with "_DESC" behind it.
        Json tiers = Json::Array();
        for (size_t index = 0; index < Chapters(m_turn.data).Size(); ++index) {
            const Json& chapter = Chapters(m_turn.data).At(index);
            Json& tier = tiers.Add(DescribeChapter(index));
            tier["chapterNameLocId"] = chapter["text"];
            tier["tierNameLocId"] = chapter["text"].AsString() + "_DESC";
            tier["achievements"] = Json::Array();
            for (const Json& achievement : chapter["achievements"].Items()) {
                Json& quest = tier["achievements"].Add(DescribeProgress(achievement["id"].AsString()));
                quest["type"] = "achievement";
                quest["trackerType"] = achievement["deed"];
                quest["targetScore"] = achievement["target"];
                quest["nameLocId"] = achievement["text"];
                quest["locId"] = achievement["text"].AsString() + "_DESC";
                // A list of options, each a list of rewards. There is one option, so the client
                // has nothing to choose.
                quest["rewardOptions"] = Json::Array({chapter["pays"]});
            }
        }
        return tiers;
    }

    // An entry for each from the start: clients ignore pushes about others.
    Json Progress() const {
        Json progress =
            Json::Object({{"achievementTierProgress", Json::Object()}, {"achievementProgress", Json::Object()}});
        // The same state as in Definitions, but keyed by id and without texts or rewards.
        for (size_t index = 0; index < Chapters(m_turn.data).Size(); ++index) {
            const Json& chapter = Chapters(m_turn.data).At(index);
            progress["achievementTierProgress"][chapter["id"].AsString()] = DescribeChapter(index);
            for (const Json& achievement : chapter["achievements"].Items()) {
                const std::string& id = achievement["id"].AsString();
                progress["achievementProgress"][id] = DescribeProgress(id);
            }
        }
        return progress;
    }

    // Throws if there is no entry for the id. Ids from the data have one since the constructor
    // ran, and ids from the table were loaded by it.
    Json DescribeProgress(const std::string& id) const {
        const Entry& entry = m_entries.at(id);
        return Json::Object(
            {{"questId", id}, {"currentScore", entry.score}, {"claimed", entry.claimed}, {"isNew", false}});
    }

    // Here "claimed" is about the chapter's comet, not its achievements. Right after the fifth of
    // five achievements is claimed, "complete" is true and "claimed" still false, until
    // ClaimChapter has run.
    Json DescribeChapter(size_t index) const {
        const std::string& id = Chapters(m_turn.data).At(index)["id"].AsString();
        return Json::Object({{"tierId", id},
                             {"locked", IsLocked(index)},
                             {"complete", IsComplete(index)},
                             {"claimed", m_claimedChapters.contains(id)}});
    }

private:
    struct Entry {
        int64_t score = 0;
        bool claimed = false;
        Json doneWith = Json::Array();  // of an achievement that wants each once
        bool isNew = false;
    };

    // Tells whether the score has moved and the entry must be saved. With "each", what the deed
    // was done with is looked up first, so deeds with A, B and A again, one each, bring the score
    // to 1, 2 and 2. At the target nothing moves any more, and Count writes nothing.
    bool CountIn(Entry& entry, const Json& achievement, const Deed& deed) const {
        if (!IsAbout(m_turn.data, achievement, deed)) return false;
        if (achievement["keeps"].AsString() == "each") {
            if (std::ranges::count(entry.doneWith.Items(), Json(deed.with)) > 0) return false;
            entry.doneWith.Add(deed.with);
        }
        // ScoreAfter gets the old score, as its result is worked out before exchange stores it and
        // hands back what was there.
        const int64_t before = std::exchange(entry.score, ScoreAfter(achievement, entry.score, deed));
        return entry.score != before;
    }

    // Gives each achievement without a row the score that the record supports. With 30 battles
    // won, a new one that wants 20 begins at 20 and can be claimed as soon as its chapter is open.
    // It is saved even at 0: without the row, the next object would take it for new again.
    void BeginNewOnes() {
        std::optional<std::vector<OwnedCard>> cards;
        std::vector<Deed> onRecord;
        for (const Json& chapter : Chapters(m_turn.data).Items()) {
            for (const Json& achievement : chapter["achievements"].Items()) {
                const std::string& id = achievement["id"].AsString();
                if (m_entries.contains(id)) continue;
                // The cards are read only when the first new achievement turns up, and once for
                // all of them. They stay in the optional because the deeds hold views of their
                // ids.
                if (!cards) onRecord = DeedsOnRecord(m_turn, m_player, cards.emplace(m_player.Cards()));
                Entry& entry = m_entries[id];
                entry.isNew = true;
                for (const Deed& deed : onRecord) CountIn(entry, achievement, deed);
                Save(id, entry);
            }
        }
    }

    // A new row begins with "told" as NULL, which means that the client has never asked. An update
    // leaves "told" alone, so a score that has risen differs from it until MarkTold levels the
    // two.
    void Save(const std::string& id, const Entry& entry) {
        m_turn.database.Run(R"(INSERT INTO achievements (player, id, score, claimed, done_with, told)
                                VALUES (?1, ?2, ?3, ?4, ?5, NULL)
                                ON CONFLICT DO UPDATE SET score = ?3, claimed = ?4, done_with = ?5)",
                            {m_player.Id(), id, entry.score, int64_t{entry.claimed}, entry.doneWith.ToText()});
    }

    // Once its last achievement was claimed: then no reward is forgotten.
    bool IsComplete(size_t chapter) const {
        return std::ranges::all_of(Chapters(m_turn.data).At(chapter)["achievements"].Items(),
                                   [&](const Json& one) { return m_entries.at(one["id"].AsString()).claimed; });
    }
    // The first chapter is always open, and testing that first also keeps 0 - 1 from wrapping
    // round to a huge index. What counts is that the chapter before has all its achievements
    // claimed; its comet may still wait.
    bool IsLocked(size_t chapter) const { return chapter > 0 && !IsComplete(chapter - 1); }

    Turn& m_turn;
    const Player& m_player;
    std::map<std::string, Entry> m_entries;
    std::set<std::string> m_claimedChapters;
};

// --- Requests

// What an answer tells is not pushed, too. Before the first one nothing is: the client has no use for it.
void MarkTold(Turn& turn, const Player& player) {
    // IS NOT also matches a "told" that is NULL, where != would not. So the first answer turns
    // NULL into a number, and from then on a rise can be found and pushed.
    turn.database.Run("UPDATE achievements SET told = score WHERE player = ? AND told IS NOT score", {player.Id()});
}

Json ToldAchievements(Call& call) {
    // Has to be built before MarkTold: it may insert rows for new achievements, and those would
    // otherwise keep NULL and stay silent although the client has just read them.
    const Achievements achievements(call, call.player);
    MarkTold(call, call.player);
    return Json::Object(
        {{"achievementTiers", achievements.Definitions()}, {"playerAchievementData", achievements.Progress()}});
}

Json ClaimAchievement(Call& call) {
    Achievements achievements(call, call.player);
    // Claim returns a copy, and binding it to a const reference keeps that copy alive to the end
    // of the function.
    const Json& reward = achievements.Claim(static_cast<size_t>(call.Int("tierIndex")),
                                            static_cast<size_t>(call.Int("achievementIndex")));
    Json answer = Json::Object({{"claimedRewards", GrantRewards(call, call.player, reward)},
                                {"playerAchievementProgress", achievements.Progress()}});
    MarkTold(call, call.player);
    call.player.Track("claim_achieve", answer);
    return answer;
}

// Returns the kind of comet, the same for each chapter. The chapter is described after the claim,
// so the push already says that it is claimed; no score has moved, so its list of achievements is
// empty.
std::string TakeChapterComet(Call& call) {
    const auto index = static_cast<size_t>(call.Int("slotIndex"));
    Achievements achievements(call, call.player);
    achievements.ClaimChapter(index);
    call.player.Push("achievementUpdated",
                     Json::Object({{"updatedAchievements", Json::Array()},
                                   {"updatedTiers", Json::Array({achievements.DescribeChapter(index)})}}));
    return call.data.File("achievements")["comet"].AsString();
}

Json ToggleComplete(Call& call) {
    // The temporary object has written everything to the database by the end of this statement, so
    // ToldAchievements loads the new scores.
    Achievements(call, call.player).CompleteAll(call.Int("toggleComplete") != 0);
    return ToldAchievements(call);
}

// Chapters and achievements share one set of ids, so none may appear twice in the whole file. Two
// achievements with the same id would share one row, and with it their score and their claim. A
// chapter pays exactly one currency, and a positive amount of it.
void CheckAchievements(const DataCheck& file, const GameData& data) {
    constexpr size_t kInAChapter = 5;  // as many runes lie around its comet
    std::set<std::string> seen;
    for (const DataCheck& chapter : file["chapters"].Items(1)) {
        chapter["id"].Require(seen.insert(chapter["id"].Text()).second, "is described twice");
        chapter["text"].Text();
        for (const DataCheck& reward : chapter["pays"].Items(1, 1)) {
            CheckCurrency(reward["currencyType"]);
            reward["amountToGive"].Int(1);
        }
        for (const DataCheck& achievement : chapter["achievements"].Items(kInAChapter, kInAChapter)) {
            achievement["id"].Require(seen.insert(achievement["id"].Text()).second, "is described twice");
            achievement["text"].Text();
            CheckGoal(achievement, data);
        }
    }
    CheckChestKind(file["comet"], data);
}

}  // namespace

void CountForAchievements(Turn& turn, Player& player, const std::vector<Deed>& deeds) {
    {
        Achievements achievements(turn, player);
        for (const Deed& deed : deeds) achievements.Count(deed);
    }
    // Runs late so that it sees the sum of what the turn has counted, read afresh from the
    // database. It takes the id by value and builds its own Player, since the caller's may be gone
    // by then.
    turn.BeforeCommit("achievements of " + player.Id(), [&turn, id = player.Id()] {
        Player told(turn, id);
        Json risen = Json::Array();
        const Achievements achievements(turn, told);
        // For a "told" that is NULL the comparison yields NULL, which selects no row: that is how
        // players who never asked are spared the push. If an answer in this turn has called
        // MarkTold after the last rise, nothing is left to tell either.
        for (const Row& row :
             turn.database.All("SELECT id FROM achievements WHERE player = ? AND told != score", {id})) {
            risen.Add(achievements.DescribeProgress(row.Text(0)));
        }
        if (risen.Size() == 0) return;
        MarkTold(turn, told);
        told.Push("achievementUpdated",
                  Json::Object({{"updatedAchievements", risen}, {"updatedTiers", Json::Array()}}));
    });
}

Feature AchievementsFeature() {
    // The comet has no rule of its own below: claims under this name are handed to
    // TakeChapterComet, which answers with the kind to open.
    AnswerChestClaims("AchievementTierChest", TakeChapterComet);
    return {
        .name = "achievements",
        .rules = {{"Player_GetAchievements", {}, ToldAchievements},
                  {"Player_ClaimAchievementReward",
                   {Attribute::Int("tierIndex", 0, 1000), Attribute::Int("achievementIndex", 0, 1000)},
                   ClaimAchievement},
                  {"DEV_AchievementsToggleComplete",
                   {Attribute::Flag("toggleComplete")},
                   ToggleComplete,
                   Rule::Access::Development}},
        .tables = {R"(CREATE TABLE achievements (player TEXT, id TEXT, score INTEGER, claimed INTEGER, done_with TEXT,
                       told INTEGER, PRIMARY KEY (player, id)))",
                   "CREATE TABLE claimed_chapters (player TEXT, chapter TEXT, PRIMARY KEY (player, chapter))"},
        .dataFile = "achievements",
        .checkData = CheckAchievements,
    };
}

}  // namespace server
