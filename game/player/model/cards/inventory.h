#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/meta/chests/records/chest_slots.h"
#include "game/online/requests/properties/unit_upgrade_settings.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/catalogue/upgrade_method.h"

enum class CardSortMode { Tier, Power, Type, Level, Alliance, Rarity };
const engine::EnumTable& EnumTableOf(CardSortMode);

// What a player owns besides currencies, as the server sent it: cards and chests.
class PlayerInventory {
public:
    struct InventoryItem : CardAtLevel {
        void Fields(RecordFields& field);

        bool IsMaxLevel() const;
        bool LevelUpgradeAvailableIgnoringSoftCurrencyForCardCount(int numCards) const;
        bool LevelUpgradeAvailableIgnoringSoftCurrency() const {
            return LevelUpgradeAvailableIgnoringSoftCurrencyForCardCount(levelProgress);
        }
        bool LevelUpgradeAvailableForCardCount(int numCards) const;  // and the signed-in player can pay
        bool LevelUpgradeAvailable() const { return LevelUpgradeAvailableForCardCount(levelProgress); }
        bool UpgradeAvailable(UpgradeMethod method) const {
            return method == UpgradeMethod::Level && LevelUpgradeAvailable();
        }

        int levelProgress = 1;  // copies towards the next level
        bool isNewCard = false;
    };
    using MatchWinSlots = MatchWinGachaSlots;

    void Fields(RecordFields& field);
    static const ::UnitUpgradeSettings& UnitUpgradeSettings() { return ::UnitUpgradeSettings::Current(); }

    // --- Cards. The lists leave out what the catalogue lacks.
    bool IsUnitOwned(const std::string& unitId) const;
    // A copy. The default is of level 1, without copies.
    std::optional<InventoryItem> GetUnit(const std::string& unitId, bool returnDefaultIfNotFound = false) const;
    void AddOrReplaceUnit(const InventoryItem& item);
    std::vector<std::string> GetOwnedUnits(const DeckData* deckToExclude, CardSortMode cardSortMode) const;
    std::vector<std::string> GetUnownedUnits(CardSortMode cardSortMode) const;  // that can still be found
    static int GetMaxUnitsAvailable();

    std::vector<std::string> GetNewCardsIds() const;
    int GetTotalNewCards() const { return static_cast<int>(GetNewCardsIds().size()); }
    void MarkAllCardsInDeckAsSeen(const DeckData& deck);

    // --- Chests won in matches
    // None for an empty one. Every answer about chests replaces them all: keep the slot's number.
    const MatchWinGachaBox* GetCometForMatchWinSlot(int slotIndex) const;
    MatchWinGachaBox* GetCometForMatchWinSlot(int slotIndex) {
        return const_cast<MatchWinGachaBox*>(std::as_const(*this).GetCometForMatchWinSlot(slotIndex));
    }
    std::vector<const MatchWinGachaBox*> GetMatchWinGachaBoxList() const;  // one for each configured slot
    int GetOwnedCometNumber() const;
    bool AnyMatchWinGachaUnlockingOrUnlocked() const;
    bool AnyMatchWinGachaUnlocking() const;
    bool AnyMatchWinGachaReadyToUnlock() const;
    bool PutChestIntoSlot(int slotIndex, const std::string& gachaBoxType);  // false: there is no such slot

    // --- Free chests
    bool SetNextPeriodicCometAsPending();  // false: all are
    int GetPeriodicCometCount() const;

    std::vector<InventoryItem> unitList;
    MatchWinSlots matchWinGachaBoxList;
    std::vector<PeriodicGachaBox> periodicGachaBoxList;
    std::int64_t lastPeriodicGachaAward = 0;  // Unix milliseconds
};
