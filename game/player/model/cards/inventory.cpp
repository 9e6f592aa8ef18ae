/*
 * Answers questions about a player's cards and chests from the lists that the server sent, and
 * changes those lists locally. Lists of card ids are made in two steps: the cards are gathered
 * with their definitions from the current catalogue, then SortedIds orders them by one of two
 * comparisons. Upgrade checks combine the card's level and copies with the costs in the settings.
 * Chest slots go by index, and the stored lists may be shorter than the configured number of
 * slots, so readers check the range and writers grow the list.
 */
#include "game/player/model/cards/inventory.h"

#include <algorithm>
#include <unordered_set>

#include "engine/base/letter_case.h"
#include "game/online/providers/property_provider.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_requests.h"

namespace {

// Unowned cards keep level 0, so sorting them by level finds them all equal and leaves them in the
// catalogue's order.
struct ListedCard {
    const UnitDefinition* unit;
    int level = 0;
};

// Each key in the direction of the cards that the player owns.
std::weak_ordering CompareCards(const ListedCard& first, const ListedCard& second, CardSortMode mode) {
    const UnitDefinition &a = *first.unit, &b = *second.unit;
    // A general counts as rarity 4, whatever its own rarity says.
    const auto rank = [](const UnitDefinition& unit) { return unit.IsGeneral() ? 4 : unit.Rarity(); };
    // Where b stands on the left, the order descends: for tiers 5 and 2, 2 <=> 5 is less, so the
    // card of tier 5 comes first. Power and Type ascend.
    switch (mode) {
        case CardSortMode::Tier:
            return b.UnlockedAtTier() <=> a.UnlockedAtTier();
        case CardSortMode::Power:
            return a.ResourceCost() <=> b.ResourceCost();
        case CardSortMode::Type:
            return a.Type() <=> b.Type();
        case CardSortMode::Level:
            return second.level <=> first.level;
        case CardSortMode::Alliance:
            return engine::CompareIgnoringCase(b.AllianceId(), a.AllianceId());
        case CardSortMode::Rarity:
            return rank(b) <=> rank(a);
    }
    return std::weak_ordering::equivalent;
}

bool OwnedComesFirst(const ListedCard& a, const ListedCard& b, CardSortMode mode) {
    if (const std::weak_ordering order = CompareCards(a, b, mode); order != 0) return order < 0;
    const std::weak_ordering byId = engine::CompareIgnoringCase(a.unit->UnitId(), b.unit->UnitId());
    // Ids break ties in the same direction as the main key. Of "archer" and "knight" at equal
    // cost, Power puts "archer" first; at equal tier, Tier puts "knight" first.
    return mode == CardSortMode::Power || mode == CardSortMode::Type ? byId < 0 : byId > 0;
}

// What is found next comes first.
bool UnownedComesFirst(const ListedCard& a, const ListedCard& b, CardSortMode mode) {
    // Only the tier is turned round, so tier 1 comes before tier 3. Ties aren't broken by id here:
    // the stable sort keeps them in the catalogue's order.
    return (mode == CardSortMode::Tier ? CompareCards(b, a, mode) : CompareCards(a, b, mode)) < 0;
}

std::vector<std::string> SortedIds(std::vector<ListedCard> cards, CardSortMode mode,
                                   bool (*comesFirst)(const ListedCard&, const ListedCard&, CardSortMode)) {
    // A mode without a name leaves the cards as they were gathered. Without this check
    // OwnedComesFirst would still sort them by id.
    if (!engine::EnumName(mode).empty()) {
        std::ranges::stable_sort(cards, [&](const auto& a, const auto& b) { return comesFirst(a, b, mode); });
    }
    std::vector<std::string> ids;
    for (const ListedCard& card : cards) ids.push_back(card.unit->UnitId());
    return ids;
}

// No backend has so many; the number only keeps a broken one from filling the memory.
constexpr int c_mostChestSlots = 1000;

std::size_t ChestSlots(int GachaSettings::*kind) {
    // The lower bound matters for the cast: a setting of -1 becomes 0 slots and not a huge
    // unsigned number.
    return static_cast<std::size_t>(std::clamp(PropertyProvider::GachaSettingsOrDefaults().*kind, 0, c_mostChestSlots));
}

}  // namespace

// SortedIds sorts only by modes that have a name here, so a new mode needs an entry in this table
// as well as a case in CompareCards.
const engine::EnumTable& EnumTableOf(CardSortMode) {
    static constexpr engine::EnumMember members[] = {{"Tier", 0},  {"Power", 1},    {"Type", 2},
                                                     {"Level", 3}, {"Alliance", 4}, {"Rarity", 5}};
    static constexpr engine::EnumTable table{"CardSortMode", members};
    return table;
}

