#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"

namespace {

TEST(Quests, AreReadAsTheServerWritesThem) {
    const auto tier = BaseRequest::ParseResponseOrMessage<AchievementTier>(R"({"tierId": "first", "achievements": [
        {"questId": "frost", "locId": "STR_A", "nameLocId": "STR_B", "slot": "hard", "type": "fixed_journey",
         "currentScore": 3, "targetScore": 12, "expiryTimestamp": 86400000, "infoDeeplinkIconId": "icon",
         "extraParams": {"unitIdCombo": ["sFrost", "uMortar"]},
         "rewardOptions": [[{"currencyType": "questPoints", "amountToGive": 35}], [{"unitId": "sFrost"}]]}]})");
    ASSERT_EQ(tier.achievements.size(), 1u);
    const Quest& quest = tier.achievements.front();
    EXPECT_EQ(quest.ProgressPercentage(), 0.25f);
    EXPECT_TRUE(quest.IsOngoing());
    EXPECT_EQ(quest.ExpiryTime(), QM::DateTime(std::chrono::hours(24)));
    EXPECT_EQ(quest.infoDeeplinkIconId, "icon");
    EXPECT_THAT(quest.extraParams.unitIdCombo, testing::ElementsAre("sFrost", "uMortar"));
    ASSERT_EQ(quest.rewardOptions.size(), 2u);
    EXPECT_EQ(quest.rewardOptions[0][0].AmountToGive(), 35);
    EXPECT_EQ(Quest{}.ProgressPercentage(), 1) << "a target of 0 is reached";
}

TEST(DailyLoginRewards, AreAvailableOnceADay) {
    struct {
        const char* week;
        bool available;
    } const rows[] = {
        {R"({"lastClaimDay": 19000, "daysSinceEpochToday": 19001})", false},
        {R"({"daysSinceEpochToday": 19001, "rewardsForWeek": [{}], "dailyLoginReward": {}})", true},
        {R"({"lastClaimDay": 19000, "daysSinceEpochToday": 19001, "rewardsForWeek": [{}], "dailyLoginReward": {}})",
         true},
        {R"({"lastClaimDay": 19001, "daysSinceEpochToday": 19001, "rewardsForWeek": [{}], "dailyLoginReward": {}})",
         false},
    };
    DailyLoginRewardsProvider gifts;
    EXPECT_FALSE(gifts.IsRewardAvailable());
    for (const auto& row : rows) {
        gifts.SetDailyLoginRewardsData(BaseRequest::ParseResponseOrMessage<DailyLoginRewardsWeek>(row.week));
        EXPECT_EQ(gifts.IsRewardAvailable(), row.available) << row.week;
    }
}

}  // namespace
