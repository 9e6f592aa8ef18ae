/*
 * Puts different login services behind one kind of controller, which reports through messages
 * instead of return values. A controller is initialised first, then logged in, and the outcome
 * follows as a login result, at once or from the service's callback. Login calls on the two
 * outside services do nothing before initialisation, not even send a message. Callbacks check that
 * their controller still exists, since a service may answer after it is gone.
 */
#include "game/social/presence/platforms/platform_controllers.h"

#include "game/core/utilities/while_alive.h"

// --- The game's own

void SocialPlatformController_Self::Describe(engine::TypeBuilder<SocialPlatformController_Self>& type) {
    type.Class<SocialPlatformController>("SocialPlatformController_Self");
}

void SocialPlatformController_Self::Init() {
    // There is no service to wait for, so both hold before the message goes out and its listeners
    // already find the player logged in.
    m_hasInit = m_isLoggedIn = true;
    SendMessage_OnPlatformInitComplete();
}

void SocialPlatformController_Self::PostScoreToLeaderboard(const std::string& leaderboard, int score,
                                                           const services::Json& /*additionalData*/, bool /*force*/,
                                                           bool notify) {
    // The score goes nowhere else; this message is the whole effect, and without notify nothing
    // happens.
    if (notify) SendMessage_OnPostLeaderboardSuccess(leaderboard, score, false);
}

// --- The games service

void SocialPlatformController_GPGS::Describe(engine::TypeBuilder<SocialPlatformController_GPGS>& type) {
    type.Class<SocialPlatformController>("SocialPlatformController_GPGS");
    ENGINE_FIELDS(m_autoLoginOnCreate);
}

void SocialPlatformController_GPGS::OnCreated() {
    if (!m_autoLoginOnCreate || !IsAvailable()) return;
    // Set before the service is called, so that an answer, however early, overwrites this state
    // and not the other way round.
    m_authState = AuthState::Authenticating;
    // The automatic sign-in announces its own end, so the message about initialisation is held
    // back here.
    Init(false);
    Service().Authenticate([self = engine::Ref(this)](bool success, const std::string& text) {
        if (self) self->OnAutomaticSignInEnded(success, text);
    });
}

void SocialPlatformController_GPGS::OnAutomaticSignInEnded(bool success, const std::string& text) {
    // The service gives its reason only as text, so a cancellation is recognised by part of a
    // word, in lower case: "cancelled by user" matches, "Cancelled" does not and counts as failed.
    // Success outranks both.
    const bool isCancelled = text.find("cancel") != text.npos || text.find("disable") != text.npos;
    m_authState = success ? AuthState::AuthSucceeded : isCancelled ? AuthState::AuthCancelled : AuthState::AuthFailed;
    Messaging::Dispatch(Messages::OnPlatformAuthenticationEnded);
}

void SocialPlatformController_GPGS::Init(bool sendCallback) {
    Service().Initialise({.requestsServerAuthCode = true, .requestsIdToken = true});
    Service().Activate();
    if (sendCallback && IsInitialized()) SendMessage_OnPlatformInitComplete();
}

void SocialPlatformController_GPGS::Login(LoginContext loginContext) {
    if (!IsInitialized()) return;
    // Someone already logged in gets the same pair of messages, start and success, without another
    // call to the service.
    if (IsLoggedIn()) {
        SendMessage_OnPlatformStartedLogin(false);
        return SendMessage_OnPlatformLoginResult(LoginResult::Success, loginContext);
    }
    Service().SetDebugLog(true);
    Service().Activate();
    Service().Authenticate([self = engine::Ref(this), loginContext](bool success, const std::string&) {
        if (!self) return;
        // Success is told by a routine, because it has to wait first; failure is told right away.
        if (success) return void(self->StartRoutine(self->TellSuccess(loginContext)));
        self->SendMessage_OnPlatformLoginResult(LoginResult::Failed, loginContext);
    });
    SendMessage_OnPlatformStartedLogin(true);
}

// Takes the context by value, since the routine lives on after the callback that started it has
// returned.
engine::Routine SocialPlatformController_GPGS::TellSuccess(LoginContext loginContext) {
    constexpr float c_untilTheCodeIsThere = 1.5f;
    // The wait delays the success message by 1.5 seconds, so listeners do not act on the login
    // before then.
    co_await engine::RealSeconds{c_untilTheCodeIsThere};
    SendMessage_OnPlatformLoginResult(LoginResult::Success, loginContext);
    RequestDisplayName();
}

