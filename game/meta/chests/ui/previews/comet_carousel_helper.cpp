/*
 * Works out what a store item's chest shows of itself: an ordered list of unit ids, and texts
 * about its best drop. The overloads that take a store id look the item up and pass it on to those
 * that take the item. The list filters the unit catalogue by stack type and tier, then sorts and
 * cuts it. The texts weigh the best chance of each stack type and name the winner. Nothing is kept
 * between calls.
 */
#include "game/meta/chests/ui/previews/comet_carousel_helper.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/label_format.h"

namespace {

constexpr float c_generalRarityValue = 2.5f;  // between epic and legendary
// Lifts a preferred type over its neighbours: a preferred epic weighs 2 * 2.5 = 5, more than a
// plain legendary at 4 but less than a specific unit at 6.
constexpr float c_preferredStackTypeMultiplier = 2.5f;

// What the texts can name, least first.
struct BestDrop {
    UnitStackType type;
    float multiplier;  // of its chance
    const char* name;
    const char* byChance;
    const char* guaranteed;
};
// The first entry is also the fallback when no type scores above zero. Common has a weight of 0,
// so it can win only in that way.
constexpr std::array<BestDrop, 6> c_drops{
    {{UnitStackType::common, 0, "STR_RARITY_0", "STR_COMET_POPUP_DESCRIPTION_CHANCE_COMMON",
      "STR_COMET_POPUP_DESCRIPTION_COMMON"},
     {UnitStackType::rare, 1, "STR_RARITY_1", "STR_COMET_POPUP_DESCRIPTION_CHANCE_RARE",
      "STR_COMET_POPUP_DESCRIPTION_RARE"},
     {UnitStackType::epic, 2, "STR_RARITY_2", "STR_COMET_POPUP_DESCRIPTION_CHANCE_EPIC",
      "STR_COMET_POPUP_DESCRIPTION_EPIC"},
     {UnitStackType::general, 3, "STR_UNIT_TYPE_GENERAL", "STR_COMET_POPUP_DESCRIPTION_CHANCE_GENERAL",
      "STR_COMET_POPUP_DESCRIPTION_GENERAL"},
     {UnitStackType::legendary, 4, "STR_RARITY_3", "STR_COMET_POPUP_DESCRIPTION_CHANCE_LEGENDARY",
      "STR_COMET_POPUP_DESCRIPTION_LEGENDARY"},
     {UnitStackType::specificUnit, 6, "STR_CAROUSEL_FEATURED_UNIT", "STR_COMET_POPUP_DESCRIPTION_CHANCE_NAMED_UNITS",
      "STR_COMET_POPUP_DESCRIPTION_NAMED_UNITS"}}};

// What the chest that it opens holds at the player's tier.
const GachaPotentialRewards& ContentsOf(const StoreItem& item) {
    // Static, because a reference to it is returned for an item without rewards.
    static const GachaPotentialRewards none;
    return item.RewardItems().empty() ? none : item.RewardItems().front().GetGachaGuaranteedContents();
}

bool Holds(const auto& list, const auto& value) {
    return std::ranges::find(list, value) != std::end(list);
}

// --- The cards

std::vector<UnitStackType> TypesToInclude(const StoreItem& item) {
    // A list set on the item wins. Without one, the types come from the drop counts of the chest's
    // contents.
    std::vector<UnitStackType> types = item.GetStackTypesToIncludeInCometCarousel();
    if (!types.empty()) return types;
    for (const auto& [type, count] : ContentsOf(item).UnitDropsNumber_ByStackType()) types.push_back(type);
    return types;
}

std::vector<std::string> MysteryModeStrings(const StoreItem& item, const std::vector<UnitStackType>& types) {
    std::vector<std::string> names;
    for (const UnitStackType type : types) {
        const int* const count = ContentsOf(item).UnitDropsNumber_ByStackType().Find(type);
        // A type that is missing from the counts, or has a count below one, gets no place.
        if (count && *count >= 1) names.emplace_back(engine::EnumName(type));
    }
    return names;
}

bool IsInCarousel(const UnitDefinition& unit, const StoreItem& item, const std::vector<UnitStackType>& types) {
    // Named units are let in before the checks on tier and collectable state, so a featured unit
    // shows even if the player's tier hasn't unlocked it.
    if (Holds(types, UnitStackType::specificUnit) && Holds(ContentsOf(item).NamedUnits(), unit.UnitId())) return true;
    if (unit.UnlockedAtTier() > PlayerManager::Player().ActualTier() ||
        unit.ColState() != UnitDefinition::CollectableState::GachaDrop)
        return false;
    // The cast relies on UnitStackType giving common to legendary the same numbers as the
    // rarities. Generals go by their own type, whatever their rarity.
    return Holds(types, unit.IsGeneral() ? UnitStackType::general : static_cast<UnitStackType>(unit.Rarity()));
}

float SortKey(const UnitDefinition& unit, CometCarouselSortMode mode) {
    const float rarity = unit.IsGeneral() ? c_generalRarityValue : static_cast<float>(unit.Rarity());
    const auto tier = static_cast<float>(unit.UnlockedAtTier());
    // The factor of 100 makes the first criterion decide as long as the second stays below 100. An
    // epic of tier 3 gets 302 by tier and a legendary of tier 2 gets 203, so the epic leads; by
    // rarity they get 203 and 302, and the legendary leads.
    return mode == CometCarouselSortMode::TierThenRarity ? rarity + tier * 100 : rarity * 100 + tier;
}

// --- The texts

std::array<float, c_drops.size()> RarityMultipliers(const StoreItem& item) {
    const StoreItem::StackTypePreferences preferences = item.GetCometCarouselStackTypeDisplayPreferences();
    std::array<float, c_drops.size()> multipliers;
    std::ranges::transform(c_drops, multipliers.begin(), [&](const BestDrop& drop) {
        // Ignoring is tested first, so a type that is in both lists scores nothing.
        if (Holds(preferences.toIgnore, drop.type)) return 0.0f;
        return drop.multiplier * (Holds(preferences.toPrefer, drop.type) ? c_preferredStackTypeMultiplier : 1);
    });
    return multipliers;
}

// Takes the highest single chance and doesn't add chances up: drops of 0.3 and 0.2 of the same
// type give 0.3. A type that isn't in the contents gives 0.
float BestChanceOf(UnitStackType type, const GachaPotentialRewards& contents) {
    float best = 0;
    const auto consider = [&](const std::vector<DroppableUnitStack>& drops) {
        for (const DroppableUnitStack& drop : drops) {
            if (drop.StackType() == type) best = std::max(best, drop.Chance());
        }
    };
    consider(contents.UnitDrops_Definitely());
    consider(contents.UnitDrops_Maybe());
    for (const auto& set : contents.UnitDrops_XorSets()) consider(set);
    return best;
}

const BestDrop& StackTypeWithBestDropChance(const StoreItem& item, bool& isGuaranteed) {
    const auto multipliers = RarityMultipliers(item);
    std::size_t winner = 0;
    float bestScore = 0;
    for (std::size_t i = 0; i < c_drops.size(); ++i) {
        const float score = BestChanceOf(c_drops[i].type, ContentsOf(item)) * multipliers[i];
        // A tie keeps the earlier, lesser type. An epic at 0.5 scores 1.0 and beats a legendary at
        // 0.2, which scores 0.8.
        if (score <= bestScore) continue;
        bestScore = score;
        winner = i;
    }
    // Tests the plain chance and not the score, since weights can push a score over 1: a legendary
    // at 0.5 scores 2 but isn't guaranteed.
    isGuaranteed = BestChanceOf(c_drops[winner].type, ContentsOf(item)) >= 1;
    return c_drops[winner];
}

engine::Color ColorOf(UnitStackType type, const RarityColors& rarityColors) {
    // Specific units and generals have no rarity number to look up, so they are handled before the
    // cast below.
    if (type == UnitStackType::specificUnit) return {1, 1, 1, 1};
    if (type == UnitStackType::general) return rarityColors.GetGeneralColor();
    return rarityColors.GetColorForRarity(static_cast<int>(type));
}

}  // namespace

