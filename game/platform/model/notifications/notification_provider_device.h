/*
 * Puts the game's notification interface on top of services::Notifications, which does the work
 * and holds the enabled, running and push states. Most calls pass straight through, so their
 * answers follow the service at the moment of asking. This object keeps only the delegate for the
 * token, the token itself and the text of a registration error.
 */
#pragma once

#include "game/platform/model/notifications/notification_provider.h"
#include "services/notifications.h"

// Posts notifications by the device's own service.
class NotificationProvider_Device : public NotificationProvider {
public:
    static constexpr const char* c_key_accepted = "NotificationsAccepted";  // by the player, once and for all

    void Init(OnRemoteNotifTokenReceivedDel tokenReceivedDel) override;
    bool NotificationsAllowed() const override { return m_manager->AllowedByDevice(); }
    void EnableLocalNotifications() override { m_manager->SetEnabled(true); }
    void DisableLocalNotifications() override { m_manager->SetEnabled(false); }
    bool IsLocalNotificationsEnabled() const override { return m_manager->IsEnabled(); }
    void EnableRemoteNotifications() override;
    void AllowNotificationChecking(bool shouldRun) override { m_manager->SetRunning(shouldRun); }
    bool IsRemoteNotificationsEnabled() const override { return m_manager->IsPushEnabled(); }
    // An empty string stands for no token, so there is no separate flag to keep in step; the
    // registration error works the same way.
    bool HasRemoteNotifToken() const override { return !m_remoteNotifToken.empty(); }
    std::string GetRemoteNotifToken() const override { return m_remoteNotifToken; }
    bool HasRegistrationError() const override { return !m_registrationError.empty(); }
    std::string GetRegistrationError() const override { return m_registrationError; }

    using NotificationProvider::ScheduleLocalNotification;
    // Overriding one overload hides the others of the same name in the base, so the
    // using-declaration above is needed to keep them callable here.
    void ScheduleLocalNotification(const std::string& title, const std::string& body, int id, QM::DateTime dateTime,
                                   const std::string& notificationProfile, const UserData& userData) override;
    void CancelNotification(int id) override { m_manager->Cancel(id); }
    void CancelAllNotifications() override { m_manager->CancelAll(); }
    void OpenSettingsPage() override { m_manager->OpenSettingsPage(); }

private:
    void OnRegisteredForRemoteNotifications(const std::string& registrationId);
    static void OnClickedNotification(const services::Notifications::Notification& notification);

    // Taken from a reference, so it is not null; the service is not owned by this object.
    services::Notifications* m_manager = &services::Notifications::Get();
    OnRemoteNotifTokenReceivedDel m_onRemoteNotifTokenReceived;
    std::string m_remoteNotifToken, m_registrationError;
};
