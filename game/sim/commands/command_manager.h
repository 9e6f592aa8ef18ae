#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/sim/sync/lockstep_messages.h"
#include "game/sim/sync/session_handlers.h"

class LockstepManager;

// Everything that changes a match from outside goes through here: requests are collected between simulated frames, get
// a frame and an order, and run at the start of that frame on every client. Offline they run 8 frames later; online the
// relay server decides and sends them back to everybody.
class LockstepCommandManager {
public:
    explicit LockstepCommandManager(LockstepManager& lockstepManager);

    // Dropped once the match has ended, but for emotes of a player who was not kicked out.
    void QueueCommand(std::int32_t entityId, std::string actionId, std::string unitId, std::string extraArg,
                      FixedVec2 targetPos);
    void Simulate(int frameIdx);
    void AddReplayCommand(std::shared_ptr<NetMessageLockstepCommand> command) { AddToCommandList(std::move(command)); }

private:
    using Command = std::shared_ptr<NetMessageLockstepCommand>;

    void OnLockstepCommandMessage(const Command& command);
    void AddToCommandList(Command command);
    void ExecuteCommand(const NetMessageLockstepCommand& command);

    LockstepManager& m_lockstepManager;
    std::vector<Command> m_outgoingCommands;
    std::map<int, std::vector<Command>> m_commands;  // by frame, each in order of its index
    int m_lastSimulatedFrame = -1;
    int m_currentCommandIdx = 0;
    SessionHandlers m_handlers;
};
