#include "server/rules/chests/won_chests.h"

#include "server/play/feature.h"
#include "server/rules/chests.h"
#include "server/rules/chests/slots.h"

namespace server {
namespace {

std::string RewardIdOf(int slot) {
    return "MatchWon" + std::to_string(slot);
}

std::string_view KindOfWin(const GameData& data, int number) {
    const Json& cycle = data.File("chests")["winCycle"];
    return cycle.At(static_cast<size_t>(number - 1) % cycle.Size()).AsString();
}

void RewardWin(Turn& turn, Player& player, const SettledBattle& battle, Json& matchResult) {
    const bool isWon = battle.Own().outcome == Outcome::Win && !battle.leftEarly;
    if (!battle.counts || battle.kind != MatchKind::Ranked || !isWon) return;
    const std::optional<int> slot =
        PutChestIntoFreeSlot(turn, player, KindOfWin(turn.data, player.Load().won));  // this win is counted already
    if (slot) matchResult["rewardWonId"] = RewardIdOf(*slot);
}

}  // namespace

std::string_view KindOfNextWin(const Turn& turn, const Player& player) {
    return KindOfWin(turn.data, player.Load().won + 1);
}

Json RewardOfWonChest(Turn& turn, const Player& player, std::string_view rewardId) {
    for (int slot = 0; slot < ChestSlots::kCount; ++slot) {
        if (rewardId != RewardIdOf(slot)) continue;
        const Json slots = ChestSlots(turn, player).ToJson();
        return Json::Object({{"gachaBoxType", slots.At(slot)["gachaBoxType"]}, {"gachaBoxAwardedSlotIndex", slot}});
    }
    return {};
}

Feature WonChestsFeature() {
    return {.name = "won chests", .onBattleSettled = RewardWin};
}

}  // namespace server
