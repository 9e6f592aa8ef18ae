#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/types/type_info.h"
#include "game/core/services/singleton.h"
#include "game/platform/social_platform_table.h"

// Knows by which id each platform has one of the game's leaderboards.
class SocialLeaderboardManager : public QM::Singleton<SocialLeaderboardManager> {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardManager>& type);

    struct SocialLeaderboard {
        static void Describe(engine::TypeBuilder<SocialLeaderboard>& type);

        std::string m_internalId;
        std::vector<SocialPlatform> m_connectedPlatforms;
        std::vector<std::string> m_platformIds;  // in the same order
    };

    // The id for SELF is the game's own; without one nothing is added.
    void AddLeaderboardData(const std::map<SocialPlatform, std::string>& ids);
    std::string GetLeaderboardID(const std::string& internalId, SocialPlatform platform) const;  // empty: none

private:
    std::vector<SocialLeaderboard> m_leaderboards;
};
