#pragma once

#include <functional>
#include <string>
#include <vector>

namespace services {

// What the device lets the game do. A desktop grants everything; a test makes it a phone that has to be asked.
class Permissions {
public:
    enum class State { Blocked = -1, Denied = 0, Granted = 1 };  // Blocked: denied for good

    static State StateOf(const std::string& permission);
    static bool WantsRationale(const std::string& permission);  // the player has refused, and may be asked again
    // The system's prompt. Its answer comes in a later frame, and is the permission's state from then on.
    static void Request(const std::string& permission, std::function<void(State)> answered);
    static bool OpenSettings(const std::string& application);

    struct Permission {
        State state = State::Granted;
        bool wantsRationale = false;
        State answerToPrompt = State::Granted;
    };
    static void Set(const std::string& permission, Permission given);
    static const std::vector<std::string>& SettingsOpened();  // by application, the oldest first
};

}  // namespace services
