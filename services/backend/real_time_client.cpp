/*
 * Keeps one player's connection to the relay of a match. Connect opens the channel and sends the
 * match token; from the next frame on, Update collects what has arrived and Handle passes it to
 * the callbacks. Configure has to come before Connect, which takes the address and the token from
 * the match. Callbacks may call back into the client, so the order of steps in Update matters.
 */
#include "services/backend/real_time_client.h"

#include "engine/base/guard.h"
#include "engine/time/clock.h"
#include "services/backend/traffic.h"

namespace services {
namespace {

template <class Callback, class Argument>
void Tell(const Callback& callback, const Argument& argument) {
    if (callback) engine::Guarded(nullptr, "a real-time callback", [&] { callback(argument); });
}

}  // namespace

RealTimeClient::RealTimeClient(const BackendClient& backend) : m_transport(backend.GetTransport()) {}

void RealTimeClient::Configure(MatchFound match, Callbacks callbacks) {
    m_match = std::move(match);
    m_callbacks = std::make_shared<Callbacks>(std::move(callbacks));
}

void RealTimeClient::Connect() {
    m_everyFrame.Start([this] { Update(); });
    // Drops the old channel and peer id, so that a second Connect starts afresh.
    Disconnect();
    m_channel = m_transport->OpenRelay(m_match.relayAddress);
    m_entering = Countdown(BackendClient::c_timeoutSeconds);
    // Update passes over this frame, so no callback comes before the next.
    m_connectFrame = engine::Clock::FrameCount();
    Packet enter{RelayCode::Enter};
    enter.data.SetText(1, m_match.matchToken);
    // Needn't wait for the connection to open: the channel does that.
    Send(enter);
}

void RealTimeClient::Disconnect() {
    m_channel.reset();
    m_peerId.reset();
}

void RealTimeClient::SendData(int opCode, Delivery delivery, NetData data, std::vector<int> peerIds) {
    Send({.opCode = opCode, .data = std::move(data), .receivers = std::move(peerIds), .delivery = delivery});
}

void RealTimeClient::SendBytes(int opCode, Delivery delivery, std::span<const std::uint8_t> bytes,
                               std::vector<int> peerIds) {
    Send({.opCode = opCode,
          .bytes = std::vector(bytes.begin(), bytes.end()),
          .receivers = std::move(peerIds),
          .delivery = delivery});
}

void RealTimeClient::Send(const Packet& packet) {
    if (!m_channel) return;
    Traffic::Instance().packetPassed.Raise(packet, Traffic::PacketDirection::Outgoing);
    m_channel->Send(packet.Encode(), packet.delivery);
}

void RealTimeClient::Update() {
    // A callback may disconnect, or connect anew.
    const auto listens = [this] { return m_channel && m_connectFrame < engine::Clock::FrameCount(); };
    if (!listens()) return;
    // Taken before any is handled: what a callback's packet brings about belongs to a later frame.
    std::vector<std::string> arrived;
    while (std::optional<std::string> wire = m_channel->Receive()) arrived.push_back(std::move(*wire));
    // Asked after the channel has been emptied, since it isn't lost before all has been received.
    // What arrived is still handled before the loss is told.
    const bool lost = m_channel->IsLost();
    for (const std::string& wire : arrived) {
        // A message that can't be decoded is skipped, and the connection goes on.
        if (const std::optional<Packet> packet = Packet::Decode(wire)) Handle(*packet);
        // If a callback has connected anew, the remaining messages belong to the old channel and
        // are dropped.
        if (!listens()) return;
    }
    // The time-out counts only until the relay has given a peer id; after that only a loss ends
    // the connection.
    if (!lost && (m_peerId || !m_entering.HasRunOut())) return;
    // Before the callback, which may call Connect: afterwards this would close the new connection.
    Disconnect();
    Tell(std::shared_ptr(m_callbacks)->ready, false);
}

void RealTimeClient::Handle(const Packet& packet) {
    Traffic::Instance().packetPassed.Raise(packet, Traffic::PacketDirection::Incoming);
    // Held here because the callback may call Configure, which would otherwise destroy the
    // function while it runs.
    const std::shared_ptr<const Callbacks> callbacks = m_callbacks;
    switch (packet.opCode) {
        case RelayCode::Entered:
            // Set first, so that PeerId already answers inside the ready callback.
            m_peerId = packet.data.GetInt(1);
            return Tell(callbacks->ready, true);
        case RelayCode::PlayerConnected:
            return Tell(callbacks->playerConnected, packet.data.GetInt(1));
        case RelayCode::PlayerDisconnected:
            return Tell(callbacks->playerDisconnected, packet.data.GetInt(1));
        default:
            return Tell(callbacks->packet, packet);
    }
}

}  // namespace services
