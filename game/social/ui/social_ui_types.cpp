#include "game/social/ui/social_ui_types.h"

#include "game/social/ui/boards/leaderboard_display.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/social/ui/home/activity_feed.h"
#include "game/social/ui/members/guild_views.h"
#include "game/social/ui/members/player_presence_indicator.h"
#include "game/social/ui/page/social_screen.h"

void RegisterSocialUITypes() {
    engine::TypeRegistry::Add<SocialScreen, GuildProfileView, GuildView, PlayerPresenceIndicator>();
    engine::TypeRegistry::Add<SocialLeaderboardDisplay, SocialLeaderboardEntry>();
    engine::TypeRegistry::Add<UIPanel_Feed, FeedEventPanel, ActivityFeedEntry, ActivityFeed>();
}
