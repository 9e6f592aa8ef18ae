#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "game/core/services/installed.h"
#include "services/net_data.h"

using services::NetData;

// A message between the clients of a match and its relay server.
class NetMessage {
public:
    explicit NetMessage(int opcode) : m_opcode(opcode) {}
    virtual ~NetMessage() = default;

    int OpCode() const { return m_opcode; }
    int SenderPeerId() const { return m_senderPeerId; }
    void SetSenderPeerId(int peerId) { m_senderPeerId = peerId; }
    virtual void Pack(NetData& /*data*/) const {}

private:
    int m_senderPeerId = -1;  // until it is received
    int m_opcode;
};

// The real-time session of an online match. Without one in force nothing is sent and nothing arrives.
class RealTimeSession : public QM::Installed<RealTimeSession> {
public:
    using Unpack = std::function<std::shared_ptr<NetMessage>(const NetData&)>;
    using Handler = std::function<void(const std::shared_ptr<NetMessage>&)>;
    using BinaryHandler = std::function<void(int senderPeerId, std::span<const std::uint8_t>)>;

    static constexpr int c_serverPeer = 0;

    struct Participant {
        int peerId = 0;
        bool isLocalPlayer = false;
        bool isConnected = true;
        std::string userId = {};
        std::string displayName = {};
        float pingInSeconds = 0;
        float pingJitterInSeconds = 0;
    };

    virtual ~RealTimeSession() = default;

    // A later registration for the code replaces an earlier one. An empty handler removes it.
    virtual void RegisterNetMessageType(int /*opcode*/, Unpack /*unpack*/, Handler /*handler*/) {}
    virtual void RegisterBinaryMessageType(int /*opcode*/, BinaryHandler /*handler*/) {}
    virtual void SendNetMessage(const NetMessage& /*message*/, const std::vector<int>& /*peerIds*/, bool /*reliable*/) {
    }
    virtual void SendBinaryMessage(int /*opcode*/, std::span<const std::uint8_t> /*bytes*/,
                                   const std::vector<int>& /*peerIds*/, bool /*reliable*/) {}

    virtual bool IsConnected() const { return false; }
    virtual std::vector<Participant> Participants() const { return {}; }  // by peer id
    std::vector<int> ServerPeerId() const { return {c_serverPeer}; }
    virtual std::vector<int> AllRemotePeerIds() const { return {}; }
    virtual void SetParticipantConnected(int /*peerId*/, bool /*connected*/) {}
    virtual void Disconnect(const std::string& /*reason*/) {}  // the reason goes to the disconnect log
    virtual std::string MatchId() const { return {}; }
    virtual float LocalPingJitterInSeconds() const { return 0.1f; }
};

// Versions and identities that messages and replays carry; the online services know them.
class ClientIdentity : public QM::Installed<ClientIdentity> {
public:
    virtual ~ClientIdentity() = default;

    virtual std::string MatchmakingVersion(bool /*withUnitDefsId*/) const { return "local"; }
    virtual int UnitDefinitionsRevision() const { return 0; }
    virtual std::string BackendUserId() const { return {}; }
    virtual std::string GuildId() const { return {}; }
};
