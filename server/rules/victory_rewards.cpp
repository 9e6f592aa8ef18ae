/*
 * Fills a row of reward slots with the points of ranked battles and pays out the full ones. A
 * settled battle adds its score through AddVictoryPoints, which also sets when the next slot may
 * be claimed; ClaimVictoryReward later checks that time and grants the reward. Slots are stored by
 * player, season and place, so a new season starts with an empty row without any clearing. Each
 * change is written to the database at once, and the next call loads the row again.
 */
#include "server/rules/victory_rewards.h"

#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/reward_items.h"
#include "server/rules/seasons.h"
#include "server/rules/store.h"

namespace server {
namespace {

// The defaults describe a slot without a stored row. An availableAt of 0 means no wait, which is
// how the first slot stays, since no slot before it sets a time.
struct Slot {
    int64_t progress = 0;
    int64_t availableAt = 0;  // known as soon as the one before it is full
    bool freeClaimed = false;
    bool passClaimed = false;
};

// A requirement of zero or less switches the whole row off: the list is empty, points go nowhere
// and claims are refused with NO_SUCH_SLOT.
int SlotCount(const GameData& data) {
    const Json& settings = data.Property("VictoryChestSettings");
    return settings["victoryPointRequirement"].AsInt() > 0 ? static_cast<int>(settings["chestCount"].AsInt()) : 0;
}

int64_t PointsForASlot(const GameData& data) {
    return data.Property("VictoryChestSettings")["victoryPointRequirement"].AsInt();
}

// The running season's; what was not claimed in an earlier one has lapsed.
std::vector<Slot> LoadSlots(Turn& turn, const Player& player) {
    std::vector<Slot> slots(SlotCount(turn.data));
    for (const Row& row : turn.database.All(R"(SELECT slot, progress, available_at, free_claimed, pass_claimed
                                                FROM victory_slots WHERE player = ? AND season = ?)",
                                            {player.Id(), RunningSeason(turn)})) {
        // Rows beyond the present count are passed over, so stored slots do no harm when the
        // settings offer fewer than before.
        const auto place = static_cast<size_t>(row.Int(0));
        if (place < slots.size()) slots[place] = {row.Int(1), row.Int(2), row.Int(3) != 0, row.Int(4) != 0};
    }
    return slots;
}

// Replaces the whole stored row, so the slot passed in must carry all its current values, not just
// the changed one.
void SaveSlot(Turn& turn, const Player& player, size_t place, const Slot& slot) {
    turn.database.Run("INSERT OR REPLACE INTO victory_slots VALUES (?, ?, ?, ?, ?, ?, ?)",
                      {player.Id(), RunningSeason(turn), static_cast<int64_t>(place), slot.progress, slot.availableAt,
                       int{slot.freeClaimed}, int{slot.passClaimed}});
}

Json DescribeSlots(const GameData& data, const std::vector<Slot>& slots) {
    Json row = Json::Array();
    for (const Slot& slot : slots) {
        // The size of the row so far is the place of the slot about to be added, which pairs each
        // slot with its rewards in the file.
        const Json& rewards = data.File("victory_rewards")["slots"].At(row.Size());
        row.Add(Json::Object({{"progress", slot.progress},
                              {"availableAt", slot.availableAt},
                              {"attachedFreeReward", rewards["free"]},
                              {"attachedFreeRewardClaimed", slot.freeClaimed},
                              {"attachedVipReward", rewards["pass"]},
                              {"attachedVipRewardClaimed", slot.passClaimed}}));
    }
    return row;
}

Json ClaimVictoryReward(Call& call) {
    std::vector<Slot> slots = LoadSlots(call, call.player);
    const auto place = static_cast<size_t>(call.Int("slotIndex"));
    const bool ofPass = call.Int("vip") != 0;
    const bool hasPass = HasSeasonPass(call, call.player);
    if (place >= slots.size()) throw Refusal("NO_SUCH_SLOT");
    Slot& slot = slots[place];
    // A reference into the row, so that setting it below changes both what SaveSlot stores and
    // what the answer describes.
    bool& claimed = ofPass ? slot.passClaimed : slot.freeClaimed;
    if (claimed) throw Refusal("ALREADY_CLAIMED");
    if (ofPass && !hasPass) throw Refusal("NO_PASS");
    if (slot.progress < PointsForASlot(call.data)) throw Refusal("NOT_FULL");
    // Holders of the pass needn't wait, not even for the free reward. Others can claim from the
    // exact millisecond of availableAt on.
    if (!hasPass && call.now < slot.availableAt) throw Refusal("COOLING_DOWN");
    claimed = true;
    SaveSlot(call, call.player, place, slot);
    const Json& reward = call.data.File("victory_rewards")["slots"].At(place)[ofPass ? "pass" : "free"];
    Json answer = Json::Object({{"rewards", Json::Array({GrantReward(call, call.player, reward)})},
                                {"slots", DescribeSlots(call.data, slots)}});
    if (call.data.AnswersAreTracked()) call.player.Track("victoryChest_claimAttachedReward", answer);
    return answer;
}

// A ranked battle that doesn't count, or that the player left early, adds no points but still
// reports the row. Other kinds leave the result untouched.
void CountVictoryPoints(Turn& turn, Player& player, const SettledBattle& battle, Json& matchResult) {
    if (battle.kind != MatchKind::Ranked) return;
    if (battle.counts && !battle.leftEarly) AddVictoryPoints(turn, player, battle.Own().score);
    matchResult["victoryRewardsSlots"] = VictoryRewardsSlots(turn, player);
}

// Both sides of a slot are checked because DescribeSlots sends both to every player, with or
// without the pass.
void CheckVictoryRewards(const DataCheck& file, const GameData& data) {
    const auto count = static_cast<size_t>(data.Property("VictoryChestSettings")["chestCount"].AsInt());
    for (const DataCheck& slot : file["slots"].Items(count)) {
        for (const char* side : {"free", "pass"}) {
            CheckReward(slot[side], data);
            slot[side].Require(!slot[side].Value().Has("flag"), "has no picture in the row");
        }
    }
}

}  // namespace

