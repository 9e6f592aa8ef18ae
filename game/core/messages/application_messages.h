#pragma once

#include <string>

#include "game/core/messages/messaging.h"

// What the application's flow and the social platforms tell everyone, the lowest folders too.

enum class SocialPlatform;
enum class LoginResult;
enum class LoginContext;

namespace Messages {
inline constexpr QM::Message<> OnBootStart{"OnBootStart"};  // also when the game reloads
inline constexpr QM::Message<bool> OnFEStart{"OnFEStart"};  // for the first time?
inline constexpr QM::Message<> OnBattleLoadingScreenStart{"OnBattleLoadingScreenStart"};
inline constexpr QM::Message<> OnArenaLoadingStart{"OnArenaLoadingStart"};
inline constexpr QM::Message<> OnArenaLoadingComplete{"OnArenaLoadingComplete"};
inline constexpr QM::Message<std::string> OnHSMSceneLoading{"OnHSMSceneLoading"};
inline constexpr QM::Message<std::string> OnHSMSceneUnloading{"OnHSMSceneUnloading"};

inline constexpr QM::Message<std::string> OnRequestReloadGame{"OnRequestReloadGame"};  // the reason
inline constexpr QM::Message<> OnReloadGame{"OnReloadGame"};
// Resumed or paused, never the window's focus; the second also tells the seconds away.
inline constexpr QM::Message<bool> OnApplicationFocusChanged{"OnApplicationFocusChanged"};
inline constexpr QM::Message<bool, float> OnApplicationFocusChangedWithTime{"OnApplicationFocusChangedWithTime"};

inline constexpr QM::Message<SocialPlatform, bool> OnPlatformStartedLogin{"OnPlatformStartedLogin"};  // silently?
inline constexpr QM::Message<SocialPlatform, LoginResult, LoginContext> OnPlatformLoginResult{"OnPlatformLoginResult"};
inline constexpr QM::Message<SocialPlatform> OnPlatformStartedLogout{"OnPlatformStartedLogout"};
inline constexpr QM::Message<SocialPlatform, bool> OnPlatformLoggedOutResult{"OnPlatformLoggedOutResult"};  // success?
}  // namespace Messages
