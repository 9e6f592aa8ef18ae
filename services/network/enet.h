#pragma once

#include <enet/enet.h>

#include <memory>
#include <string_view>

#include "services/backend/packet.h"

// What both ends of a relay connection do alike.
namespace services {

using EnetHost = std::unique_ptr<ENetHost, decltype(&enet_host_destroy)>;
using EnetPacket = std::unique_ptr<ENetPacket, decltype(&enet_packet_destroy)>;

// With one channel, so that an unreliable packet never overtakes a reliable one. Null when the address is taken.
inline EnetHost MakeEnetHost(const ENetAddress* address, size_t peers) {
    [[maybe_unused]] static const int initialised = enet_initialize();
    EnetHost host(enet_host_create(address, peers, 1, 0, 0), enet_host_destroy);
    if (!host) return host;
    host->maximumPacketSize = c_maxPacketBytes;
    host->maximumWaitingData = 16 * c_maxPacketBytes;
    return host;
}

inline void SetUpEnetPeer(ENetPeer* peer, enet_uint32 lostAfterMilliseconds) {
    enet_peer_timeout(peer, 0, lostAfterMilliseconds, lostAfterMilliseconds);
    // No throttling: it would throw hash checks and pings away whenever the round trip wavers.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE, 0);
}

inline EnetPacket MakeEnetPacket(std::string_view bytes, Delivery delivery) {
    const enet_uint32 flags = delivery == Delivery::Reliable ? ENET_PACKET_FLAG_RELIABLE : 0;
    return {enet_packet_create(bytes.data(), bytes.size(), flags), enet_packet_destroy};
}

inline bool SendEnetPacket(ENetPeer* peer, EnetPacket packet) {
    if (!packet || enet_peer_send(peer, 0, packet.get()) != 0) return false;
    static_cast<void>(packet.release());
    return true;
}

inline std::string TakeBytes(ENetPacket* received) {
    const EnetPacket packet(received, enet_packet_destroy);
    return {packet->data, packet->data + packet->dataLength};
}

}  // namespace services
