/*
 * Gives a player one gift a day and multiplies it by how many days in a row came before. A claim
 * loads the streak, starts it anew if a day was missed, grants the gift and saves. Paying to
 * restore only moves the last day to yesterday, so that the next claim carries on. Days are plain
 * day numbers from the caller's DayAt. The data's check makes sure that each multiplier can be
 * read and leaves whole amounts, which the requests rely on.
 */
#include <algorithm>
#include <charconv>
#include <cmath>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/quests.h"
#include "server/rules/reward_items.h"

// A gift for each day. Days in a row make it grow.
namespace server {
namespace {

struct Streak {
    int64_t claims = 0;   // ever
    int64_t days = 0;     // in a row; keeps its length while it is broken
    int64_t lastDay = 0;  // 0: never

    // After a claim on day 100, the streak is whole on 101 and broken on 102. Someone who never
    // claimed has nothing to break.
    bool IsBrokenOn(int64_t today) const { return lastDay > 0 && today > lastDay + 1; }
};

Streak LoadStreak(Call& call) {
    const std::optional<Row> row =
        call.database.First("SELECT claims, days, last_day FROM login_streaks WHERE player = ?", {call.player.Id()});
    return row ? Streak{row->Int(0), row->Int(1), row->Int(2)} : Streak();
}

void SaveStreak(Call& call, const Streak& streak) {
    call.database.Run("INSERT OR REPLACE INTO login_streaks VALUES (?, ?, ?, ?)",
                      {call.player.Id(), streak.claims, streak.days, streak.lastDay});
}

// The whole text must be a number of at least 1: "1.5" is one, "1.5x" and "0.5" are not.
std::optional<double> ReadMultiplier(const std::string& text) {
    double number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end && number >= 1 ? std::optional(number) : std::nullopt;
}

// Takes the days before the gift, so the first gift of a streak uses entry 0. value() throws on a
// multiplier that cannot be read; CheckLoginWeek refuses such data beforehand.
double MultiplierAfter(const GameData& data, int64_t daysInARow) {
    return ReadMultiplier(AtOrLast(data.Property("DailyLoginRewards")["streakMultipliers"], daysInARow).AsString())
        .value();
}

// Works on a copy, so the week in the data keeps its plain amounts. Rounding removes the error of
// binary fractions: 100 times 1.1 comes out slightly above 110.
Json GiftOf(const GameData& data, int64_t day, int64_t daysInARow) {
    Json gift = data.File("login_week")["week"].At(static_cast<size_t>(WeekdayOf(day)));
    const double amount = gift["amountToGive"].AsDouble() * MultiplierAfter(data, daysInARow);
    gift["amountToGive"] = std::llround(amount);
    return gift;
}

Json GetWeek(Call& call) {
    const Streak streak = LoadStreak(call);
    const int64_t today = call.caller.DayAt(call.now);
    // Once today's gift is claimed, "days" already includes today. A streak of 4 then gives 3, and
    // the client sees the gift that was really paid, not tomorrow's multiplier.
    const int64_t before = streak.lastDay >= today ? streak.days - 1 : streak.days;  // without today
    return Json::Object({{"totalRewardsClaimed", streak.claims},
                         {"rewardsStreak", streak.days},
                         {"lastClaimDay", streak.lastDay},
                         {"rewardsForWeek", call.data.File("login_week")["week"]},
                         {"dailyLoginReward", GiftOf(call.data, today, streak.IsBrokenOn(today) ? 0 : before)},
                         {"daysSinceEpochToday", today},
                         {"unbrokenStreakReward", GiftOf(call.data, today, before)["amountToGive"]}});
}

// Needs a later day than the last one: turning the clock gains one gift in all.
Json ClaimGift(Call& call) {
    Streak streak = LoadStreak(call);
    const int64_t today = call.caller.DayAt(call.now);
    if (streak.lastDay >= today) throw Refusal("ALREADY_CLAIMED_TODAY");
    // With 4 days, last claimed on 100, a claim on 103 pays with the multiplier for 0 days and
    // saves a streak of 1. The gift must be worked out before today is added.
    if (streak.IsBrokenOn(today)) streak.days = 0;
    Json gift = GrantReward(call, call.player, GiftOf(call.data, today, streak.days));
    SaveStreak(call, {streak.claims + 1, streak.days + 1, today});
    CountDeed(call, call.player, deeds::kGiftClaimed, streak.days + 1);
    Json answer = Json::Object({{"Reward", gift}});
    if (call.Int("useResponseTracking")) {
        call.player.Track("dailyLoginRewards", gift);
        answer["trackedResponseId"] = gift["trackedResponseId"];
    }
    return answer;
}

// The price depends on the length of the broken streak, which is still stored, as only a claim
// resets it. With the last day set to yesterday, today's claim is neither refused nor takes the
// streak for broken.
Json RestoreStreak(Call& call) {
    Streak streak = LoadStreak(call);
    const int64_t today = call.caller.DayAt(call.now);
    if (!streak.IsBrokenOn(today)) throw Refusal("NOTHING_IS_BROKEN");
    const Json& price = call.data.Property("DailyLoginRewards")["restorePrice"];
    call.player.Spend(price["currencyType"].AsString(), AtOrLast(price["streakCost"], streak.days).AsInt());
    streak.lastDay = today - 1;
    SaveStreak(call, streak);
    return Json::Object({{"succeeded", true}});
}

void CheckLoginWeek(const DataCheck& file, const GameData& data) {
    const std::vector<Json>& multipliers = data.Property("DailyLoginRewards")["streakMultipliers"].Items();
    for (const DataCheck& gift : file["week"].Items(7, 7)) {
        CheckCurrency(gift["currencyType"]);
        const auto amount = static_cast<double>(gift["amountToGive"].Int(1));
        // Tries each amount with every multiplier: 5 times 1.5 is refused, 10 times 1.5 is fine.
        // The small tolerance allows for binary fractions. A multiplier that cannot be read counts
        // as 1 here, as the loop below reports it.
        const auto isWhole = [&](const Json& multiplier) {
            const double product = amount * ReadMultiplier(multiplier.AsString()).value_or(1);
            return std::abs(product - std::round(product)) < 1e-6;
        };
        gift["amountToGive"].Require(std::ranges::all_of(multipliers, isWhole), "a streak makes a fraction of it");
    }
    for (const Json& multiplier : multipliers) {
        file.Require(ReadMultiplier(multiplier.AsString()).has_value(),
                     "\"DailyLoginRewards\" multiplies by " + multiplier.ToText());
    }
}

}  // namespace

Feature LoginWeekFeature() {
    return {
        .name = "login week",
        .rules = {{"DailyLoginRewards_GetRewardData", {}, GetWeek},
                  {"DailyLoginRewards_ClaimReward", {Attribute::Flag("useResponseTracking").Optional()}, ClaimGift},
                  {"DailyLoginRewards_PayForRestore", {}, RestoreStreak}},
        .tables = {R"(CREATE TABLE login_streaks (player TEXT PRIMARY KEY, claims INTEGER, days INTEGER,
                       last_day INTEGER))"},
        .dataFile = "login_week",
        .checkData = CheckLoginWeek,
    };
}

}  // namespace server
