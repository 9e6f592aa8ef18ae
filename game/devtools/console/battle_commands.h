#pragma once

#include "game/devtools/console/on_device_console.h"
#include "game/sim/commands/action.h"

// What a developer can do in a battle. Those that change it become commands of the simulation, and work against the
// computer only: other players' clients don't know them.
class OnDeviceConsoleCommands_InGame : public QM::OnDeviceConsole_Adapter {
public:
    // Registers the commands at the beginning of each battle, and removes them at its end.
    static void Follow();

    void Initialise(LockstepActions* commandLockstepActions) { m_commandLockstepActions = commandLockstepActions; }
    void RegisterCommands() override;

private:
    std::string Queue(const char* cheat, FixedVec2 target = {}, const std::string& unitId = {},
                      const std::string& extraArg = {}) const;

    engine::Ref<LockstepActions> m_commandLockstepActions;
};
