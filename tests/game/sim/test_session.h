#pragma once

#include <map>
#include <memory>
#include <vector>

#include "game/sim/sync/lockstep_messages.h"

// A relay server in the hands of the test: keeps what the client sends, and says what the test tells it to say.
class TestSession : public RealTimeSession {
public:
    static constexpr int c_otherPeer = 2;

    TestSession() { RealTimeSession::Set(this); }
    ~TestSession() override { RealTimeSession::Set(nullptr); }

    void RegisterNetMessageType(int opcode, Unpack unpack, Handler handler) override {
        m_types[opcode] = {std::move(unpack), std::move(handler)};
    }
    void RegisterBinaryMessageType(int opcode, BinaryHandler handler) override {
        m_binaryTypes[opcode] = std::move(handler);
    }
    void SendNetMessage(const NetMessage& message, const std::vector<int>& peers, bool reliable) override {
        NetData data;
        message.Pack(data);
        sent.push_back({message.OpCode(), std::move(data), peers, reliable});
    }
    void SendBinaryMessage(int opcode, std::span<const std::uint8_t> bytes, const std::vector<int>& peers,
                           bool reliable) override {
        sent.push_back({opcode, {}, peers, reliable});
        sentBinary.emplace_back(bytes.begin(), bytes.end());
    }
    void Disconnect(const std::string& reason) override {
        disconnected = true;
        if (!reason.empty()) disconnectReason = reason;
    }
    std::vector<int> AllRemotePeerIds() const override { return {c_otherPeer}; }
    float LocalPingJitterInSeconds() const override { return 0.1f; }

    void Receive(LockstepNetMessageOpCodes code, std::map<int, std::int32_t> numbers, int sender = c_serverPeer) {
        NetData data;
        for (const auto& [key, number] : numbers) data.SetInt(key, number);
        Receive(static_cast<int>(code), data, sender);
    }
    void Receive(int opcode, const NetData& data, int sender = c_serverPeer) {
        const auto type = m_types.find(opcode);
        if (type == m_types.end() || !type->second.handler) return;
        const std::shared_ptr<NetMessage> message = type->second.unpack(data);
        message->SetSenderPeerId(sender);
        type->second.handler(message);
    }
    void ReceiveBinary(LockstepNetMessageOpCodes code, std::span<const std::uint8_t> bytes) {
        const auto handler = m_binaryTypes.find(static_cast<int>(code));
        if (handler != m_binaryTypes.end() && handler->second) handler->second(2, bytes);
    }

    struct Sent {
        int opcode;
        NetData data;
        std::vector<int> peers;
        bool reliable;
    };
    std::vector<Sent> sent;
    std::vector<std::vector<std::uint8_t>> sentBinary;
    bool disconnected = false;
    std::string disconnectReason;  // the last that was given

private:
    struct Type {
        Unpack unpack;
        Handler handler;
    };
    std::map<int, Type> m_types;
    std::map<int, BinaryHandler> m_binaryTypes;
};
