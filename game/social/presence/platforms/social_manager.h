#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/shown/pictures/texture.h"
#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/social/presence/platforms/platform_player.h"
#include "game/social/presence/platforms/social_leaderboard_manager.h"
#include "game/social/presence/platforms/social_platform_controller.h"

namespace Messages {
inline constexpr QM::Message<> OnSocialManagerInitialised{"OnSocialManagerInitialised"};
}

// The platforms on which the player may have an account, and whom he is known to be and to know there.
class SocialManager : public QM::Provider<SocialManager> {
public:
    static void Describe(engine::TypeBuilder<SocialManager>& type);
    static constexpr const char* c_selfID = "Me";

    // --- Platforms. These answer before the manager is there, too.
    // None for a platform that this device lacks.
    static SocialPlatformController* GetPlatformController(SocialPlatform platform);
    static std::vector<SocialPlatformController*> GetPlatformControllers();  // in the order of their registration
    static void Register(SocialPlatformController& controller);              // the first of each platform counts
    static void SetBackendIsInitialized(bool initialized);                   // by the session, which lies above

    // --- People. They live as long as the manager, in the order in which they became known; the first is the player.
    QM::SocialPlayer* GetMe();
    void SetMe(QM::SocialPlayer* me) { m_me = me; }  // one of these people
    // With another platform's id of somebody who is known, that person gets this platform. False for a known id.
    bool AddFriend(SocialPlatform platform, const std::string& id, const std::string& firstname,
                   const std::string& lastname, const std::vector<std::string>& associatedIds);
    QM::SocialPlayer* GetPlayerWithId(SocialPlatform platform, const std::string& id) const;
    QM::SocialPlayer* GetPlayerWithId(const std::string& id) const;  // on any platform
    std::vector<QM::SocialPlayer*> GetPlayersInPlatform(SocialPlatform platform) const;
    std::vector<QM::SocialPlayer*> GetPlayersInPlatforms(const std::vector<SocialPlatform>& platforms) const;
    void RemovePlayersInPlatform(SocialPlatform platform, bool includeMe);  // they stay known; nothing for SELF
    void RemovePlayersWithNoPlatforms();
    // No platform tells any.
    std::vector<SocialLeaderboardManager::SocialLeaderboard> GetLeaderboards(SocialPlatform /*platform*/,
                                                                             const std::string& /*leaderboardId*/,
                                                                             bool /*friendsOnly*/) const {
        return {};
    }

    // --- How they are shown
    const std::string& ShowMyNameAs() const { return m_showMyNameAs; }
    void SetShowMyNameAs(std::string name) { m_showMyNameAs = std::move(name); }
    engine::Texture* GetDefaultAvatar() const { return m_defaultAvatar.Get(); }
    void SetDefaultAvatar(engine::Ref<engine::Texture> avatar) { m_defaultAvatar = avatar; }

    bool AutoInstantiate() const override { return false; }
    // Once the player has consented, and the session is initialised.
    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override { m_listening.Stop(); }
    void OnCreated() override;

private:
    void OnPlatformLoggedOutResult(SocialPlatform platform, bool success);
    void OnStartAvatarDownload(const QM::SocialPlayerPlatformDataPtr& platformData);
    void OnPostLeaderboardScoreSuccess(const SocialLeaderboardMessage_PostScoreSuccess& /*posted*/) {}

    std::string m_showMyNameAs = "Me";
    engine::Ref<engine::Texture> m_defaultAvatar;

    std::vector<std::unique_ptr<QM::SocialPlayer>> m_friends;
    QM::SocialPlayer* m_me = nullptr;
    QM::Listening m_listening;
};
