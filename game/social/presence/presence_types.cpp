/*
 * Enters the managers and the platform controllers of this folder in the engine's type registry,
 * the managers in one call and the controllers in a second.
 */
#include "game/social/presence/presence_types.h"

#include "engine/types/type_info.h"
#include "game/social/presence/platforms/platform_controllers.h"
#include "game/social/presence/platforms/social_leaderboard_manager.h"
#include "game/social/presence/platforms/social_manager.h"

void RegisterPresenceTypes() {
    engine::TypeRegistry::Add<SocialManager, SocialLeaderboardManager>();
    engine::TypeRegistry::Add<SocialPlatformController_Self, SocialPlatformController_GPGS, SocialPlatformController_FB,
                              SocialPlatformController_GC>();
}
