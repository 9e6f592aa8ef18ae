/*
 * Translates the game's own leaderboard ids into those of each platform. AddLeaderboardData turns
 * a map into two parallel lists, and GetLeaderboardID finds a platform's place in the first and
 * reads the id at that place in the second.
 */
#include "game/social/presence/platforms/social_leaderboard_manager.h"

#include <algorithm>
#include <utility>

void SocialLeaderboardManager::SocialLeaderboard::Describe(engine::TypeBuilder<SocialLeaderboard>& type) {
    type.Record("SocialLeaderboardManager.SocialLeaderboard");
    ENGINE_FIELDS(m_internalId, m_connectedPlatforms, m_platformIds);
}

void SocialLeaderboardManager::Describe(engine::TypeBuilder<SocialLeaderboardManager>& type) {
    type.Class<Singleton>("SocialLeaderboardManager");
    ENGINE_FIELDS(m_leaderboards);
}

void SocialLeaderboardManager::AddLeaderboardData(const std::map<SocialPlatform, std::string>& ids) {
    const auto own = ids.find(SocialPlatform::SELF);
    if (own == ids.end()) return;
    SocialLeaderboard leaderboard{.m_internalId = own->second, .m_connectedPlatforms = {}, .m_platformIds = {}};
    // SELF goes through the loop too, so asking for it returns the game's own id. {SELF: "rank",
    // NATIVE: "n7", FACEBOOK: ""} leaves two entries, and asking for FACEBOOK gives an empty
    // string.
    for (const auto& [platform, id] : ids) {
        if (id.empty()) continue;
        leaderboard.m_connectedPlatforms.push_back(platform);
        leaderboard.m_platformIds.push_back(id);
    }
    // Nothing looks for duplicates: with the same internal id twice, the one added first is found.
    m_leaderboards.push_back(std::move(leaderboard));
}

std::string SocialLeaderboardManager::GetLeaderboardID(const std::string& internalId, SocialPlatform platform) const {
    const auto found = std::ranges::find(m_leaderboards, internalId, &SocialLeaderboard::m_internalId);
    if (internalId.empty() || found == m_leaderboards.end()) return {};
    const std::vector<SocialPlatform>& platforms = found->m_connectedPlatforms;
    const auto connected = std::ranges::find(platforms, platform);
    const auto place = static_cast<std::size_t>(connected - platforms.begin());
    return connected != platforms.end() && place < found->m_platformIds.size() ? found->m_platformIds[place] : "";
}
