#pragma once

#include "game/sim/commands/action.h"

// What a developer can do in a battle. Those that change it become commands of the simulation, and work against the
// computer only: other players' clients don't know them.
class OnDeviceConsoleCommands_InGame {
public:
    // Registers the commands at the beginning of each battle, and removes them at its end.
    static void Follow();

    void Initialise(LockstepActions* commandLockstepActions) { m_commandLockstepActions = commandLockstepActions; }
    void RegisterCommands();
    void UnregisterCommands();

private:
    std::string Queue(const char* cheat, FixedVec2 target = {}, const std::string& unitId = {},
                      const std::string& extraArg = {}) const;

    engine::Ref<LockstepActions> m_commandLockstepActions;
    std::vector<std::string> m_registered;
};
