/*
 * Answers questions about permissions from a table in the process state, without asking a system.
 * Set arranges an entry, and Request settles it later through the loop, so StateOf gives the old
 * state until then. OpenSettings only records which application was asked for.
 */
#include "services/permissions.h"

#include <map>

#include "engine/base/process_state.h"
#include "engine/time/loop.h"

namespace services {
namespace {

struct DevicePermissions {
    std::map<std::string, Permissions::Permission> byName;
    std::vector<std::string> settingsOpened;
};

Permissions::Permission& PermissionNamed(const std::string& name) {
    // A name that is new is added here with the defaults, and so is granted.
    return engine::ProcessState<DevicePermissions>().byName[name];
}

}  // namespace

Permissions::State Permissions::StateOf(const std::string& permission) {
    return PermissionNamed(permission).state;
}

bool Permissions::WantsRationale(const std::string& permission) {
    return PermissionNamed(permission).wantsRationale;
}

void Permissions::Request(const std::string& permission, std::function<void(State)> answered) {
    engine::Loop::Deliver([permission, answered = std::move(answered)] {
        // Looked up on delivery, so a Set made after the request still counts.
        Permission& asked = PermissionNamed(permission);
        // Only Denied leads to a prompt; Granted and Blocked stay as they are.
        if (asked.state == State::Denied) asked.state = asked.answerToPrompt;
        asked.wantsRationale = asked.state == State::Denied;
        if (answered) answered(asked.state);
    });
}

bool Permissions::OpenSettings(const std::string& application) {
    engine::ProcessState<DevicePermissions>().settingsOpened.push_back(application);
    return true;
}

void Permissions::Set(const std::string& permission, Permission given) {
    PermissionNamed(permission) = given;
}

const std::vector<std::string>& Permissions::SettingsOpened() {
    return engine::ProcessState<DevicePermissions>().settingsOpened;
}

}  // namespace services