Json VictoryRewardsSlots(Turn& turn, const Player& player) {
    return DescribeSlots(turn.data, LoadSlots(turn, player));
}

// With 10 points needed, a slot at 7 that gets 5 takes 3 and passes 2 on. What is left after the
// last slot is lost. A slot can fill while its wait still runs, as the wait only holds back the
// claim.
void AddVictoryPoints(Turn& turn, const Player& player, int points) {
    std::vector<Slot> slots = LoadSlots(turn, player);
    const int64_t needed = PointsForASlot(turn.data);
    // The setting is in seconds, the turn's clock in milliseconds.
    const int64_t cooldown = turn.data.Property("VictoryChestSettings")["chestCooldown"].AsInt() * 1000;
    int64_t left = points;
    for (size_t place = 0; place < slots.size() && left > 0; ++place) {
        Slot& slot = slots[place];
        if (slot.progress >= needed) continue;
        const int64_t taken = std::min(left, needed - slot.progress);
        slot.progress += taken;
        left -= taken;
        SaveSlot(turn, player, place, slot);
        if (slot.progress < needed || place + 1 == slots.size()) continue;
        // Waits add up when slots fill quickly. If now is 1000, this slot opens at 5000 and the
        // cooldown is 3000, the next one opens at 8000. Had this slot opened already, it would be
        // 4000.
        slots[place + 1].availableAt = std::max(turn.now, slot.availableAt) + cooldown;
        SaveSlot(turn, player, place + 1, slots[place + 1]);
    }
}

// Only lowers times that lie ahead; those already past stay. A slot filled afterwards starts a new
// wait for the next one.
void EndVictoryCooldown(Turn& turn, const Player& player) {
    turn.database.Run("UPDATE victory_slots SET available_at = min(available_at, ?) WHERE player = ? AND season = ?",
                      {turn.now, player.Id(), RunningSeason(turn)});
}

Feature VictoryRewardsFeature() {
    return {
        .name = "victory rewards",
        .rules = {{"VictoryRewards_ClaimAttachedReward",
                   {Attribute::Int("slotIndex", 0, INT32_MAX), Attribute::Flag("vip")},
                   ClaimVictoryReward}},
        .tables = {R"(CREATE TABLE victory_slots (player TEXT, season INTEGER, slot INTEGER, progress INTEGER,
                       available_at INTEGER, free_claimed INTEGER, pass_claimed INTEGER,
                       PRIMARY KEY (player, season, slot)))"},
        .dataFile = "victory_rewards",
        .checkData = CheckVictoryRewards,
        .onBattleSettled = CountVictoryPoints,
    };
}

}  // namespace server
