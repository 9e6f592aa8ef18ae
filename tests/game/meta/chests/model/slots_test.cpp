#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/online/requests/server_time.h"

#include "tests/game/client/online/test_client.h"

namespace {

constexpr std::int64_t c_minute = 60'000;

struct ChestSlots : testing::Test, TestClient {
    ChestSlots() {
        SignIn();
        GachaDefinition threeHours;
        threeHours.gachaBoxType = "threeHours";
        threeHours.unlockDuration = 3 * 3600;
        GachaDefinitions::Instance().AddOrUpdateGachaDefinition(threeHours);
    }

    static MatchWinGachaBox Unlocking(const char* kind, std::int64_t endsIn, std::int64_t duration) {
        MatchWinGachaBox chest;
        chest.gachaBoxType = kind;
        chest.isUnlocking = true;
        chest.unlockStartTime = ServerTime::UnixMillisecondsNow() + endsIn - duration;
        return chest;
    }
};

}  // namespace

TEST_F(ChestSlots, CostWhatTheTimeLeftIsWorth) {
    const struct {
        const char* kind;
        std::int64_t minutesLeft;
        int price;
    } cases[] = {{"threeHours", 61, 13}, {"threeHours", 1, 1}, {"threeHours", -5, 0}, {"unheardOf", 121, 25}};
    for (const auto& slot : cases) {
        const std::int64_t duration = (std::string(slot.kind) == "unheardOf" ? 24 : 3) * 60 * c_minute;
        const MatchWinGachaBox chest = Unlocking(slot.kind, slot.minutesLeft * c_minute - 1000, duration);
        EXPECT_EQ(GetNowHardCurrencyCost(chest), slot.price) << slot.kind << slot.minutesLeft;
        EXPECT_EQ(chest.IsUnlockCompleted(), slot.minutesLeft < 0);
    }
    MatchWinGachaBox stored;
    stored.gachaBoxType = "threeHours";
    EXPECT_EQ(GetNowHardCurrencyCost(stored), 36);
    EXPECT_TRUE(Unlocking("threeHours", 20 * c_minute + 500, 3 * 60 * c_minute).AboveMinimumTimeForAdverts());
    EXPECT_FALSE(Unlocking("threeHours", 20 * c_minute - 500, 3 * 60 * c_minute).AboveMinimumTimeForAdverts());
    const MatchWinGachaBox done = Unlocking("threeHours", -c_minute, 3 * 60 * c_minute);
    EXPECT_EQ(done.EndTime() - done.StartTime(), std::chrono::hours(3));
    ServerTime::Forget();
    EXPECT_EQ(GetNowHardCurrencyCost(done), 36);
    EXPECT_TRUE(done.TimerIncomplete()) << "nobody knows";
}
