#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/social/presence/presence.h"
#include "game/social/ui/panels/match_invite_prompt.h"
#include "tests/game/social/ui/guild_member.h"

namespace {

// The strip that offers challenges, which the test writes down.
class ChallengeStrip : public GuildMember {
protected:
    static void Challenge(const std::string& sender, int secondsAgo = 0) {
        using services::Json;
        Json bundles = Json::Array();
        for (std::size_t i = 0; i < MatchContent::Get().OnDevice().size(); ++i) bundles.Add(1);
        FeedEventData event;
        event.id = sender;
        event.type = FeedEventPrivateMatchInvite::c_eventType;
        event.timeStamp = ServerTime::UnixMillisecondsNow() - secondsAgo * 1000;
        event.expireAt = event.timeStamp + 600'000;
        event.payload = Json::Object(
            {{"senderId", sender},
             {"senderDisplayName", sender},
             {"matchGroup", "g"},
             {"bundleData", Json::Object({{"playerBundles", bundles}, {"playerDeckBundles", Json::Array()}})}});
        Store().UpdateFeedEvent(FeedType::Player, MyId(), event, false);
    }
    static void Withdraw(const std::string& sender) {
        FeedEventData event;
        event.id = sender;
        Store().UpdateFeedEvent(FeedType::Player, MyId(), event, true);
    }
};

TEST_F(ChallengeStrip, OffersOneAfterTheOtherAndForgetsWhatWasWithdrawn) {
    Challenge("Ada");
    const engine::SceneObject& strip = Place("frontend/feed/challenge_strip");
    Challenge("Ben");
    Challenge("Eve");
    RunFor(1);
    EXPECT_THAT(Says(strip, "Challenge"), testing::HasSubstr("Ada"));
    PartOf<PrivateUnrankedMatchInvitePrompt>(strip, strip.Name()).OnSelectionMade(false);
    RunFor(1.5);
    EXPECT_THAT(Says(strip, "Challenge"), testing::HasSubstr("Ben"));
    EXPECT_EQ(RequestsSeen("Matchmaking_AcknowledgePrivateUnrankedMatch").size(), 1u);
    Withdraw("Ben");
    RunFor(1.5);
    EXPECT_THAT(Says(strip, "Challenge"), testing::HasSubstr("Eve"));
    EXPECT_EQ(RequestsSeen("Matchmaking_AcknowledgePrivateUnrankedMatch").size(), 1u);
}

TEST_F(ChallengeStrip, KeepsSilentAboutOneWhoseTimeWasUpWhileItWaited) {
    Challenge("Ada", 60);
    const engine::SceneObject& strip = Place("frontend/feed/challenge_strip");
    EXPECT_FALSE(RunUntil([&] { return !Says(strip, "Challenge").empty(); }, 2));
    EXPECT_EQ(RequestsSeen("Matchmaking_AcknowledgePrivateUnrankedMatch").size(), 1u);
}

TEST_F(ChallengeStrip, CannotBeAnsweredWhileSomebodyHoldsALock) {
    const engine::SceneObject& strip = Place("frontend/feed/challenge_strip");
    Challenge("Ada");
    RunFor(1);
    const auto& accept = PartOf<UIButton_Cor>(strip, "Yes");
    EXPECT_TRUE(accept.Interactable());
    engine::SceneObject& owner = engine::SceneObject::New("Owner");
    MatchInviteLocks::Add(owner);
    RunFor(0.1);
    EXPECT_FALSE(accept.Interactable());
    engine::DestroyNow(&owner);
    RunFor(0.1);
    EXPECT_TRUE(accept.Interactable()) << "a lock ends with its owner";
}

}  // namespace
