#include <algorithm>
#include <regex>

#include "game/core/text/text.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/ui/dialogs/player_rank_dialog.h"
#include "game/social/ui/dialogs/remote_player_profile_dialog.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/input/press_button.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "tests/game/social/ui/guild_member.h"

namespace {

using enum GuildRole;
using testing::HasSubstr;
using View = DialogDefinition_RemotePlayerProfile::View;

class GuildRoles : public GuildMember {
protected:
    static constexpr GuildRole c_roles[] = {Member, Officer, CoLeader, Leader};

    static bool May(const char* action) { return Store().LocalPlayerHasPermissionForGuildAction(action); }
    static bool HasButtonFor(std::string_view operation, const engine::SceneObject& page) {
        return std::ranges::any_of(page.GetComponentsBelow<UIButton_Cor>(), [&](UIButton_Cor* button) {
            const auto& calls = button->onClick_Enabled().authored;
            return std::ranges::count(calls, operation, &engine::AuthoredCall::operation) > 0;
        });
    }
    // What may be done with a player. A "-" stands behind what can't be tapped.
    std::string ActionsOn(const SocialPlayerPtr& player, const GuildProfilePtr& guild, View view) {
        const engine::SceneObject& dialog = Open(DialogDefinition_RemotePlayerProfile(player, guild, view));
        std::string actions;
        for (const char* const name : {"Challenge", "Invite", "ChangeRole", "Kick"}) {
            for (const UIButton_Cor* button : dialog.GetComponentsBelow<UIButton_Cor>()) {
                if (button->Name() == name) actions += std::string(" ") + name + (button->Interactable() ? "" : "-");
            }
        }
        Close();
        return actions;
    }
};

// Buttons go by roles, and the server by the lists of "GuildRoles": whoever changes one of these learns here which
// button must follow.
TEST_F(GuildRoles, DecideWhatOneMayDoWithAnotherMember) {
    for (const GuildRole own : c_roles) {
        for (const GuildRole role : c_roles) {
            if (own == Leader && role == Leader) continue;
            SCOPED_TRACE(std::string(engine::EnumName(own)) + " looks at " + std::string(engine::EnumName(role)));
            BeIn(own, {PlayerOf("bea", role)});
            const GuildPtr guild = Store().CurrentGuild();
            std::string allowed = " Challenge";
            if (role < own && May("changeRole")) allowed += " ChangeRole";
            if (role < own && May("kick")) allowed += " Kick";
            const std::string offered = ActionsOn(guild->GetMember("bea"), guild->Profile(), View::Guild);
            EXPECT_EQ(std::regex_replace(offered, std::regex(" \\w+-"), ""), allowed);
        }
    }
}

TEST_F(GuildRoles, DecideWhatTheGuildsPageOffers) {
    constexpr std::pair<const char*, const char*> c_operations[] = {
        {"edit", "OnGuildConfigClicked"}, {"disband", "DisbandClan"}, {"invite", "ShowGlobalLeaderboard"}};
    BeIn(Member);
    engine::SceneObject& page = Place("frontend/guild/page");
    engine::DestroyNow(page.FindChild("Cover"));  // it locks the page for a new player
    page.FindChild("Open")->SetActive(true);
    page.GetComponent<SocialScreen>()->ActivatePage("profile");
    for (const GuildRole own : c_roles) {
        BeIn(own);
        RunFor(0.1);
        for (const auto& [action, operation] : c_operations) {
            EXPECT_EQ(HasButtonFor(operation, page), May(action)) << engine::EnumName(own) << ": " << action;
        }
    }
}

TEST_F(GuildRoles, DecideWhoInvitesAndNobodyActsOnOtherGuilds) {
    const SocialPlayerPtr free = std::make_shared<SocialPlayer>(PlayerOf("finn", NoGuild));
    const SocialPlayerPtr foreigner = std::make_shared<SocialPlayer>(PlayerOf("greta", Member));
    const GuildProfilePtr foreignGuild = std::make_shared<GuildProfile>(ProfileOf("foxes"));
    for (const GuildRole own : {NoGuild, Member, Officer, CoLeader, Leader}) {
        SCOPED_TRACE(std::string(engine::EnumName(own)));
        Store().UpdateFeedEvents(FeedType::Guild, c_guild, {});
        BeIn(own);
        EXPECT_EQ(ActionsOn(free, nullptr, View::Leaderboard), May("invite") ? " Invite" : "");
        EXPECT_EQ(ActionsOn(foreigner, foreignGuild, View::Leaderboard), "");
        EXPECT_EQ(ActionsOn(foreigner, foreignGuild, View::Guild), "");
    }
    Store().ResetFeeds();
    EXPECT_EQ(ActionsOn(free, nullptr, View::Leaderboard), " Invite-") << "who knows whether he was invited already?";
}

TEST_F(GuildRoles, AMemberIsChallengedOnlyWhileThere) {
    SocialPlayerData away = PlayerOf("bea", Member), older = PlayerOf("carl", Member);
    away.presence = "OFFLINE";
    older.isMatchmakingCompatible = false;
    BeIn(Member, {away, older});
    const GuildPtr guild = Store().CurrentGuild();
    EXPECT_EQ(ActionsOn(guild->GetMember("bea"), guild->Profile(), View::Guild), " Challenge-");
    EXPECT_EQ(ActionsOn(guild->GetMember("carl"), guild->Profile(), View::Guild), "");
    EXPECT_EQ(ActionsOn(guild->GetMember("bea"), guild->Profile(), View::Leaderboard), " Challenge-");
}

TEST_F(GuildRoles, WhatTheyAllowIsAskedOfTheServer) {
    BeIn(Leader, {PlayerOf("bea", Member)});
    Store().UpdateFeedEvents(FeedType::Guild, c_guild, {});
    const GuildPtr guild = Store().CurrentGuild();
    const auto press = [&](const SocialPlayerPtr& player, const GuildProfilePtr& profile, const char* button) {
        Open(DialogDefinition_RemotePlayerProfile(player, profile, View::Guild));
        EXPECT_TRUE(PressButton("", button)) << button;
    };
    press(guild->GetMember("bea"), guild->Profile(), "Kick");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    AnswerDialog("button1");
    RunFor(1);
    EXPECT_EQ(RequestsSeen("Guilds_Kick").size(), 1u);
    press(guild->GetMember("bea"), guild->Profile(), "ChangeRole");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_PlayerRank>());
    Close();
    press(std::make_shared<SocialPlayer>(PlayerOf("finn", NoGuild)), nullptr, "Invite");
    RunFor(0.5);
    EXPECT_EQ(RequestsSeen("Guilds_SendGuildInvite").size(), 1u);
    Close();
    Store().UpdateSocialPlayerPresence("bea", "MP");
    press(guild->GetMember("bea"), guild->Profile(), "Challenge");
    const auto* const why = AwaitDialog<DialogDefinition_General>();
    ASSERT_TRUE(why);
    EXPECT_EQ(why->BodyText, QM::Text::Get("STR_USER_ERROR_PRIVATE_MATCHMAKING_INVITEE_UNAVAILABLE"));
    Close();
    Store().UpdateSocialPlayerPresence("bea", "FE");
    press(guild->GetMember("bea"), guild->Profile(), "Challenge");
    EXPECT_TRUE(AwaitDialog<DialogDefinition_PrivateMatchmaker>());
}

