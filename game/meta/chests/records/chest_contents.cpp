/*
 * Reads from JSON what chests can contain and what they gave, and sorts the possible cards into
 * sure drops, drops with a chance and groups of which one comes. Sorting takes the named sets, or
 * builds them from the older fields, then settles each drop's type, fills in its card count and
 * tallies it. The result is made once, by LazyInit or the first reader, and kept, so the fields
 * must be read before that.
 */
#include "game/meta/chests/records/chest_contents.h"

#include <algorithm>
#include <cmath>

#include "engine/base/approximately.h"
#include "game/player/catalogue/unit_catalogue.h"

namespace {

// Below the largest int, so an amount that passes the check can be cast to int.
constexpr double c_mostOfAnything = 1e9;

// Nothing said is 0.
bool IsSensibleAmount(const services::Json& json) {
    return json.IsNull() || (json.IsNumber() && json.AsDouble() >= 0 && json.AsDouble() <= c_mostOfAnything);
}

// What is no sensible amount or chance is none.
double AmountIn(const services::Json& json) {
    return IsSensibleAmount(json) ? json.AsDouble() : 0;
}

float ChanceIn(const services::Json& json) {
    // A chance of 1.5 counts as 1, a negative one as 0.
    return static_cast<float>(std::min(AmountIn(json), 1.0));
}

// Starts from `more`, the count of the general stack, and adds with saturation so that large
// amounts don't overflow.
int TotalOf(const std::vector<DroppableUnitStack>& stacks, int (DroppableUnitStack::*drop)() const, int more) {
    for (const DroppableUnitStack& stack : stacks) more = QM::SaturatedSum(more, (stack.*drop)());
    return more;
}

}  // namespace

int PercentOf(float chance) {
    // 0.126 gives 13. 0.004 would round to 0 and is raised to 1.
    return static_cast<int>(std::clamp(std::nearbyint(chance * 100), 1.0f, 100.0f));
}

void CurrencyDropData::Fields(RecordFields& field) {
    guaranteed = static_cast<int>(AmountIn(field.Whole()["guaranteed"]));
    randomRange = static_cast<int>(AmountIn(field.Whole()["randomRange"]));
}

// --- One kind of card

void DroppableUnitStack::Fields(RecordFields& field) {
    field("rarity", rarity)("unitId", unitId)("concealSpecificUnitInUI", concealSpecificUnitInUI);
    guaranteed = static_cast<float>(AmountIn(field.Whole()["guaranteed"]));
    // A senseless amount takes the chance away too. Its 0 alone would look like an amount left
    // out, which Complete fills in later.
    const bool canDrop = IsSensibleAmount(field.Whole()["guaranteed"]);
    probability = canDrop ? ChanceIn(field.Whole()["probability"]) : 0;
}

int DroppableUnitStack::MinDrop() const {
    return static_cast<int>(std::floor(guaranteed));
}

int DroppableUnitStack::MaxDrop() const {
    return static_cast<int>(std::ceil(guaranteed));
}

// Changes the drop itself when it conceals a unit, and keeps the type, so later changes to rarity
// or unitId no longer affect it. The const overload works on a copy.
UnitStackType DroppableUnitStack::StackType() {
    if (m_unitStackType) return *m_unitStackType;
    const UnitDefinition* const concealed =
        concealSpecificUnitInUI && !unitId.empty() ? UnitCatalogue::Current().Find(unitId) : nullptr;
    // A unit the catalogue doesn't know stays a named one, as there is no rarity to put in its
    // place.
    if (concealed) {
        rarity = concealed->Rarity();
        unitId.clear();
    }
    if (!unitId.empty()) {
        m_unitStackType = UnitStackType::specificUnit;
    } else if (rarity.IsString() && rarity.AsString() == engine::EnumName(UnitStackType::general)) {
        m_unitStackType = UnitStackType::general;
    } else {
        // Anything that is neither "general" nor a whole number counts as common. A number without
        // an enum name is let through here, and Sort removes that drop.
        m_unitStackType = rarity.IsInt() ? static_cast<UnitStackType>(rarity.AsInt()) : UnitStackType::common;
    }
    return *m_unitStackType;
}

// --- Contents

void GachaPotentialRewards::SpecificUnitChance::Fields(RecordFields& field) {
    field("unitId", unitId);
    chance = ChanceIn(field.Whole()["chance"]);
    amount = static_cast<int>(AmountIn(field.Whole()["amount"]));
}

void GachaPotentialRewards::Fields(RecordFields& field) {
    field("gachaTier", GachaTier)("rarities", rarities)("general", general)("currencies", currencies);
    field("specificUnitChance", specificUnitChance)("raritiesDropProbability", raritiesDropProbability);
    field("cardDropSets", cardDropSets);
}

void GachaPotentialRewards::LazyInit(const std::string& contextId) {
    // Being sorted also closes the context id: if a reader comes before the first call, the id
    // stays "unset".
    if (m_sorted) return;
    m_contextId = contextId;
    Sorted();
}

CurrencyDropData GachaPotentialRewards::GetCurrencyDropData(CurrencyType type) const {
    const CurrencyDropData* const found = currencies.Find(type);
    return found ? *found : CurrencyDropData::Zero();
}

