#include "services/network/relay_connection.h"

#include "services/network/enet.h"
#include "services/web_address.h"

namespace services {
namespace {

constexpr enet_uint32 c_sendDelayMilliseconds = 2;  // the longest that an outgoing packet lies in the mailbox

// False when the connection has ended.
bool ReceivePackets(ENetHost& host, enet_uint32 lostAfter, Mailbox& mailbox) {
    // ENet's own wait would go by the date, which may be set meanwhile.
    enet_uint32 arrival = ENET_SOCKET_WAIT_RECEIVE;
    KeepEnetTime();
    enet_host_flush(&host);
    enet_socket_wait(host.socket, &arrival, c_sendDelayMilliseconds);
    ENetEvent event;
    while (ServeEnetHost(host, event) > 0) {
        if (event.type == ENET_EVENT_TYPE_CONNECT) SetUpEnetPeer(event.peer, lostAfter);
        if (event.type == ENET_EVENT_TYPE_DISCONNECT) return false;
        if (event.type == ENET_EVENT_TYPE_RECEIVE && !mailbox.incoming.Put({TakeBytes(event.packet)})) return false;
    }
    return true;
}

bool SendPackets(ENetPeer& peer, Mailbox& mailbox) {
    while (const auto message = mailbox.outgoing.Take()) {
        if (!SendEnetPacket(&peer, MakeEnetPacket(message->bytes, message->delivery))) return false;
    }
    return true;
}

}  // namespace

void RunRelayConnection(std::stop_token stop, const std::string& address, std::chrono::milliseconds lostAfter,
                        Mailbox& mailbox) {
    const EnetHost host = MakeEnetHost(nullptr, 1);
    const std::optional<WebAddress> named = WebAddress::Parse(address);
    ENetAddress relay{};
    if (!host || !named || enet_address_set_host(&relay, named->host.c_str()) != 0) return;
    relay.port = named->port;
    ENetPeer* const peer = enet_host_connect(host.get(), &relay, 1, 0);
    if (!peer) return;

    // ENet's own time-out is looked at only when a packet is repeated, which it does ever more rarely.
    const auto patience = static_cast<enet_uint32>(lostAfter.count());
    KeepEnetTime();
    const enet_uint32 start = enet_time_get();
    const auto isSilent = [&] {
        const enet_uint32 last = peer->lastReceiveTime != 0 ? peer->lastReceiveTime : start;
        return ENET_TIME_DIFFERENCE(host->serviceTime, last) > patience;
    };
    while (ReceivePackets(*host, patience, mailbox) && !isSilent() && !stop.stop_requested()) {
        const bool abandoned = mailbox.abandoned;  // read first: all that is to be sent is there by then
        if (peer->state == ENET_PEER_STATE_CONNECTING && abandoned) break;
        if (peer->state != ENET_PEER_STATE_CONNECTED) continue;
        services::LimitEnetWaits(peer);
        if (!SendPackets(*peer, mailbox)) break;
        if (abandoned) enet_peer_disconnect_later(peer, 0);
    }
    enet_peer_disconnect_now(peer, 0);
}

}  // namespace services
