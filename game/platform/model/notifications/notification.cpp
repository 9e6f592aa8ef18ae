/*
 * Asks the player for leave to send notifications, and leads a tapped one to its screen. Init
 * takes a provider, restores the attempts already used and starts listening for messages; requests
 * are refused until then. A request spends an attempt, then shows the dialog or runs the caller's
 * action, and the answer returns through PermissionResponse. A tap arrives in Open, which follows
 * the link at once, waits for a comet to finish, or stores the link for the front end to collect.
 */
#include "game/platform/model/notifications/notification.h"

#include <utility>

#include "engine/device/stored_settings.h"
#include "game/core/services/global_routine_host.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/notifications/notification_provider_device.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/general.h"

namespace QM {

namespace {

using Source = Notification::NotificationsRequestSource;

// For the life of an installation.
struct AttemptLimit {
    const char* key;
    int most;
};
constexpr AttemptLimit LimitOf(Source source) {
    // Events have a key and a count of their own, so asking there takes nothing from the two
    // attempts of the other source.
    if (source == Source::Events) return {"QM.Notification.AttemptToRequestPermission_event", 1};
    return {"QM.Notification.AttemptToRequestPermission", 2};
}

void AskForPermission(int attempt) {
    // The refusal on a second attempt may promise not to ask again, because LimitOf allows no
    // third. Events stop after one, so they show only the milder text.
    const char* const no = attempt == 1 ? "STR_NOT_NOW" : "STR_DIALOG_NOTIFICATIONS_DONT_ASK_AGAIN";
    DialogDefinition_General question(false, "STR_DIALOG_NOTIFICATIONS_TITLE", "", "STR_DIALOG_NOTIFICATIONS_BODY", no,
                                      "STR_YES", false);
    question.Skin = UIDialogManager::Instance()->StyleFromName("Invitation");
    question.EnqueueNow([](const DialogChoice& choice) {
        // The answer may come long after the question, so the instance is looked up anew. Any
        // choice but button1 counts as a refusal.
        if (Notification::IsInstanceValid()) Notification::Instance()->PermissionResponse(choice == "button1");
    });
}

// Else the player would never see what he won. The page below comes back first, and would take the link's place.
engine::Routine OpenAfterTheComet(std::string url) {
    // The link is held by value, since this routine outlives the call that started it.
    co_await engine::Until([] {
        const ScreenManager* const screens = ScreenManager::Instance().Get();
        return !OpeningComet::IsOpeningComet() && !(screens && screens->IsActiveTransition());
    });
    // Through Open again, because the front end may have gone in the meantime; the link is then
    // stored instead of followed.
    Notification::Instance()->Open(url);
}

}  // namespace

void Notification::Describe(engine::TypeBuilder<Notification>& type) {
    type.Class<Singleton>("QM.Notification");
}

void Notification::InitForDevice() {
    // On an unsupported device the default provider stays, and m_hasProvider remains false, which
    // blocks each request.
    if (services::Notifications::Get().IsSupported()) Instance()->Init(std::make_unique<NotificationProvider_Device>());
}

void Notification::Init(std::unique_ptr<NotificationProvider> provider) {
    m_notificationProvider = std::move(provider);
    m_hasProvider = true;
    for (const Source source : {Source::FirstTimeUserExperience, Source::Events}) {
        int& attempts = AttemptsOf(source);
        // The present count is the default, so an installation that never asked keeps its 0.
        attempts = engine::StoredSettings::GetInt(LimitOf(source).key, attempts);
    }
    // Ends earlier subscriptions, so a second Init doesn't make each message arrive twice.
    // Listening begins before the provider's own Init, so that a tap reported from there is heard.
    m_listening.Stop();
    m_listening.To(Messages::OnRequestAllNotificationsPermission, this, &Notification::OnPermissionWanted<true, true>);
    m_listening.To(Messages::OnRequestLocalNotificationsPermission, this,
                   &Notification::OnPermissionWanted<true, false>);
    m_listening.To(Messages::OnRequestRemoteNotificationsPermission, this,
                   &Notification::OnPermissionWanted<false, true>);
    m_listening.To(Messages::OnNotificationClicked, this, &Notification::Open);
    m_notificationProvider->Init(
        [](const std::string& token) { GameServerBackend::Instance()->OnRemoteNotifTokenReceived(token); });
}

// --- Asking the player

template <bool local, bool remote>
void Notification::OnPermissionWanted(const std::string& /*ignored*/) {
    // Requests by message draw on the attempts of the first source, whoever sends them, and the
    // sender doesn't learn whether the player was asked.
    RequestNotificationPermission(local, remote, Source::FirstTimeUserExperience);
}

int& Notification::AttemptsOf(Source source) {
    return source == Source::Events ? m_attemptsToRequestPermission_event : m_attemptsToRequestPermission_ftue;
}

int Notification::AttemptsLeft(Source source) const {
    // The cast only lets a const method share the lookup; nothing is changed through it.
    return LimitOf(source).most - const_cast<Notification*>(this)->AttemptsOf(source);
}

bool Notification::CanRequestNotifications(bool local, Source source) const {
    const bool isEnabled = local ? IsLocalNotificationsEnabled() : IsRemoteNotificationsEnabled();
    // Being enabled in the game isn't enough: if the device's own settings forbid notifications,
    // asking still makes sense.
    return m_hasProvider && AttemptsLeft(source) > 0 && (!isEnabled || !NotificationsAllowed());
}

bool Notification::RequestNotificationPermission(bool requestLocalNotifications, bool requestRemoteNotifications,
                                                 Source source, const std::function<void(int)>& customAction) {
    // Only the kinds requested are looked at. With local enabled and remote not, a request for
    // both is still missing one.
    const bool isMissing = (requestLocalNotifications && !IsLocalNotificationsEnabled()) ||
                           (requestRemoteNotifications && !IsRemoteNotificationsEnabled());
    if (!m_hasProvider || AttemptsLeft(source) <= 0 || (!isMissing && NotificationsAllowed())) return false;

    const int attempt = ++AttemptsOf(source);
    // Stored before the player sees the question, so closing the game without an answer costs the
    // attempt too.
    engine::StoredSettings::SetInt(LimitOf(source).key, attempt);
    customAction ? customAction(attempt) : AskForPermission(attempt);
    const auto flag = [](const char* name, bool value) { return std::string(name) + (value ? "true" : "false"); };
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest("RequestNotificationPermission",
                                                            flag("local=", requestLocalNotifications),
                                                            flag("remote=", requestRemoteNotifications), attempt, 0));
    return true;
}

