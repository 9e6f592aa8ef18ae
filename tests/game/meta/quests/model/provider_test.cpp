#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/match/surroundings/match_requests.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/player/model/player_manager.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;

constexpr const char* c_fetch = "Quests_GetDailyQuests";
constexpr const char* c_report = "Quests_SignalProgress";

class QuestsOfPlayer : public testing::Test, public TestClient {
protected:
    QuestsOfPlayer() {
        SignIn();
        Messaging::AddListener(Messages::OnDailyQuestsReceived, this, &QuestsOfPlayer::OnDailyQuestsReceived);
    }
    void OnDailyQuestsReceived(const std::vector<Quest>& quests) {
        ++timesTold;
        last = quests;
    }

    static engine::Ref<QuestsProvider> Provider() { return QuestsProvider::Instance(); }
    // As far as the server can tell.
    void Win() {
        const Json match = Ask("Matchmaking_StartBotMatch", R"({"type": 1})").ScriptData()["botData"];
        Ask("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", match["botMatchSessionId"]}}).ToText());
        GSRequestTracker::Send(Matchmaking_EndBotMatchRequest(0, 3, 0));
        RunFor(1);
    }
    std::size_t Sent(const char* key) { return RequestsSeen(key).size(); }

    int timesTold = 0;
    std::vector<Quest> last;
};

TEST_F(QuestsOfPlayer, ComeWithTheSignInAndWithOtherAnswers) {
    ASSERT_EQ(Provider()->CurrentDailyQuests().size(), 3u);
    EXPECT_GT(Provider()->RerollTime(), 0);
    EXPECT_EQ(Provider()->CurrentCycledCometDetail().cometType, "shopComet1");
    Win();
    ASSERT_EQ(timesTold, 1) << "the battle's answer has them";
    EXPECT_TRUE(last.front().IsReadyToClaim());
    EXPECT_EQ(Provider()->GetClaimableDailyQuestCount(), 1);
    EXPECT_EQ(last.front().LocalizedTitle(), "First victory");
}

}  // namespace
