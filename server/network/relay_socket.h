#pragma once

#include <cstdint>
#include <vector>

#include "server/relay/relay.h"
#include "services/network/enet.h"

namespace server {

// Carries a relay's packets over ENet.
class RelaySocket {
public:
    struct Places {
        size_t perAddress;
        size_t all = ENET_PROTOCOL_MAXIMUM_PEER_ID;  // strangers' first packets take them as well
    };
    struct Limits {
        size_t unsentBytes;  // of one peer
        std::uint32_t lostAfterMilliseconds;
    };

    // What arrives there waits until a socket takes it. Null when the port is taken.
    static services::EnetHost Listen(const std::string& address, std::uint16_t port, const Places& places);

    RelaySocket(Relay& relay, services::EnetHost listening, const Limits& limits);
    ~RelaySocket();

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
    services::EnetHost m_host;
    std::vector<ENetPeer*> m_overfull;
};

}  // namespace server
