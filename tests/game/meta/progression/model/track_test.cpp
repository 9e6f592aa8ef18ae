#include <gtest/gtest.h>

#include "game/meta/progression/model/track/rewards.h"
#include "tests/game/client/online/test_client.h"

namespace {

class RewardTrack : public testing::Test, public TestClient {
protected:
    static RovorodRewardsProgressProvider& Track() { return *RovorodRewardsProgressProvider::Instance(); }
};

}  // namespace

// Without it there is no reward along the ladder, and no mark at home.
TEST_F(RewardTrack, IsAskedForUntilItIsThere) {
    SignIn();
    ASSERT_TRUE(RunUntil([] { return Track().IsReady(); }));
    for (const char* const request : {"Player_GetRovorodRewardProgress", "GetCombinedRovorodRewardDefinitions"}) {
        SCOPED_TRACE(request);
        for (int failures = 0; failures < 2; ++failures) Levers().FailNext(request, "SERVER_ERROR");
        Track().InvalidateAndRefresh();
        RunFor(1);
        EXPECT_FALSE(Track().IsReady());
        EXPECT_TRUE(RunUntil([] { return Track().IsReady(); }, 10));
        const std::size_t asked = RequestsSeen(request).size();
        RunFor(20);
        EXPECT_EQ(RequestsSeen(request).size(), asked);
    }
}