void PlayerInventory::InventoryItem::Fields(RecordFields& field) {
    field("unitId", unitId)("level", level)("levelProgress", levelProgress)("isNewCard", isNewCard);
}

bool PlayerInventory::InventoryItem::IsMaxLevel() const {
    // A level above the maximum, as after the settings were lowered, counts as the maximum too.
    return level >= UnitUpgradeSettings().GetMaxLevel(unitId);
}

bool PlayerInventory::InventoryItem::LevelUpgradeAvailableIgnoringSoftCurrencyForCardCount(int numCards) const {
    // The level is checked first, so the card cost isn't asked for when there is no next level.
    // Exactly as many copies as the cost are enough.
    return !IsMaxLevel() && numCards >= UnitUpgradeSettings().GetLevelUpgradeCardCost(*this);
}

bool PlayerInventory::InventoryItem::LevelUpgradeAvailableForCardCount(int numCards) const {
    // Looked up before the other checks, so the settings are asked for a price even when the card
    // is at its top level.
    const int price = UnitUpgradeSettings().GetLevelUpgradeCurrencyCost(*this);
    return LevelUpgradeAvailableIgnoringSoftCurrencyForCardCount(numCards) &&
           PlayerManager::Player().CanAfford(CurrencyType::softCurrency, price);
}

void PlayerInventory::Fields(RecordFields& field) {
    field("unitList", unitList)("matchWinGachaBoxList", matchWinGachaBoxList);
    field("periodicGachaBoxList", periodicGachaBoxList)("lastPeriodicGachaAward", lastPeriodicGachaAward);
}

// --- Cards

bool PlayerInventory::IsUnitOwned(const std::string& unitId) const {
    return std::ranges::find(unitList, unitId, &InventoryItem::unitId) != unitList.end();
}

std::optional<PlayerInventory::InventoryItem> PlayerInventory::GetUnit(const std::string& unitId,
                                                                       bool returnDefaultIfNotFound) const {
    const auto found = std::ranges::find(unitList, unitId, &InventoryItem::unitId);
    if (found != unitList.end()) return *found;
    // The 0 copies are given explicitly because levelProgress starts at 1 by default, which would
    // credit a copy that the player lacks.
    if (returnDefaultIfNotFound) return InventoryItem{{unitId, 1}, 0, false};
    return std::nullopt;
}

void PlayerInventory::AddOrReplaceUnit(const InventoryItem& item) {
    // Replacing in place keeps the card's position in the list and one entry for its id.
    const auto found = std::ranges::find(unitList, item.unitId, &InventoryItem::unitId);
    if (found == unitList.end()) return unitList.push_back(item);
    *found = item;
}

std::vector<std::string> PlayerInventory::GetOwnedUnits(const DeckData* deckToExclude,
                                                        CardSortMode cardSortMode) const {
    std::vector<ListedCard> cards;
    for (const InventoryItem& item : unitList) {
        // Without a deck to exclude, all owned cards pass.
        if (deckToExclude && deckToExclude->IsCardEquipped(item.unitId)) continue;
        if (const UnitDefinition* unit = UnitCatalogue::Current().Find(item.unitId))
            cards.push_back({unit, item.level});
    }
    return SortedIds(std::move(cards), cardSortMode, OwnedComesFirst);
}

std::vector<std::string> PlayerInventory::GetUnownedUnits(CardSortMode cardSortMode) const {
    // The views point at the ids inside unitList, which must not change while this set is in use.
    std::unordered_set<std::string_view> owned;
    for (const InventoryItem& item : unitList) owned.insert(item.unitId);
    std::vector<ListedCard> cards;
    for (const UnitDefinition& unit : UnitCatalogue::Current().Definitions()) {
        if (unit.PlayerSpawnableDef() && unit.IsCollectable() && !owned.contains(unit.UnitId()))
            cards.push_back({&unit});
    }
    return SortedIds(std::move(cards), cardSortMode, UnownedComesFirst);
}

int PlayerInventory::GetMaxUnitsAvailable() {
    // A unit that fits several of these kinds counts once. Being collectable or spawnable isn't
    // asked here, unlike in GetUnownedUnits, so the total need not equal owned plus unowned cards.
    return static_cast<int>(std::ranges::count_if(UnitCatalogue::Current().Definitions(), [](const auto& unit) {
        return unit.IsGeneral() || unit.IsHero() || unit.IsGroup() || unit.IsSummon() || unit.IsSpell();
    }));
}

