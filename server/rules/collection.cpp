#include <algorithm>
#include <set>
#include <utility>

#include "server/play/feature.h"
#include "server/rules/guilds/records.h"
#include "server/rules/match_results.h"
#include "server/rules/quests.h"

// A player's cards and decks, and those that a new player starts with.
namespace server {
namespace {

Json GetInventory(Call& call) {
    call.player.PushPlayerData();  // the boot waits for it, and doesn't listen yet at the sign-in
    TellResultAgain(call);         // after a break of the line, in which the push was lost
    return Json::Object({{"playerInventory", call.player.Inventory()}});
}

Json MarkNewUnitSeen(Call& call) {
    for (const Json& unitId : call.attributes["targetUnitIds"].Items()) call.player.MarkSeen(unitId.AsString());
    return {};
}

Json GetDecks(Call& call) {
    Json decks = Json::Array();
    for (int index = 0; index < kDeckCount; ++index) {
        Json& deck = decks.Add(call.player.Deck(index));
        deck["idx"] = index;
        deck["isMirrored"] = false;
    }
    return Json::Object({{"decks", decks}, {"selectedDeck", call.player.Load().selectedDeck}});
}

Json SetDeck(Call& call) {
    const auto owns = [&](const std::string& unitId, bool general) {
        return call.player.FindCard(unitId) && call.data.FindCard(unitId)->IsGeneral() == general;
    };
    const auto index = static_cast<int>(call.Int("deckIdx"));
    const Json before = call.player.Deck(index);
    const bool lacksGeneral = call.Text("generalId").empty() && before["general"].IsNull();  // the game has lost his
    if (!lacksGeneral && !owns(call.Text("generalId"), true)) throw Refusal("INVALID_DECK");
    std::set<std::string> seen;
    for (const Json& unitId : call.attributes["unitIds"].Items()) {
        if (!owns(unitId.AsString(), false) || !seen.insert(unitId.AsString()).second) throw Refusal("INVALID_DECK");
    }
    call.player.SetDeck(index, call.Text("generalId"), call.attributes["unitIds"]);
    if (call.player.Deck(index) != before) {  // choosing another deck sends one, too
        CountDeed(call, call.player, deeds::kDeckChanged, 1, std::to_string(index));
    }
    Profile profile = call.player.Load();
    const int selectedBefore = std::exchange(profile.selectedDeck, static_cast<int>(call.Int("activeDeckIdx")));
    if (profile.selectedDeck != selectedBefore) call.player.Save(profile);
    return GetDecks(call);
}

Json UpgradeUnit(Call& call) {
    if (call.Text("upgradeType") != "Level") throw Refusal("UNKNOWN_UPGRADE_TYPE");
    const std::string& unitId = call.Text("targetUnitId");
    const std::optional<OwnedCard> card = call.player.FindCard(unitId);
    if (!card) throw Refusal("CARD_NOT_OWNED");
    if (call.attributes.Has("fromLevel") && call.Int("fromLevel") != card->level) throw Refusal("LEVEL_HAS_CHANGED");
    const Json& price = call.data.UpgradeTable(*call.data.FindCard(unitId))["cardLevel"].At(card->level - 1);
    if (price.IsNull()) throw Refusal("MAX_LEVEL");

    call.player.SpendCardsOnLevel(unitId, static_cast<int>(price["cardsNeeded"].AsInt()));
    call.player.Spend(kSoftCurrency, price["softCurrency"].AsInt());
    const Json levelUp = call.player.GrantXp(price["xpGain"].AsInt());
    if (!levelUp.IsNull()) TellOfMember(call, call.player.Id());
    CountDeed(call, call.player, deeds::kCardUpgraded, 1, unitId);
    CountDeed(call, call.player, deeds::kCardLevel, card->level + 1, unitId);

    Json answer = Json::Object({{"unitData", call.player.FindCard(unitId)->ToJson()},
                                {"xpGained", price["xpGain"]},
                                {"upgradeType", "Level"}});
    for (const std::string_view currency : kMainCurrencies) {
        answer["currencies"][currency] = call.player.Balance(currency);
    }
    if (!levelUp.IsNull()) answer["playerLevelUp"] = levelUp;
    return answer;
}

bool IsStartingCard(const Json& start, const CardDefinition& card) {
    return card.drops && card.unlockedAtTier <= start["cardsUpToTier"].AsInt() &&
           std::ranges::count(start["without"].Items(), Json(card.unitId)) == 0;
}

void GiveDeck(Player& player, int index, const Json& deck) {
    player.SetDeck(index, deck["general"].AsString(), deck["units"]);
    player.MarkSeen(deck["general"].AsString());
    for (const Json& unitId : deck["units"].Items()) player.MarkSeen(unitId.AsString());
}

void GiveLearnersCollection(Turn& turn, Player& player, const Json& start) {
    for (const auto& [currency, amount] : start["currencies"].Members()) player.Grant(currency, amount.AsInt());
    const Json& deck = start["deck"];
    player.GrantCards(*turn.data.FindCard(deck["general"].AsString()), 0);
    for (const Json& unitId : deck["units"].Items()) {
        const Json& spare = start["spare"][unitId.AsString()];
        player.GrantCards(*turn.data.FindCard(unitId.AsString()), static_cast<int>(spare.AsInt()));
    }
    for (int index = 0; index < kDeckCount; ++index) GiveDeck(player, index, deck);
}

void GiveStartingCollection(Turn& turn, Player& player) {
    const Json& start = turn.data.File("new_player");
    if (turn.world.settings.teachesNewPlayers) return GiveLearnersCollection(turn, player, start["learner"]);
    for (const auto& [currency, amount] : start["currencies"].Members()) player.Grant(currency, amount.AsInt());
    for (const CardDefinition& card : turn.data.Cards()) {
        if (!IsStartingCard(start, card)) continue;
        const Json& copies = card.IsGeneral() ? start["copiesOfGenerals"] : start["copiesByRarity"].At(card.rarity);
        player.GrantCards(card, static_cast<int>(copies.AsInt()));
    }
    for (int index = 0; index < kDeckCount; ++index) GiveDeck(player, index, start["decks"].At(index));
}

void CheckBalances(const DataCheck& currencies) {
    for (const auto& [currency, amount] : currencies.Members()) {
        amount.Require(IsCurrency(currency), "no such currency");
        amount.Int();
    }
}

void CheckNewPlayer(const DataCheck& file, const GameData& data) {
    CheckBalances(file["currencies"]);
    file["cardsUpToTier"].Int(1, data.TierCount());
    for (const DataCheck& unitId : file["without"].Items())
        unitId.Require(data.FindCard(unitId.Text()), "no such card");
    for (const DataCheck& copies : file["copiesByRarity"].Items(4, 4)) copies.Int();
    file["copiesOfGenerals"].Int();

    std::vector<DataCheck> decks = file["decks"].Items(kDeckCount, kDeckCount);
    decks.push_back(file["learner"]["deck"]);
    for (const DataCheck& deck : decks) {
        std::set<const CardDefinition*> seen;
        const auto check = [&](const DataCheck& unitId, bool general) {
            const CardDefinition* card = data.CheckCard(unitId, general);
            if (!card) return;
            unitId.Require(IsStartingCard(file.Value(), *card), "a new player doesn't own " + card->unitId);
            unitId.Require(seen.insert(card).second, "is in the deck twice");
        };
        check(deck["general"], true);
        for (const DataCheck& unitId : deck["units"].Items(kDeckSize, kDeckSize)) check(unitId, false);
    }
    CheckBalances(file["learner"]["currencies"]);
    const std::vector<Json>& learnersUnits = file["learner"]["deck"]["units"].Value().Items();
    for (const auto& [unitId, copies] : file["learner"]["spare"].Members()) {
        copies.Require(std::ranges::count(learnersUnits, Json(unitId)) != 0, "isn't in a learner's deck");
        copies.Int();
    }
}

}  // namespace

Feature CollectionFeature() {
    return {
        .name = "collection",
        .rules = {{"Player_GetInventory", {}, GetInventory},
                  {"Player_MarkNewUnitSeen", {Attribute::Texts("targetUnitIds", 500)}, MarkNewUnitSeen},
                  {"Player_GetDecks", {}, GetDecks},
                  {"Player_SetDeck",
                   {Attribute::Int("deckIdx", 0, kDeckCount - 1), Attribute::Int("activeDeckIdx", 0, kDeckCount - 1),
                    Attribute::Text("generalId"), Attribute::Texts("unitIds", kDeckSize)},
                   SetDeck},
                  {"Player_UpgradeUnit",
                   {Attribute::Text("upgradeType"), Attribute::Text("targetUnitId"),
                    Attribute::Int("fromLevel", 1, INT32_MAX).Optional()},
                   UpgradeUnit}},
        .dataFile = "new_player",
        .checkData = CheckNewPlayer,
        .onNewPlayer = GiveStartingCollection,
    };
}

}  // namespace server