// Each stack is rounded by itself: rarities of 2.5 and 1 with a general 0.5 give at least 2 + 1 +
// 0 = 3 cards, and at most 3 + 1 + 1 = 5.
int GachaPotentialRewards::MinTotalCardCount() const {
    return TotalOf(rarities, &DroppableUnitStack::MinDrop, general.MinDrop());
}

int GachaPotentialRewards::MaxTotalCardCount() const {
    return TotalOf(rarities, &DroppableUnitStack::MaxDrop, general.MaxDrop());
}

const GachaPotentialRewards::SortedDrops& GachaPotentialRewards::Sorted() const {
    if (!m_sorted) m_sorted = Sort();
    return *m_sorted;
}

GachaPotentialRewards::SortedDrops GachaPotentialRewards::Sort() const {
    SortedDrops sorted;
    // The older form counts only with a unit, a chance and at least one card. It skips the tallies
    // below.
    if (specificUnitChance && !specificUnitChance->unitId.empty() && specificUnitChance->chance > 0 &&
        specificUnitChance->amount >= 1) {
        DroppableUnitStack& named = sorted.specificUnitChance.emplace(static_cast<float>(specificUnitChance->amount));
        named.probability = specificUnitChance->chance;
        named.unitId = specificUnitChance->unitId;
    }
    const auto count = [&](const DroppableUnitStack& drop) {
        const UnitStackType type = drop.StackType();
        ++sorted.numberByStackType[type];
        // A unit that was concealed has the type of its rarity by now, so its id doesn't get into
        // the named units.
        if (type != UnitStackType::specificUnit) return;
        sorted.namedUnits.push_back(drop.unitId);
        sorted.totalChanceOfNamedUnits += drop.probability;
    };
    for (const auto& [name, set] : cardDropSets.IsEmpty() ? SetsOfOlderForm() : cardDropSets) {
        float total = 0;
        for (const DroppableUnitStack& drop : set) total += drop.probability;
        // Exactly one drop of a group comes, so its chances must add up to 1: 0.7 and 0.3 pass,
        // while 0.7 and 0.2 lose the whole group. A single drop may have any chance.
        if (set.empty() || (set.size() > 1 && !engine::Approximately(total, 1))) continue;

        std::vector<DroppableUnitStack> drops = set;
        // Works on the copies, and by asking for the type also settles concealment in them before
        // they are counted.
        std::erase_if(drops, [](DroppableUnitStack& drop) { return engine::EnumName(drop.StackType()).empty(); });
        for (DroppableUnitStack& drop : drops) {
            Complete(drop);
            count(drop);
        }
        if (drops.empty()) continue;
        // Goes by the size before the removal: a pair that lost one drop is still a group, not a
        // sure drop.
        if (set.size() > 1) {
            sorted.xorSets.push_back(std::move(drops));
        } else if (total > 0) {
            (total >= 1 ? sorted.definitely : sorted.maybe).push_back(std::move(drops.front()));
        }
    }
    return sorted;
}

GachaPotentialRewards::Sets GachaPotentialRewards::SetsOfOlderForm() const {
    Sets sets;
    // These chances form one set, so several of them become a group. Without them, each rarity
    // that has cards becomes a sure drop of its own.
    if (!raritiesDropProbability.empty()) {
        sets["legacy"] = raritiesDropProbability;
        return sets;
    }
    for (std::size_t rarity = 0; rarity < rarities.size(); ++rarity) {
        if (rarities[rarity].guaranteed > 0) {
            // The position in the list is the rarity: counts of 0 and 2 give one set, "1", for
            // rarity 1. The drop's own count stays 0, so that Complete takes the 2 from the list.
            sets[std::to_string(rarity)] = {DroppableUnitStack(static_cast<std::int64_t>(rarity), 1)};
        }
    }
    if (general.guaranteed > 0) {
        sets["G"] = {DroppableUnitStack(engine::EnumName(UnitStackType::general), 1)};
    }
    return sets;
}

// A drop that doesn't say how many cards it holds has those of its rarity; one for which nobody says so is one card.
void GachaPotentialRewards::Complete(DroppableUnitStack& drop) const {
    const UnitStackType type = drop.StackType();
    // 0 stands for a count that wasn't given.
    if (drop.guaranteed != 0) return;
    const auto rarity = static_cast<std::size_t>(type);
    const bool isKnown = type != UnitStackType::specificUnit && rarity < rarities.size();
    drop.guaranteed = type == UnitStackType::general ? general.guaranteed : isKnown ? rarities[rarity].guaranteed : 1;
}

// --- What came out

void GachaAwarded::Fields(RecordFields& field) {
    OrderedMap<std::string, services::Json> amounts;
    std::vector<services::Json> cards;
    field("units", cards)("warnings", warnings)("currencies", amounts);
    for (const services::Json& card : cards) {
        // A card without a count is one copy, while a senseless count such as -3 becomes 0 and the
        // card is left out.
        const int count = card.Has("count") ? static_cast<int>(AmountIn(card["count"])) : 1;
        if (count > 0 && !card["unitId"].AsString().empty()) units.emplace_back(card["unitId"].AsString(), count);
    }
    for (const auto& [name, amount] : amounts) {
        const auto currency = engine::EnumFromName<CurrencyType>(name);
        // Compared before the cast: 0.5 would be cut to 0 and still count as a reward. Names that
        // are no known currency are passed over.
        if (currency && AmountIn(amount) >= 1) currencies[*currency] = static_cast<int>(AmountIn(amount));
    }
}
