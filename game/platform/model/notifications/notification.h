#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"
#include "game/platform/model/notifications/notification_provider.h"

namespace Messages {
// Whoever sends one of the first three has the player asked. Their text says nothing.
inline constexpr QM::Message<std::string> OnRequestAllNotificationsPermission{"OnRequestAllNotificationsPermission"};
inline constexpr QM::Message<std::string> OnRequestLocalNotificationsPermission{
    "OnRequestLocalNotificationsPermission"};
inline constexpr QM::Message<std::string> OnRequestRemoteNotificationsPermission{
    "OnRequestRemoteNotificationsPermission"};
inline constexpr QM::Message<std::string> OnNotificationClicked{"OnNotificationClicked"};                 // its link
inline constexpr QM::Message<bool> OnNotificationPermissionAnswered{"OnNotificationPermissionAnswered"};  // accepted?
}  // namespace Messages

namespace QM {

// The notifications of this device, and the player's leave for them. Where the device has none, nobody is asked.
class Notification : public Singleton<Notification> {
public:
    static void Describe(engine::TypeBuilder<Notification>& type);

    // Each may ask only so many times in the life of an installation: twice and once.
    enum class NotificationsRequestSource { FirstTimeUserExperience, Events };
    using UserData = NotificationProvider::UserData;

    static void InitForDevice();  // with the service of the device, if it has one
    void Init(std::unique_ptr<NotificationProvider> provider);

    // --- Asking the player
    bool CanRequestNotifications(bool local, NotificationsRequestSource source) const;
    // False when he isn't asked. A custom action, which hears for the how many-th time, takes the dialog's place and
    // tells the answer by PermissionResponse.
    bool RequestNotificationPermission(bool requestLocalNotifications, bool requestRemoteNotifications,
                                       NotificationsRequestSource source,
                                       const std::function<void(int)>& customAction = {});
    void PermissionResponse(bool accepted);
    void OpenSettingsPage() { m_notificationProvider->OpenSettingsPage(); }

    // --- What is allowed
    bool NotificationsAllowed() const { return m_notificationProvider->NotificationsAllowed(); }
    bool IsLocalNotificationsEnabled() const { return m_notificationProvider->IsLocalNotificationsEnabled(); }
    bool IsRemoteNotificationsEnabled() const { return m_notificationProvider->IsRemoteNotificationsEnabled(); }
    void EnableLocalNotifications() { m_notificationProvider->EnableLocalNotifications(); }
    void DisableLocalNotifications() { m_notificationProvider->DisableLocalNotifications(); }
    void EnableRemoteNotifications() { m_notificationProvider->EnableRemoteNotifications(); }

    // --- Those that the game plans itself
    // At a time of the device's own clock.
    void ScheduleLocalNotification(const std::string& title, const std::string& body, DateTime dateTime) {
        m_notificationProvider->ScheduleLocalNotification(title, body, dateTime);
    }
    void ScheduleLocalNotification(const std::string& title, const std::string& body, int id, DateTime dateTime) {
        m_notificationProvider->ScheduleLocalNotification(title, body, id, dateTime);
    }
    void ScheduleLocalNotification(const std::string& title, const std::string& body, int id, DateTime dateTime,
                                   const std::string& notificationProfile, const UserData& userData) {
        m_notificationProvider->ScheduleLocalNotification(title, body, id, dateTime, notificationProfile, userData);
    }
    void CancelNotification(int id) { m_notificationProvider->CancelNotification(id); }
    void CancelAllNotifications() { m_notificationProvider->CancelAllNotifications(); }

    // --- Those that the backend sends
    bool HasValidRemoteToken() const { return m_notificationProvider->HasRemoteNotifToken(); }
    std::string GetRemoteNotifToken() const { return m_notificationProvider->GetRemoteNotifToken(); }
    bool HasRegistrationError() const { return m_notificationProvider->HasRegistrationError(); }

    // --- Taps. A link that comes before the front end waits here for it, and for the end of a comet that opens.
    void Open(const std::string& url);
    void AllowNotificationChecking(bool shouldRun) {
        m_isFrontEndUp = shouldRun;
        m_notificationProvider->AllowNotificationChecking(shouldRun);
    }
    const std::string& ClickedNotificationURL() const { return m_urlClickedNotification; }
    void SetClickedNotificationURL(std::string url) { m_urlClickedNotification = std::move(url); }
    static void Follow(const std::string& url);  // to its screen, but in the training. The front end must be there

private:
    template <bool local, bool remote>
    void OnPermissionWanted(const std::string& ignored);
    int& AttemptsOf(NotificationsRequestSource source);
    int AttemptsLeft(NotificationsRequestSource source) const;

    std::unique_ptr<NotificationProvider> m_notificationProvider = std::make_unique<NotificationProvider>();
    bool m_isFrontEndUp = false;  // one that is being left leads nowhere
    bool m_hasProvider = false;
    int m_attemptsToRequestPermission_ftue = 0;
    int m_attemptsToRequestPermission_event = 0;
    std::string m_urlClickedNotification;
    Listening m_listening;
};

}  // namespace QM
