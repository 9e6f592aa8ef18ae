#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/core/text/date_time_helper.h"

// What posts notifications on a device. This one can't: it is asked where there is none. All times are those of the
// device's own clock.
class NotificationProvider {
public:
    using OnRemoteNotifTokenReceivedDel = std::function<void(const std::string&)>;
    using UserData = std::map<std::string, std::string>;  // its keys: notifications_payload.h
    static constexpr const char* c_usualProfile = "active_notif_profile";

    virtual ~NotificationProvider() = default;

    virtual void Init(OnRemoteNotifTokenReceivedDel /*tokenReceivedDel*/) {}
    virtual bool NotificationsAllowed() const { return false; }  // by the device's own settings
    virtual void EnableLocalNotifications() {}
    virtual void DisableLocalNotifications() {}
    virtual bool IsLocalNotificationsEnabled() const { return false; }
    virtual void EnableRemoteNotifications() {}
    virtual void AllowNotificationChecking(bool /*shouldRun*/) {}  // only then it tells of those that were tapped
    virtual bool IsRemoteNotificationsEnabled() const { return false; }
    virtual bool HasRemoteNotifToken() const { return false; }
    virtual std::string GetRemoteNotifToken() const { return "no-push-token"; }
    virtual bool HasRegistrationError() const { return true; }
    virtual std::string GetRegistrationError() const { return {}; }

    void ScheduleLocalNotification(const std::string& title, const std::string& body, QM::DateTime dateTime) {
        ScheduleLocalNotification(title, body, 0, dateTime);
    }
    void ScheduleLocalNotification(const std::string& title, const std::string& body, int id, QM::DateTime dateTime) {
        ScheduleLocalNotification(title, body, id, dateTime, c_usualProfile, {});
    }
    virtual void ScheduleLocalNotification(const std::string& /*title*/, const std::string& /*body*/, int /*id*/,
                                           QM::DateTime /*dateTime*/, const std::string& /*notificationProfile*/,
                                           const UserData& /*userData*/) {}
    virtual void CancelNotification(int /*id*/) {}  // all that have this id
    virtual void CancelAllNotifications() {}
    virtual void OpenSettingsPage() {}
};