void Notification::PermissionResponse(bool accepted) {
    if (accepted) {
        // A yes enables both kinds, even if only one was requested. The stored mark lets
        // NotificationProvider_Device::Init pass the consent on at the next start; a no leaves it
        // alone.
        EnableLocalNotifications();
        EnableRemoteNotifications();
        engine::StoredSettings::SetInt(NotificationProvider_Device::c_key_accepted, 1);
    }
    GSRequestTracker::Send(
        Tideglass_Analytics_EventRequest("NotificationPermissionAnswer", accepted ? "Accepted" : "Declined", "", 0, 0));
    Messaging::Dispatch(Messages::OnNotificationPermissionAnswered, accepted);
}

// --- Taps

// A learner would be led to where no lesson shows the way.
void Notification::Follow(const std::string& url) {
    // The link is dropped here, not kept for later.
    if (!TutorialProgress::Get().IsLastSetComplete()) return;
    // The daily rewards open over the current screen; other links replace the stack.
    const bool liesOnTop = url == NotificationsPayload::DailyLoginRewardsScreen;
    ScreenManager::Instance()->OnURLSchemeReceived(url,
                                                   liesOnTop ? StackInteraction::PushOnto : StackInteraction::Reset);
}

void Notification::Open(const std::string& url) {
    if (OpeningComet::IsOpeningComet()) {
        GlobalRoutineHost::Instance()->StartRoutine(OpenAfterTheComet(url));
        return;
    }
    // The login's screens have no names. And until it shows its first one, the front end is still loading: it asks for
    // the link afterwards.
    const ScreenManager* const screens = ScreenManager::Instance().Get();
    const bool isUp =
        m_isFrontEndUp && screens && screens->Manifest() && (screens->CurrentScreen() || screens->IsActiveTransition());
    // There is room for one waiting link, so a later tap replaces an earlier one.
    isUp ? Follow(url) : SetClickedNotificationURL(url);
}

}  // namespace QM