// --- Giving another role

class GivenRole : public GuildRoles {
protected:
    engine::SceneObject& OpenFor(const char* id) {
        return Open(DialogDefinition_PlayerRank(Store().CurrentGuild()->GetMember(id)));
    }
};

TEST_F(GivenRole, IsLowerThanOnesOwnOrFromTheCoLeaderOnTheSame) {
    const std::map<GuildRole, std::string> offered = {
        {Officer, " Member"}, {CoLeader, " Member Officer CoLeader"}, {Leader, " Member Officer CoLeader Leader"}};
    for (const auto& [own, expected] : offered) {
        BeIn(own, {PlayerOf("bea", Member)});
        const engine::SceneObject& dialog = OpenFor("bea");
        std::string free, on;
        for (const char* const role : {"Member", "Officer", "CoLeader", "Leader"}) {
            const engine::Toggle& toggle = PartOf<engine::Toggle>(dialog, role);
            if (toggle.IsInteractable()) free += std::string(" ") + role;
            if (toggle.IsOn()) on += role;
        }
        EXPECT_EQ(free, expected);
        EXPECT_EQ(on, "Member");
        Close();
    }
}

TEST_F(GivenRole, WarnsWhomItPushesOut) {
    BeIn(Leader, {PlayerOf("bea", Member), PlayerOf("carl", CoLeader)});
    const engine::SceneObject& dialog = OpenFor("bea");
    EXPECT_EQ(Says(dialog, "Warning"), "");
    PartOf<engine::Toggle>(dialog, "Leader").SetOn(true);
    EXPECT_EQ(Says(dialog, "Warning"), QM::Text::Get("STR_USER_WARNING_GUILDS_NEW_LEADER_INLINE"));
    PartOf<engine::Toggle>(dialog, "CoLeader").SetOn(true);
    EXPECT_EQ(Says(dialog, "Warning"), QM::Text::Get("STR_USER_WARNING_GUILDS_REPLACE_COLEADER_INLINE"));
    PartOf<engine::Toggle>(dialog, "Officer").SetOn(true);
    EXPECT_EQ(Says(dialog, "Warning"), "");
    EXPECT_TRUE(PressButton("", "Save"));
    RunFor(0.5);
    ASSERT_EQ(RequestsSeen("Guilds_SetMemberRole").size(), 1u);
    EXPECT_EQ(RequestsSeen("Guilds_SetMemberRole")[0]["newRole"], 1);
}

TEST_F(GivenRole, IsNotTakenBackByWhoHadTheDialogOpenAndChoseNothing) {
    BeIn(Leader, {PlayerOf("bea", Member)});
    OpenFor("bea");
    Store().UpdateSocialPlayer(PlayerOf("bea", Officer));  // by a co-leader
    EXPECT_TRUE(PressButton("", "Save"));
    RunFor(0.5);
    EXPECT_TRUE(RequestsSeen("Guilds_SetMemberRole").empty());
}

}  // namespace
