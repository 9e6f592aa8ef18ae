/*
 * Keeps one person's records, one for each platform, and the best scores by the game's own
 * leaderboard ids. Most questions go through GetPlatformData, which hands out shared records, so a
 * change made through one is seen by whoever else holds it. Scores pass from GetScore to
 * UpdateHighscores, which stores them, and on to PostHighscoreToPlatforms, which translates the
 * leaderboard's id for each registered controller. Only the local player's scores are posted.
 */
#include "game/social/presence/platforms/platform_player.h"

#include <algorithm>

#include "game/social/presence/platforms/social_leaderboard_manager.h"
#include "game/social/presence/platforms/social_manager.h"

namespace QM {

void SocialPlayer::SetPlayerAsMe() {
    // Can only switch the flag on. Somebody without a SELF record stays as they were, so that
    // record has to be added first.
    m_isMe |= IsPlayerConnectedToPlatform(SocialPlatform::SELF);
}

// --- Platforms

SocialPlayerPlatformDataPtr SocialPlayer::GetPlatformData(SocialPlatform platform) const {
    // The projection is applied through the shared pointer, so every entry must be non-null;
    // AddPlayerToPlatform adds no other kind.
    const auto found = std::ranges::find(m_connectedPlatforms, platform, &SocialPlayerPlatformData::Platform);
    return found == m_connectedPlatforms.end() ? nullptr : *found;
}
SocialPlayerPlatformDataPtr SocialPlayer::GetPlatformData(const std::string& userId) const {
    // Looks at all platforms in the order in which they were added. If two of them use the same
    // id, the earlier record is found.
    const auto found = std::ranges::find(m_connectedPlatforms, userId, &SocialPlayerPlatformData::UserId);
    return found == m_connectedPlatforms.end() ? nullptr : *found;
}
std::string SocialPlayer::GetUserIdForPlatform(SocialPlatform platform) const {
    const SocialPlayerPlatformDataPtr data = GetPlatformData(platform);
    return data ? data->UserId : std::string();
}
bool SocialPlayer::DoesPlayerHaveId(SocialPlatform platform, const std::string& id) const {
    // GetUserIdForPlatform answers with an empty string for a platform the person isn't on.
    // Without the first check an empty id would therefore fit everybody who is missing there.
    return !id.empty() && GetUserIdForPlatform(platform) == id;
}
bool SocialPlayer::DoesPlayerHaveId(const std::string& id) const {
    return !id.empty() && GetPlatformData(id);
}

bool SocialPlayer::IsPlayerOnline(SocialPlatform platform) const {
    const SocialPlayerPlatformDataPtr data = GetPlatformData(platform);
    return data && data->IsCurrentlyOnline;
}
bool SocialPlayer::IsPlayerOnline(std::vector<SocialPlatform>& platforms) const {
    // The caller's list is emptied first, so old entries neither remain in it nor make the answer
    // true.
    platforms.clear();
    for (const SocialPlayerPlatformDataPtr& data : m_connectedPlatforms)
        if (data->IsCurrentlyOnline) platforms.push_back(data->Platform);
    return !platforms.empty();
}
void SocialPlayer::SetIsPlayerOnline(SocialPlatform platform, bool status) {
    if (const SocialPlayerPlatformDataPtr data = GetPlatformData(platform)) data->IsCurrentlyOnline = status;
}

void SocialPlayer::AddPlayerToPlatform(SocialPlatform platform, const std::string& userId, const std::string& firstname,
                                       const std::string& lastname) {
    // A second call for the same platform changes nothing: the first id and names stay.
    if (IsPlayerConnectedToPlatform(platform)) return;
    m_connectedPlatforms.push_back(std::make_shared<SocialPlayerPlatformData>(platform, userId, firstname, lastname));
}
void SocialPlayer::RemovePlayerFromPlatform(SocialPlatform platform) {
    // The local player thus keeps at least this record, and RemovePlayersWithNoPlatforms can't
    // drop them.
    if (platform == SocialPlatform::SELF) return;
    std::erase_if(m_connectedPlatforms,
                  [&](const SocialPlayerPlatformDataPtr& data) { return data->Platform == platform; });
}

// --- What rows show

void SocialPlayer::DownloadAvatar(SocialPlatform platform) const {
    // The picture arrives later: SocialManager's routine writes it into this same record, and
    // until then GetAvatar falls back to the default.
    if (const SocialPlayerPlatformDataPtr data = GetPlatformData(platform))
        Messaging::Dispatch(Messages::OnStartAvatarDownload, data);
}
// The caller gets a borrowed pointer, which is null when there is neither a picture nor a default.
engine::Texture* SocialPlayer::GetAvatar(SocialPlatform platform) const {
    const SocialPlayerPlatformDataPtr data = GetPlatformData(platform);
    if (data && data->Avatar) return data->Avatar.Get();
    return SocialManager::HasInstance() ? SocialManager::Instance()->GetDefaultAvatar() : nullptr;
}

std::string SocialPlayer::GetName(SocialPlatform platform, PlayerNameFormat format, bool strict,
                                  bool showMyActualName) const {
    // Comes before any look at the records, so for the local player the chosen name wins over
    // platform, format and strict. An empty chosen name switches this off.
    if (m_isMe && !showMyActualName && SocialManager::HasInstance()) {
        const std::string& name = SocialManager::Instance()->ShowMyNameAs();
        if (!name.empty()) return name;
    }
    if (m_connectedPlatforms.empty()) return c_undefinedName;
    const SocialPlayerPlatformDataPtr known = GetPlatformData(platform);
    // Somebody who isn't on the wanted platform is shown by the name from the platform that was
    // added first.
    const SocialPlayerPlatformData& data = known ? *known : *m_connectedPlatforms.front();
    // With no first name and the last name "Kim", FIRST_NAME gives "" when strict and "Kim"
    // otherwise. With both empty it gives "Unknown" unless strict.
    const auto firstOf = [&](const std::string& wanted, const std::string& other) -> std::string {
        if (!wanted.empty() || strict) return wanted;
        return other.empty() ? c_undefinedName : other;
    };
    switch (format) {
        case PlayerNameFormat::FIRST_NAME:
            return firstOf(data.FirstName, data.LastName);
        case PlayerNameFormat::LAST_NAME:
            return firstOf(data.LastName, data.FirstName);
        case PlayerNameFormat::COMBINED:
            if (data.FirstName.empty() && data.LastName.empty()) return c_undefinedName;
            // One of the two is empty here, so joining them gives the other without a stray space.
            if (data.FirstName.empty() || data.LastName.empty()) return data.FirstName + data.LastName;
            return data.FirstName + " " + data.LastName;
    }
    return {};
}

// --- Best scores

int SocialPlayer::GetScore(SocialPlatform platform, const std::string& leaderboardID, bool getFromPlatformSource) {
    if (leaderboardID.empty()) return 0;
    const SocialPlatformController* const controller =
        getFromPlatformSource ? SocialManager::GetPlatformController(platform) : nullptr;
    // The platform's score goes through UpdateHighscores and is not returned directly. If the
    // platform says 80 and 100 is stored, the answer remains 100.
    if (controller && controller->PlatformCanGetScoresDirectly()) {
        const std::string userId = GetUserIdForPlatform(platform);
        if (m_isMe) {
            UpdateHighscores(leaderboardID, controller->GetMyHighscore(leaderboardID), {}, true, false, true);
        } else if (!userId.empty()) {
            UpdateHighscores(leaderboardID, controller->GetUserHighscore(userId, leaderboardID), {}, true, false, true);
        }
    }
    const auto score = m_highScores.find(leaderboardID);
    return score == m_highScores.end() ? 0 : score->second;
}

bool SocialPlayer::UpdateHighscores(const std::string& leaderboardId, int score, const services::Json& additionalData,
                                    bool postToPlatformsIfPossible, bool forcePostToPlatform, bool onlyNotifyIfMe) {
    if (leaderboardId.empty()) return false;
    // A first score is stored by try_emplace itself, and best->second < score is then false.
    // isFirst is what still makes it count as new.
    const auto [best, isFirst] = m_highScores.try_emplace(leaderboardId, score);
    const bool isNewBest = isFirst || best->second < score;
    if (isNewBest) best->second = score;
    // After a best of 50, a 40 gives false and isn't posted. When forced it gives true and the 40
    // is posted, while 50 stays stored.
    const bool result = forcePostToPlatform || isNewBest;
    if (forcePostToPlatform || (postToPlatformsIfPossible && result))
        PostHighscoreToPlatforms(leaderboardId, score, additionalData);
    if (score != 0 && (m_isMe || !onlyNotifyIfMe))
        Messaging::Dispatch(Messages::OnGotNewHighscore, leaderboardId, score, m_isMe);
    return result;
}

bool SocialPlayer::PostHighscoreToPlatforms(const std::string& leaderboardId, int score,
                                            const services::Json& additionalData) const {
    // Other people's scores are kept here but never sent out.
    if (!m_isMe) return false;
    for (SocialPlatformController* const controller : SocialManager::GetPlatformControllers()) {
        const std::string id =
            SocialLeaderboardManager::Instance()->GetLeaderboardID(leaderboardId, controller->GetSocialPlatform());
        // A platform without an id for this leaderboard is passed over.
        if (!id.empty()) controller->PostScoreToLeaderboard(id, score, additionalData, false, true);
    }
    return true;
}

}  // namespace QM
