/*
 * Tells what a chest of a given kind and tier holds, draws from it and checks the data that
 * describes it. The preview and the draw read the same description, picked by tier, so they can't
 * disagree. Nothing is granted or stored here: the caller passes the random generator and hands
 * out what was drawn. The data's check uses the same search for cards as the draw, so that a drop
 * set which passes has a card to give at its tier.
 */
#include "server/rules/chests/contents.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>
#include <utility>
#include <vector>

#include "engine/base/approximately.h"

namespace server {
namespace {

using Cards = std::vector<const CardDefinition*>;

// Those that may be drawn for a stack of a drop set: the named card, or all of a rarity, as far as the tier has them.
Cards CardsFor(const GameData& data, const Json& stack, int tier) {
    const std::string& unitId = stack["unitId"].AsString();
    const Json& rarity = stack["rarity"];
    const auto fits = [&](const CardDefinition& card) {
        if (!unitId.empty()) return card.unitId == unitId;
        // A general card answers only to the word "general", whatever its own rarity; the others
        // compare numbers, and -1 stands for a stack that gives none.
        return card.IsGeneral() ? rarity.AsString() == "general" : rarity.AsInt(-1) == card.rarity;
    };
    Cards cards;
    for (const CardDefinition& card : data.Cards()) {
        // The tier counts for a named card too: while it is still locked, the list stays empty and
        // the stack gives nothing.
        if (card.drops && card.unlockedAtTier <= tier && fits(card)) cards.push_back(&card);
    }
    return cards;
}

// A set of one stack holds it with its chance; of several, always exactly one.
const Json* DrawStack(const Json& set, std::mt19937_64& random) {
    std::vector<double> chances;
    for (const Json& stack : set.Items()) chances.push_back(stack["probability"].AsDouble());
    // The rest becomes a second outcome without a stack: a chance of 0.25 makes the weights 0.25
    // and 0.75, and drawing index 1 means nothing.
    if (chances.size() == 1) chances.push_back(1 - chances.front());
    // With no weights at all the distribution yields 0, which is not below the size of an empty
    // set, so a chest without a featured card gets no stack here.
    const size_t drawn = std::discrete_distribution<size_t>(chances.begin(), chances.end())(random);
    return drawn < set.Size() ? &set.At(drawn) : nullptr;
}

// 2.5 are 2 or 3.
int DrawAmount(double guaranteed, std::mt19937_64& random) {
    // The fraction is the chance of one more, so the average is the amount described: 2.5 gives 2
    // or 3 equally often, and 3 gives exactly 3.
    const double whole = std::floor(guaranteed);
    return static_cast<int>(whole) + std::bernoulli_distribution(guaranteed - whole)(random);
}

// A chest gives different cards for as long as there are any.
const CardDefinition* DrawCard(Cards cards, const Cards& drawn, std::mt19937_64& random) {
    const auto isDrawn = [&](const CardDefinition* card) { return std::ranges::count(drawn, card) > 0; };
    // Once every candidate has been drawn, the list stays whole and one of them comes again. The
    // list is the function's own copy, so thinning it changes nothing for the caller.
    if (!std::ranges::all_of(cards, isDrawn)) std::erase_if(cards, isDrawn);
    // Must come before the draw below, where the size less 1 would wrap around for an empty list.
    if (cards.empty()) return nullptr;
    return cards[std::uniform_int_distribution<size_t>(0, cards.size() - 1)(random)];
}

// The two lists run in parallel: copies[i] belongs to drawn[i]. A stack that misses its chance or
// finds no card leaves both as they are.
Json DrawUnits(const GameData& data, const Json& contents, int tier, std::mt19937_64& random) {
    Cards drawn;
    std::vector<int> copies;
    const auto drawFrom = [&](const Json& set) {
        const Json* const stack = DrawStack(set, random);
        const CardDefinition* const card = stack ? DrawCard(CardsFor(data, *stack, tier), drawn, random) : nullptr;
        if (!card) return;
        const auto place = static_cast<size_t>(std::ranges::find(drawn, card) - drawn.begin());
        // A card drawn again adds to its earlier copies instead of making a second unit: 3 copies
        // and then 2 more are one unit of 5.
        if (place == drawn.size()) {
            drawn.push_back(card);
            copies.push_back(0);
        }
        copies[place] += DrawAmount((*stack)["guaranteed"].AsDouble(), random);
    };
    drawFrom(FeaturedSet(contents));  // first, so that the others differ from it; players find it last
    const size_t featured = drawn.size();
    for (const auto& [name, set] : contents["cardDropSets"].Members()) drawFrom(set);

    Json units = Json::Array();
    for (size_t i = 0; i < drawn.size(); ++i) {
        // Turns the order round by the featured card, if one was drawn: A, B, C with A featured
        // come out as B, C, A. Without one nothing moves.
        const size_t place = (i + featured) % drawn.size();
        units.Add(Json::Object({{"unitId", drawn[place]->unitId}, {"count", copies[place]}}));
    }
    return units;
}

// --- The data's check

constexpr double kLeastChance = 0.001;
// Bounds a single stack, which also keeps the amount well within the int that DrawAmount makes of
// it.
constexpr int kMostCards = 10'000;

void CheckDropSet(const DataCheck& set, const GameData& data, int tier) {
    float chances = 0;  // added up as clients do, who leave out a group that doesn't come to 1
    const std::vector<DataCheck> stacks = set.Items(1);
    for (const DataCheck& stack : stacks) {
        // No chance may be 0, so the weights of a set have a sum above 0, as the distribution
        // needs.
        chances += static_cast<float>(stack["probability"].Number(kLeastChance, 1));
        stack["guaranteed"].Number(1, kMostCards);
        stack.Require(!CardsFor(data, stack.Value(), tier).empty(), "the tier has unlocked no such card");
    }
    // A single stack may stay below 1, since the rest means that nothing is drawn.
    set.Require(stacks.size() == 1 || engine::Approximately(chances, 1), "the chances don't add up to 1");
}

void CheckFeaturedCard(const DataCheck& featured, const GameData& data, int tier) {
    featured["chance"].Number(kLeastChance, 1);
    featured["amount"].Int(1, kMostCards);
    // CardsFor can read the featured card like a stack because both name their card in "unitId".
    featured["unitId"].Require(!CardsFor(data, featured.Value(), tier).empty(), "the tier has unlocked no such card");
}

void CheckContents(const DataCheck& contents, const GameData& data, int tier) {
    constexpr std::array kDrawn{"currencies", "cardDropSets", "specificUnitChance"};
    // A misspelt member would otherwise reach clients in the preview while the draw passes over it
    // in silence.
    for (const auto& [member, value] : contents.Members()) {
        value.Require(std::ranges::count(kDrawn, member) > 0, "nothing is drawn from this");
    }
    if (contents.Value().Has("specificUnitChance")) CheckFeaturedCard(contents["specificUnitChance"], data, tier);
    for (const auto& [currency, drop] : contents["currencies"].Members()) {
        drop.Require(IsCurrency(currency), "no such currency");
        drop["guaranteed"].Int(1);  // clients preview none that isn't sure
        if (drop.Value().Has("randomRange")) drop["randomRange"].Int();
    }
    for (const auto& [name, set] : contents["cardDropSets"].Members()) CheckDropSet(set, data, tier);
}

void CheckAdverts(const DataCheck& kind, const GameData& data) {
    if (kind.Value().Has("advertPlacementType")) {
        const DataCheck placement = kind["advertPlacementType"];
        placement.Require(data.Property("AdvertSettings")["placementSettings"].Has(placement.Text()),
                          "the AdvertSettings have no such placement");
    }
    if (!kind.Value().Has("maximumAdverts")) return;
    const int64_t most = kind["maximumAdverts"].Int(1, 100);
    // A fraction, not a percentage: with 4 adverts each may take at most 0.25, so that all
    // together come to no more than 1.
    kind["advertReductionPercent"].Number(0, 1.0 / static_cast<double>(most));
}

// Tiers count from 1 and leagues follow them. If the first league is tier 11, tier 3 reads entry 2
// of "dropByTier" and tier 12 reads entry 1 of "dropByLeague"; past the end of a list its last
// entry holds. The kind must exist, which callers find out first.
const Json& DescribedContents(const GameData& data, const Chest& chest) {
    const Json& kind = KindOfChest(data, chest.kind);
    const int league = chest.tier - data.FirstLeagueTier();
    return league < 0 ? AtOrLast(kind["dropByTier"], chest.tier - 1) : AtOrLast(kind["dropByLeague"], league);
}

}  // namespace

const Json& KindOfChest(const GameData& data, std::string_view kind) {
    // Gives the reference something lasting to point to when no kind matches; callers test it with
    // IsNull.
    static const Json unknown;
    const std::vector<Json>& kinds = data.File("chests")["kinds"].Items();
    const auto found =
        std::ranges::find_if(kinds, [&](const Json& one) { return one["gachaBoxType"].AsString() == kind; });
    return found == kinds.end() ? unknown : *found;
}

Json KindsForClients(const GameData& data) {
    const size_t tierCount = data.FirstLeagueTier() - 1;
    const size_t leagueCount = data.TierCount() - tierCount;
    Json kinds = Json::Array();
    for (const Json& described : data.File("chests")["kinds"].Items()) {
        Json& kind = kinds.Add(described);
        // Repeats the last entry until there is one for each tier or league, as the server's own
        // lookup does: 3 entries for 10 tiers get 7 more like the third. The check's demand for at
        // least one entry keeps the index of the last one valid.
        for (const auto& [list, count] : {std::pair("dropByTier", tierCount), std::pair("dropByLeague", leagueCount)}) {
            while (kind[list].Size() < count) kind[list].Add(described[list].At(described[list].Size() - 1));
        }
    }
    return kinds;
}

// Puts the featured card into the form of a drop set with one stack, so that the same draw serves
// both; its chance may therefore miss. Without such a card the set is empty.
Json FeaturedSet(const Json& contents) {
    const Json& card = contents["specificUnitChance"];
    if (card.IsNull()) return Json::Array();
    return Json::Array(
        {Json::Object({{"unitId", card["unitId"]}, {"guaranteed", card["amount"]}, {"probability", card["chance"]}})});
}

// Works on a copy, so that adding the tier leaves the shared data as it was.
Json ContentsOf(const GameData& data, const Chest& chest) {
    Json contents = DescribedContents(data, chest);
    contents["gachaTier"] = chest.tier;
    return contents;
}

Json DrawFrom(const GameData& data, const Chest& chest, std::mt19937_64& random) {
    const Json& contents = DescribedContents(data, chest);
    Json currencies = Json::Object();
    for (const auto& [currency, drop] : contents["currencies"].Members()) {
        // Both ends count: 100 guaranteed with a range of 50 gives 100 to 150. Without a range it
        // is exactly the guaranteed amount.
        const int64_t more = std::uniform_int_distribution<int64_t>(0, drop["randomRange"].AsInt())(random);
        currencies[currency] = drop["guaranteed"].AsInt() + more;
    }
    return Json::Object({{"units", DrawUnits(data, contents, chest.tier, random)}, {"currencies", currencies}});
}

void CheckChestKinds(const DataCheck& kinds, const GameData& data) {
    constexpr int64_t kDay = 24 * 60 * 60;  // a slot's label has no room for days
    const size_t tierCount = data.FirstLeagueTier() - 1;
    const size_t leagueCount = data.TierCount() - tierCount;
    std::set<std::string> seen;
    for (const DataCheck& kind : kinds.Items(1)) {
        // KindOfChest stops at the first match, so a second description of the same kind would
        // never be used.
        kind["gachaBoxType"].Require(seen.insert(kind["gachaBoxType"].Text()).second, "is described twice");
        kind["unlockDuration"].Int(0, kDay - 1);
        CheckAdverts(kind, data);
        // Each entry is checked at the lowest tier it serves. That is enough for a last entry that
        // serves higher tiers too, since a higher tier only adds cards.
        int tier = 1;
        for (const DataCheck& contents : kind["dropByTier"].Items(1, tierCount)) {
            CheckContents(contents, data, tier++);
        }
        // Set anew instead of counted on, because "dropByTier" may be shorter than the number of
        // tiers: after 3 entries the count would stand at 4.
        tier = data.FirstLeagueTier();
        for (const DataCheck& contents : kind["dropByLeague"].Items(1, leagueCount)) {
            CheckContents(contents, data, tier++);
        }
    }
}

}  // namespace server
