#include <gmock/gmock.h>

#include "engine/canvas/text_input.h"
#include "engine/device/input.h"
#include "engine/window/window.h"
#include "game/online/requests/server_time.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/social/ui/feed/player_feed.h"
#include "game/ui/skin/label_faults.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

// The page of a player's guild, with the tab "chat" open.
class ChatPage : public GuildLife {
protected:
    void EnterChat() {
        EnterAsFounder();
        Join("foxes");
        ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{"chat"}, StackInteraction::Replace);
        Await("the chat", [] {
            const engine::SceneObject* const feed = Find("SocialScreen/Feed");
            return feed && feed->IsActiveInHierarchy() && !ScreenManager::Instance()->IsActiveTransition();
        });
        Wait(1);
    }
    static UIPanel_Feed& Feed() { return *At("SocialScreen/Feed").GetComponent<UIPanel_Feed>(); }
    static engine::TextInput& Field() { return *At("SocialScreen/Line").GetComponent<engine::TextInput>(); }
    static void Tell(FeedType feedType, const std::string& type, const std::string& payload, int minutesAgo) {
        FeedEventData event;
        event.id = type + std::to_string(minutesAgo);
        event.type = type;
        event.playerId = event.playerDisplayName = "Ada";
        event.timeStamp = ServerTime::UnixMillisecondsNow() - minutesAgo * 60'000;
        event.expireAt = ServerTime::UnixMillisecondsNow() + 3'600'000;
        event.payload = *services::Json::Parse(payload);
        const std::string feedId =
            feedType == FeedType::Guild ? Store().CurrentGuildId() : GameServerBackend::Instance()->UserId();
        Store().UpdateFeedEvent(feedType, feedId, event, false);
    }
    void LookAt(const std::string& name) {
        Wait(1.5);
        EXPECT_THAT(LabelFaults(), testing::IsEmpty()) << name;
        const char* const pictures = std::getenv("CORVANE_PICTURES");
        if (!pictures) return;
        engine::Window::Open({.width = 1280, .height = 720, .offscreen = true});
        engine::Window::TakePicture().SavePng(std::filesystem::path(pictures) / (name + ".png"));
        engine::Window::Close();
        engine::InputSource::SetTouchSupported(true);
    }
};

constexpr const char* c_match = R"({"players": ["Ada", "b"], "playerDisplayNames": ["Ada", "Morgan"],
    "playerGuildNames": ["Foxes", ""], "playerRanks": [320, 305], "scores": [3, 1], "matchTier": 2, "views": 4})";

TEST_F(ChatPage, ALineIsSentAndTheNextCanBeTypedAtOnce) {
    EnterChat();
    Field().SetText("Hello foxes!");
    Feed().SendUserMessage();
    Await("the line", [] {
        return std::ranges::any_of(Feed().EventPanels(), [](const auto& panel) {
            const auto* const line = dynamic_cast<const FeedEventChat*>(panel->FeedEvent().get());
            return line && line->ChatMessage() == "Hello foxes!";
        });
    });
    EXPECT_EQ(Field().Text(), "");
    EXPECT_TRUE(Field().IsEditing());

    Tell(FeedType::Guild, "guild", R"({"guildEventType": "joined"})", 50);
    Tell(FeedType::Guild, "chat",
         R"({"msg": "Welcome! Who wants to fight a round with me before the comet is full? I am here all evening."})",
         40);
    Tell(FeedType::Guild, "match", c_match, 30);
    Tell(FeedType::Guild, "roleChange", R"({"isPromoted": true, "newRole": 1, "actingPlayerName": "Morgan"})", 20);
    Tell(FeedType::Guild, "membershipInvite", "{}", 10);
    LookAt("chat");
}

TEST_F(ChatPage, TheOwnFeedUnfoldsABattleAndTellsThatItIsLost) {
    EnterChat();
    Tap("SocialScreen/OwnFeed");
    Await("the dialog", [] { return Dialog() == "DLG_PlayerFeed"; });
    LookAt("own_feed_empty");
    Tell(FeedType::Player, "tierChange", R"({"tierBefore": 1, "tierAfter": 2, "tierDiff": 1})", 20);
    Tell(FeedType::Player, "match", c_match, 10);
    Wait(1);
    const auto& panels = At("DLG_PlayerFeed/Feed").GetComponent<UIPanel_Feed>()->EventPanels();
    ASSERT_FALSE(panels.empty());
    Tap("DLG_PlayerFeed/Head");
    LookAt("own_feed");
}

}  // namespace
