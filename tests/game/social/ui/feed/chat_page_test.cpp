#include <gmock/gmock.h>

#include "engine/canvas/text_input.h"
#include "engine/device/input.h"
#include "engine/window/window.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/social/ui/feed/player_feed.h"
#include "game/ui/skin/label_faults.h"
#include "tests/game/client/frontend/told_feed.h"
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
    static std::vector<std::string> Lines() {
        std::vector<std::string> lines;
        for (const auto& panel : Feed().EventPanels()) {
            const auto* const line = dynamic_cast<const FeedEventChat*>(panel->FeedEvent().get());
            if (line) lines.push_back(line->ChatMessage());
        }
        return lines;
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

TEST_F(ChatPage, ALineIsSentAndTheNextCanBeTypedAtOnce) {
    EnterChat();
    Field().SetText("Hello foxes!");
    Feed().SendUserMessage();
    Await("the line", [] { return Lines() == std::vector<std::string>{"Hello foxes!"}; });
    EXPECT_EQ(Field().Text(), "");
    EXPECT_TRUE(Field().IsEditing());

    ToldFeed(FeedType::Guild)
        .Tell("chat", R"({"msg": "Welcome! Who wants to fight a round with me before the comet is full?"})", 0);
    LookAt("chat");
}

TEST_F(ChatPage, WhoReadsStaysInPlaceThroughALostConnection) {
    constexpr int c_lines = 9;  // more at once are refused
    EnterChat();
    for (int i = 0; i < c_lines; ++i) {
        Field().SetText("Line " + std::to_string(i));
        Feed().SendUserMessage();
        Await("the line", [&] { return Lines().size() == static_cast<std::size_t>(i) + 1; });
    }
    Tap("SocialScreen/Filter");
    Field().SetText("Half a li");
    At("SocialScreen/Feed").GetComponent<engine::ScrollView>()->SetNormalizedPosition(engine::Axis::Vertical, 0.5f);
    Wait(1);
    const std::vector<std::string> before = Lines();
    const std::string filter = TextAt("SocialScreen/Filter/Label");
    const FeedEventPanel& read = *Feed().EventPanels().at(c_lines / 2);
    const float height = read.transform().Position().y;

    Levers().SetOffline(true);
    Await("the notice", [] { return UIConnectionLostPopup::Get().IsShown(); });
    Wait(5);
    Levers().SetOffline(false);
    Await("the connection", [] { return !UIConnectionLostPopup::Get().IsShown() && Store().LocalPlayerIsInGuild(); });
    Await("the feed", [] { return Store().GetFeed(FeedType::Guild, Store().CurrentGuildId()) != nullptr; });
    Wait(3);
    EXPECT_EQ(Lines(), before);
    EXPECT_NEAR(read.transform().Position().y, height, 0.01f);
    EXPECT_EQ(Field().Text(), "Half a li");
    EXPECT_EQ(TextAt("SocialScreen/Filter/Label"), filter);
}

TEST_F(ChatPage, TheOwnFeedUnfoldsABattleAndTellsThatItIsLost) {
    EnterChat();
    Tap("SocialScreen/OwnFeed");
    Await("the dialog", [] { return Dialog() == "DLG_PlayerFeed"; });
    LookAt("own_feed_empty");
    ToldFeed(FeedType::Player).TellMatch(0);
    Wait(1);
    const auto& panels = At("DLG_PlayerFeed/Feed").GetComponent<UIPanel_Feed>()->EventPanels();
    ASSERT_FALSE(panels.empty());
    Tap("DLG_PlayerFeed/Head");
    LookAt("own_feed");
}

TEST_F(ChatPage, TheLastBattleIsWatchedAgainFromWhereItWasShared) {
    EnterAsFounder();
    EnterBattle();
    GameManager& match = *GameManager::Instance();
    match.GetMatchController()->EndByServer(match.GetLocalPlayer());
    Await("the results", [] { return State() != GameStates::InGame; });
    GoHome();
    Tap("OpenFeed");
    Tap("DLG_PlayerFeed/Head");
    AwaitInReach("DLG_PlayerFeed/Watch");
    LookAt("own_feed_battle");
    const auto isRefused = [](const char* button, const char* why) {
        Tap(std::string("DLG_PlayerFeed/") + button);
        AwaitInReach("Question/OK");
        const auto labels = At("Question").GetComponentsBelow<UIText>();
        EXPECT_TRUE(std::ranges::count(labels, QM::Text::Get(why), &UIText::Text)) << why;
        Tap("Question/OK");
    };
    isRefused("Share", "STR_SOCIAL_SHARE_REPLAY_NOGUILD");
    At("DLG_PlayerFeed/Watch").GetComponent<UIButton_Base>()->SetInteractable(false);  // as one of another version
    isRefused("Watch", "STR_SOCIAL_REPLAY_UNAVAILABLE");

    Join("foxes");
    Tap("DLG_PlayerFeed/Share");
    Tap("Question/OK");
    Await("the guild's chat", [] { return Dialog().empty() && Find("SocialScreen/Feed/Head"); });
    Tap("SocialScreen/Feed/Head");
    Tap("SocialScreen/Feed/Watch");
    Await(
        "the replay", [] { return GameManager::Instance()->IsInGameplayState(); }, 120);
}

TEST_F(ChatPage, ALineThatFailsComesBack) {
    EnterChat();
    Levers().FailNext("Feeds_PostGuildChat", "SERVER_ERROR");
    Tap("SocialScreen/Line");
    Type("Hello foxes!");
    Press(engine::Key::Enter);
    Wait(1);
    EXPECT_EQ(std::ranges::count(Levers().RequestsSeen(), "Feeds_PostGuildChat", &server::Levers::SeenRequest::key), 1);
    EXPECT_EQ(Field().Text(), "Hello foxes!");
    EXPECT_TRUE(Lines().empty());

    // Without an answer the chat tells whether it has arrived.
    Levers().LoseNextRequest("Feeds_PostGuildChat");
    Press(engine::Key::Enter);
    Wait(1);
    EXPECT_EQ(Field().Text(), "");
    Await("the lost line", [] { return Field().Text() == "Hello foxes!"; });
    Levers().LoseNextAnswer("Feeds_PostGuildChat");
    Press(engine::Key::Enter);
    Wait(12);
    EXPECT_EQ(Lines(), std::vector<std::string>{"Hello foxes!"});
    EXPECT_EQ(Field().Text(), "");
}

TEST_F(ChatPage, WhoIsNewIsToldWhenHeMayAskForCards) {
    EnterChat();
    Tap("SocialScreen/Ask");
    Await("the reason", [] { return Dialog() == "DLG_Info"; });
    EXPECT_THAT(DialogText(), testing::HasSubstr("1"));
    Tap("DLG_Info/Button");
    Levers().MoveClock(std::chrono::milliseconds(std::chrono::hours(1)).count());
    Wait(60);  // by then some answer has told the time
    Tap("SocialScreen/Ask");
    Await("the cards", [] { return Dialog() == "DLG_CardRequestUnitPicker"; });
}

// Of his guild, and of who invites him.
TEST_F(ChatPage, EachQuestionIsAnsweredByATap) {
    const auto sent = [this](const std::string& key) {
        const auto seen = Levers().RequestsSeen();
        const auto found = std::ranges::find(seen, key, &server::Levers::SeenRequest::key);
        return found == seen.end() ? services::Json() : found->attributes;
    };
    const auto awaitSent = [&](const std::string& key) {
        Await(key, [&] { return !sent(key).IsNull(); });
        return sent(key);
    };
    EnterChat();
    ToldFeed(FeedType::Guild).Tell("membershipInvite", "{}", 0);
    Tap("SocialScreen/Feed/Profile");
    EXPECT_EQ(awaitSent("Player_GetSocialProfile")["targetPlayerId"], "Ada");
    GoOn();
    ToldFeed(FeedType::Guild).Tell("chat", R"({"msg": "Let me in!"})", 0);
    Tap("SocialScreen/Feed/Bubble");
    const auto profiles = [this] {
        return std::ranges::count(Levers().RequestsSeen(), "Player_GetSocialProfile",
                                  &server::Levers::SeenRequest::key);
    };
    Await("who has written that", [&] { return profiles() == 2; });
    GoOn();
    Tap("SocialScreen/Feed/Yes");
    EXPECT_EQ(awaitSent("Guilds_AcknowledgeJoinRequest")["requestingPlayerId"], "Ada");
    GoHome();

    ToldFeed(FeedType::Player).Tell("membershipInvite", R"({"guildId": "owls", "guildName": "Owls"})", 0);
    Tap("OpenFeed");
    Tap("DLG_PlayerFeed/No");
    EXPECT_EQ(awaitSent("Guilds_AcknowledgeGuildInvite")["approved"], 0);
    ToldFeed(FeedType::Player).TellChallenge();
    const auto refusals = [] { return FindAll("DLG_PlayerFeed/No"); };
    Await("the challenge", [&] { return refusals().size() == 2; });
    Wait(1);
    const engine::Vec2 lowest = MiddleOf(*refusals().back());
    Drag(lowest, lowest);
    EXPECT_EQ(awaitSent("Matchmaking_AcknowledgePrivateUnrankedMatch")["accepted"], 0);
}

}  // namespace
