#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/ui_text.h"
#include "tests/game/client/application/real_client.h"

namespace {

class CutOffClaim : public testing::Test, public RealClient {
protected:
    static std::int64_t Gold() { return PlayerManager::Player().GetCurrencyCount(CurrencyType::softCurrency); }
    // Those of a match's reward: gifts are asked for in the same way, without being tracked.
    std::ptrdiff_t ClaimsSeen() {
        return std::ranges::count_if(Levers().RequestsSeen(), [](const server::Levers::SeenRequest& request) {
            return request.key == "ConsumePendingRewards" && request.attributes["useTrackedResponses"].AsInt() != 0;
        });
    }
};

TEST_F(CutOffClaim, AMatchsRewardIsPaidOnceAndShownAtHomeOnce) {
    constexpr int c_reward = 20;
    const std::string dialog = "DLG_TrackedResponseRecovery";
    EnterFrontEnd();
    const std::int64_t before = Gold();
    EnterBattle();
    Wait(1);
    Levers().LoseNextAnswer("ConsumePendingRewards");
    GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
    Await("the claim", [&] { return ClaimsSeen() == 1; });
    EXPECT_EQ(Gold(), before);

    Restart();
    Await("the recovered reward", [&] {
        GoOn();
        return FindInReach(dialog + "/Collect") != nullptr;
    });
    EXPECT_EQ(State(), GameStates::FrontEnd);
    EXPECT_THAT(Find(dialog + "/Body")->GetComponent<UIText>()->Text(), testing::HasSubstr(std::to_string(c_reward)));
    Tap(dialog + "/Collect");

    for (const bool restarts : {false, true}) {
        SCOPED_TRACE(restarts);
        if (restarts) Restart();
        EnterFrontEnd();  // never, while that dialog waits
        Wait(5);
        EXPECT_FALSE(Find(dialog));
        EXPECT_EQ(Gold(), before + c_reward);
        EXPECT_EQ(ClaimsSeen(), 0);
    }
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
