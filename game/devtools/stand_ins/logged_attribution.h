#pragma once

#include "services/install_attribution.h"

// Writes milestones to the log, and makes links to an example's address.
class LoggedAttribution : public services::InstallAttribution {
public:
    void SendEvent(const std::string& name, const Values& values) override;
    bool HasInviteLinks() const override { return true; }
    void GenerateInviteLink(const Values& parameters,
                            std::function<void(const std::optional<std::string>&)> answered) override;
};
