#include "game/core/text/text.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/ui/input/buttons/styled_button.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

// What a player sees of other guilds and players, all of them the server's residents.
class OthersSeen : public GuildLife {
protected:
    void SetUp() override {
        EnterAsFounder();
        Await("the guilds", [] { return Store().HasAnyGuildsFromSource(GuildSource::Recommended); });
    }
    static void Look(const std::string& guildId) {
        DialogDefinition_JoinGuild(Store().GetGuild(guildId)->Profile()).EnqueueNow();
        AwaitInReach("DLG_JoinGuild/Report");
    }
    static std::string JoinButton() {  // empty: there is none
        const engine::SceneObject* const button = Find("DLG_JoinGuild/Join");
        if (!button) return "";
        const auto& join = *button->GetComponent<StyledButton>();
        return join.Label()->Text() + (join.Interactable() ? "" : "-");
    }
};

TEST_F(OthersSeen, AGuildIsJoinedAskedOrOutOfReach) {
    Look("skylarks");
    EXPECT_EQ(JoinButton(), QM::Text::Get("STR_SOCIAL_GUILDS_BTN_JOIN_REQUEST"));
    GoHome();
    GuildProfileData demanding{.teamId = "best", .displayName = "The <b>Best", .minRankPoints = Me().RankPoints() + 1};
    Store().ApplyKnownGuilds(GuildSource::Leaderboard, {demanding});
    Look("best");
    EXPECT_EQ(JoinButton(), "");
    EXPECT_EQ(TextAt("PointsNeeded"), "200 / 201");
    GoHome();
    --demanding.minRankPoints;
    Store().ApplyKnownGuilds(GuildSource::Leaderboard, {demanding});
    Look("best");
    EXPECT_EQ(JoinButton(), QM::Text::Get("STR_SOCIAL_GUILDS_BTN_JOIN"));
    GoHome();
    Look("embers");
    Step("guild");
    Tap("DLG_JoinGuild/Join");
    Await("the guild", [] { return Store().CurrentGuildId() == "embers"; });
    Look("embers");
    EXPECT_EQ(JoinButton(), QM::Text::Get("STR_SOCIAL_GUILDS_BTN_JOIN") + "-");
}

TEST_F(OthersSeen, APlayerIsReportedWithAReasonAndWords) {
    Store().ShowArbitraryPlayerProfile("wren");
    Await("the figures", [] { return Find("DLG_RemotePlayerProfile/Figures") != nullptr; });
    Step("player");
    Tap("DLG_RemotePlayerProfile/Report");
    AwaitInReach("DLG_ReportToCS/BadName");
    Step("report");
    EXPECT_EQ(TextAt("DLG_ReportToCS/Body"), QM::Text::GetFormatted("STR_CS_REPORT_PLEASETELL", "Wren"));
    Tap("DLG_ReportToCS/Cheating");
    Tap("DLG_ReportToCS/What");
    Type("Too good.");
    Step("report_details");
    Tap("DLG_ReportToCS/Send");
    Await("the thanks", [] { return Dialog() == "DLG_General"; });
    const services::Json sent = Levers().RequestsSeen().back().attributes;
    EXPECT_EQ(sent["targetId"].AsString() + sent["reportType"].AsString() + sent["reportReason"].AsString() +
                  sent["reportDetail"].AsString(),
              "wrenPlayercheatingToo good.");
}

TEST_F(OthersSeen, AGuildIsReportedForItsName) {
    Look("embers");
    const std::string name = Store().GetGuild("embers")->Profile()->GuildDisplayName();
    Tap("DLG_JoinGuild/Report");
    AwaitInReach("DLG_ReportToCS/BadName");
    EXPECT_EQ(TextAt("DLG_ReportToCS/Body"), QM::Text::GetFormatted("STR_CS_REPORT_PLEASETELL", name));
    Tap("DLG_ReportToCS/BadName");
    Tap("DLG_ReportToCS/Send");
    Await("the thanks", [] { return Dialog() == "DLG_General"; });
    const services::Json sent = Levers().RequestsSeen().back().attributes;
    EXPECT_EQ(sent["targetId"].AsString() + sent["reportType"].AsString(), "embersGuild");
}

}  // namespace
