/*
 * Keeps one sign-in module for each platform that has one and passes login attempts on to it. The
 * same map gives LogOutAll its list of platforms.
 */
#include "game/online/session/login/modules_hub.h"

#include "game/core/services/module_log.h"
#include "game/online/session/login/resolvers.h"
#include "game/social/presence/platforms/social_manager.h"

LoginModulesHub::LoginModulesHub()
    : m_modules{{SocialPlatform::SELF, nullptr},
                {SocialPlatform::NATIVE, std::make_shared<SocialAuthModule>(SocialPlatform::NATIVE)},
                {SocialPlatform::FACEBOOK, std::make_shared<SocialAuthModule>(SocialPlatform::FACEBOOK)},
                {SocialPlatform::OCULUS, nullptr},
                {SocialPlatform::NONE, std::make_shared<UsernamePassAuthModule>()}} {}

void LoginModulesHub::Login(SocialPlatform platform, AuthModule::Attempt attempt) {
    const std::shared_ptr<AuthModule>& module = m_modules[platform];
    // SELF and OCULUS stop here, and so does a platform outside the map, for which operator[] adds
    // a null entry.
    if (!module) return QM::ModuleLog::Get("LoginModulesHub").Error("This platform has no way to sign in.");
    // The attempt must carry a conflict resolver. It needs the platform later, to name it in a
    // rebind request and to find the controller to log out.
    attempt.conflictResolver->Platform = platform;
    module->Login(std::move(attempt));
}

void LoginModulesHub::LogOutAll() {
    for (const auto& [platform, module] : m_modules) {
        SocialPlatformController* const controller = SocialManager::GetPlatformController(platform);
        if (controller && controller->SupportsLogOut()) controller->LogOut();
    }
}
