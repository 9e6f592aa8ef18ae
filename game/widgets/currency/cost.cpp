#include "game/widgets/currency/cost.h"

#include <algorithm>
#include <limits>

#include "game/core/text/text.h"
#include "game/core/text/text_format.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/currency/currency_assets.h"

namespace {

std::string GetMinimalAmountWithIcon(CurrencyType currency, std::int64_t amount) {
    return std::to_string(amount) + CurrencyAssets::GetInlineSprite(currency);
}

}  // namespace

UICostPtr UICost::FromInGameCurrency(::CurrencyType currency, std::int64_t amount,
                                     std::optional<std::int64_t> preOfferAmount) {
    if (currency == ::CurrencyType::REAL_MONEY) return nullptr;
    UICost cost;
    cost.m_currencyType = currency;
    cost.m_formattedString = GetMinimalAmountWithIcon(currency, amount);
    cost.m_amount = amount;
    cost.m_amount_preOffer = preOfferAmount;
    return std::make_shared<const UICost>(std::move(cost));
}

UICostPtr UICost::FromRealMoney(std::string formattedPrice, std::string isoCurrencyCode, double rawPrice) {
    UICost cost;
    cost.m_formattedString = std::move(formattedPrice);
    cost.m_isoCurrencyCode = std::move(isoCurrencyCode);
    cost.m_rawPrice = rawPrice;
    return std::make_shared<const UICost>(std::move(cost));
}

UICostPtr UICost::FromKVP(std::string_view currencyCode, std::int64_t amount) {
    const std::optional<::CurrencyType> currency = CurrencyHelper::Find(currencyCode);
    return currency ? FromInGameCurrency(*currency, amount) : nullptr;
}

bool UICost::PlayerCanAffordThis() const {
    return m_amount && PlayerManager::Player().CanAfford(m_currencyType, *m_amount);
}

int UICost::HowManyCanPlayerAfford() const {
    using Limits = std::numeric_limits<int>;
    if (!m_amount) return 0;
    if (*m_amount <= 0) return Limits::max();
    const std::int64_t times = PlayerManager::Player().GetCurrencyCount(m_currencyType) / *m_amount;
    return static_cast<int>(std::clamp<std::int64_t>(times, Limits::min(), Limits::max()));
}

bool UICost::ShowClaimStringInsteadOfCost() const {
    return CurrencyHelper::IsShardTypeCurrency(m_currencyType) && PlayerCanAffordThis();
}

std::string UICost::PreferredPrice() const {
    return ShowClaimStringInsteadOfCost() ? QM::Text::Get("STR_COMET_SHARD_CLAIM") : m_formattedString;
}

std::string UICost::FallbackPrice() const {
    if (m_isoCurrencyCode.empty() || !(m_rawPrice > 0)) return PreferredPrice();
    return QM::Format("{0} {1}", m_rawPrice, m_isoCurrencyCode);
}

std::string UICost::IconAndNumberString() const {
    return m_amount ? CurrencyAssets::GetAssets(m_currencyType).GetNumberWithInlineSprite(*m_amount) : "";
}

std::string UICost::OfferSavingString() const {
    return IsOnOffer() ? GetMinimalAmountWithIcon(m_currencyType, *m_amount_preOffer - *m_amount) : "";
}
