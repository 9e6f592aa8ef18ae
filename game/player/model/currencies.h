#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "game/online/requests/record.h"
#include "game/player/catalogue/currency_type.h"

// Equality and hash of every map that is keyed by currency.
struct CurrencyTypeEqualityComparer {
    bool operator()(CurrencyType a, CurrencyType b) const { return a == b; }
    std::size_t operator()(CurrencyType type) const { return static_cast<std::size_t>(type); }
};
template <class Value>
using CurrencyMap = std::unordered_map<CurrencyType, Value, CurrencyTypeEqualityComparer, CurrencyTypeEqualityComparer>;

// The backend's codes and the player's words for currencies.
class CurrencyHelper {
public:
    static constexpr CurrencyTypeEqualityComparer CurrencyTypeComparer{};

    static std::optional<CurrencyType> Find(std::string_view shortCode);
    static bool IsValidCurrencyTypeString(std::string_view text) { return Find(text).has_value(); }
    static CurrencyType GetCurrencyTypeFromString(std::string_view text);  // raises an error for an unknown one
    static std::string GetStringFromCurrencyType(CurrencyType type);       // empty for one without a code

    static bool IsShardTypeCurrency(std::string_view text);
    static bool IsShardTypeCurrency(CurrencyType type) { return IsShardTypeCurrency(engine::EnumName(type)); }
    static std::string GetShortCurrencyName_LC(CurrencyType type);  // "soft", "rare", "questpoints"

    static std::string GetShortExplanationSentence(CurrencyType type);  // may be empty
    static std::string GetTooltipDescription(CurrencyType type);
    static std::string GetFullCurrencyName(CurrencyType type);
};

// Balances or amounts of the seven main currencies.
struct Currencies {
    void Fields(RecordFields& field);
    std::array<std::pair<CurrencyType, int>, 7> Amounts() const;
    Currencies operator-(const Currencies& other) const;

    int hardCurrency = 0;
    int runes = 0;
    int softCurrency = 0;
    int shardResource = 0;
    int shardRare = 0;
    int shardEpic = 0;
    int shardGeneral = 0;
};
