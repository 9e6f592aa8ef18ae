/*
 * Translates match messages to and from numbered fields: Pack writes a message's members into a
 * NetData, and Unpack makes a new message from one. The field numbers are the contract between the
 * two ends, so Pack and Unpack of a class must change together. Messages that are only packed or
 * only unpacked here have their counterpart at the other end of the connection.
 */
#include "game/sim/sync/lockstep_messages.h"

void NetMessageLockstepReadyToStart::Pack(NetData& data) const {
    data.SetText(1, ClientIdentity::Get().MatchmakingVersion(true));
}

void NetMessageLockstepCommand::Pack(NetData& data) const {
    data.SetInt(1, m_executionFrame);
    data.SetInt(2, m_commandIdx);
    data.SetInt(3, m_entityId);
    data.SetText(4, m_actionId);
    data.SetText(5, m_unitId);
    data.SetText(6, m_extraArg);
    // Positions travel as raw fixed-point integers, which Unpack restores with CreateRaw. Going
    // through floats could round them differently and let the clients' simulations drift apart.
    data.SetInt(7, m_targetPos.x.RawValue);
    data.SetInt(8, m_targetPos.y.RawValue);
}

std::shared_ptr<NetMessage> NetMessageLockstepCommand::Unpack(const NetData& data) {
    auto command = std::make_shared<NetMessageLockstepCommand>();
    command->m_executionFrame = data.GetInt(1);
    command->m_commandIdx = data.GetInt(2);
    command->m_entityId = data.GetInt(3);
    command->m_actionId = data.GetText(4);
    command->m_unitId = data.GetText(5);
    command->m_extraArg = data.GetText(6);
    command->m_targetPos = FixedVec2::CreateRaw(data.GetInt(7), data.GetInt(8));
    return command;
}

void NetMessageLockstepClientState::Pack(NetData& data) const {
    data.SetInt(1, m_currentFrame);
    data.SetInt(2, m_stopFrame);
    data.SetInt(3, m_stalls);
}

void NetMessageLockstepSyncCheck::Pack(NetData& data) const {
    data.SetInt(1, m_afterSimulationFrame);
    data.SetInt(2, m_frameHash);
}

std::shared_ptr<NetMessage> NetMessageLockstepSyncCheck::Unpack(const NetData& data) {
    auto check = std::make_shared<NetMessageLockstepSyncCheck>();
    check->m_afterSimulationFrame = data.GetInt(1);
    check->m_frameHash = data.GetInt(2);
    return check;
}

// Field 6 is not written, and the numbers after it do not close the gap. The unit definitions
// revision is read from the client's identity when packing, so it is no member of the message.
void NetMessageLockstepFinishGame::Pack(NetData& data) const {
    data.SetInt(1, m_winningPlayerIdx);
    data.SetInt(2, ClientIdentity::Get().UnitDefinitionsRevision());
    data.SetInt(3, m_myScore);
    data.SetInt(4, m_theirScore);
    data.SetInt(5, m_finishframe);
    data.SetFloat(7, m_meanCardPlacementLag);
    // Left out when empty, so field 8 is present only if there is a state to report.
    if (!m_myFinalState.empty()) data.SetText(8, m_myFinalState);
}

std::shared_ptr<NetMessage> NetMessageLockstepFinishGame::Unpack(const NetData& data) {
    auto finish = std::make_shared<NetMessageLockstepFinishGame>();
    // The remaining members keep their defaults, so a score of 0 in a received message says
    // nothing about the match.
    finish->m_winningPlayerIdx = data.GetInt(1);
    return finish;
}

void NetMessageLockstepLoadingProgress::Pack(NetData& data) const {
    data.SetInt(1, m_progress);
}

std::shared_ptr<NetMessage> NetMessageLockstepLoadingProgress::Unpack(const NetData& data) {
    auto progress = std::make_shared<NetMessageLockstepLoadingProgress>();
    progress->m_progress = data.GetInt(1);
    return progress;
}

std::shared_ptr<NetMessage> NetMessageLockstepAllPlayersReady::Unpack(const NetData& data) {
    auto ready = std::make_shared<NetMessageLockstepAllPlayersReady>();
    ready->m_errorCode = data.GetInt(1);
    return ready;
}

// Fields 1 and 2 belong together: the frame limit only holds once the command with that index has
// arrived.
std::shared_ptr<NetMessage> NetMessageLockstepServerTick::Unpack(const NetData& data) {
    auto tick = std::make_shared<NetMessageLockstepServerTick>();
    tick->m_simulationFrame = data.GetInt(1);
    tick->m_commandIdx = data.GetInt(2);
    tick->m_stalledByPeerId = data.GetInt(3);
    tick->m_lastSyncedFrame = data.GetInt(4);
    return tick;
}

std::shared_ptr<NetMessage> NetMessageLockstepPlayerKicked::Unpack(const NetData& data) {
    auto kicked = std::make_shared<NetMessageLockstepPlayerKicked>();
    kicked->m_peerIdKicked = data.GetInt(1);
    return kicked;
}

// The two frames bracket the divergence: the clients last agreed at field 2 and no longer did
// after field 1.
std::shared_ptr<NetMessage> NetMessageLockstepDesync::Unpack(const NetData& data) {
    auto desync = std::make_shared<NetMessageLockstepDesync>();
    desync->m_afterSimulationFrame = data.GetInt(1);
    desync->m_lastSyncedFrame = data.GetInt(2);
    return desync;
}
