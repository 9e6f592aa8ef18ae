#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "services/device_end.h"

namespace services {

// A service that knows where installations come from, counts milestones and makes personal links of invitation. Without
// one, events are dropped.
class InstallAttribution : public DeviceEnd<InstallAttribution> {
public:
    struct Settings {
        std::string developerKey, applicationId, inviteTemplateId, playerId;
        bool debugOutput = false;
    };
    using Values = std::map<std::string, std::string>;
    virtual ~InstallAttribution() = default;

    virtual void Start(const Settings& /*settings*/) {}
    virtual void SendEvent(const std::string& /*name*/, const Values& /*values*/) {}

    virtual bool HasInviteLinks() const { return false; }
    // The answer comes in a later frame, and is none when it failed.
    virtual void GenerateInviteLink(const Values& /*parameters*/,
                                    std::function<void(const std::optional<std::string>&)> /*answered*/) {}

    // As JSON, empty until it is known: where this installation came from, and which link opened the game.
    virtual std::string ConversionData() const { return {}; }
    virtual std::string OpenAttribution() const { return {}; }
};

}  // namespace services
