
#include "server/play/feature.h"
#include "server/rules/chests.h"
#include "server/rules/chests/won_chests.h"
#include "server/rules/developers.h"

namespace server {
namespace {

constexpr std::string_view kAwarded[] = {"softCurrency",    "hardCurrency",  "runes",      "shopShard1",
                                         "shopShard2",      "shopShard3",    "shopShard4", "shopShard5",
                                         "eventShardFrost", "eventShardCNY", "questPoints"};

Json AwardToInventory(Call& call) {
    for (const std::string_view currency : kAwarded) call.player.Grant(currency, call.Int(currency));
    if (const auto copies = static_cast<int>(call.Int("awardEveryUnit"))) {
        for (const CardDefinition& card : call.data.Cards()) {
            if (PassesUnitFilter(card, call.attributes["unitFilter"])) call.player.GrantCards(card, copies);
        }
    }
    Json answer = Json::Object();
    if (call.Int("awardMatchWinBox")) {
        const std::string_view kind = KindOfNextWin(call, call.player);
        if (const std::optional<int> slot = PutChestIntoFreeSlot(call, call.player, kind)) {
            answer["gachaBoxIndex"] = Json::Object({{"slotIndex", *slot}, {"gachaBoxType", kind}});
        }
    }
    answer["playerData"] = call.player.PlayerData();
    answer["playerInventory"] = call.player.Inventory();
    return answer;
}

}  // namespace

Feature DeveloperAwardsFeature() {
    std::vector<Attribute> attributes{Attribute::Flag("awardMatchWinBox").Optional(),
                                      Attribute::Int("awardEveryUnit", 0, 10'000).Optional(),
                                      Attribute::Object("unitFilter", 1024).Optional()};
    for (const std::string_view currency : kAwarded) {
        attributes.push_back(Attribute::Int(currency, 0, INT32_MAX).Optional());
    }
    return {.name = "developer awards",
            .rules = {{"DEV_AwardToInventory", attributes, AwardToInventory, Rule::Access::Development}}};
}

}  // namespace server
