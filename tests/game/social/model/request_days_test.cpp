#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "game/online/requests/server_time.h"
#include "game/social/model/donations/card_donation_helper.h"

namespace {

// Epic cards are for the weekend of wherever the player lives; countdowns run to a moment.
TEST(CardRequestDays, FollowThePlayersOwnClock) {
    const struct {
        const char* now;
        float clientOffset;  // hours
        bool isWeekend;
        const char* change;
    } cases[] = {{"2026-12-26T10:00:00Z", 0, true, "2026-12-28T00:00:00Z"},   // a Saturday
                 {"2026-12-27T23:59:00Z", 0, true, "2026-12-28T00:00:00Z"},   // Sunday's last minute
                 {"2026-12-25T23:59:00Z", 0, false, "2026-12-26T00:00:00Z"},  // Friday's
                 {"2026-12-28T00:00:00Z", 0, false, "2027-01-02T00:00:00Z"},
                 {"2026-12-25T23:30:00Z", 1, true, "2026-12-27T23:00:00Z"},  // it is Saturday already, further east
                 {"2026-12-26T03:00:00Z", -5, false, "2026-12-26T05:00:00Z"}};
    for (const auto& [now, clientOffset, isWeekend, change] : cases) {
        const QM::DateTime time = *QM::DateTimeHelper::ParseISOString(now);
        ServerTime::SetServerTime(static_cast<std::int64_t>(QM::DateTimeHelper::ToUnixTime_Milliseconds(time)));
        ServerTime::SetClientOffset(clientOffset);
        EXPECT_EQ(CardDonationHelper::IsLocalWeekend(), isWeekend) << now;
        const auto difference = CardDonationHelper::EndOfWeekOrWeekend() - *QM::DateTimeHelper::ParseISOString(change);
        EXPECT_EQ(std::chrono::duration_cast<std::chrono::seconds>(difference).count(), 0) << now;
    }
    engine::ResetProcess();
}

}  // namespace
