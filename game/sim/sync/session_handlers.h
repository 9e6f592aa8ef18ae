#pragma once

#include <memory>
#include <span>
#include <vector>

#include "game/sim/sync/net_message.h"

// The handlers that one manager registered with the real-time session. They end with it: the session keeps a handler
// until another takes its place, and must not call into a manager that is gone.
class SessionHandlers {
public:
    SessionHandlers() = default;
    ~SessionHandlers() { Clear(); }
    SessionHandlers(const SessionHandlers&) = delete;
    SessionHandlers& operator=(const SessionHandlers&) = delete;

    // Messages of the relay server only: the class is read, and whoever else sends one is not heard.
    template <class Message, class Handle>
    void OnServerMessage(Handle handle) {
        On<Message>([handle](const std::shared_ptr<Message>& message) {
            if (message->SenderPeerId() == RealTimeSession::c_serverPeer) handle(message);
        });
    }
    template <class Message, class Handle>
    void OnAnyMessage(Handle handle) {
        On<Message>(handle);
    }
    void OnBinary(int opcode, RealTimeSession::BinaryHandler handler) {
        m_binaryCodes.push_back(opcode);
        RealTimeSession::Get().RegisterBinaryMessageType(opcode, std::move(handler));
    }

    void Clear() {
        for (const int code : m_codes) RealTimeSession::Get().RegisterNetMessageType(code, {}, {});
        for (const int code : m_binaryCodes) RealTimeSession::Get().RegisterBinaryMessageType(code, {});
        m_codes.clear();
        m_binaryCodes.clear();
    }

private:
    template <class Message, class Handle>
    void On(Handle handle) {
        m_codes.push_back(Message::UniqueMessageOpCode);
        RealTimeSession::Get().RegisterNetMessageType(
            Message::UniqueMessageOpCode, &Message::Unpack, [handle](const std::shared_ptr<NetMessage>& received) {
                if (auto message = std::dynamic_pointer_cast<Message>(received)) handle(message);
            });
    }

    std::vector<int> m_codes;
    std::vector<int> m_binaryCodes;
};
