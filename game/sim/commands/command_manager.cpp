#include "game/sim/commands/command_manager.h"

#include <algorithm>

#include "game/sim/commands/action.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/sim/replay/replay_recorder.h"

LockstepCommandManager::LockstepCommandManager(LockstepManager& lockstepManager) : m_lockstepManager(lockstepManager) {
    m_handlers.OnServerMessage<NetMessageLockstepCommand>(
        [this](const Command& command) { OnLockstepCommandMessage(command); });
}

void LockstepCommandManager::QueueCommand(std::int32_t entityId, std::string actionId, std::string unitId,
                                          std::string extraArg, FixedVec2 targetPos) {
    auto command = std::make_shared<NetMessageLockstepCommand>();
    command->m_entityId = entityId;
    command->m_actionId = std::move(actionId);
    command->m_unitId = std::move(unitId);
    command->m_extraArg = std::move(extraArg);
    command->m_targetPos = targetPos;
    const bool stillEmotes = command->IsEmote() && !m_lockstepManager.PlayerKickedOut();
    if (m_lockstepManager.HasMatchEnded() && !stillEmotes) return;
    m_outgoingCommands.push_back(std::move(command));
}

void LockstepCommandManager::Simulate(int frameIdx) {
    m_lastSimulatedFrame = frameIdx;
    if (const auto due = m_commands.extract(frameIdx)) {
        for (const Command& command : due.mapped()) ExecuteCommand(*command);
    }

    const std::vector<Command> outgoing = std::exchange(m_outgoingCommands, {});
    for (const Command& command : outgoing) {
        if (m_lockstepManager.IsMultiplayer()) {
            RealTimeSession::Get().SendNetMessage(*command, RealTimeSession::Get().ServerPeerId(), true);
        } else {
            command->m_executionFrame = m_lockstepManager.InteractionFrame();
            AddToCommandList(command);
        }
    }
}

void LockstepCommandManager::OnLockstepCommandMessage(const Command& command) {
    m_lockstepManager.UpdateLastCommandIndex(command->m_commandIdx);
    AddToCommandList(command);
}

void LockstepCommandManager::AddToCommandList(Command command) {
    int& frame = command->m_executionFrame;
    const bool tooLate = frame <= m_lastSimulatedFrame;
    if (tooLate && m_lockstepManager.HasMatchEnded() && command->IsEmote()) frame = m_lastSimulatedFrame + 1;
    if (frame <= m_lastSimulatedFrame) return;

    if (m_lockstepManager.IsSingleplayer()) command->m_commandIdx = m_currentCommandIdx++;
    if (GameReplayRecorder* recorder = MatchHost::Get().GetReplayRecorder()) recorder->RecordLockstepCommand(*command);

    std::vector<Command>& commands = m_commands[frame];
    const auto later =
        std::upper_bound(commands.begin(), commands.end(), command,
                         [](const Command& a, const Command& b) { return a->m_commandIdx < b->m_commandIdx; });
    commands.insert(later, std::move(command));
}

void LockstepCommandManager::ExecuteCommand(const NetMessageLockstepCommand& command) {
    LockstepEntity* entity = m_lockstepManager.EntityManager()->GetEntityById(command.m_entityId);
    if (!entity) return;
    if (command.IsEmote()) return entity->ExecuteCommand(command);
    if (!m_lockstepManager.HasMatchEnded() && entity->HasActions()) entity->Actions()->ExecuteCommand(command);
}
