/*
 * Keeps a player's balances, in which a currency has one amount held and one pending. Deltas go
 * through AddToBalance: a deferred one lands in pending without a message, and
 * ConsumePendingCurrency later moves it to held. UpdateCurrencies instead overwrites balances with
 * totals. Messages go out after the balances have changed, so that listeners read the new amounts.
 */
#include <algorithm>
#include <limits>

#include "game/core/utilities/saturated.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_data.h"

namespace {

// While it lives, and however that ends, counters jump to their new values.
class ImmediateUpdates {
public:
    ImmediateUpdates() { CurrencyDisplays::Get().SetUpdatesAreImmediate(true); }
    ~ImmediateUpdates() { CurrencyDisplays::Get().SetUpdatesAreImmediate(false); }
    ImmediateUpdates(const ImmediateUpdates&) = delete;
    ImmediateUpdates& operator=(const ImmediateUpdates&) = delete;
};

void TellBalancesChanged() {
    Messaging::Dispatch(Messages::OnInventoryChanged);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

}  // namespace

std::int64_t PlayerData::GetCurrencyCount(CurrencyType type) const {
    const auto found = m_balances.find(type);
    // With 100 held and 20 pending this gives 120, while GetApparentCurrencyCount gives 100. An
    // untracked currency counts as 0 in both.
    return found == m_balances.end() ? 0 : QM::SaturatedSum(found->second.held, found->second.pending);
}

std::int64_t PlayerData::GetApparentCurrencyCount(CurrencyType type) const {
    const auto found = m_balances.find(type);
    return found == m_balances.end() ? 0 : found->second.held;
}

int PlayerData::GetValue(const std::string& currencyType, const QM::DataMap& currenciesDictionary) {
    const double* const amount = std::get_if<double>(currenciesDictionary.Find(currencyType));
    using Limits = std::numeric_limits<int>;
    // Casting a double beyond the range of int is undefined behaviour, so 3e9 is first brought
    // down to 2147483647. An entry that is no double gives 0.
    return amount ? static_cast<int>(std::clamp<double>(*amount, Limits::min(), Limits::max())) : 0;
}

void PlayerData::EnsureCurrenciesTracked() {
    for (const engine::EnumMember& currency : EnumTableOf(CurrencyType{}).members) {
        const auto type = static_cast<CurrencyType>(currency.number);
        // An existing balance stays as it is, so this may run before each change. Real money gets
        // no entry, and AddToBalance therefore drops its deltas.
        if (type != CurrencyType::REAL_MONEY) m_balances.try_emplace(type);
    }
}

void PlayerData::AddToBalance(CurrencyType type, std::int64_t delta, bool deferred) {
    EnsureCurrenciesTracked();
    const auto found = m_balances.find(type);
    if (found == m_balances.end()) return;
    std::int64_t& amount = deferred ? found->second.pending : found->second.held;
    amount = QM::SaturatedSum(amount, delta);
}

void PlayerData::ApplyCurrencyDelta(CurrencyType type, std::int64_t delta, CurrencyUpdateMode mode) {
    AddToBalance(type, delta, mode == CurrencyUpdateMode::Deferred);
    if (mode == CurrencyUpdateMode::Deferred) return;
    // The guard must outlive the messages below, as listeners update their counters while these
    // are dispatched; in other modes it stays empty.
    std::optional<ImmediateUpdates> immediate;
    if (mode == CurrencyUpdateMode::Immediate) immediate.emplace();
    TellBalancesChanged();
    if (mode != CurrencyUpdateMode::NoSpews) Messaging::Dispatch(Messages::OnCurrencyDeltaApplied, type, delta);
}

void PlayerData::ApplyCurrencyDelta(std::string_view shortCode, std::int64_t delta, CurrencyUpdateMode mode) {
    if (const std::optional<CurrencyType> type = CurrencyHelper::Find(shortCode))
        ApplyCurrencyDelta(*type, delta, mode);
}

void PlayerData::ApplyCurrencyDelta(const Currencies& currencies, bool deferredDisplay) {
    for (const auto& [type, amount] : currencies.Amounts()) AddToBalance(type, amount, deferredDisplay);
    if (!deferredDisplay) TellBalancesChanged();
}

void PlayerData::UpdateCurrencies(const Currencies& currencies) {
    EnsureCurrenciesTracked();
    // The total replaces both parts: 100 held and 20 pending, told as 120, become 120 held and
    // nothing pending. Currencies that are not listed keep their balances.
    for (const auto& [type, amount] : currencies.Amounts()) m_balances.at(type) = {.held = amount};
    Messaging::Dispatch(Messages::OnInventoryChanged);
    // They may hold the gift of the day already, which home is still to add.
    if (CachedDailyLoginRewards_ActiveReward) PlayerInventoryProvider::FetchAgain();
}

void PlayerData::ConsumePendingCurrency(CurrencyType type, std::int64_t amount) {
    if (amount == 0) return;
    // The amount leaves pending before it is added to held, or the sum would briefly count it
    // twice. With 100 held and 20 pending, consuming 20 leaves 120 and 0.
    AddToBalance(type, QM::SaturatedDifference<std::int64_t>(0, amount), true);
    ApplyCurrencyDelta(type, amount);
}

void PlayerData::ConsumeAllPendingCurrencies() {
    // Sends no message, unlike ConsumePendingCurrency.
    for (auto& [type, balance] : m_balances) balance = {.held = QM::SaturatedSum(balance.held, balance.pending)};
    EnsureCurrenciesTracked();
}
