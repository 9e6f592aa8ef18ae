#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/core/utilities/saturated.h"
#include "game/meta/chests/records/gacha_types.h"
#include "game/online/requests/record.h"
#include "game/player/catalogue/currency_type.h"

// What chests can contain, and what they gave. All of it is outside input: amounts and chances that make no sense count
// as none.

// Anything of which a chest holds between a least and a most.
class IGachaDroppableNumbers {
public:
    virtual ~IGachaDroppableNumbers() = default;
    virtual int MinDrop() const = 0;
    virtual int MaxDrop() const = 0;

    bool CanDropSomething() const { return MinDrop() >= 1 && MaxDrop() > 0; }
    bool HasRange() const { return MinDrop() != MaxDrop(); }
};

struct CurrencyDropData : IGachaDroppableNumbers {
    CurrencyDropData() = default;
    explicit CurrencyDropData(int guaranteedAmount) : guaranteed(guaranteedAmount) {}
    static CurrencyDropData Zero() { return {}; }
    void Fields(RecordFields& field);

    int MinDrop() const override { return guaranteed; }
    int MaxDrop() const override { return QM::SaturatedSum(guaranteed, std::max(randomRange, 0)); }

    int guaranteed = 0;
    int randomRange = 0;  // so much more may be added
};

// A chance from 0 to 1, as players read it. Never 0: it can come.
int PercentOf(float chance);

// So many cards of one kind, with a chance.
struct DroppableUnitStack : IGachaDroppableNumbers {
    DroppableUnitStack() = default;
    explicit DroppableUnitStack(float cards) : guaranteed(cards) {}
    DroppableUnitStack(services::Json kind, float chance) : rarity(std::move(kind)), probability(chance) {}
    void Fields(RecordFields& field);

    // 2.5 gives 2 or 3 cards.
    int MinDrop() const override;
    int MaxDrop() const override;
    float Chance() const { return probability; }
    bool IsGuaranteed() const { return probability >= 1; }
    // Worked out once: a named card that is to be concealed then becomes one of its rarity.
    UnitStackType StackType();
    UnitStackType StackType() const { return DroppableUnitStack(*this).StackType(); }

    services::Json rarity;  // a number, or "general"
    float probability = 0;
    std::string unitId;
    float guaranteed = 0;
    bool concealSpecificUnitInUI = false;

private:
    std::optional<UnitStackType> m_unitStackType;
};

// What a chest can contain at one tier.
class GachaPotentialRewards {
public:
    void Fields(RecordFields& field);
    void LazyInit(const std::string& contextId);  // whose contents these are; the first to say so counts
    const std::string& ContextId() const { return m_contextId; }

    // --- Cards: what is sure, what has a chance, and groups of which exactly one comes
    const std::vector<DroppableUnitStack>& UnitDrops_Definitely() const { return Sorted().definitely; }
    const std::vector<DroppableUnitStack>& UnitDrops_Maybe() const { return Sorted().maybe; }
    const std::vector<std::vector<DroppableUnitStack>>& UnitDrops_XorSets() const { return Sorted().xorSets; }
    const OrderedMap<UnitStackType, int>& UnitDropsNumber_ByStackType() const { return Sorted().numberByStackType; }
    const std::vector<std::string>& NamedUnits() const { return Sorted().namedUnits; }
    float NamedUnitTotalChance() const { return Sorted().totalChanceOfNamedUnits; }
    // An older form, which is in none of these lists.
    const std::optional<DroppableUnitStack>& GetSpecificUnitChance() const { return Sorted().specificUnitChance; }
    int MinTotalCardCount() const;
    int MaxTotalCardCount() const;

    // --- Currencies
    int CurrencyCount() const { return static_cast<int>(currencies.Count()); }
    CurrencyDropData GetCurrencyDropData(CurrencyType type) const;

    int GachaTier = -1;                        // these are the contents at this tier; -1: not said
    std::vector<DroppableUnitStack> rarities;  // how many cards of each, for drops that don't say so themselves
    DroppableUnitStack general;

private:
    using Sets = OrderedMap<std::string, std::vector<DroppableUnitStack>>;
    struct SpecificUnitChance {
        void Fields(RecordFields& field);

        std::string unitId;
        float chance = 0;
        int amount = 0;
    };
    struct SortedDrops {
        std::vector<DroppableUnitStack> definitely, maybe;
        std::vector<std::vector<DroppableUnitStack>> xorSets;
        OrderedMap<UnitStackType, int> numberByStackType;
        std::vector<std::string> namedUnits;
        float totalChanceOfNamedUnits = 0;
        std::optional<DroppableUnitStack> specificUnitChance;
    };

    const SortedDrops& Sorted() const;
    SortedDrops Sort() const;
    Sets SetsOfOlderForm() const;
    void Complete(DroppableUnitStack& drop) const;

    OrderedMap<CurrencyType, CurrencyDropData> currencies;
    std::optional<SpecificUnitChance> specificUnitChance;
    std::vector<DroppableUnitStack> raritiesDropProbability;
    Sets cardDropSets;

    std::string m_contextId = "unset";
    mutable std::optional<SortedDrops> m_sorted;  // from the first reader on
};

// Copies of one card.
struct UnitAward {
    UnitAward() = default;
    UnitAward(std::string unit, int copies) : unitId(std::move(unit)), count(copies) {}
    template <class Reward>
    requires requires(const Reward& reward) { reward.AmountToGive(); }
    explicit UnitAward(const Reward& reward) : unitId(reward.UnitId()), count(reward.AmountToGive()) {}
    void Fields(RecordFields& field) { field("unitId", unitId)("count", count); }

    std::string unitId;
    int count = 1;
};

// What the server drew for a chest that was opened, in its order. Every amount is above 0.
struct GachaAwarded {
    void Fields(RecordFields& field);
    int RewardCount() const { return static_cast<int>(currencies.Count() + units.size()); }

    std::vector<UnitAward> units;
    std::vector<std::string> warnings;
    OrderedMap<CurrencyType, int> currencies;
};
