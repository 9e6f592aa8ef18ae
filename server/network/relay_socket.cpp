#include "server/network/relay_socket.h"

#include <algorithm>
#include <utility>

namespace server {
namespace {

constexpr int c_mostEventsAtOnce = 4096;      // then the rest of the server has its turn
constexpr enet_uint32 c_timeToAnswer = 2000;  // in milliseconds; half of it would keep many on bad lines out

}  // namespace

services::EnetHost RelaySocket::Listen(const std::string& address, std::uint16_t port, const Places& places) {
    ENetAddress local{ENET_HOST_ANY, port};
    if (enet_address_set_host_ip(&local, address.c_str()) != 0) return {nullptr, enet_host_destroy};
    services::EnetHost host = services::MakeEnetHost(&local, places.all);
    if (host) host->duplicatePeers = places.perAddress;
    return host;
}

RelaySocket::RelaySocket(Relay& relay, services::EnetHost listening, const Limits& limits)
    : m_relay(relay), m_limits(limits), m_slots(listening->peerCount), m_host(std::move(listening)) {}

RelaySocket::~RelaySocket() {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        if (m_slots[i].handle) enet_peer_disconnect_now(&m_host->peers[i], 0);
    }
}

void RelaySocket::Receive() {
    services::KeepEnetTime();
    for (ENetPeer* peer : std::exchange(m_overfull, {})) {
        Forget(peer);
        enet_peer_disconnect_now(peer, 0);
    }
    ENetEvent event;
    for (int i = 0; i < c_mostEventsAtOnce && m_overfull.empty(); ++i) {
        if (services::ServeEnetHost(*m_host, event) <= 0) return;
        if (event.type == ENET_EVENT_TYPE_CONNECT) OnConnect(event.peer);
        if (event.type == ENET_EVENT_TYPE_DISCONNECT) Forget(event.peer);
        if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
        const std::string bytes = services::TakeBytes(event.packet);
        if (const auto handle = m_slots[event.peer->incomingPeerID].handle) m_relay.Receive(*handle, bytes);
    }
}

void RelaySocket::Flush() {
    services::KeepEnetTime();
    enet_host_flush(m_host.get());
    for (size_t i = 0; i < m_slots.size(); ++i) {
        ENetPeer& peer = m_host->peers[i];
        if (m_slots[i].handle) services::LimitEnetWaits(&peer);
        // Anybody can forge first packets, and each takes a place until its sender has answered.
        if (peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT)
            enet_peer_timeout(&peer, 0, c_timeToAnswer, c_timeToAnswer);
    }
}

void RelaySocket::OnConnect(ENetPeer* peer) {
    Forget(peer);
    services::SetUpEnetPeer(peer, m_limits.lostAfterMilliseconds);
    const auto handle = m_slots[peer->incomingPeerID].handle = std::make_shared<PeerHandle>();
    PeerLink link;
    link.send = [this, peer, alive = std::weak_ptr(handle)](std::string bytes, services::Delivery delivery) {
        if (!alive.expired()) Send(peer, bytes, delivery);
    };
    link.close = [peer, alive = std::weak_ptr(handle)] {
        if (!alive.expired()) enet_peer_disconnect_later(peer, 0);
    };
    *handle = m_relay.Connect(std::move(link));
}

void RelaySocket::Send(ENetPeer* peer, const std::string& bytes, services::Delivery delivery) {
    size_t& unsent = m_slots[peer->incomingPeerID].unsentBytes;
    if (unsent > m_limits.unsentBytes) return m_overfull.push_back(peer);
    services::EnetPacket packet = services::MakeEnetPacket(bytes, delivery);
    if (!packet) return;
    unsent += bytes.size();
    packet->userData = &unsent;
    packet->freeCallback = [](ENetPacket* done) { *static_cast<size_t*>(done->userData) -= done->dataLength; };
    services::SendEnetPacket(peer, std::move(packet));
}

void RelaySocket::Forget(ENetPeer* peer) {
    if (const auto handle = std::move(m_slots[peer->incomingPeerID].handle)) m_relay.Disconnect(*handle);
}

}  // namespace server
