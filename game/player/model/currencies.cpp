/*
 * Translates currency types to and from their names and text ids, and treats the player's main
 * balances as one set. Reading the fields, listing the amounts and subtracting all loop over
 * c_mainCurrencies, so they agree on which balances there are and in which order. Of the lookups
 * by name, Find returns nothing for an unknown code, while GetCurrencyTypeFromString throws.
 */
#include "game/player/model/currencies.h"

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"

namespace {

// Amounts copies this table into an array of exactly 7, so another row here needs a larger array
// there.
constexpr std::pair<CurrencyType, int Currencies::*> c_mainCurrencies[] = {
    {CurrencyType::hardCurrency, &Currencies::hardCurrency}, {CurrencyType::runes, &Currencies::runes},
    {CurrencyType::softCurrency, &Currencies::softCurrency}, {CurrencyType::shardResource, &Currencies::shardResource},
    {CurrencyType::shardRare, &Currencies::shardRare},       {CurrencyType::shardEpic, &Currencies::shardEpic},
    {CurrencyType::shardGeneral, &Currencies::shardGeneral}};

// These two have enum names, but Find rejects them and GetStringFromCurrencyType gives an empty
// string for them.
bool HasShortCode(CurrencyType type) {
    return type != CurrencyType::REAL_MONEY && type != CurrencyType::UNKNOWN;
}

// For softCurrency this is SOFTCURRENCY, which makes the tooltip's id STR_TOOLTIP_SOFTCURRENCY.
std::string InTextIds(CurrencyType type) {
    return engine::UpperCase(engine::EnumName(type));
}

}  // namespace

std::optional<CurrencyType> CurrencyHelper::Find(std::string_view shortCode) {
    const std::optional<CurrencyType> type = engine::EnumFromName<CurrencyType>(shortCode);
    return type && HasShortCode(*type) ? type : std::nullopt;
}

CurrencyType CurrencyHelper::GetCurrencyTypeFromString(std::string_view text) {
    if (const std::optional<CurrencyType> type = Find(text)) return *type;
    throw engine::Error("Unable to map currency string '" + std::string(text) + "' to a known currency type.");
}

std::string CurrencyHelper::GetStringFromCurrencyType(CurrencyType type) {
    return HasShortCode(type) ? std::string(engine::EnumName(type)) : std::string();
}

bool CurrencyHelper::IsShardTypeCurrency(std::string_view text) {
    // Tests just the beginning, with its exact case; the text need not name an existing currency.
    return text.starts_with("shard") || text.starts_with("eventShard") || text.starts_with("shopShard");
}

std::string CurrencyHelper::GetShortCurrencyName_LC(CurrencyType type) {
    std::string name(engine::EnumName(type));
    // Cuts the first occurrence of each word: softCurrency becomes "soft", shardRare "rare", and
    // runes stays whole.
    for (const std::string_view word : {"Currency", "shard"}) {
        if (const std::size_t at = name.find(word); at != std::string::npos) name.erase(at, word.size());
    }
    return engine::LowerCase(name);
}

std::string CurrencyHelper::GetShortExplanationSentence(CurrencyType type) {
    // The block is loaded here if it isn't registered yet. An id without a text then gives an
    // empty string.
    if (!QM::Text::IsBlockRegistered(QM::Text::c_mainBlock)) QM::Text::LoadAndRegisterBlock(QM::Text::c_mainBlock);
    return QM::Text::TryGetString("STR_STORE_CURRENCY_DESC_" + InTextIds(type)).value_or("");
}

std::string CurrencyHelper::GetTooltipDescription(CurrencyType type) {
    return QM::Text::Get("STR_TOOLTIP_" + InTextIds(type));
}

std::string CurrencyHelper::GetFullCurrencyName(CurrencyType type) {
    return QM::Text::Get("STR_" + InTextIds(type) + "_NODIGIT");
}

void Currencies::Fields(RecordFields& field) {
    for (const auto& [type, amount] : c_mainCurrencies) field(engine::EnumName(type), this->*amount);
}

std::array<std::pair<CurrencyType, int>, 7> Currencies::Amounts() const {
    std::array<std::pair<CurrencyType, int>, 7> amounts;
    std::ranges::transform(c_mainCurrencies, amounts.begin(),
                           [this](const auto& main) { return std::pair(main.first, this->*main.second); });
    return amounts;
}

Currencies Currencies::operator-(const Currencies& other) const {
    Currencies rest;
    for (const auto& [type, amount] : c_mainCurrencies) {
        // Saturated, so that extreme amounts can't overflow an int.
        rest.*amount = QM::SaturatedDifference(this->*amount, other.*amount);
    }
    return rest;
}
