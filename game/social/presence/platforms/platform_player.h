#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/shown/pictures/texture.h"
#include "game/core/messages/messaging.h"
#include "game/platform/social_platform.h"
#include "services/json.h"

namespace QM {

enum class PlayerNameFormat { FIRST_NAME, LAST_NAME, COMBINED };

// A person as one platform knows them.
struct SocialPlayerPlatformData {
    SocialPlayerPlatformData() = default;
    SocialPlayerPlatformData(SocialPlatform platform, std::string userId, std::string firstName, std::string lastName,
                             std::string avatarUrl = {})
        : Platform(platform),
          UserId(std::move(userId)),
          FirstName(std::move(firstName)),
          LastName(std::move(lastName)),
          AvatarURL(std::move(avatarUrl)) {}

    SocialPlatform Platform = SocialPlatform::SELF;
    std::string UserId;
    std::string FirstName;
    std::string LastName;
    std::string AvatarURL;
    engine::Ref<engine::Texture> Avatar;  // once it is downloaded
    bool IsCurrentlyOnline = false;
};
using SocialPlayerPlatformDataPtr = std::shared_ptr<SocialPlayerPlatformData>;

// A person as the platforms know them, with their best scores. The guilds' record of a player is another class.
class SocialPlayer {
public:
    static constexpr const char* c_undefinedName = "Unknown";

    SocialPlayer() = default;
    SocialPlayer(SocialPlatform platform, const std::string& userId, const std::string& firstname,
                 const std::string& lastname) {
        AddPlayerToPlatform(platform, userId, firstname, lastname);
    }

    bool IsPlayerMe() const { return m_isMe; }
    void SetPlayerAsMe();  // only who has data of the game's own account

    // --- Platforms. Ids are compared in their exact form; an empty one fits nobody.
    bool IsPlayerConnectedToPlatform(SocialPlatform platform) const { return GetPlatformData(platform) != nullptr; }
    SocialPlayerPlatformDataPtr GetPlatformData(SocialPlatform platform) const;
    SocialPlayerPlatformDataPtr GetPlatformData(const std::string& userId) const;
    std::string GetUserIdForPlatform(SocialPlatform platform) const;
    bool DoesPlayerHaveId(SocialPlatform platform, const std::string& id) const;
    bool DoesPlayerHaveId(const std::string& id) const;
    bool IsPlayerOnline(SocialPlatform platform) const;
    bool IsPlayerOnline(std::vector<SocialPlatform>& platforms) const;  // on any; it tells on which
    void SetIsPlayerOnline(SocialPlatform platform, bool status);
    void AddPlayerToPlatform(SocialPlatform platform, const std::string& userId, const std::string& firstname,
                             const std::string& lastname);   // once for each
    void RemovePlayerFromPlatform(SocialPlatform platform);  // never from the game's own
    int GetNumberOfConnectedPlatforms() const { return static_cast<int>(m_connectedPlatforms.size()); }

    // --- What rows show
    void DownloadAvatar(SocialPlatform platform) const;
    engine::Texture* GetAvatar(SocialPlatform platform) const;
    // Strict: empty without the name that was asked for. The local player is "Me" unless the actual name is wanted.
    std::string GetName(SocialPlatform platform, PlayerNameFormat format, bool strict, bool showMyActualName) const;

    // --- Best scores, by the game's own ids of leaderboards
    int GetScore(SocialPlatform platform, const std::string& leaderboardID, bool getFromPlatformSource);
    bool UpdateHighscores(const std::string& leaderboardId, int score, const services::Json& additionalData,
                          bool postToPlatformsIfPossible, bool forcePostToPlatform, bool onlyNotifyIfMe);
    bool PostHighscoreToPlatforms(const std::string& leaderboardId, int score,
                                  const services::Json& additionalData) const;

private:
    bool m_isMe = false;
    std::vector<SocialPlayerPlatformDataPtr> m_connectedPlatforms;
    std::map<std::string, int> m_highScores;
};

}  // namespace QM

namespace Messages {
inline constexpr QM::Message<QM::SocialPlayerPlatformDataPtr> OnStartAvatarDownload{"OnStartAvatarDownload"};
// The leaderboard, the score, and whether it is the local player's.
inline constexpr QM::Message<std::string, int, bool> OnGotNewHighscore{"OnGotNewHighscore"};
}  // namespace Messages
