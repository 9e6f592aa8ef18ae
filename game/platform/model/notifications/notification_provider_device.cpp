/*
 * Connects the game's notifications to the device's service through m_manager. Init hands over the
 * stored consent and three callbacks: a registration yields the token for the backend, a failure
 * leaves its error text, and a tap is passed on as a message and reported to analytics. Scheduling
 * and enabling go straight to the manager.
 */
#include "game/platform/model/notifications/notification_provider_device.h"

#include <utility>

#include "engine/device/stored_settings.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/device_time.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/notifications/notifications_payload.h"

void NotificationProvider_Device::Init(OnRemoteNotifTokenReceivedDel tokenReceivedDel) {
    m_remoteNotifToken.clear();
    // Kept before the manager is initialised, so that a registration reported during that call
    // already finds its receiver.
    m_onRemoteNotifTokenReceived = std::move(tokenReceivedDel);
    const bool accepted = engine::StoredSettings::GetInt(c_key_accepted) != 0;
    m_manager->Initialise(
        {.accepted = accepted},
        {.registered = [this](const std::string&, const std::string& id) { OnRegisteredForRemoteNotifications(id); },
         .registrationFailed = [this](const std::string& error) { m_registrationError = error; },
         .clicked = OnClickedNotification});
}

void NotificationProvider_Device::EnableRemoteNotifications() {
    // There are two switches, one for the manager as a whole and one for push, and remote
    // notifications turn on both.
    m_manager->SetEnabled(true);
    m_manager->SetPushEnabled(true);
}

void NotificationProvider_Device::ScheduleLocalNotification(const std::string& title, const std::string& body, int id,
                                                            QM::DateTime dateTime,
                                                            const std::string& notificationProfile,
                                                            const UserData& userData) {
    m_manager->Schedule({.title = title,
                         .body = body,
                         .id = id,
                         .time = QM::DeviceTime::ToUniversal(dateTime),
                         .profile = notificationProfile,
                         .userData = userData});
}

void NotificationProvider_Device::OnRegisteredForRemoteNotifications(const std::string& registrationId) {
    // Stored first, so a receiver that asks for the token gets the new one.
    m_remoteNotifToken = registrationId;
    if (m_onRemoteNotifTokenReceived) m_onRemoteNotifTokenReceived(registrationId);
}

void NotificationProvider_Device::OnClickedNotification(const services::Notifications::Notification& notification) {
    const UserData& data = notification.userData;
    // A notification without user data is neither followed nor reported.
    if (data.empty()) return;
    const auto valueOf = [&](const char* key) {
        const auto found = data.find(key);
        return found == data.end() ? std::string() : found->second;
    };
    using namespace QM::NotificationsPayload;
    // Asks for the key itself, since valueOf gives an empty text both for a missing entry and for
    // an empty one. In the report below, missing entries simply stay empty.
    if (data.contains(urlSchemeKey)) Messaging::Dispatch(Messages::OnNotificationClicked, valueOf(urlSchemeKey));
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest(
        "NotificationOpened", valueOf(source), valueOf(notificationType), valueOf(additionalInfo), "", 0, 0));
}
