#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "game/core/services/installed.h"
#include "game/core/utilities/saturated.h"
#include "game/online/requests/record.h"
#include "game/player/catalogue/currency_type.h"

// Anything of which a chest holds between a least and a most.
class IGachaDroppableNumbers {
public:
    virtual ~IGachaDroppableNumbers() = default;
    virtual int MinDrop() const = 0;
    virtual int MaxDrop() const = 0;
};

struct CurrencyDropData : IGachaDroppableNumbers {
    CurrencyDropData() = default;
    explicit CurrencyDropData(int guaranteedAmount) : guaranteed(guaranteedAmount) {}
    static CurrencyDropData Zero() { return {}; }
    void Fields(RecordFields& field) { field("guaranteed", guaranteed)("randomRange", randomRange); }

    int MinDrop() const override { return guaranteed; }
    int MaxDrop() const override { return QM::SaturatedSum(guaranteed, std::max(randomRange, 0)); }

    int guaranteed = 0;
    int randomRange = 0;
};

// What a chest can contain at one tier.
struct GachaPotentialRewards {
    void Fields(RecordFields& field) { field("gachaTier", GachaTier); }
    void LazyInit(std::string context) { contextId = std::move(context); }

    int GachaTier = -1;
    std::string contextId;
};

// Copies of one card.
struct UnitAward {
    UnitAward() = default;
    template <class Reward>
    requires requires(const Reward& reward) { reward.AmountToGive(); }
    explicit UnitAward(const Reward& reward) : unitId(reward.UnitId()), count(reward.AmountToGive()) {}
    void Fields(RecordFields& field) { field("unitId", unitId)("count", count); }

    std::string unitId;
    int count = 1;
};

// What the server drew for a chest that was opened.
struct GachaAwarded {
    void Fields(RecordFields& field) { field("units", units)("warnings", warnings)("currencies", currencies); }

    std::vector<UnitAward> units;
    std::vector<std::string> warnings;
    OrderedMap<CurrencyType, int> currencies;
};

// The kinds of chests. Until someone fetches them, none is known and nobody waits for them.
class ChestKinds : public QM::Installed<ChestKinds> {
public:
    virtual ~ChestKinds() = default;

    virtual bool HasValidDefinitions() const { return true; }
    // Nothing for an unknown kind, or a tier outside its tables.
    virtual std::optional<GachaPotentialRewards> GetDrops(const std::string& /*boxType*/, int /*tier*/) const {
        return std::nullopt;
    }
    virtual int UnlockSeconds(const std::string& /*boxType*/) const { return 0; }
};
