/*
 * Makes quests out of the data and checks that data. Daily quests are drawn at random among those
 * that the player can do and that concern what he owns; the first, journey and overall quests are
 * fixed. All are built by NewQuest in one shape: a "goal" to count by, a "record" with texts and
 * rewards, and "kind" and "subjects", which later draws can be told to avoid. Nothing is stored
 * here: the caller gets the quest as JSON and has to keep it.
 */
#include "server/rules/quests/quest_draw.h"

#include <algorithm>
#include <vector>

#include "server/rules/quests/goal.h"
#include "server/rules/reward_items.h"

namespace server {
namespace {

// What a quest is about: members of its goal and of its record, and what must not return soon.
struct Subject {
    Json only;
    Json parameters = Json::Object();  // of its texts
    std::vector<std::string> names;
    const CardDefinition* card = nullptr;
};

// Yields either the generals or the other cards, never both. Each card that a player owns must be
// described in the data, as the definition is used without a test. The pointers lead into the game
// data, not into the list of owned cards.
std::vector<const CardDefinition*> OwnedCards(const Turn& turn, const Player& player, bool generals) {
    std::vector<const CardDefinition*> owned;
    for (const OwnedCard& one : player.Cards()) {
        const CardDefinition* const card = turn.data.FindCard(one.unitId);
        if (card->IsGeneral() == generals) owned.push_back(card);
    }
    return owned;
}

// The one kind of subject that sets "card". RewardsOf looks at that to pay copies of the very card
// that the quest is about.
Subject AboutCard(const CardDefinition& card) {
    return {.only = Json::Object({{"any", Json::Array({card.unitId})}}),
            .parameters = Json::Object({{"unitId", card.unitId}}),
            .names = {card.unitId},
            .card = &card};
}

std::vector<Subject> SubjectsFor(const Turn& turn, const Player& player, bool generals) {
    std::vector<Subject> subjects;
    for (const CardDefinition* card : OwnedCards(turn, player, generals)) subjects.push_back(AboutCard(*card));
    return subjects;
}

std::vector<Subject> CombosFor(const Turn& turn, const Player& player, size_t size) {
    std::vector<Subject> subjects;
    for (const Json& combo : turn.data.File("quests")["belongTogether"].Items()) {
        // Only combinations of exactly the wanted size count, and the player must own every card
        // in them.
        const auto owns = [&](const Json& unitId) { return player.FindCard(unitId.AsString()).has_value(); };
        if (combo.Size() != size || !std::ranges::all_of(combo.Items(), owns)) continue;
        Subject& subject = subjects.emplace_back();
        subject.only["any"] = combo;
        subject.parameters["unitIdCombo"] = combo;
        // Each card is named by itself, so a single barred card is enough to rule out the whole
        // combination.
        for (const Json& unitId : combo.Items()) subject.names.push_back(unitId.AsString());
    }
    return subjects;
}

std::vector<Subject> AlliancesFor(const Turn& turn, const Player& player) {
    constexpr std::ptrdiff_t kFewestCards = 3;  // or a deck would have to be built around one card
    const std::vector<const CardDefinition*> cards = OwnedCards(turn, player, false);
    std::set<std::string> alliances;
    // Generals are left out of the count. With three cards of one alliance and two of another,
    // only the first becomes a subject; the set keeps it from being added once for each of its
    // cards.
    for (const CardDefinition* card : cards) {
        if (std::ranges::count(cards, card->alliance, &CardDefinition::alliance) >= kFewestCards) {
            alliances.insert(card->alliance);
        }
    }
    std::vector<Subject> subjects;
    for (const std::string& alliance : alliances) {
        const Json named = Json::Object({{"alliance", alliance}});
        subjects.push_back({.only = named, .parameters = named, .names = {alliance}});
    }
    return subjects;
}

// A quest about nothing has one subject without a name.
std::vector<Subject> SubjectsFor(const Turn& turn, const Player& player, const std::string& about) {
    // An unknown word would end up as a quest about nothing, which is why CheckDaily knows the
    // same list. The nameless subject restricts no goal, and having no names it can never be
    // barred.
    if (about == "card") return SubjectsFor(turn, player, false);
    if (about == "general") return SubjectsFor(turn, player, true);
    if (about == "alliance") return AlliancesFor(turn, player);
    if (about == "two cards") return CombosFor(turn, player, 2);
    if (about == "three cards") return CombosFor(turn, player, 3);
    return {Subject()};
}

const Json& GoldOfABattle(const GameData& data, const Player& player) {
    return data.Tier(player.Load().tier)["softCurrencyMatchPlayed"];
}

// How many levels the player could buy within the battles that a quest is meant to take, the cheapest first.
int64_t PossibleUpgrades(const Turn& turn, const Player& player, int difficulty) {
    // What comes meanwhile, as many times what a battle itself pays: comets and all else bring five times as much. An
    // easy quest promises less.
    constexpr int64_t kBattlesPay[] = {2 * 3, 4 * 6, 8 * 6};
    std::vector<int64_t> prices;
    for (const OwnedCard& one : player.Cards()) {
        const Json& table = turn.data.UpgradeTable(*turn.data.FindCard(one.unitId))["cardLevel"];
        // Levels count from 1 and the table from 0, so a card at level 1 finds the price of its
        // next level at entry 0. At the highest level there is no entry, and the card is passed
        // over.
        const Json& next = table.At(static_cast<size_t>(one.level - 1));
        // Only cards whose copies are already there count, each with one level at most. Copies
        // that may still come are not foreseen, so the estimate stays low rather than high.
        if (!next.IsNull() && one.copies >= next["cardsNeeded"].AsInt()) {
            prices.push_back(next["softCurrency"].AsInt());
        }
    }
    std::ranges::sort(prices);
    // With 100 gold, 10 for a battle and the easiest difficulty, this is 100 + 10 * 6 = 160.
    // Prices of 50, 80 and 90 leave 110, then 30, then -60, so two upgrades are possible.
    int64_t gold = player.Balance(kSoftCurrency) + GoldOfABattle(turn.data, player).AsInt() * kBattlesPay[difficulty];
    // Each question also pays the price, so it may be asked only once for each card and in order.
    // Sorted prices make the first one that is too high the end, as all after it cost at least as
    // much.
    const auto affords = [&](int64_t price) { return (gold -= price) >= 0; };
    return std::ranges::find_if_not(prices, affords) - prices.begin();
}

// A quest for trophies must fit below the highest rank points: with 990 of 1000, one for 20 is not
// offered, as it could not be finished by winning. An unknown need would count as met, so
// CheckDaily refuses it.
bool CanBeDone(const Turn& turn, const Player& player, const std::string& needs, int difficulty, int64_t target) {
    if (needs == "upgrades") return PossibleUpgrades(turn, player, difficulty) >= target;
    if (needs == "room for trophies") return player.Load().rankPoints + target <= turn.data.MaxRankPoints();
    return true;
}

Json RewardsOf(const GameData& data, const Player& player, int difficulty, const CardDefinition* card) {
    const Json& described = data.File("quests")["difficulties"].At(static_cast<size_t>(difficulty));
    Json rewards = described["pays"];
    // Multiplies before it divides, as whole numbers lose their fraction: 25 gold at 150 percent
    // gives 37, whereas 150 / 100 first would give only 25.
    const int64_t gold = GoldOfABattle(data, player).AsInt() * described["percentOfABattlesGold"].AsInt() / 100;
    rewards.Add(Json::Object({{"currencyType", kSoftCurrency}, {"amountToGive", gold}}));
    // Copies of the card if the quest is about a single one and the difficulty offers them,
    // otherwise the substitute under "or", if there is one. Never both. Copies are looked up by
    // rarity, except for generals, which have one number for all.
    if (card && described.Has("copies")) {
        const Json& copies = card->IsGeneral() ? described["copiesOfGenerals"]
                                               : described["copies"].At(static_cast<size_t>(card->rarity));
        rewards.Add(Json::Object({{"unitId", card->unitId}, {"amountToGive", copies}}));
    } else if (described.Has("or")) {
        rewards.Add(described["or"]);
    }
    return rewards;
}

// Quests that share a "kind" count as the same when the draw avoids repeats; one without it stands
// for itself.
std::string KindOfQuest(const Json& described) {
    return described[described.Has("kind") ? "kind" : "id"].AsString();
}

// Deed and target appear twice, in the goal and in the record, and both come from the goal so that
// they cannot differ. Subjects begin empty, and only the daily draw fills them. The rewards are
// wrapped once more, as one option that contains them all.
Json NewQuest(const Json& described, const Json& goal, const std::string& id, std::string_view type,
              const Json& rewards) {
    Json record = Json::Object({{"questId", id},
                                {"type", type},
                                {"trackerType", goal["deed"]},
                                {"targetScore", goal["target"]},
                                {"nameLocId", described["text"]},
                                {"locId", described["text"].AsString() + "_DESC"},
                                {"rewardOptions", Json::Array({rewards})}});
    return Json::Object(
        {{"kind", KindOfQuest(described)}, {"subjects", Json::Array()}, {"goal", goal}, {"record", record}});
}

// The goal alone, of what also has texts and rewards.
Json GoalOf(const Json& described) {
    Json goal = Json::Object({{"deed", described["deed"]}, {"target", described["target"]}});
    // Members that are absent stay absent instead of becoming null entries in the stored goal.
    for (const char* member : {"only", "keeps"}) {
        if (described.Has(member)) goal[member] = described[member];
    }
    return goal;
}

}  // namespace

// Tries the descriptions in random order and takes the first that passes every test, so chance
// decides only among quests that are possible now. Returns empty JSON if none is, and the caller
// must expect that. The number makes the id differ between draws of the same quest: "win" with 17
// becomes "win.17".
Json DrawDailyQuest(Turn& turn, const Player& player, int difficulty, const Barred& barred, int64_t number) {
    std::vector<const Json*> described;
    // Pointers are shuffled, not the quests themselves: the data is constant and keeps its order.
    for (const Json& one : turn.data.File("quests")["daily"].Items()) described.push_back(&one);
    std::ranges::shuffle(described, turn.world.random);
    const auto isFree = [&](const std::string& subject) { return !barred.subjects.contains(subject); };
    for (const Json* one : described) {
        // A quest may have fewer targets than there are difficulties. It is then not offered at
        // those that have none.
        const Json& target = (*one)["targets"].At(static_cast<size_t>(difficulty));
        if (target.IsNull() || barred.kinds.contains(KindOfQuest(*one))) continue;
        if (!CanBeDone(turn, player, (*one)["needs"].AsString(), difficulty, target.AsInt())) continue;
        std::vector<Subject> subjects = SubjectsFor(turn, player, (*one)["about"].AsString());
        // A subject goes if even one of its names is barred. If none is left, the whole quest is
        // skipped, so there is something to pick from below.
        std::erase_if(subjects, [&](const Subject& subject) { return !std::ranges::all_of(subject.names, isFree); });
        if (subjects.empty()) continue;
        const Subject& subject = turn.world.AnyOf(subjects);

        // GoalOf would not do here: the target depends on the difficulty, and the restriction on
        // the subject that was picked.
        Json goal = Json::Object({{"deed", (*one)["deed"]}, {"target", target}});
        if (!subject.only.IsNull()) goal["only"] = subject.only;
        const std::string id = (*one)["id"].AsString() + "." + std::to_string(number);
        Json quest = NewQuest(*one, goal, id, "daily", RewardsOf(turn.data, player, difficulty, subject.card));
        for (const std::string& name : subject.names) quest["subjects"].Add(name);
        quest["record"]["difficulty"] =
            turn.data.File("quests")["difficulties"].At(static_cast<size_t>(difficulty))["name"];
        quest["record"]["extraParams"] = subject.parameters;
        return quest;
    }
    return {};
}

// The difficulty picks the quest itself here, not one of its targets. Its id has no number, so it
// is the same for every player.
Json FirstQuest(const GameData& data, int difficulty) {
    const Json& described = data.File("quests")["first"].At(static_cast<size_t>(difficulty));
    return NewQuest(described, GoalOf(described), described["id"].AsString(), "fixed_ftue", described["pays"]);
}

Json JourneyQuest(const GameData& data, const Player& player, const Json& described) {
    Json quest = NewQuest(described, GoalOf(described), described["id"].AsString(), "fixed_journey", described["pays"]);
    Json& record = quest["record"];
    record["infoNameLocId"] = record["infoDeeplinkTitle"] = described["text"];
    record["infoDescriptionLocId"] = record["infoDeeplinkDescription"] = described["text"].AsString() + "_INFO";
    record["infoDeeplinkId"] = described["link"];
    // AsString turns a member that is left out into an empty text, so that the record holds a text
    // in any case.
    record["infoDeeplinkLocation"] = described["linkTo"].AsString();
    record["infoDeeplinkIconId"] = described["icon"].AsString();
    if (described["about"].AsString() != "another general") return quest;
    const std::string own = player.EquippedDeck()["general"]["unitId"].AsString();
    // Each general other than the one in the equipped deck overwrites the one before, so the last
    // in the player's cards is the one to play. Goal and text parameters are set together and name
    // the same card. Without a second general the quest stays as it is described.
    for (const OwnedCard& card : player.Cards()) {
        if (!data.FindCard(card.unitId)->IsGeneral() || card.unitId == own) continue;
        quest["goal"]["only"]["any"] = Json::Array({card.unitId});
        quest["record"]["extraParams"]["unitId"] = card.unitId;
    }
    return quest;
}

// The level is a lower bound: a quest for level 5 can begin at 5. The other condition asks for at
// least one card of the rarity that the constant names, generals included.
bool CanBegin(const GameData& data, const Player& player, const Json& journeyQuest) {
    constexpr int kLegendary = 3;
    if (journeyQuest["level"].AsInt() > player.Load().level) return false;
    if (journeyQuest["needs"].AsString() != "a legendary card") return true;
    return std::ranges::any_of(player.Cards(),
                               [&](const OwnedCard& card) { return data.FindCard(card.unitId)->rarity == kLegendary; });
}

// The target is the number of quests in the journey, so it follows the data when quests are added
// there. It pays nothing by itself, hence the empty rewards.
Json OverallQuest(const GameData& data) {
    const Json& file = data.File("quests");
    const Json goal = Json::Object({{"deed", ""}, {"target", file["journey"].Size()}});
    return NewQuest(file["overall"], goal, "overall", "fixed_overall", Json::Array());
}

// --- The data's check

namespace {

void CheckTexts(const DataCheck& quest) {
    quest["id"].Text();
    quest["text"].Text();  // clients have it: they check that
}

// Each currency once: the panel adds up nothing. No chest: nobody would open it.
void CheckPayment(const DataCheck& rewards, const GameData& data) {
    std::set<std::string> seen;
    for (const DataCheck& reward : rewards.Items(1, 3)) {
        CheckReward(reward, data);
        // Without a card or a currency this is empty, and the reward is refused. The same text
        // serves to find doubles, so a card and a currency can stand beside each other, but not
        // two amounts of one currency.
        const std::string what = reward.Value()[reward.Value().Has("unitId") ? "unitId" : "currencyType"].AsString();
        reward.Require(!what.empty(), "expected a currency or a card");
        reward.Require(seen.insert(what).second, "is paid twice");
    }
}

void CheckReports(const DataCheck& reports, const GameData& data) {
    const auto isCategory = [&](const DataCheck& name) {
        return std::ranges::any_of(data.File("definitions").Items(),
                                   [&](const Json& unit) { return unit["category"] == name.Value(); });
    };
    for (const auto& [tracker, limits] : reports.Members()) {
        // Every report needs one of the two limits. If both are given, only "mostInWin" is
        // checked.
        limits[limits.Value().Has("mostInWin") ? "mostInWin" : "mostInBattle"].Int(1, 1000);
        for (const DataCheck& category : limits["units"].Items(1)) {
            category.Require(isCategory(category), "no unit is of this category");
        }
    }
}

// The two lists must keep step with the words that SubjectsFor and CanBeDone compare with. Both
// let an unknown word pass silently, so a spelling mistake can be noticed only here.
void CheckDaily(const DataCheck& quest, const GameData& data) {
    constexpr std::string_view kAbout[] = {"", "card", "general", "alliance", "two cards", "three cards"};
    constexpr std::string_view kNeeds[] = {"", "upgrades", "room for trophies"};
    CheckTexts(quest);
    CheckDeed(quest["deed"], data);
    for (const DataCheck& target : quest["targets"].Items(1, kDifficulties)) target.Int(1);
    quest.Require(std::ranges::count(kAbout, quest.Value()["about"].AsString()) > 0, "quests are not about this");
    quest.Require(std::ranges::count(kNeeds, quest.Value()["needs"].AsString()) > 0, "nobody knows what it needs");
}

void CheckFixed(const DataCheck& quest, const GameData& data) {
    CheckTexts(quest);
    CheckGoal(quest, data);
    // To count each thing once, one must remember what was counted. Achievements do so in their
    // entries; ScoreAfter by itself would simply add up the repeats.
    quest.Require(quest.Value()["keeps"].AsString() != "each", "only achievements keep \"each\"");
    CheckPayment(quest["pays"], data);
}

}  // namespace

void CheckQuests(const DataCheck& file, const GameData& data) {
    CheckReports(file["reports"], data);
    file["advertRerollsADay"].Int(0, 100);
    for (const DataCheck& comet : file["comets"].Items(1)) comet.Text();
    for (const DataCheck& combo : file["belongTogether"].Items()) {
        // Two or three, as these are the sizes that CombosFor is asked for; a longer combination
        // would never be drawn.
        for (const DataCheck& unitId : combo.Items(2, 3)) data.CheckCard(unitId, false);
    }
    for (const DataCheck& difficulty : file["difficulties"].Items(kDifficulties, kDifficulties)) {
        difficulty["name"].Text();
        CheckPayment(difficulty["pays"], data);
        difficulty["percentOfABattlesGold"].Int(10, 1000);
        if (difficulty.Value().Has("or")) CheckReward(difficulty["or"], data);
        // Copies may be left out, but whoever offers them needs four numbers, one for each rarity
        // that RewardsOf uses as an index, and one for generals.
        if (!difficulty.Value().Has("copies")) continue;
        for (const DataCheck& copies : difficulty["copies"].Items(4, 4)) copies.Int(1);
        difficulty["copiesOfGenerals"].Int(1);
    }
    // Three stand beside each other, and the next is of another kind.
    const std::vector<DataCheck> daily = file["daily"].Items(kDifficulties + 1);
    for (const DataCheck& quest : daily) CheckDaily(quest, data);
    for (const DataCheck& quest : file["first"].Items(kDifficulties, kDifficulties)) CheckFixed(quest, data);

    std::set<std::string> seen;
    int64_t level = 1;
    for (const DataCheck& quest : file["journey"].Items(1)) {
        CheckFixed(quest, data);
        quest.Require(seen.insert(quest["id"].Value().AsString()).second, "is described twice");
        quest["link"].Text();
        // The level just read becomes the least that the next quest may ask for, so levels never
        // fall along the journey: 1, 3, 3, 5 is accepted, 3 followed by 2 is not. The upper bound
        // keeps out a level that the data does not have.
        level = quest["level"].Int(level, std::ssize(data.Property("PlayerLevels")["levels"].Items()));
    }
    file["overall"]["text"].Text();
}

}  // namespace server
