#include <gmock/gmock.h>

#include "tests/game/client/application/real_client.h"

namespace {

class AccountInTheGame : public testing::Test, public RealClient {
protected:
    void TearDown() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    bool StartsWithWhatIsNew() {
        bool seen = false;
        Restart();
        Await("the front end", [&] {
            seen = seen || Find("DLG_WhatsNew");
            GoOn();
            return State() == GameStates::FrontEnd && IsUncovered();
        });
        Wait(2);
        return seen || Find("DLG_WhatsNew");
    }
};

TEST_F(AccountInTheGame, TheSecondStartShowsWhatIsNewAndNoOther) {
    EXPECT_FALSE(StartsWithWhatIsNew());
    EXPECT_TRUE(StartsWithWhatIsNew());
    EXPECT_FALSE(StartsWithWhatIsNew());
}

}  // namespace
