#pragma once

#include <map>
#include <string>

#include "game/core/services/singleton.h"
#include "game/platform/social_platform.h"

// Knows by which id each platform has one of the game's leaderboards.
class SocialLeaderboardManager : public QM::Singleton<SocialLeaderboardManager> {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardManager>& type);

    // The id for SELF is the game's own; without one nothing is added.
    void AddLeaderboardData(const std::map<SocialPlatform, std::string>& ids);
    std::string GetLeaderboardID(const std::string& internalId, SocialPlatform platform) const;  // empty: none
};
