/*
 * Checks when the player may be asked for a rating: once for each release and at most three times
 * in 365 days. The past requests are kept as a list of timestamps in the stored settings, and the
 * clock and the release are set by hand to move through the rules.
 */
#include "game/platform/model/rating.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/core/core_types.h"
#include "game/core/settings/settings.h"

namespace {

using namespace std::chrono;

class Ratings : public testing::Test {
protected:
    Ratings() {
        QM::RegisterCoreTypes();
        engine::Content::Open();
        engine::Clock::SetUtcNow(sys_days(2026y / January / 1));
    }
    ~Ratings() override { engine::ResetProcess(); }
    static bool AskIn(const std::string& release) {
        QM::Settings::Instance().ReleaseVersion = release;
        if (!Rating::CanRequestRating()) return false;
        // Only a permitted request is recorded, so refused attempts use up none of the three.
        Rating::RecordRatingRequest();
        return true;
    }
};

TEST_F(Ratings, OnceAReleaseAndThreeTimesAYear) {
    EXPECT_TRUE(AskIn("1.0.0"));
    EXPECT_FALSE(AskIn("1.0.0"));
    EXPECT_TRUE(AskIn("1.1.0"));
    EXPECT_TRUE(AskIn("1.2.0"));
    EXPECT_FALSE(AskIn("1.3.0"));
    engine::Clock::SetUtcNow(sys_days(2027y / January / 1));
    EXPECT_EQ(Rating::GetRatingRequests().size(), 3u) << "365 days to the moment still count";
    engine::Clock::SetUtcNow(sys_days(2027y / January / 1) + seconds(1));
    EXPECT_TRUE(AskIn("1.3.0"));
    // The three requests from 2026 have been dropped from storage, leaving only the one just made.
    EXPECT_EQ(engine::StoredSettings::GetText("AllRatingRequests"), R"({"Timestamps":[134432352010000000]})");
}

TEST_F(Ratings, DamagedTimesCountAsNone) {
    // Broken text, a root or a member of the wrong kind, and entries that are no numbers or are
    // far beyond 64 bits all give an empty list instead of an error.
    for (const char* const stored : {"{", "[1]", R"({"Timestamps":7})", R"({"Timestamps":["now",null,1e30]})"}) {
        engine::StoredSettings::SetText("AllRatingRequests", stored);
        EXPECT_TRUE(Rating::GetRatingRequests().empty()) << stored;
    }
}

}  // namespace
