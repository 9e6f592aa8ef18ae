/*
 * Describes the manager to the type system as a singleton. GetLeaderboardID gives an empty string
 * for every input, and AddLeaderboardData leaves its map unread.
 */
#include "game/social/presence/social_leaderboard_manager.h"

void SocialLeaderboardManager::Describe(engine::TypeBuilder<SocialLeaderboardManager>& type) {
    type.Class<Singleton>("SocialLeaderboardManager");
}

void SocialLeaderboardManager::AddLeaderboardData(const std::map<SocialPlatform, std::string>& /*ids*/) {}

std::string SocialLeaderboardManager::GetLeaderboardID(const std::string& /*internalId*/,
                                                       SocialPlatform /*platform*/) const {
    return {};
}
