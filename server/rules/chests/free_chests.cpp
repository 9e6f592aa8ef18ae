#include "server/rules/chests/free_chests.h"

#include <algorithm>

#include "server/rules/adverts.h"
#include "server/rules/chests/claims.h"

// Every few hours each player gets a chest, as long as not too many wait.
namespace server {
namespace {

// While as many wait as may, the time since the last grant doesn't count.
struct FreeChests {
    int64_t waiting = 0;
    int64_t lastGrant = 0;
    int64_t mostWaiting = 0;
};

FreeChests BringUpToDate(Turn& turn, const Player& player) {
    // The first one comes with the account, or with the first visit since there are any.
    turn.database.Run("INSERT OR IGNORE INTO free_chests VALUES (?, 1, ?, 'null')", {player.Id(), turn.now});
    const Row row =
        turn.database.First("SELECT waiting, last_grant FROM free_chests WHERE player = ?", {player.Id()}).value();
    const Json& settings = turn.data.Property("GachaSettings");
    const int64_t interval = settings["periodicGachaBoxTimer"].AsInt() * 1000;
    FreeChests chests{row.Int(0), row.Int(1), settings["periodicGachaBoxSlots"].AsInt()};
    const int64_t due = std::min((turn.now - chests.lastGrant) / interval, chests.mostWaiting - chests.waiting);
    if (due <= 0) return chests;
    chests.waiting += due;
    chests.lastGrant += due * interval;
    turn.database.Run("UPDATE free_chests SET waiting = ?, last_grant = ? WHERE player = ?",
                      {chests.waiting, chests.lastGrant, player.Id()});
    return chests;
}

Json OpenFreeChest(Call& call) {
    const FreeChests chests = BringUpToDate(call, call.player);
    if (chests.waiting == 0) throw Refusal("NO_FREE_CHEST");
    Json answer = OpenClaimed(call, call.player, {kFreeChest, call.player.Load().tier});
    const int64_t lastGrant = chests.waiting >= chests.mostWaiting ? call.now : chests.lastGrant;
    call.database.Run("UPDATE free_chests SET waiting = ?, last_grant = ?, last_contents = ? WHERE player = ?",
                      {chests.waiting - 1, lastGrant, answer["awarded"].ToText(), call.player.Id()});
    return answer;
}

// One reward of the last free chest grows for an advert.
Json GiveAdvertBonus(Call& call) {
    if (!AdvertsPay(call)) throw Refusal("ADVERTS_PAY_NOTHING");
    const std::string& id = call.Text("rewardId");
    const bool isCard = call.Text("rewardType") == "units";
    const std::optional<Row> row =
        call.database.First("SELECT last_contents FROM free_chests WHERE player = ?", {call.player.Id()});
    const Json contents = row ? Json::Parse(row->Text(0)).value() : Json();
    int64_t amount = isCard ? 0 : contents["currencies"][id].AsInt();
    for (const Json& unit : contents["units"].Items()) {
        if (isCard && unit["unitId"].AsString() == id) amount = unit["count"].AsInt();
    }
    const Json& multipliers = call.data.Property("AdvertSettings")["periodicMultiplierSettings"];
    amount *= multipliers[isCard ? "units" : id].AsInt() - 1;
    const CardDefinition* const card = isCard ? call.data.FindCard(id) : nullptr;  // none: the game lost it meanwhile
    if (amount <= 0 || (isCard && !card)) throw Refusal("NO_BONUS");

    if (isCard) {
        call.player.GrantCards(*card, static_cast<int>(amount));
    } else {
        call.player.Grant(id, amount);
    }
    call.database.Run("UPDATE free_chests SET last_contents = 'null' WHERE player = ?", {call.player.Id()});
    return Json::Object({{"amountGiven", amount}, {"playerInventory", call.player.Inventory()}});
}

}  // namespace

void AddFreeChests(Turn& turn, const Player& player, Json& answer) {
    const FreeChests chests = BringUpToDate(turn, player);
    answer["periodicGachaBoxList"] = Json::Array();
    for (int64_t chest = 0; chest < chests.waiting; ++chest) {
        answer["periodicGachaBoxList"].Add(Json::Object({{"pending", true}}));
    }
    answer["lastPeriodicGachaAward"] = chests.lastGrant;
}

Feature FreeChestsFeature() {
    AnswerClaims("Periodic", OpenFreeChest);
    return {
        .name = "free chests",
        .rules = {{"Advert_GiveBonusGachaReward",
                   {Attribute::Text("rewardType"), Attribute::Text("rewardId")},
                   GiveAdvertBonus}},
        .tables = {R"(CREATE TABLE free_chests (player TEXT PRIMARY KEY, waiting INTEGER, last_grant INTEGER,
                       last_contents TEXT))"},
    };
}

}  // namespace server
