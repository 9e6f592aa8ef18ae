/*
 * Checks how many adverts a placement allows under a cap per day or interval and under a second,
 * shorter pacing limit. The clock is set by hand, and Watch takes adverts until the next is
 * refused. Counts outlive the AdvertisingData object because they are kept in the stored settings,
 * which Restart relies on.
 */
#include "game/platform/model/adverts/advertising_data.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"

namespace {

using namespace std::chrono;

class AdvertLimits : public testing::Test {
protected:
    AdvertLimits() {
        // With the local offset of two hours it is noon on the device, so its day ends at 22:00
        // UTC and not at midnight UTC.
        GoTo(hours(10));
        engine::Clock::SetLocalOffset(hours(2));
    }
    ~AdvertLimits() override { engine::ResetProcess(); }

    void GoTo(seconds time) { engine::Clock::SetUtcNow(sys_days(2026y / December / 27) + time); }
    void Restart() { m_data.emplace(m_settings); }
    AdvertisingData& With(AdvertSettings::PlacementSettings placement) {
        m_settings.placementSettings["P"] = placement;
        return m_data.emplace(m_settings);
    }
    int Watch() {  // as many as are allowed, up to nine
        int watched = 0;
        // The bound of nine ends the loop for a placement without a limit.
        for (; watched < 9 && m_data->CanWatchAdvert("P"); ++watched) m_data->WatchedAdvert("P");
        return watched;
    }

    AdvertSettings m_settings;
    std::optional<AdvertisingData> m_data;
};

TEST_F(AdvertLimits, OfADayEndWithIt) {
    With({.cappingLimit = 2, .isCappingDaily = true});
    EXPECT_EQ(Watch(), 2);
    Restart();
    EXPECT_EQ(Watch(), 0);
    GoTo(hours(22) - seconds(1));
    EXPECT_EQ(Watch(), 0) << "the device's day has a second left";
    GoTo(hours(22));
    EXPECT_EQ(Watch(), 2);
}

TEST_F(AdvertLimits, OfAnIntervalBeginAnewWhenSomebodyAsks) {
    With({.cappingLimit = 1, .cappingSecondsTimeInterval = 3600});
    EXPECT_EQ(Watch(), 1);
    // Exactly 3600 seconds after the first advert the old interval still holds. The next begins
    // when it is asked for at 11:10, not at 11:00, so at 12:10 it is again just short of its end.
    GoTo(hours(11));
    EXPECT_EQ(Watch(), 0);
    GoTo(hours(11) + seconds(600));
    EXPECT_EQ(Watch(), 1);
    GoTo(hours(12) + seconds(600));
    EXPECT_EQ(Watch(), 0);
}

TEST_F(AdvertLimits, PacingHoldsBesideTheCap) {
    With({.cappingLimit = 3, .isCappingDaily = true, .pacingLimit = 2, .pacingSecondsTimeInterval = 600});
    // Pacing stops the third advert although the cap has room for it. 601 seconds later pacing
    // would allow two, but the cap has only one left.
    EXPECT_EQ(Watch(), 2);
    GoTo(hours(10) + seconds(601));
    EXPECT_EQ(Watch(), 1);
    m_data->ResetData();
    EXPECT_EQ(Watch(), 2);
}

TEST_F(AdvertLimits, NoneAndNever) {
    With({.cappingLimit = -1});
    EXPECT_EQ(Watch(), 9);
    With({.cappingLimit = 0});
    EXPECT_EQ(Watch(), 0);
    // A placement without settings is refused, and reporting an advert for it must do no harm.
    EXPECT_FALSE(m_data->CanWatchAdvert("unknown"));
    m_data->WatchedAdvert("unknown");
}

TEST_F(AdvertLimits, AClockThatWasAheadOrADamagedTimeBarsNothing) {
    engine::Clock::SetUtcNow(sys_days(2031y / January / 1));
    // Adding this interval to the current time would overflow. The limits stored in 2031 must also
    // not hold once the clock is back in 2026.
    With({.cappingLimit = 1, .isCappingDaily = true, .pacingLimit = 1, .pacingSecondsTimeInterval = INT64_MAX});
    EXPECT_EQ(Watch(), 1);
    GoTo(hours(10));
    EXPECT_EQ(Watch(), 1);
    engine::StoredSettings::SetText("Advertising.P.DailyResetTime", "tomorrow");
    engine::StoredSettings::SetText("Advertising.P.PacingResetTime", "");
    Restart();
    EXPECT_EQ(Watch(), 1);
}

}  // namespace
