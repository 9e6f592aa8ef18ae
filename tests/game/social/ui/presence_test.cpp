#include "engine/base/work_done.h"
#include "game/core/text/text.h"
#include "game/online/requests/server_time.h"
#include "game/social/model/players/social_presence.h"
#include "game/social/ui/members/guild_member_row.h"
#include "game/social/ui/members/player_presence_indicator.h"
#include "game/social/ui/social_ui_types.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "tests/game/social/ui/guild_member.h"
#include "tests/game/ui/test_widgets.h"

namespace {

class PresenceTest : public WidgetsTest {
protected:
    PresenceTest() {
        RegisterSocialUITypes();
        WriteTexts(R"(<Str ID="STR_SOCIAL_LASTSEEN_UNKNOWN" Loc="?"/><Str ID="STR_SOCIAL_LASTSEEN_NEVER" Loc="never"/>
                      <Str ID="STR_SOCIAL_LASTSEEN_SECONDS" Loc="{0} s"/><Str ID="STR_SOCIAL_LASTSEEN_HOURS" Loc="{0} h"/>
                      <Str ID="STR_SOCIAL_LASTSEEN_MINUTES" Loc="{0} min"/>
                      <Str ID="STR_SOCIAL_LASTSEEN_DAYS" Loc="{0} d"/><Str ID="STR_SOCIAL_LASTSEEN_INVALID" Loc="-"/>)");
    }
};

TEST_F(PresenceTest, TheLabelTellsHowLongAgoSomebodyWasHere) {
    Make(R"({"place": "fill", "components": [
                {"class": "PlayerPresenceIndicator", "m_presenceOffline": "./"}, {"class": "UIText"}]})");
    auto& indicator = The<PlayerPresenceIndicator>();
    QM::Text::LoadAndRegisterBlock(QM::Text::c_mainBlock);
    constexpr std::int64_t now = 1'796'083'200'000;
    ServerTime::SetServerTime(now);
    ServerTime::SetClientOffset(0);
    constexpr std::int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    const std::pair<std::int64_t, const char*> cases[] = {{-1, "?\n"},
                                                          {0, "0 s\n"},
                                                          {119, "119 s\n"},
                                                          {120, "2 min\n"},
                                                          {2 * hour - 1, "119 min\n"},
                                                          {2 * hour, "2 h\n"},
                                                          {2 * day - 1, "47 h\n"},
                                                          {2 * day, "2 d\n"},
                                                          {2000 * day - 1, "1999 d\n"},
                                                          {2000 * day, "never"}};
    for (const auto& [secondsAgo, text] : cases) {
        const SocialPlayer player(SocialPlayerData{.id = "p", .lastSeen = now - secondsAgo * 1000});
        indicator.Refresh(&player);
        EXPECT_EQ(The<UIText>().Text(), text);
    }
    const SocialPlayer other(SocialPlayerData{.id = "q", .lastSeen = now - 5000});
    indicator.Refresh(&other);
    indicator.Refresh(nullptr);
    EXPECT_EQ(The<UIText>().Text(), "-\n");
    indicator.Refresh(&other);
    EXPECT_EQ(The<UIText>().Text(), "5 s\n") << "written anew, though the seconds are the same";
}

class MembersAtRest : public GuildMember {};

TEST_F(MembersAtRest, OnlyHaveTheSecondsOfWhoHasJustLeftWrittenAnew) {
    std::vector<SocialPlayerData> others;
    for (const int secondsAgo : {30, 18'000, 18'001, 18'002, 18'003, 18'004, 900'000}) {
        others.push_back(PlayerOf("left " + std::to_string(secondsAgo), GuildRole::Member));
        others.back().presence = "OFFLINE";
        others.back().lastSeen -= secondsAgo * 1000;
    }
    SocialPresenceModel::Instance()->MarkInterested(true);  // else the list asks the server, which has no such guild
    RunFor(0.1);
    BeIn(GuildRole::Leader, others);
    const engine::SceneObject& page = Place("frontend/guild/profile");
    EXPECT_EQ(page.GetComponentsBelow<GuildMemberRow>().size(), others.size() + 1);
    RunFor(4);
    const engine::WorkDone before = engine::WorkDone::SoFar();
    RunFor(3);
    const engine::WorkDone done = engine::WorkDone::Since(before);
    EXPECT_GT(done.meshes, 0);
    EXPECT_LE(done.meshes, 4);
}

TEST_F(MembersAtRest, SeeWhoComesBackInTheOpenList) {
    SocialPlayerData bea = PlayerOf("bea", GuildRole::Member);
    bea.presence = "OFFLINE";
    bea.lastSeen -= 30 * 60 * 1000;
    SocialPresenceModel::Instance()->MarkInterested(true);
    RunFor(0.1);
    BeIn(GuildRole::Leader, {bea});
    const engine::SceneObject& page = Place("frontend/guild/profile");
    const auto isShownAsHere = [&] {
        const auto rows = page.GetComponentsBelow<GuildMemberRow>();
        return std::ranges::all_of(rows, [](const GuildMemberRow* row) {
            const auto texts = row->sceneObject().GetComponentsBelow<UIText>();
            return std::ranges::count(texts, QM::Text::Get("STR_SOCIAL_PRESENCE_FE"), &UIText::Text) == 1;
        });
    };
    EXPECT_FALSE(isShownAsHere());
    Store().UpdateSocialPlayerPresence("bea", "FE");
    RunFor(0.5);
    EXPECT_TRUE(isShownAsHere());
    Store().UpdateSocialPlayerPresence("bea", "OFFLINE");
    EXPECT_FALSE(Store().GetPlayer("bea")->IsOnline());
}

class InviteButton : public GuildMember {};

TEST_F(InviteButton, ConfirmsATapForAMoment) {
    const engine::SceneObject& button = Place("frontend/guild/invite_button");
    RunFor(1.5);
    EXPECT_EQ(Says(button, "Label"), "<#FFFFFF>Invite ALL");
    button.GetComponent<UIButton_Cor>()->onClick_Enabled().Raise();
    RunFor(1.3);
    EXPECT_EQ(Says(button, "Label"), "<#33FF00>ALL Invited!");
    RunFor(0.3);
    EXPECT_EQ(Says(button, "Label"), "<#FFFFFF>Invite ALL");
}

}  // namespace
