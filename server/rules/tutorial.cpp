/*
 * Keeps which sets of lessons a player has learnt and hands out what each set gives. SetProgress
 * checks a request and passes it to Learn, which records the set, grants its rewards and answers
 * with the resulting state. Completion isn't stored as such: it is worked out from the recorded
 * ids whenever it is needed. New players either start below the ladder with nothing recorded, or
 * get one special id that stands for all sets.
 */
#include "server/rules/tutorial.h"

#include <algorithm>
#include <set>

#include "server/play/feature.h"
#include "server/rules/chests.h"
#include "server/rules/quests.h"
#include "server/rules/victory_rewards.h"

// The lessons that a player has learnt, and what each gives. Sets of lessons go by the ids of the client's data.
namespace server {
namespace {

// Below the range of "stageIndex", which starts at 0, so a client can't name it in a request.
constexpr int64_t kAll = -1;  // recorded for whoever was never taught

const Json& Sets(const GameData& data) {
    return data.File("tutorial")["sets"];
}
const Json& FindSet(const GameData& data, int64_t id) {
    const auto& sets = Sets(data).Items();
    const auto found = std::ranges::find_if(sets, [=](const Json& set) { return set["id"].AsInt() == id; });
    if (found == sets.end()) throw Refusal("UNKNOWN_STAGE");
    return *found;
}

std::set<int64_t> RecordedSets(Turn& turn, const Player& player) {
    std::set<int64_t> ids;
    for (const Row& row : turn.database.All("SELECT id FROM tutorial_sets WHERE player = ?", {player.Id()}))
        ids.insert(row.Int(0));
    return ids;
}
// The last set in the file's order decides, not the highest id and not the number of recorded
// sets. Whoever has that one counts as done even if others are missing.
bool HasLearntAll(const GameData& data, const std::set<int64_t>& recorded) {
    return recorded.contains(kAll) || recorded.contains(Sets(data).Items().back()["id"].AsInt());
}
// A plain insert into a table keyed by player and id: recording the same set twice fails, so
// callers first make sure that it isn't there.
void Record(Turn& turn, const Player& player, int64_t id) {
    turn.database.Run("INSERT INTO tutorial_sets VALUES (?, ?)", {player.Id(), id});
}

Json GetProgress(Call& call) {
    const std::set<int64_t> recorded = RecordedSets(call, call.player);
    Json ids = Json::Array();
    for (const int64_t id : recorded) {
        if (id != kAll) ids.Add(id);
    }
    return Json::Object(
        {{"progressRecord", Json::Object({{"stageArray", ids}, {"isComplete", HasLearntAll(call.data, recorded)}})}});
}

// What the set gives, as the client adds it itself.
Json Learn(Turn& turn, Player& player, const Json& set) {
    // Must come before the question below, which reads the table again. Only then does the set
    // that completes the training count the deed in this same call.
    Record(turn, player, set["id"].AsInt());
    if (HasCompletedTraining(turn, player)) CountDeed(turn, player, deeds::kTrainingCompleted);

    Json answer = Json::Object({{"rewardItems", Json::Array()}, {"rankPoints", 0}});
    if (const Json* const chest = set.Find("chest")) {
        const ChestState state = set["chestIsOpen"].AsBool() ? ChestState::Unlocked : ChestState::Locked;
        PutChestIntoFirstSlot(turn, player, chest->AsString(), state);
    }
    if (const Json* const gold = set.Find("softCurrency")) {
        player.Grant(kSoftCurrency, gold->AsInt());
        answer["rewardItems"].Add(Json::Object({{"currencyType", kSoftCurrency}, {"amountToGive", *gold}}));
    }
    // The set holds a gain, but the answer holds the new total, read back after the change: a
    // player at 30 who gains 10 is told 40.
    if (const Json* const rankPoints = set.Find("rankPoints")) {
        player.SetRankPoints(player.Load().rankPoints + rankPoints->AsInt());
        answer["rankPoints"] = player.Load().rankPoints;
    }
    // Read after the chest has been placed, so that the answer already shows it in its slot.
    answer["matchWinGachaBoxList"] = MatchWinSlots(turn, player);
    answer["victoryRewardsSlots"] = VictoryRewardsSlots(turn, player);
    return answer;
}

// Everything is checked before Learn writes anything. A player who has learnt all is refused even
// for a set without a record of its own, and "after" asks for one particular set, not for all that
// precede it.
Json SetProgress(Call& call) {
    const int64_t id = call.Int("stageIndex");
    const Json& set = FindSet(call.data, id);
    const std::set<int64_t> recorded = RecordedSets(call, call.player);
    if (recorded.contains(id) || HasLearntAll(call.data, recorded))
        throw Refusal("stage " + std::to_string(id) + " has already been recorded");
    if (set.Has("after") && !recorded.contains(set["after"].AsInt())) throw Refusal("EARLIER_STAGE_IS_MISSING");
    return Learn(call, call.player, set);
}

// --- The battles of the training that home has told of

Json GetWidgetProgress(Call& call) {
    // The list holds the battles told of, while "isComplete" comes from the sets learnt, so it can
    // be true with an empty list.
    Json ids = Json::Array();
    for (const Row& row :
         call.database.All("SELECT id FROM tutorial_battles_told WHERE player = ? ORDER BY id", {call.player.Id()}))
        ids.Add(row.Int(0));
    return Json::Object({{"progressRecord", Json::Object({{"stageArray", ids},
                                                          {"isComplete", HasCompletedTraining(call, call.player)}})}});
}
// Only what has been learnt.
Json SetWidgetProgress(Call& call) {
    const int64_t id = call.Int("stageIndex");
    FindSet(call.data, id);
    if (!RecordedSets(call, call.player).contains(id)) throw Refusal("EARLIER_STAGE_IS_MISSING");
    // Telling of the same battle again changes nothing, unlike learning a set twice.
    call.database.Run("INSERT OR IGNORE INTO tutorial_battles_told VALUES (?, ?)", {call.player.Id(), id});
    return {};
}

// The lessons lead to it.
void BeginBelowTheLadder(Player& player) {
    // The highest values go down with the current ones. The store locks goods by the highest tier,
    // so leaving it would keep them unlocked. The other fields of the profile are saved as they
    // were loaded.
    Profile profile = player.Load();
    profile.rankPoints = profile.highestRankPoints = 0;
    profile.tier = profile.highestTier = 1;
    player.Save(profile);
}

// Whoever isn't taught gets the deed counted here, as Learn never runs for them. They get none of
// the sets' rewards either.
void TeachOrNot(Turn& turn, Player& player) {
    if (!turn.world.settings.teachesNewPlayers) {
        Record(turn, player, kAll);
        return CountDeed(turn, player, deeds::kTrainingCompleted);
    }
    BeginBelowTheLadder(player);
}

// --- For developers

Json SkipIntroBattles(Call& call) {
    for (const Json& set : Sets(call.data).Items()) {
        // Read anew for each set, because Learn adds to the records. "after" isn't tested here:
        // CheckTutorial demands that it names a set further up, and this loop goes down the file.
        const std::set<int64_t> recorded = RecordedSets(call, call.player);
        if (!HasLearntAll(call.data, recorded) && !recorded.contains(set["id"].AsInt())) Learn(call, call.player, set);
    }
    call.player.PushPlayerData();
    return {};
}

Json SetPlayerIsBeginner(Call& call) {
    constexpr int kOnTheLadder = 200;
    const bool isBeginner = call.Int("isBeginner") != 0;
    // Has to precede Record below, which would fail for a player who already has that id.
    call.database.Run("DELETE FROM tutorial_sets WHERE player = ?", {call.player.Id()});
    if (isBeginner) {
        BeginBelowTheLadder(call.player);
        EmptyMatchWinSlots(call, call.player);
    } else {
        Record(call, call.player, kAll);
        // Raises but never lowers: 150 points become 200, and 900 stay 900.
        call.player.SetRankPoints(std::max(call.player.Load().rankPoints, kOnTheLadder));
    }
    call.player.PushPlayerData();
    return {};
}

// Each "after" is tested before the set's own id joins the earlier ones, so a set can't wait for
// itself. Ids 1 and 2, with 2 after 1, pass in this order but not in the reverse one.
void CheckTutorial(const DataCheck& file, const GameData& data) {
    std::set<int64_t> earlier;
    for (const DataCheck& set : file["sets"].Items(1)) {
        if (set.Value().Has("after"))
            set["after"].Require(earlier.contains(set["after"].Int()), "comes later, or not at all");
        set["id"].Require(earlier.insert(set["id"].Int()).second, "is there twice");
        if (set.Value().Has("chest")) CheckChestKind(set["chest"], data);
        if (set.Value().Has("chestIsOpen")) set["chestIsOpen"].Bool();
        if (set.Value().Has("softCurrency")) set["softCurrency"].Int(1);
        if (set.Value().Has("rankPoints")) set["rankPoints"].Int(1);
    }
}

}  // namespace

bool HasCompletedTraining(Turn& turn, const Player& player) {
    return HasLearntAll(turn.data, RecordedSets(turn, player));
}

// The order of the table statements matters: the second fills the table that the first creates,
// and its -1 is kAll. The last one reads those records to leave out players who were not being
// taught.
Feature TutorialFeature() {
    return {
        .name = "tutorial",
        .rules = {{"FTUE_GetProgress", {}, GetProgress},
                  {"FTUE_SetProgress", {Attribute::Int("stageIndex", 0, INT32_MAX)}, SetProgress},
                  {"FTUE_GetWidgetProgress", {}, GetWidgetProgress},
                  {"FTUE_SetWidgetProgress", {Attribute::Int("stageIndex", 0, INT32_MAX)}, SetWidgetProgress},
                  {"DEV_SkipIntroBattles", {}, SkipIntroBattles, Rule::Access::Development},
                  {"DEV_SetPlayerIsBeginner",
                   {Attribute::Flag("isBeginner")},
                   SetPlayerIsBeginner,
                   Rule::Access::Development}},
        .tables = {"CREATE TABLE tutorial_sets (player TEXT, id INTEGER, PRIMARY KEY (player, id))",
                   "INSERT INTO tutorial_sets SELECT id, -1 FROM players",  // who plays already knows how
                   "CREATE TABLE tutorial_battles_told (player TEXT, id INTEGER, PRIMARY KEY (player, id))",
                   // Who was being taught before learners began with some to spare.
                   "UPDATE cards SET copies = 2 WHERE unit = 'uFootman' AND level = 1 AND copies < 2 AND player NOT IN "
                   "(SELECT player FROM tutorial_sets WHERE id IN (-1, 12))"},
        .dataFile = "tutorial",
        .checkData = CheckTutorial,
        .onNewPlayer = TeachOrNot,
    };
}

}  // namespace server