std::vector<std::string> CometCarouselHelper::GetOrderedUnitIds(const std::string& storeId) {
    const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(storeId);
    return item ? GetOrderedUnitIds(*item) : std::vector<std::string>();
}

std::string CometCarouselHelper::GetCarouselDescription(const std::string& storeId, const RarityColors& rarityColors) {
    const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(storeId);
    return item ? GetCarouselDescription(*item, rarityColors) : std::string();
}

std::string CometCarouselHelper::GetCometDropDescription(const std::string& storeId,
                                                         const RarityColors& /*rarityColors*/) {
    const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(storeId);
    return item ? GetCometDropDescription(*item) : std::string();
}

std::vector<std::string> CometCarouselHelper::GetOrderedUnitIds(const StoreItem& item) {
    const std::vector<UnitStackType> types = TypesToInclude(item);
    // In mystery mode the result holds names of stack types instead of unit ids, and the length
    // limit below doesn't apply.
    if (item.IsCometCarouselInMysteryMode()) return MysteryModeStrings(item, types);

    std::vector<const UnitDefinition*> units;
    for (const UnitDefinition& unit : UnitCatalogue::Current().Definitions()) {
        if (IsInCarousel(unit, item, types)) units.push_back(&unit);
    }
    const CometCarouselSortMode mode = item.GetCometCarouselSortMode();
    // Highest key first. The sort is stable, so units with equal keys stay in the order of the
    // catalogue.
    std::ranges::stable_sort(units, std::ranges::greater(),
                             [mode](const UnitDefinition* unit) { return SortKey(*unit, mode); });

    std::vector<std::string> ids;
    for (const UnitDefinition* const unit : units) {
        if (ids.size() == c_maxCarouselLength) break;
        // The last place stands for all others of its kind.
        const bool isLast = ids.size() + 1 == c_maxCarouselLength;
        // With a limit of 6, five unit ids are followed by the name of the sixth unit's kind, even
        // if there are exactly six units. Callers have to accept both sorts of string.
        const auto kind = unit->IsGeneral() ? UnitStackType::general : static_cast<UnitStackType>(unit->Rarity());
        ids.emplace_back(isLast ? engine::EnumName(kind) : unit->UnitId());
    }
    return ids;
}

