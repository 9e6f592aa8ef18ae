#include "game/social/presence/presence_types.h"

#include "engine/types/type_info.h"
#include "game/social/presence/social_leaderboard_manager.h"
#include "game/social/presence/social_manager.h"

void RegisterPresenceTypes() {
    engine::TypeRegistry::Add<SocialManager, SocialLeaderboardManager>();
}
