#pragma once

#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>
#include <ctime>
#include <memory>
#include <random>
#include <string_view>

#include "services/backend/packet.h"

// What both ends of a relay connection do alike.
namespace services {

using EnetHost = std::unique_ptr<ENetHost, decltype(&enet_host_destroy)>;
using EnetPacket = std::unique_ptr<ENetPacket, decltype(&enet_packet_destroy)>;

// ENet reads the machine's date. Ask before each time that a host is served: then nobody is lost because the date is
// set. Sleep counts, so that whoever has slept through the end hears of it at once.
inline void KeepEnetTime() {
    constexpr enet_uint32 c_mostDrift = 250;  // milliseconds. Set each time, it would now and then go back by one
    std::timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    const auto sinceBoot = static_cast<enet_uint32>(time.tv_sec * 1000 + time.tv_nsec / 1'000'000);
    const enet_uint32 told = enet_time_get();
    if (ENET_TIME_DIFFERENCE(told, sinceBoot) > c_mostDrift) enet_time_set(sinceBoot);
}

// Without a wait, which would go by the date. Above 0 when there is an event.
inline int ServeEnetHost(ENetHost& host, ENetEvent& event) {
    KeepEnetTime();
    return enet_host_service(&host, &event, 0);
}

// With one channel, so that an unreliable packet never overtakes a reliable one. Null when the address is taken.
inline EnetHost MakeEnetHost(const ENetAddress* address, size_t peers) {
    [[maybe_unused]] static const int initialised = enet_initialize();
    EnetHost host(enet_host_create(address, peers, 1, 0, 0), enet_host_destroy);
    if (!host) return host;
    // Covers a number that only the two ends know, so that nobody else can forge a packet.
    host->checksum = enet_crc32;
    host->randomSeed = std::random_device()();  // where those numbers begin: ENet's own choice could be guessed
    host->maximumPacketSize = c_maxPacketBytes;
    host->maximumWaitingData = 16 * c_maxPacketBytes;
    return host;
}

inline void SetUpEnetPeer(ENetPeer* peer, enet_uint32 lostAfterMilliseconds) {
    enet_peer_timeout(peer, 0, lostAfterMilliseconds, lostAfterMilliseconds);
    // No throttling: it would throw hash checks and pings away whenever the round trip wavers.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE, 0);
}

// ENet doubles its wait before each repetition: after a break a line would stay silent for as long again. Ask after
// every time that the host was served.
inline void LimitEnetWaits(ENetPeer* peer) {
    constexpr enet_uint32 c_longestBeyondRoundTrip = 250;  // milliseconds
    ENetList& sent = peer->sentReliableCommands;
    for (ENetListIterator at = enet_list_begin(&sent); at != enet_list_end(&sent); at = enet_list_next(at)) {
        auto& command = *reinterpret_cast<ENetOutgoingCommand*>(at);
        command.roundTripTimeout = std::min(command.roundTripTimeout, peer->roundTripTime + c_longestBeyondRoundTrip);
        const enet_uint32 due = command.sentTime + command.roundTripTimeout;
        if (static_cast<std::int32_t>(due - peer->nextTimeout) < 0) peer->nextTimeout = due;
    }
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
