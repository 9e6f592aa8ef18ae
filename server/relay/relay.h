#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/allowance.h"
#include "server/match_rooms.h"
#include "server/relay/room.h"

namespace server {

using PeerHandle = std::uint64_t;

// A transport's end of one connection to the relay. Neither function may call back into the relay; both do nothing
// once the connection is gone.
struct PeerLink {
    std::function<void(std::string packet, services::Delivery)> send;
    std::function<void()> close;  // after what was sent; the relay has forgotten the connection
};

// The rooms of all running matches and who is connected to them, without a transport. One thread only.
class Relay : public MatchRooms {
public:
    struct Clocks {
        std::function<std::int64_t()> steady;  // milliseconds from any start
        std::function<std::int64_t()> utc;     // Unix milliseconds
    };

    explicit Relay(Clocks clocks) : m_clocks(std::move(clocks)) {}
    Relay(const Relay&) = delete;

    void Open(const RoomOrder& order, RoomListener& listener) override;
    bool Abandon(const std::string& matchId, const std::string& userId) override;
    // The relay listens for UDP on the host and port of the files.
    std::string AddressFor(const std::string& fileAddress) const override;

    PeerHandle Connect(PeerLink link);
    void Receive(PeerHandle peer, std::string_view packet);  // unknown peers are ignored
    void Disconnect(PeerHandle peer);
    void Tick();

    // Levers for tests.
    size_t RoomCount() const { return m_rooms.size(); }
    void DropPlayer(std::string_view userId);
    void DelayPackets(std::int64_t milliseconds) { m_delay = milliseconds; }  // those to the clients
    void LoseUnreliablePackets(bool lose) { m_loseUnreliable = lose; }        // two of three, in both directions

private:
    struct OpenRoom {
        std::optional<Room> room;
        std::array<PeerHandle, 2> peers{};
    };
    struct Seat {
        OpenRoom* room;
        int place;
    };
    struct Peer {
        PeerLink link;
        std::int64_t connectedAt;
        std::optional<Seat> seat = {};
        Allowance packets{120, 600};
    };

    void Enter(PeerHandle handle, const services::Packet& packet);
    void Send(PeerHandle handle, const services::Packet& packet);
    void Drop(PeerHandle handle);
    void LetGo(const Seat& seat);
    void Forget(PeerHandle handle);
    bool IsLost(const services::Packet& packet);
    void InOrder(std::function<void()> sending);

    Clocks m_clocks;
    std::list<OpenRoom> m_rooms;
    std::map<std::string, Seat> m_freeSeats;  // by the hash of the match token, so that a search tells nothing of it
    std::vector<Seat> m_abandoned;
    std::map<PeerHandle, Peer> m_peers;
    PeerHandle m_lastHandle = 0;

    std::int64_t m_delay = 0;
    bool m_loseUnreliable = false;
    int m_unreliablePackets = 0;
    std::deque<std::pair<std::int64_t, std::function<void()>>> m_delayed;  // when, and what
};

}  // namespace server
