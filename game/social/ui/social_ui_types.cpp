/*
 * Makes the classes of the social screens known to the engine's type registry, in one function
 * with no state, no condition and no result. The classes come in as template arguments, so they
 * have to be declared by the headers included above, and the calls run one after the other as
 * written. Nothing ties the lists to the headers: a class that is left out still compiles and is
 * simply not handed over here. A new panel, dialog or entry therefore needs both a header that
 * declares it and its name in one of the lists.
 */
#include "game/social/ui/social_ui_types.h"

#include "game/social/ui/boards/global_leaderboard_screen.h"
#include "game/social/ui/boards/tournament_display.h"
#include "game/social/ui/chest/guild_chest_button.h"
#include "game/social/ui/chest/guild_chest_panel.h"
#include "game/social/ui/dialogs/configure_guild_dialog.h"
#include "game/social/ui/dialogs/join_guild_dialog.h"
#include "game/social/ui/dialogs/player_rank_dialog.h"
#include "game/social/ui/dialogs/remote_player_profile_dialog.h"
#include "game/social/ui/dialogs/report_dialog.h"
#include "game/social/ui/donations/request_notices.h"
#include "game/social/ui/donations/rush_dialog.h"
#include "game/social/ui/donations/unit_picker_dialog.h"
#include "game/social/ui/feed/feed_filter_cycler.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/social/ui/feed/player_feed.h"
#include "game/social/ui/home/activity_entries.h"
#include "game/social/ui/home/activity_feed.h"
#include "game/social/ui/members/guild_member_columns.h"
#include "game/social/ui/members/guild_member_row.h"
#include "game/social/ui/members/guild_members_panel.h"
#include "game/social/ui/members/guild_role_gates.h"
#include "game/social/ui/members/guild_views.h"
#include "game/social/ui/members/player_presence_indicator.h"
#include "game/social/ui/page/guild_chat_button.h"
#include "game/social/ui/page/guild_creation_panel.h"
#include "game/social/ui/page/guild_row.h"
#include "game/social/ui/page/guild_search.h"
#include "game/social/ui/page/guild_toast.h"
#include "game/social/ui/page/social_screen.h"
#include "game/social/ui/panels/card_donation_request_panel.h"
#include "game/social/ui/panels/chat_line.h"
#include "game/social/ui/panels/invitation_panels.h"
#include "game/social/ui/panels/match_invite_prompt.h"
#include "game/social/ui/panels/match_panel.h"

// Keeps no note of having run, so a second call would hand over the same types again.
void RegisterSocialUITypes() {
    engine::TypeRegistry::Add<SocialScreen, GuildProfileView, GuildView, PlayerPresenceIndicator>();
    engine::TypeRegistry::Add<GuildCreationPanel, UIDialog_ConfigureGuild, UIDialog_JoinGuild,
                              UIDialog_RemotePlayerProfile, UIDialog_PlayerRank, UIDialog_ReportToCS>();
    engine::TypeRegistry::Add<GuildChestPanel, GuildChestContentsPanel, GuildChest2D, GuildChestButton>();
    engine::TypeRegistry::Add<PlayerInviteNotificator>();
    engine::TypeRegistry::Add<GuildScrollView, GuildRow, GuildSearchField, GuildViewStateLabel, GuildLandingPage,
                              GuildChatButton, GuildNotificationToast>();
    engine::TypeRegistry::Add<GuildMembersPanel, GuildProfileActions, GuildMemberRow, GuildMemberColumnHeaders,
                              GuildRoleObjectEnabler, DisableIfBelowGuildRank>();
    engine::TypeRegistry::Add<SocialLeaderboardDisplay, SocialLeaderboardEntry>();
    engine::TypeRegistry::Add<SocialLeaderboardEntry_CorvanePlayer, SocialLeaderboardEntry_CorvaneGuild,
                              SocialLeaderboardEntry_CorvanePlayerTournament>();
    engine::TypeRegistry::Add<LeaderboardRankHex, CorvaneLeaderboardController, GlobalLeaderboardScreen>();
    engine::TypeRegistry::Add<TournamentEndedDisplay, LeaderboardTournamentDisplay, TournamentCTAPanel>();
    // The feed's panel for a card request goes with the dialogs on the same subject, not with the
    // other FeedEventPanel classes further down. Those classes are spread over three calls: this
    // one, the one that begins with FeedEventPanel, and the one that begins with
    // FeedEventPanel_Match.
    engine::TypeRegistry::Add<UIDialog_CardRequestRushTimer, UIDialog_CardRequestUnitPicker,
                              UIDialog_CardRequestWeekendConstraint, UIDialog_CardRequestConfirmation,
                              UIDialog_CardRequestCompletedNotice, DonatorRow, FeedEventPanel_CardDonationRequest>();
    engine::TypeRegistry::Add<UIPanel_Feed, FeedFilterCycler, UIDialog_PlayerFeed, PlayerFeedButton>();
    // FeedEventPanel stands before FeedEventPanel_News, and that before the four that derive from
    // it: Guild, Rename, RoleChange and TierChange. A template argument names just the one class
    // and can't reach those derived from it, so a further kind of news has to be listed by name
    // even though its base is here. Put it behind its base, as the others are.
    engine::TypeRegistry::Add<FeedEventPanel, FeedEventPanel_News, FeedEventPanel_Chat, FeedEventPanel_Guild,
                              FeedEventPanel_MembershipInvite, FeedEventPanel_PrivateMatchInvite, FeedEventPanel_Rename,
                              FeedEventPanel_RoleChange, FeedEventPanel_TierChange>();
    engine::TypeRegistry::Add<FeedEventPanel_Match, FeedEventPanel_Match_ExpandedContent,
                              PrivateUnrankedMatchInvitePrompt>();
    engine::TypeRegistry::Add<ActivityFeed, ActivityFeedEntry, ActivityFeedEntry_Achievements,
                              ActivityFeedEntry_DailyQuests, ActivityFeedEntry_JourneyQuests,
                              ActivityFeedEntry_CometShards, ActivityFeedEntry_GuildChest, ActivityFeedEntry_JoinGuild,
                              ActivityFeedEntry_InviteFriend>();
}
