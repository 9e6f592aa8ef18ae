#pragma once

#include <string>

#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"

// The week of gifts, as its screen reads it. What lies outside a list counts as its nearest entry.
namespace LoginWeek {

constexpr int c_days = 7;
constexpr int c_longestStreakShown = 6;  // beyond it is called the longest

int GetISOWeekdayFromDaysSinceEpoch(int days);  // 1 is Monday
int GetStreakMultiplierIndex(int streak);
std::string GetStreakMultiplier(int index);  // "1.2"
int RestorePrice(int index);
std::string RestoreCurrency();  // its code
const RewardItem& RewardOfWeekday(const std::vector<RewardItem>& week, int isoWeekday);
std::string TextOfWeekday(int isoWeekday);

}  // namespace LoginWeek
