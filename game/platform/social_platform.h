#pragma once

#include <string>

// Where an account comes from. NATIVE is the device's games service, NONE a name and password.
enum class SocialPlatform { SELF, NATIVE, FACEBOOK, OCULUS, NONE };

enum class LoginResult { Success, Failed, Cancelled };
enum class LoginContext { UserInstantiated, AutomaticLogin };

struct SocialPlatformHelper {
    // As the backend names it; empty for one that it doesn't know.
    static std::string GetGameServerShortCode(SocialPlatform platform) {
        return platform == SocialPlatform::NATIVE ? "GY" : platform == SocialPlatform::FACEBOOK ? "FB" : "";
    }
};
