#pragma once

#include <chrono>
#include <memory>
#include <optional>

#include "game/core/text/date_time_helper.h"
#include "game/online/requests/server_time.h"
#include "game/player/catalogue/currency_type.h"

// One entry of the store. So far it only knows its kind, and when it expires.
class StoreItem {
public:
    enum class TimerState { NoTimer, UnstartedTimer, TimerRunning, TimerExpired };

    // The time is told only with TimerRunning.
    TimerState GetExpiryTimerState(QM::DateTime& expiryTime) const {
        expiryTime = {};
        if (!ExpiryTime) return ExpiryDuration ? TimerState::UnstartedTimer : TimerState::NoTimer;
        if (ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() >= *ExpiryTime) return TimerState::TimerExpired;
        expiryTime = *ExpiryTime;
        return TimerState::TimerRunning;
    }

    enum class Kind { Pack, DailyDeal, Comet, CurrencyPack };
    bool IsDailyDeal() const { return ItemKind == Kind::DailyDeal; }
    bool IsComet() const { return ItemKind == Kind::Comet; }
    bool IsCurrencyPack() const { return ItemKind == Kind::CurrencyPack; }

    std::optional<QM::DateTime> ExpiryTime;
    std::optional<std::chrono::seconds> ExpiryDuration;  // from a start that may be still to come
    Kind ItemKind = Kind::Pack;
    std::optional<CurrencyType> Currency{};  // of its first reward
};
using StoreItemPtr = std::shared_ptr<const StoreItem>;
