/*
 * Answers for a player on outside platforms as if he had no account on any of them. Lookups give
 * null, an empty id, zero or false, and calls that would change something have no effect. Callers
 * must therefore check the pointers they get and may not expect a value they set to be read back.
 * This class lives in namespace QM and is separate from the SocialPlayer of the guild model.
 */
#include "game/social/presence/platform_player.h"

namespace QM {

void SocialPlayer::SetPlayerAsMe() {}

SocialPlayerPlatformDataPtr SocialPlayer::GetPlatformData(SocialPlatform /*platform*/) const {
    return nullptr;
}
SocialPlayerPlatformDataPtr SocialPlayer::GetPlatformData(const std::string& /*userId*/) const {
    return nullptr;
}
std::string SocialPlayer::GetUserIdForPlatform(SocialPlatform /*platform*/) const {
    return {};
}
bool SocialPlayer::DoesPlayerHaveId(SocialPlatform /*platform*/, const std::string& /*id*/) const {
    return false;
}
bool SocialPlayer::DoesPlayerHaveId(const std::string& /*id*/) const {
    return false;
}
bool SocialPlayer::IsPlayerOnline(SocialPlatform /*platform*/) const {
    return false;
}
bool SocialPlayer::IsPlayerOnline(std::vector<SocialPlatform>& platforms) const {
    // The list belongs to the caller and may hold entries from before; clearing it makes it agree
    // with the false that is returned.
    platforms.clear();
    return false;
}
void SocialPlayer::SetIsPlayerOnline(SocialPlatform /*platform*/, bool /*status*/) {}
void SocialPlayer::AddPlayerToPlatform(SocialPlatform /*platform*/, const std::string& /*userId*/,
                                       const std::string& /*firstname*/, const std::string& /*lastname*/) {}
void SocialPlayer::RemovePlayerFromPlatform(SocialPlatform /*platform*/) {}

void SocialPlayer::DownloadAvatar(SocialPlatform /*platform*/) const {}
engine::Texture* SocialPlayer::GetAvatar(SocialPlatform /*platform*/) const {
    return nullptr;
}
std::string SocialPlayer::GetName(SocialPlatform /*platform*/, PlayerNameFormat /*format*/, bool /*strict*/,
                                  bool /*showMyActualName*/) const {
    // A fixed placeholder and not an empty string, unlike the user id above.
    return c_undefinedName;
}

int SocialPlayer::GetScore(SocialPlatform /*platform*/, const std::string& /*leaderboardID*/,
                           bool /*getFromPlatformSource*/) {
    return 0;
}
bool SocialPlayer::UpdateHighscores(const std::string& /*leaderboardId*/, int /*score*/,
                                    const services::Json& /*additionalData*/, bool /*postToPlatformsIfPossible*/,
                                    bool /*forcePostToPlatform*/, bool /*onlyNotifyIfMe*/) {
    // False tells the caller that no highscore was changed, even when posting is forced.
    return false;
}
bool SocialPlayer::PostHighscoreToPlatforms(const std::string& /*leaderboardId*/, int /*score*/,
                                            const services::Json& /*additionalData*/) const {
    return false;
}

}  // namespace QM
