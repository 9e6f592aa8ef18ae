#pragma once

// What a developer can do everywhere: see, switch and claim. The commands of a battle are battle_commands.h.
class OnDeviceConsoleCommands_Global {
public:
    static void Register(bool serverFollowsClock);  // the device's: only the client's own does

    static bool DesyncTestVerboseLogging();  // the computer opponents say everything during a soak test
};
