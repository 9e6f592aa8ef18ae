/*
 * Opens chests for client requests and for other rules, and keeps the table that leads from a
 * claim type to the rule that answers it. A claim looks up its rule by the type the client sent,
 * and the rule's answer then gets the player's present chests added. Chests that are opened here
 * go through one function, which draws the contents, grants them and counts the deed. A claim type
 * has to be registered before a request for it arrives, or the request is refused.
 */
#include "server/rules/chests.h"

#include <map>

#include "server/rules/chests/claims.h"
#include "server/rules/chests/free_chests.h"
#include "server/rules/chests/slots.h"
#include "server/rules/quests.h"

namespace server {
namespace {

using ClaimRules = std::map<std::string, std::function<Json(Call&)>, std::less<>>;

// Made on first use, so a feature in another file can register its rule however early it is
// called.
ClaimRules& RulesByClaimType() {
    static ClaimRules rules;
    return rules;
}

// Fixes the tier at the moment of the call: when the chest goes into a slot, or, for one opened at
// once, when it is opened.
Chest ChestFor(const Player& player, std::string_view boxType) {
    return {std::string(boxType), player.Load().tier};
}

// --- Requests

Json GetKinds(Call& call) {
    return Json::Object({{"results", KindsForClients(call.data)}});
}

Json GetContents(Call& call) {
    const std::string& boxType = call.Text("gachaBoxType");
    // The kind comes from the client here, so an unknown one is a refusal; in OpenClaimed the
    // server named it, and the same case is a logic error.
    if (KindOfChest(call.data, boxType).IsNull()) throw Refusal("UNKNOWN_CHEST");
    return Json::Object({{"gachaBoxType", boxType},
                         {"gachaGuaranteedContents", ContentsOf(call.data, ChestFor(call.player, boxType))}});
}

void AddAllChests(Turn& turn, const Player& player, Json& answer) {
    answer["matchWinGachaBoxList"] = ChestSlots(turn, player).ToJson();
    AddFreeChests(turn, player, answer);
}

Json ClaimChest(Call& call) {
    const auto rule = RulesByClaimType().find(call.Text("claimType"));
    if (rule == RulesByClaimType().end()) throw Refusal("UNKNOWN_CLAIM_TYPE");
    Json answer = rule->second(call);
    // Added after the rule has run, so that the answer shows the chests as the claim left them.
    AddAllChests(call, call.player, answer);
    // Only what has given something waits to be seen: nobody would ever resolve another one.
    if (call.Int("useResponseTracking") && answer.Has("awarded")) call.player.Track("gacha", answer);
    return answer;
}

void CheckChests(const DataCheck& file, const GameData& data) {
    CheckChestKinds(file["kinds"], data);
    file["kinds"].Require(!KindOfChest(data, kFreeChest).IsNull(), "there is no free one");
    for (const DataCheck& kind : file["winCycle"].Items(1)) CheckChestKind(kind, data);
    // These names stand in a property outside the chests file, yet a missing kind is noted against
    // the chests file.
    for (const Json& kind : data.Property("GachaSettings")["tierPreviewGacha"].Items()) {
        file.Require(!KindOfChest(data, kind.AsString()).IsNull(), "\"GachaSettings\" names " + kind.ToText());
    }
}

}  // namespace

// --- For other rules

Json OpenChest(Turn& turn, Player& player, std::string_view boxType) {
    // Passes on what was drawn and leaves out the kind and its display id, which only claims tell.
    return OpenClaimed(turn, player, ChestFor(player, boxType))["awarded"];
}

std::optional<int> PutChestIntoFreeSlot(Turn& turn, Player& player, std::string_view boxType) {
    return ChestSlots(turn, player).PutIntoFree(ChestFor(player, boxType));
}

void PutChestIntoFirstSlot(Turn& turn, Player& player, std::string_view boxType, ChestState state) {
    ChestSlots(turn, player).PutIntoFirst(ChestFor(player, boxType), state);
}

Json MatchWinSlots(Turn& turn, Player& player) {
    return ChestSlots(turn, player).ToJson();
}

// The rule runs before anything is drawn, so its Refusal leaves with nothing given. The kind it
// names must be in the data, or OpenClaimed throws.
void AnswerChestClaims(std::string_view claimType, ChestClaimRule rule) {
    AnswerClaims(claimType, [rule](Call& call) {
        const std::string kind = rule(call);
        return OpenClaimed(call, call.player, ChestFor(call.player, kind));
    });
}

void CheckChestKind(const DataCheck& boxType, const GameData& data) {
    boxType.Require(!KindOfChest(data, boxType.Text()).IsNull(), "no such chest");
}

// --- For the other files of this feature

void AnswerClaims(std::string_view claimType, std::function<Json(Call&)> rule) {
    // A second rule for the same claim type takes the place of the first.
    RulesByClaimType().insert_or_assign(std::string(claimType), std::move(rule));
}

Json OpenClaimed(Turn& turn, Player& player, const Chest& chest) {
    const Json& kind = KindOfChest(turn.data, chest.kind);
    if (kind.IsNull()) throw std::logic_error("no chest " + chest.kind);
    const Json awarded = DrawFrom(turn.data, chest, turn.world.random);
    for (const auto& [currency, amount] : awarded["currencies"].Members()) player.Grant(currency, amount.AsInt());
    for (const Json& unit : awarded["units"].Items()) {
        // The lookup can be dereferenced because units are drawn from the same data's cards.
        const CardDefinition& card = *turn.data.FindCard(unit["unitId"].AsString());
        player.GrantCards(card, static_cast<int>(unit["count"].AsInt()));
    }
    CountDeed(turn, player, deeds::kCometOpened, 1, chest.kind);
    return Json::Object(
        {{"gachaDefId", chest.kind}, {"visualDisplayId", kind["visualDisplayId"].AsString()}, {"awarded", awarded}});
}

Feature ChestsFeature() {
    return {
        .name = "chests",
        .rules = {{"GetGachaDefinitions", {}, GetKinds},
                  {"Gacha_GetGuaranteedContents", {Attribute::Text("gachaBoxType")}, GetContents},
                  {"Gacha_ClaimBoxContents",
                   {Attribute::Text("claimType"), Attribute::Flag("useResponseTracking"),
                    Attribute::Int("slotIndex", 0, INT32_MAX).Optional(),
                    Attribute::Text("promoCode", 0, 512).Optional()},
                   ClaimChest}},
        .dataFile = "chests",
        .checkData = CheckChests,
        .addToInventory = AddAllChests,
    };
}

}  // namespace server
