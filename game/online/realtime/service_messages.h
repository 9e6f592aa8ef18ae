/*
 * Defines the small messages with which the two ends time the line, try out UDP and signal each
 * other. Each type has its code as a constant and a static Unpack, so it can be registered without
 * an instance. Pack and Unpack have to agree on field numbers, which start at 1.
 */
#pragma once

#include <memory>

#include "game/sim/sync/net_message.h"

// What the real-time session and the relay say to each other about the line itself.

template <int Code>
class NetMessagePing : public NetMessage {
public:
    static constexpr int UniqueMessageOpCode = Code;
    explicit NetMessagePing(float sendTime) : NetMessage(Code), m_fSendTime(sendTime) {}
    void Pack(NetData& data) const override { data.SetFloat(1, m_fSendTime); }
    static std::shared_ptr<NetMessage> Unpack(const NetData& data) {
        return std::make_shared<NetMessagePing>(data.GetFloat(1));
    }

    // If the reply returns this value unchanged, the asker needs only its own clock: sent at 12.00
    // and back at 12.08 makes 0.08 seconds.
    float m_fSendTime;  // real seconds since the start of the one who asks
};
using NetMessagePingRequest = NetMessagePing<9000>;
using NetMessagePingResponse = NetMessagePing<9001>;

class NetMessageTestUDP : public NetMessage {
public:
    static constexpr int UniqueMessageOpCode = 9002;
    NetMessageTestUDP(int idx, int count) : NetMessage(UniqueMessageOpCode), m_idx(idx), m_count(count) {}
    void Pack(NetData& data) const override {
        data.SetInt(1, m_idx);
        data.SetInt(2, m_count);
    }
    static std::shared_ptr<NetMessage> Unpack(const NetData& data) {
        return std::make_shared<NetMessageTestUDP>(data.GetInt(1), data.GetInt(2));
    }

    int m_idx;  // from 1
    int m_count;
};

// Has no fields, so its arrival under its code is all it says.
template <int Code>
class NetMessageSignal : public NetMessage {
public:
    static constexpr int UniqueMessageOpCode = Code;
    NetMessageSignal() : NetMessage(Code) {}
    static std::shared_ptr<NetMessage> Unpack(const NetData& /*data*/) { return std::make_shared<NetMessageSignal>(); }
};
using NetMessageSupportsUDP = NetMessageSignal<9003>;
using NetMessageAllPlayersConnected = NetMessageSignal<9100>;
