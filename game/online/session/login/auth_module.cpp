#include "game/online/session/login/auth_module.h"

#include <climits>

#include "game/online/session/login/resolvers.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/ui/standard_dialogs/general.h"

void AuthModule::Login(Attempt attempt, bool swap) {
    m_attempt = std::move(attempt);
    const auto reconnect = [self = weak_from_this()](bool swapNow) {
        if (const auto module = self.lock()) module->Reconnect(swapNow);
    };
    m_attempt.conflictResolver->OnReconnect = reconnect;
    m_attempt.newPlayerResolver->OnReconnect = reconnect;
    const auto onEnded = [self = weak_from_this()](const services::BackendAnswer& response) {
        if (const auto module = self.lock()) module->OnAuthEnded(response);
    };
    if (!Send(m_attempt.authDetails, swap, onEnded)) EndAsFailure();
}

void AuthModule::OnAuthEnded(const services::BackendAnswer& response) {
    if (response.HasErrors()) return OnLoginFail(response);
    m_attempt.authenticatedCallback(&response);
    Messaging::Dispatch(Messages::OnAuthEnded, AuthEndResult::Success);
}

void AuthModule::OnLoginFail(const services::BackendAnswer& response) {
    const auto says = [errors = response.ErrorJson()](const char* code) { return errors.find(code) != errors.npos; };
    if (says("EXPIRED")) return EndAsFailure();
    if (says("ACCOUNT_SWITCH") || says("ACCOUNT_ALREADY_LINKED")) {
        return m_attempt.conflictResolver->StartConflictResolution(response, CanCancelResolution());
    }
    if (says("NEW_PLAYER")) {
        if (m_attempt.loginMethod == LoginContext::UserInstantiated)
            return m_attempt.newPlayerResolver->StartResolution();
    } else if (says("ALREADY_ONLINE")) {
        DialogDefinition_General(false, "STR_ERROR", "", "STR_LOGIN_ALREADY_ONLINE_BODY", "STR_OK", "", false)
            .EnqueueNow();
    }
    EndAsFailure();
}

void AuthModule::EndAsFailure() {
    m_attempt.authenticatedCallback(nullptr);
    Messaging::Dispatch(Messages::OnAuthEnded, AuthEndResult::Failure);
}

// Only a refusal fails: after a failure the login screen offers a new player, who would replace this one for good.
bool UsernamePassAuthModule::Send(const std::vector<std::string>& authDetails, bool /*swap*/,
                                  GSRequestTracker::Callback onEnded) {
    if (GameServerBackend::IsSignedIn() || authDetails.size() != 2) return false;
    GSRequestTracker::Send(services::BackendRequest::Authentication(authDetails[0], authDetails[1]), std::move(onEnded),
                           true, INT_MAX);
    return true;
}

bool SocialAuthModule::Send(const std::vector<std::string>& /*authDetails*/, bool swap,
                            GSRequestTracker::Callback onEnded) {
    const SocialPlatformController* const controller = SocialManager::GetPlatformController(m_platform);
    if (!controller || !controller->IsInitialized() || !controller->IsLoggedIn()) return false;
    const bool isGamesService = m_platform == SocialPlatform::NATIVE;
    auto request = services::BackendRequest::SocialConnect(SocialPlatformHelper::GetGameServerShortCode(m_platform),
                                                           controller->Credential(),
                                                           isGamesService ? controller->DisplayName() : "", swap);
    if (isGamesService) request.attributes["redirectUri"] = controller->RedirectAddress();
    request.attributes["scriptData"] =
        services::Json::Object({{"userId", controller->UserId()}, {"swap", swap ? 1 : 0}});
    GSRequestTracker::Send(std::move(request), std::move(onEnded));
    return true;
}
