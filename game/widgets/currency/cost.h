#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "game/player/catalogue/currency_type.h"

class UICost;
using UICostPtr = std::shared_ptr<const UICost>;

// What something costs: an amount of one of the game's currencies, or a price as the platform's store tells it.
class UICost {
public:
    // None for real money.
    static UICostPtr FromInGameCurrency(::CurrencyType currency, std::int64_t amount,
                                        std::optional<std::int64_t> preOfferAmount = {});
    static UICostPtr FromRealMoney(std::string formattedPrice, std::string isoCurrencyCode, double rawPrice);
    // From the backend's tables of costs. None for a code that names no currency.
    static UICostPtr FromKVP(std::string_view currencyCode, std::int64_t amount);
    static UICostPtr FromKVP(const std::pair<const std::string, std::int64_t>& cost) {
        return FromKVP(cost.first, cost.second);
    }

    ::CurrencyType CurrencyType() const { return m_currencyType; }
    std::optional<std::int64_t> CurrencyAmount() const { return m_amount; }  // none for real money
    std::optional<std::int64_t> PreOfferCurrencyAmount() const { return m_amount_preOffer; }
    bool IsOnOffer() const { return m_amount_preOffer.has_value(); }

    // With what is still to be revealed. Real money is never affordable.
    bool PlayerCanAffordThis() const;
    int HowManyCanPlayerAfford() const;

    // "300" and the icon, or "Claim" for shards that the player holds.
    std::string PreferredPrice() const;
    std::string FallbackPrice() const;        // for a font that lacks the store's currency sign: "4.99 EUR"
    std::string IconAndNumberString() const;  // the icon, a blank and "1,300"
    std::string OfferSavingString() const;

private:
    UICost() = default;
    bool ShowClaimStringInsteadOfCost() const;

    ::CurrencyType m_currencyType = ::CurrencyType::REAL_MONEY;
    std::string m_formattedString;
    std::string m_isoCurrencyCode;
    double m_rawPrice = 0;
    std::optional<std::int64_t> m_amount, m_amount_preOffer;
};
