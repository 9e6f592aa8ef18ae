#include "server/relay/relay.h"

#include <utility>

#include "engine/base/guard.h"
#include "services/crypto.h"
#include "services/web_address.h"

namespace server {
namespace {

constexpr std::int64_t c_timeToShowToken = 10'000;

}  // namespace

void Relay::Open(const RoomOrder& order, RoomListener& listener) {
    OpenRoom& open = m_rooms.emplace_back();
    Room::Outlets outlets;
    outlets.send = [this, &open](int place, const services::Packet& packet) { Send(open.peers[place], packet); };
    outlets.disconnect = [this, &open](int place) { Forget(open.peers[place]); };
    outlets.settle = [&listener, matchId = order.matchId](const RoomOutcome& outcome) {
        engine::Guarded(nullptr, "settling a match", [&] { listener.OnMatchEnded(matchId, outcome); });
    };
    open.room.emplace(order, std::move(outlets), m_clocks.steady(), m_clocks.utc());
    for (const int place : {0, 1}) m_freeSeats[services::Sha256(order.participants[place].matchToken)] = {&open, place};
}

bool Relay::Abandon(const std::string& matchId, const std::string& userId) {
    for (OpenRoom& open : m_rooms) {
        if (open.room->Order().matchId != matchId) continue;
        const int place = open.room->Order().participants[0].userId == userId ? 0 : 1;
        m_abandoned.push_back({&open, place});
        return open.room->HasWaitedInVain(place, m_clocks.steady());
    }
    return false;
}

std::string Relay::AddressFor(const std::string& fileAddress) const {
    auto address = services::WebAddress::Parse(fileAddress).value_or(services::WebAddress());
    if (address.port == 0) address.port = address.scheme == "https" ? 443 : 80;
    return address.HostAndPort();
}

PeerHandle Relay::Connect(PeerLink link) {
    m_peers.emplace(++m_lastHandle, Peer{std::move(link), m_clocks.steady()});
    return m_lastHandle;
}

void Relay::Receive(PeerHandle handle, std::string_view wire) {
    const auto found = m_peers.find(handle);
    if (found == m_peers.end()) return;
    Peer& peer = found->second;
    const std::int64_t now = m_clocks.steady();
    const std::optional<services::Packet> packet = services::Packet::Decode(wire);
    if (!packet || !peer.packets.Take(now)) return Drop(handle);
    if (IsLost(*packet)) return;
    if (!peer.seat) return Enter(handle, *packet);
    peer.seat->room->room->Receive(peer.seat->place, *packet, now);
}

void Relay::Enter(PeerHandle handle, const services::Packet& packet) {
    if (packet.opCode != services::RelayCode::Enter) return Drop(handle);
    const auto free = m_freeSeats.extract(services::Sha256(packet.data.GetText(1)));
    if (!free) return Drop(handle);
    const Seat seat = free.mapped();
    m_peers.at(handle).seat = seat;
    seat.room->peers[seat.place] = handle;
    if (!seat.room->room->Enter(seat.place, m_clocks.steady())) Forget(handle);
}

void Relay::Disconnect(PeerHandle handle) {
    const auto peer = m_peers.extract(handle);
    if (!peer || !peer.mapped().seat) return;
    const Seat seat = *peer.mapped().seat;
    seat.room->room->Leave(seat.place, m_clocks.steady());
}

void Relay::Tick() {
    const std::int64_t now = m_clocks.steady();
    while (!m_delayed.empty() && m_delayed.front().first <= now) {
        m_delayed.front().second();
        m_delayed.pop_front();
    }
    std::vector<PeerHandle> loitering;
    for (const auto& [handle, peer] : m_peers) {
        if (!peer.seat && now - peer.connectedAt >= c_timeToShowToken) loitering.push_back(handle);
    }
    for (const PeerHandle handle : loitering) Forget(handle);
    for (const Seat& seat : std::exchange(m_abandoned, {})) LetGo(seat);

    for (OpenRoom& open : m_rooms) open.room->Tick(now);
    std::erase_if(m_freeSeats, [](const auto& free) { return free.second.room->room->IsClosed(); });
    m_rooms.remove_if([](const OpenRoom& open) { return open.room->IsClosed(); });
}

void Relay::DropPlayer(std::string_view userId) {
    for (const OpenRoom& open : m_rooms) {
        for (const int place : {0, 1}) {
            if (open.room->Order().participants[place].userId == userId) Drop(open.peers[place]);
        }
    }
}

void Relay::Send(PeerHandle handle, const services::Packet& packet) {
    const auto peer = m_peers.find(handle);
    if (peer == m_peers.end() || IsLost(packet)) return;
    InOrder([send = peer->second.link.send, wire = packet.Encode(), how = packet.delivery] { send(wire, how); });
}

// A room tells the other player, and then asks to forget this one.
void Relay::Drop(PeerHandle handle) {
    const auto peer = m_peers.find(handle);
    if (peer == m_peers.end()) return;
    if (const std::optional<Seat> seat = peer->second.seat) seat->room->room->Leave(seat->place, m_clocks.steady());
    Forget(handle);
}

void Relay::LetGo(const Seat& seat) {
    const PeerHandle handle = seat.room->peers[seat.place];
    handle != 0 ? Drop(handle) : seat.room->room->Leave(seat.place, m_clocks.steady());
}

bool Relay::IsLost(const services::Packet& packet) {
    if (!m_loseUnreliable || packet.delivery == services::Delivery::Reliable) return false;
    return ++m_unreliablePackets % 3 != 0;
}

void Relay::Forget(PeerHandle handle) {
    if (const auto peer = m_peers.extract(handle)) InOrder(peer.mapped().link.close);
}

void Relay::InOrder(std::function<void()> sending) {
    if (m_delay == 0 && m_delayed.empty()) return sending();
    m_delayed.emplace_back(m_clocks.steady() + m_delay, std::move(sending));
}

}  // namespace server
