#pragma once

#include <string>

#include "game/core/services/installed.h"

namespace QM {

// The device's notifications. Until a platform hands its own in there is no token, and nothing to ask the player for.
class Notification : public Installed<Notification> {
public:
    enum class PermissionSource { FirstTimeUserExperience };

    virtual ~Notification() = default;

    virtual std::string GetRemoteNotifToken() const { return {}; }
    virtual bool HasRegistrationError() const { return true; }
    virtual bool CanRequestNotifications(bool /*local*/, PermissionSource /*source*/) const { return false; }
    // False when the player was not asked.
    virtual bool RequestNotificationPermission(bool /*local*/, bool /*remote*/, PermissionSource /*source*/) {
        return false;
    }

    virtual void AllowNotificationChecking(bool /*allow*/) {}
    virtual std::string ClickedNotificationURL() const { return {}; }  // of the one that opened the game
    virtual void SetClickedNotificationURL(const std::string& /*url*/) {}
    virtual void EnableLocalNotifications() {}
    virtual void DisableLocalNotifications() {}
    virtual void EnableRemoteNotifications() {}
    virtual void PermissionResponse(bool /*accepted*/) {}
    virtual void OpenSettingsPage() {}
};

}  // namespace QM
