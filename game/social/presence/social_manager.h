#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/shown/pictures/texture.h"
#include "game/core/services/provider.h"
#include "game/social/presence/social_platform_controller.h"

namespace QM {
class SocialPlayer;
}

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

    // --- People. They live as long as the manager.
    QM::SocialPlayer* GetMe() const { return nullptr; }
    bool AddFriend(SocialPlatform platform, const std::string& id, const std::string& firstname,
                   const std::string& lastname, const std::vector<std::string>& associatedIds);
    QM::SocialPlayer* GetPlayerWithId(SocialPlatform /*platform*/, const std::string& /*id*/) const { return nullptr; }
    QM::SocialPlayer* GetPlayerWithId(const std::string& /*id*/) const { return nullptr; }
    std::vector<QM::SocialPlayer*> GetPlayersInPlatform(SocialPlatform /*platform*/) const { return {}; }
    std::vector<QM::SocialPlayer*> GetPlayersInPlatforms(const std::vector<SocialPlatform>& /*platforms*/) const {
        return {};
    }
    void RemovePlayersInPlatform(SocialPlatform /*platform*/, bool /*includeMe*/) {}
    void RemovePlayersWithNoPlatforms() {}

    // --- How they are shown
    const std::string& ShowMyNameAs() const { return m_showMyNameAs; }
    void SetShowMyNameAs(std::string name) { m_showMyNameAs = std::move(name); }
    engine::Texture* GetDefaultAvatar() const { return m_defaultAvatar.Get(); }
    void SetDefaultAvatar(engine::Ref<engine::Texture> avatar) { m_defaultAvatar = avatar; }

    bool AutoInstantiate() const override { return false; }
    bool ShouldRun() const override { return false; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    std::string m_showMyNameAs = "Me";
    engine::Ref<engine::Texture> m_defaultAvatar;
};
