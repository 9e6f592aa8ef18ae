#include "game/meta/quests/ui/gifts/login_week.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"

namespace {

template <class List>
int NearestIndex(const List& list, int index) {
    return std::clamp(index, 0, std::max(static_cast<int>(list.size()) - 1, 0));
}

const ::DailyLoginRewards& WeekSettings() {
    static const ::DailyLoginRewards none;
    const ::DailyLoginRewards* const settings = PropertyProvider::DailyLoginRewards();
    return settings ? *settings : none;
}

}  // namespace

int LoginWeek::GetISOWeekdayFromDaysSinceEpoch(int days) {
    const int weekday = (days % c_days + c_days + 4) % c_days;
    return weekday == 0 ? c_days : weekday;
}

int LoginWeek::GetStreakMultiplierIndex(int streak) {
    return NearestIndex(WeekSettings().streakMultipliers, streak);
}

std::string LoginWeek::GetStreakMultiplier(int index) {
    const std::vector<std::string>& multipliers = WeekSettings().streakMultipliers;
    return multipliers.empty() ? "1" : multipliers[static_cast<std::size_t>(NearestIndex(multipliers, index))];
}

int LoginWeek::RestorePrice(int index) {
    const std::vector<int>& prices = WeekSettings().restorePrice.streakCost;
    return prices.empty() ? 0 : prices[static_cast<std::size_t>(NearestIndex(prices, index))];
}

std::string LoginWeek::RestoreCurrency() {
    return WeekSettings().restorePrice.currencyType;
}

const RewardItem& LoginWeek::RewardOfWeekday(const std::vector<RewardItem>& week, int isoWeekday) {
    static const RewardItem nothing;
    return week.empty() ? nothing : week[static_cast<std::size_t>(NearestIndex(week, isoWeekday - 1))];
}

std::string LoginWeek::TextOfWeekday(int isoWeekday) {
    return QM::Text::Get("STR_DAILY_LOGIN_REWARDS_DAY_" + std::to_string(isoWeekday));
}
