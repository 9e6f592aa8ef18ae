#include "server/play/feature.h"
#include "server/rules/boards.h"
#include "server/rules/chests/won_chests.h"
#include "server/rules/gifts.h"

// Rewards that wait to be claimed, and answers that wait to be seen.
namespace server {
namespace {

Json ConsumePendingRewards(Call& call) {
    const std::string& entryType = call.Text(call.Text("rewardEntryType").empty() ? "context" : "rewardEntryType");
    if (entryType == kTournamentPrize) SeeTournamentResult(call, call.player, call.Int("tournamentEnd"));
    if (entryType == kGiftEntry) return Json::Object({{"results", TakeGifts(call, call.player)}});
    Json items = Json::Array();
    for (const Row& entry :
         call.database.All("DELETE FROM pending_rewards WHERE player = ? AND entry_type = ? RETURNING currency, amount",
                           {call.player.Id(), entryType})) {
        call.player.Grant(entry.Text(0), entry.Int(1));
        items.Add(Json::Object({{"currencyType", entry.Text(0)}, {"amountToGive", entry.Int(1)}}));
    }
    Json answer = Json::Object({{"results", Json::Array()},
                                {"playerInventory", call.player.Inventory()},
                                {"playerData", call.player.PlayerData()}});
    if (const Json chest = RewardOfWonChest(call, call.player, entryType); !chest.IsNull()) {
        answer["results"].Add(Json::Object({{"rewardItems", Json::Array({chest})}}));
    }
    if (items.Size() == 0) return answer;  // a chest is only told of: there is nothing to lose
    answer["results"].Add(Json::Object({{"rewardItems", items}}));
    if (call.Int("useTrackedResponses")) call.player.Track("consume_p_rew", answer);
    return answer;
}

Json GetTrackedAnswers(Call& call) {
    constexpr int kAtOnce = 100;  // so that it fits a message; the others follow when these are resolved
    Json answers = Json::Object();
    for (const Row& row :
         call.database.All("SELECT id, answer FROM tracked_answers WHERE player = ? ORDER BY rowid LIMIT ?",
                           {call.player.Id(), kAtOnce})) {
        answers[row.Text(0)] = Json::Parse(row.Text(1)).value();
    }
    return Json::Object({{"trackedResponses", answers}});
}

Json ResolveTrackedAnswer(Call& call) {
    call.database.Run("DELETE FROM tracked_answers WHERE player = ? AND id = ?",
                      {call.player.Id(), call.Text("trackedResponseId")});
    return {};
}

}  // namespace

Feature RewardsFeature() {
    return {
        .name = "rewards",
        .rules = {{"ConsumePendingRewards",
                   {Attribute::Text("rewardEntryType").Optional(), Attribute::Text("context").Optional(),
                    Attribute::Flag("useTrackedResponses").Optional(),
                    Attribute::Int("tournamentEnd", 0, INT64_MAX).Optional()},
                   ConsumePendingRewards},
                  {"TrackedResponses_GetPending", {}, GetTrackedAnswers},
                  {"TrackedResponses_MarkResolved", {Attribute::Text("trackedResponseId")}, ResolveTrackedAnswer}},
    };
}

}  // namespace server
