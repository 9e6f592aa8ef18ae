#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "services/device_end.h"

namespace services {

// The social network that a player may sign in with. No desktop has one.
class SocialNetwork : public DeviceEnd<SocialNetwork> {
public:
    struct Answer {
        std::string error;
        bool cancelled = false;
        std::string rawResult;
        std::map<std::string, std::string> result;
    };
    using Answered = std::function<void(const Answer*)>;  // in a later frame; null: none came
    using Permissions = std::vector<std::string>;
    virtual ~SocialNetwork() = default;

    virtual bool IsSupported() const { return false; }
    virtual bool IsInitialised() const { return false; }
    virtual void Initialise(std::function<void()> /*completed*/) {}
    virtual void ActivateApp() {}

    virtual bool IsLoggedIn() const { return false; }
    virtual void LogInWithReadPermissions(const Permissions& /*permissions*/, Answered /*answered*/) {}
    virtual void LogInWithPublishPermissions(const Permissions& /*permissions*/, Answered /*answered*/) {}
    virtual void LogOut() {}
    virtual void Query(const std::string& /*path*/, const std::map<std::string, std::string>& /*fields*/,
                       Answered /*answered*/) {}

    // --- The access token of who is logged in
    virtual std::string TokenUserId() const { return {}; }
    virtual std::string TokenText() const { return {}; }  // secret
};

}  // namespace services