std::string SocialPlatformController_GPGS::DisplayName() const {
    return IsInitialized() && IsLoggedIn() ? Service().UserName() : std::string();
}

// --- The social network

void SocialPlatformController_FB::Describe(engine::TypeBuilder<SocialPlatformController_FB>& type) {
    type.Class<SocialPlatformController>("SocialPlatformController_FB");
    ENGINE_FIELDS(m_readPermissions, m_writePermissions);
}

void SocialPlatformController_FB::Init() {
    // Once the service is initialised, a further call does nothing and sends no completion message
    // either.
    if (!IsInitialized()) Service().Initialise(WhileAlive(this, &SocialPlatformController_FB::OnInitialised));
}

void SocialPlatformController_FB::OnInitialised() {
    // An answer alone does not prove success, so the service's state is asked again before
    // completion is told.
    if (!IsInitialized()) return;
    Service().ActivateApp();
    SendMessage_OnPlatformInitComplete();
}

void SocialPlatformController_FB::Login(LoginContext /*loginContext*/) {
    if (!IsInitialized()) return;
    // Read before the start message goes out, so that its listeners cannot change which way this
    // login takes.
    const bool wasLoggedIn = IsLoggedIn();
    SendMessage_OnPlatformStartedLogin(false);
    if (wasLoggedIn) return SendMessage_OnPlatformLoginResult(LoginResult::Success, LoginContext::UserInstantiated);
    Service().LogInWithReadPermissions(m_readPermissions,
                                       WhileAlive(this, &SocialPlatformController_FB::OnLoginAnswered));
}

// One that says nothing at all failed, too: whoever waits must hear of it.
void SocialPlatformController_FB::OnLoginAnswered(const Answer* answer) {
    // An error outranks a cancellation: an answer with both counts as failed. Success needs no
    // error, no cancellation and a raw result that is not empty.
    const bool isCancelled = answer && answer->error.empty() && answer->cancelled;
    const bool isSuccess = answer && answer->error.empty() && !answer->rawResult.empty();
    SendMessage_OnPlatformLoginResult(isCancelled ? LoginResult::Cancelled
                                      : isSuccess ? LoginResult::Success
                                                  : LoginResult::Failed,
                                      LoginContext::UserInstantiated);
}

void SocialPlatformController_FB::LogOut() {
    if (!IsInitialized() || !IsLoggedIn()) return;
    SendMessage_OnPlatformStartedLogout();
    Service().LogOut();
    // Told as soon as the call returns; no answer from the service is awaited.
    SendMessage_OnPlatformLoggedOutResult(true);
}

void SocialPlatformController_FB::RequestFurtherPermissions() {
    // With no write permissions configured there is nothing to ask for, so not even the start is
    // announced.
    if (!IsInitialized() || !IsLoggedIn() || m_writePermissions.empty()) return;
    SendMessage_OnPlatformStartedRequestFurtherPermissions();
    Service().LogInWithPublishPermissions(m_writePermissions,
                                          WhileAlive(this, &SocialPlatformController_FB::OnFurtherPermissionsAnswered));
}

void SocialPlatformController_FB::OnFurtherPermissionsAnswered(const Answer* answer) {
    // A null answer counts as failed, which also keeps the next test from reading through it.
    const bool hasFailed = !answer || !answer->error.empty();
    if (!hasFailed && answer->cancelled) {  // no failed login, although it is told as one
        return Messaging::Dispatch(Messages::OnPlatformLoginResult, GetSocialPlatform(), LoginResult::Cancelled,
                                   LoginContext::UserInstantiated);
    }
    SendMessage_OnPlatformRequestFurtherPermissionsResult(!hasFailed);
}

void SocialPlatformController_FB::RequestDisplayName() {
    if (IsInitialized() && IsLoggedIn()) Service().Query("/me", {{"fields", "name"}}, [](const Answer*) {});
}

// --- Another platform's

void SocialPlatformController_GC::Describe(engine::TypeBuilder<SocialPlatformController_GC>& type) {
    type.Class<SocialPlatformController>("SocialPlatformController_GC");
    ENGINE_FIELDS(m_autoLoginOnCreate);
}
