#pragma once

#include <string>

#include "engine/fixed/fixed_vector.h"
#include "game/sim/sync/net_message.h"

// What the clients of an online match and its relay server say to each other.
enum class LockstepNetMessageOpCodes {
    LockstepReadyToStart = 1000,
    LockstepCommand = 1001,
    LockstepClientState = 1002,
    LockstepSyncCheck = 1003,
    LockstepDesyncInfo = 1004,  // binary: see LockStepEntityHashBuffer
    LockstepFinishGame = 1005,
    LockstepLoadingProgress = 1006,
    LockstepAllPlayersReady = 1100,
    LockstepServerTick = 1101,
    LockstepPlayerKicked = 1102,
    LockstepDesync = 1103,
};

// A message class that knows its code.
template <LockstepNetMessageOpCodes Code>
class LockstepNetMessage : public NetMessage {
public:
    static constexpr int UniqueMessageOpCode = static_cast<int>(Code);
    LockstepNetMessage() : NetMessage(UniqueMessageOpCode) {}
};

class NetMessageLockstepReadyToStart : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepReadyToStart> {
public:
    void Pack(NetData& data) const override;
};

// What a player does to the match: an action of one of its entities, run on every client in the same frame.
class NetMessageLockstepCommand : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepCommand> {
public:
    static constexpr const char* EmoteActionId = "em";
    static constexpr const char* BurnCardActionId = "dc";
    static constexpr const char* HeroAbilityActionId = "ha";

    bool IsEmote() const { return m_actionId == EmoteActionId; }
    void Pack(NetData& data) const override;
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_executionFrame = 0;
    int m_commandIdx = 0;  // commands of one frame run in this order
    std::int32_t m_entityId = 0;
    std::string m_actionId;
    std::string m_unitId;
    std::string m_extraArg;
    FixedVec2 m_targetPos;  // world x and z; for an emote x holds its type as a raw number
};

class NetMessageLockstepClientState : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepClientState> {
public:
    void Pack(NetData& data) const override;

    int m_currentFrame = 0;
    int m_stopFrame = 0;
    int m_stalls = 0;
};

class NetMessageLockstepSyncCheck : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepSyncCheck> {
public:
    void Pack(NetData& data) const override;
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_afterSimulationFrame = 0;
    std::int32_t m_frameHash = 0;
};

class NetMessageLockstepFinishGame : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepFinishGame> {
public:
    void Pack(NetData& data) const override;
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);  // the winner only

    int m_winningPlayerIdx = 0;
    int m_myScore = 0;
    int m_theirScore = 0;
    int m_finishframe = 0;
    float m_meanCardPlacementLag = 0;
    std::string m_myFinalState;
};

class NetMessageLockstepLoadingProgress
    : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepLoadingProgress> {
public:
    void Pack(NetData& data) const override;
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_progress = 0;
};

class NetMessageLockstepAllPlayersReady
    : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepAllPlayersReady> {
public:
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_errorCode = 0;  // 0 none, 1 build version, 2 unit definitions version, else an unexpected server error
};

class NetMessageLockstepServerTick : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepServerTick> {
public:
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_simulationFrame = 0;  // up to which clients may simulate
    int m_commandIdx = 0;       // once they have received this command
    int m_stalledByPeerId = -1;
    int m_lastSyncedFrame = -1;
};

class NetMessageLockstepPlayerKicked : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepPlayerKicked> {
public:
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_peerIdKicked = 0;
};

class NetMessageLockstepDesync : public LockstepNetMessage<LockstepNetMessageOpCodes::LockstepDesync> {
public:
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    int m_afterSimulationFrame = 0;
    int m_lastSyncedFrame = 0;
};
