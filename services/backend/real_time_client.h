#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "services/backend/backend_client.h"
#include "services/backend/packet.h"

namespace services {

// One player's line to the relay of a match. Its callbacks come in the Callbacks step of a later frame, and none comes
// after Disconnect.
class RealTimeClient {
public:
    struct Callbacks {
        std::function<void(bool ready)> ready;  // false: the relay refused, closed or is lost
        std::function<void(int peerId)> playerConnected;
        std::function<void(int peerId)> playerDisconnected;
        std::function<void(const Packet&)> packet;
    };

    explicit RealTimeClient(const BackendClient& backend = BackendClient::Current());
    RealTimeClient(const RealTimeClient&) = delete;

    void Configure(MatchFound match, Callbacks callbacks);
    void Connect();
    void Disconnect();
    std::optional<int> PeerId() const { return m_peerId; }  // from ready until the connection ends

    // Without a connection nothing is sent. The relay itself is c_relayPeer.
    void SendData(int opCode, Delivery delivery, NetData data, std::vector<int> peerIds);
    void SendBytes(int opCode, Delivery delivery, std::span<const std::uint8_t> bytes, std::vector<int> peerIds);

private:
    void Update();
    void Handle(const Packet& packet);
    void Send(const Packet& packet);

    std::shared_ptr<Transport> m_transport;
    FrameCallback m_everyFrame;
    MatchFound m_match;
    std::shared_ptr<const Callbacks> m_callbacks = std::make_shared<Callbacks>();  // one of them may configure anew
    std::unique_ptr<Channel> m_channel;
    Countdown m_entering{BackendClient::c_timeoutSeconds};
    std::int64_t m_connectFrame = 0;
    std::optional<int> m_peerId;
};

}  // namespace services
