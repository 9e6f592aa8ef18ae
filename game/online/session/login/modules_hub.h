#pragma once

#include <map>
#include <memory>

#include "game/online/session/login/auth_module.h"

// Knows the way to sign in of each platform that has one.
class LoginModulesHub {
public:
    LoginModulesHub();

    void Login(SocialPlatform platform, AuthModule::Attempt attempt);
    void LogOutAll();

private:
    std::map<SocialPlatform, std::shared_ptr<AuthModule>> m_modules;
};