std::string CometCarouselHelper::GetCarouselDescription(const StoreItem& item, const RarityColors& rarityColors) {
    // Named units take precedence: their total chance is shown, and the best drop isn't looked
    // for.
    if (!ContentsOf(item).NamedUnits().empty()) {
        return FormatLabel(QM::Text::Get("STR_COMET_UNIT_CHANCE"), PercentOf(ContentsOf(item).NamedUnitTotalChance()));
    }
    bool isGuaranteed = false;
    const BestDrop& best = StackTypeWithBestDropChance(item, isGuaranteed);
    const std::string color = QM::ExtensionMethods::ToHex(ColorOf(best.type, rarityColors), false);
    const std::string name = "<color=" + color + ">" + QM::Text::Get(best.name) + "</color>";
    return FormatLabel(QM::Text::Get(isGuaranteed ? "STR_COMET_CAROUSEL_DESCRIPTION_GUARANTEED"
                                                  : "STR_COMET_CAROUSEL_DESCRIPTION_CHANCE"),
                       name);
}

std::string CometCarouselHelper::GetCometDropDescription(const StoreItem& item) {
    bool isGuaranteed = false;
    const BestDrop& best = StackTypeWithBestDropChance(item, isGuaranteed);
    // Each entry of the table carries a whole text for both cases, so no name or colour is put in
    // here.
    return QM::Text::Get(isGuaranteed ? best.guaranteed : best.byChance);
}