std::vector<std::string> PlayerInventory::GetNewCardsIds() const {
    std::vector<std::string> ids;
    for (const InventoryItem& item : unitList) {
        if (item.isNewCard && UnitCatalogue::Current().Find(item.unitId)) ids.push_back(item.unitId);
    }
    return ids;
}

void PlayerInventory::MarkAllCardsInDeckAsSeen(const DeckData& deck) {
    if (GetTotalNewCards() == 0) return;
    std::vector<std::string> seen;
    for (const std::string& unitId : deck.UnitIds()) {
        for (InventoryItem& item : unitList) {
            // The exchange clears the flag and tells whether it was set, so a card is reported
            // once even if the deck names it twice. The local flag changes without waiting for the
            // server.
            if (item.unitId == unitId && std::exchange(item.isNewCard, false)) seen.push_back(unitId);
        }
    }
    GSRequestTracker::Send(Player_MarkNewUnitSeenRequest(seen));
    Messaging::Dispatch(Messages::OnAllCardsMarkedAsSeen);
}

// --- Chests

const MatchWinGachaBox* PlayerInventory::GetCometForMatchWinSlot(int slotIndex) const {
    if (slotIndex < 0 || slotIndex >= std::ssize(matchWinGachaBoxList)) return nullptr;
    const std::optional<MatchWinGachaBox>& chest = matchWinGachaBoxList[static_cast<std::size_t>(slotIndex)];
    // A chest without a type counts as an empty slot, just like a missing one or an index out of
    // range.
    return chest && !chest->gachaBoxType.empty() ? &*chest : nullptr;
}

std::vector<const MatchWinGachaBox*> PlayerInventory::GetMatchWinGachaBoxList() const {
    // The length comes from the settings, not from the stored list. With 4 slots configured and 2
    // received, the last two entries are null; stored slots beyond the configured ones are left
    // out.
    std::vector<const MatchWinGachaBox*> chests(ChestSlots(&GachaSettings::matchWinGachaBoxSlots));
    for (std::size_t i = 0; i < chests.size(); ++i) chests[i] = GetCometForMatchWinSlot(static_cast<int>(i));
    return chests;
}

int PlayerInventory::GetOwnedCometNumber() const {
    // The identity makes each pointer its own test, so the slots that aren't null are counted.
    return static_cast<int>(std::ranges::count_if(GetMatchWinGachaBoxList(), std::identity()));
}

bool PlayerInventory::AnyMatchWinGachaUnlockingOrUnlocked() const {
    return std::ranges::any_of(matchWinGachaBoxList,
                               [](const auto& chest) { return chest && chest->IsActivelyUnlockingOrUnlocked(); });
}

bool PlayerInventory::AnyMatchWinGachaUnlocking() const {
    return std::ranges::any_of(matchWinGachaBoxList,
                               [](const auto& chest) { return chest && chest->IsActivelyUnlocking(); });
}

bool PlayerInventory::AnyMatchWinGachaReadyToUnlock() const {
    return std::ranges::any_of(matchWinGachaBoxList, [](const auto& chest) {
        return chest && !chest->gachaBoxType.empty() && !chest->IsActivelyUnlockingOrUnlocked();
    });
}

bool PlayerInventory::PutChestIntoSlot(int slotIndex, const std::string& gachaBoxType) {
    // A negative index turns into a huge unsigned number here, so it fails both comparisons below
    // and the answer is false.
    const auto slot = static_cast<std::size_t>(slotIndex);
    if (slot >= matchWinGachaBoxList.size()) {
        if (slot >= ChestSlots(&GachaSettings::matchWinGachaBoxSlots)) return false;
        // Grows just far enough for this slot; those skipped on the way stay empty.
        matchWinGachaBoxList.resize(slot + 1);
    }
    // Whatever the slot held is replaced by a new chest, so nothing of the old one's progress
    // remains.
    matchWinGachaBoxList[slot].emplace().gachaBoxType = gachaBoxType;
    return true;
}

bool PlayerInventory::SetNextPeriodicCometAsPending() {
    for (std::size_t slot = 0; slot < ChestSlots(&GachaSettings::periodicGachaBoxSlots); ++slot) {
        // As slot rises by one from 0, it can at most equal the size, and one appended entry makes
        // the index below valid.
        if (slot == periodicGachaBoxList.size()) periodicGachaBoxList.emplace_back();
        // The exchange leaves a pending chest as it is and marks the first one that isn't. With
        // the first of 3 slots pending, the second is marked and the loop ends.
        if (!std::exchange(periodicGachaBoxList[slot].pending, true)) return true;
    }
    return false;
}

int PlayerInventory::GetPeriodicCometCount() const {
    return static_cast<int>(std::ranges::count_if(periodicGachaBoxList, &PeriodicGachaBox::pending));
}
