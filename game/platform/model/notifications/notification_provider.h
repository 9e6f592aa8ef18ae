#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/core/text/date_time_helper.h"

// The service of a device that posts notifications. This one can't: it is asked where there is none.
class NotificationProvider {
public:
    using OnRemoteNotifTokenReceivedDel = std::function<void(const std::string&)>;
    using UserData = std::map<std::string, std::string>;  // its keys: notifications_payload.h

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

    virtual void ScheduleLocalNotification(const std::string& /*title*/, const std::string& /*body*/, int /*id*/,
                                           QM::DateTime /*dateTime*/, const std::string& /*notificationProfile*/,
                                           const UserData& /*userData*/) {}
    virtual void CancelNotification(int /*id*/) {}  // all that have this id
    virtual void CancelAllNotifications() {}
    virtual void OpenSettingsPage() {}
};
