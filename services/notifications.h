#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <string>

#include "services/device_end.h"

namespace services {

// What posts notifications while the game isn't in use, and tells of those that were tapped. No desktop has one that
// outlives the game.
class Notifications : public DeviceEnd<Notifications> {
public:
    using UserData = std::map<std::string, std::string>;
    struct Notification {
        std::string title{}, body{};
        int id = 0;
        std::chrono::system_clock::time_point time{};  // universal
        std::string profile{};
        UserData userData{};
        int badge = -1;  // none
    };
    struct Settings {
        bool handledByApplication = true;
        int firstId = 0;
        bool incrementalIds = true;
        bool accepted = false;  // by the player, in this run or an earlier one
    };
    // Called in a later frame.
    struct Listener {
        std::function<void(const std::string& provider, const std::string& registrationId)> registered;
        std::function<void(const std::string& error)> registrationFailed;
        std::function<void(const Notification&)> clicked;  // only while it runs
    };
    virtual ~Notifications() = default;

    virtual bool IsSupported() const { return false; }
    virtual void Initialise(const Settings& /*settings*/, Listener /*listener*/) {}
    virtual void SetRunning(bool /*running*/) {}

    virtual bool AllowedByDevice() const { return false; }
    virtual void OpenSettingsPage() {}
    virtual bool IsEnabled() const { return false; }
    virtual void SetEnabled(bool /*enabled*/) {}
    virtual bool IsPushEnabled() const { return false; }
    virtual void SetPushEnabled(bool /*enabled*/) {}

    virtual void Schedule(const Notification& /*notification*/) {}
    virtual void Cancel(int /*id*/) {}  // all that have this id
    virtual void CancelAll() {}
};

}  // namespace services
