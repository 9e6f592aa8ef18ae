#pragma once

#include <cstdint>
#include <vector>

#include "server/relay/relay.h"
#include "services/network/enet.h"

namespace server {

// Carries a relay's packets over ENet.
class RelaySocket {
public:
    struct Limits {
        size_t peers;
        size_t peersPerAddress;
        size_t unsentBytes;  // of one peer
        std::uint32_t lostAfterMilliseconds;
    };

    RelaySocket(Relay& relay, const std::string& address, std::uint16_t port, const Limits& limits);
    ~RelaySocket();

    bool IsListening() const { return m_host != nullptr; }
    int Descriptor() const { return m_host->socket; }
    void Receive();
    void Flush();

private:
    // ENet gives the place of a peer that has gone to the next.
    struct Slot {
        std::shared_ptr<PeerHandle> handle;  // the relay's link holds it weakly
        size_t unsentBytes = 0;
    };

    void OnConnect(ENetPeer* peer);
    void Send(ENetPeer* peer, const std::string& bytes, services::Delivery delivery);
    void Forget(ENetPeer* peer);

    Relay& m_relay;
    Limits m_limits;
    std::vector<Slot> m_slots;  // outlives the host, whose packets count down in it
    services::EnetHost m_host{nullptr, enet_host_destroy};
    std::vector<ENetPeer*> m_overfull;
};

}  // namespace server
