/*
 * Sends the messages by which the controllers report their progress, each with the platform that
 * the derived class names. Apart from the count of failed logins these helpers change no state: a
 * derived class has to keep m_hasInit, m_isLoggedIn and m_authState itself.
 */
#include "game/social/presence/platforms/social_platform_controller.h"

void SocialPlatformController::Describe(engine::TypeBuilder<SocialPlatformController>& type) {
    type.Class<CachedComponent>("SocialPlatformController");
}

void SocialPlatformController::SendMessage_OnPlatformInitComplete() const {
    Messaging::Dispatch(Messages::OnPlatformInit, GetSocialPlatform());
}
void SocialPlatformController::SendMessage_OnPlatformStartedLogin(bool silent) const {
    Messaging::Dispatch(Messages::OnPlatformStartedLogin, GetSocialPlatform(), silent);
}
void SocialPlatformController::SendMessage_OnPlatformLoginResult(LoginResult result, LoginContext context) {
    // Counted before the message goes out, so a listener that asks for the number gets the new
    // one. A success doesn't reset it: failure, success, failure gives 2.
    if (result != LoginResult::Success) ++m_failedLoginAttempts;
    Messaging::Dispatch(Messages::OnPlatformLoginResult, GetSocialPlatform(), result, context);
}
void SocialPlatformController::SendMessage_OnPlatformStartedLogout() const {
    Messaging::Dispatch(Messages::OnPlatformStartedLogout, GetSocialPlatform());
}
void SocialPlatformController::SendMessage_OnPlatformLoggedOutResult(bool success) const {
    // With true, a running SocialManager removes this platform from everybody it knows, so send
    // that only once the logout has worked.
    Messaging::Dispatch(Messages::OnPlatformLoggedOutResult, GetSocialPlatform(), success);
}
void SocialPlatformController::SendMessage_OnPlatformStartedRequestFurtherPermissions() const {
    Messaging::Dispatch(Messages::OnPlatformStartedRequestFurtherPermissions, GetSocialPlatform());
}
void SocialPlatformController::SendMessage_OnPlatformRequestFurtherPermissionsResult(bool success) const {
    Messaging::Dispatch(Messages::OnPlatformRequestFurtherPermissionsResult, GetSocialPlatform(), success);
}
void SocialPlatformController::SendMessage_OnPostLeaderboardSuccess(const std::string& leaderboard, int score,
                                                                    bool isHighscore) const {
    // Four values travel as one struct, in the order of its fields.
    Messaging::Dispatch(
        Messages::OnPostLeaderboardScoreSuccess,
        SocialLeaderboardMessage_PostScoreSuccess{GetSocialPlatform(), leaderboard, score, isHighscore});
}
