/*
 * Lets several clients on one machine play host and guests over an ENet socket at the loopback
 * address. Host opens the port and Connect calls it; from then on OnFrame takes the socket's
 * events and passes them to OnConnected, OnLost and OnMessage. The host is also its own client,
 * c_ownClient, and what these two tell each other skips the socket and waits in m_atHost for
 * OnFrame. OpenSocket begins with Disconnect, so Host and Connect start from a cleared state.
 */
#include "game/devtools/stand_ins/devices_on_this_machine.h"

#include <utility>

#include "engine/base/log.h"

DevicesOnThisMachine::DevicesOnThisMachine(std::uint16_t port) : m_port(port) {
    m_frame.Start([this] { OnFrame(); });
    HandleAtClient(c_aboutHost, [](Connection, const std::string& about) {
        engine::Log(engine::LogLevel::Info, "Joined a device nearby." + about);
    });
}

namespace {

constexpr enet_uint32 c_lostAfterMilliseconds = 5000;

ENetAddress PortOfThisMachine(std::uint16_t port) {
    ENetAddress address{};
    enet_address_set_host(&address, "127.0.0.1");
    address.port = port;
    return address;
}

}  // namespace

void DevicesOnThisMachine::OpenSocket(const ENetAddress* address) {
    constexpr std::size_t c_mostGuests = 4;
    Disconnect();
    m_socket = services::MakeEnetHost(address, c_mostGuests);
}

void DevicesOnThisMachine::Host(const std::map<std::string, std::string>& aboutThisDevice) {
    const ENetAddress address = PortOfThisMachine(m_port);
    OpenSocket(&address);
    if (!m_socket) return engine::Log(engine::LogLevel::Warning, "Another client on this machine hosts already.");
    m_isHost = true;
    m_aboutThisDevice.clear();
    for (const auto& [what, value] : aboutThisDevice) m_aboutThisDevice += ' ' + what + ": " + value + '.';
    // These three run in the queue's order: the server starts, its own client starts, then the
    // server hears that this client is ready. They wait for OnFrame, so listeners hear nothing
    // before Host returns.
    m_atHost.push_back([this] { OnServerStarted.Raise(); });
    m_atHost.push_back([this] {
        m_isClientActive = true;
        OnClientStarted.Raise();
    });
    m_atHost.push_back([this] { OnClientReady.Raise(c_ownClient); });
}

void DevicesOnThisMachine::Connect() {
    OpenSocket(nullptr);
    CallHost();
}

// It goes on calling until somebody answers, or until the patience ends: then it calls anew.
void DevicesOnThisMachine::CallHost() {
    const ENetAddress address = PortOfThisMachine(m_port);
    m_host = m_socket ? enet_host_connect(m_socket.get(), &address, 1, 0) : nullptr;
}

void DevicesOnThisMachine::Disconnect() {
    // ENet raises no event for enet_peer_disconnect_now, so hanging up oneself doesn't raise
    // OnPeerLost. The peers belong to the socket, hence m_host and m_guests must be emptied
    // whenever it is closed.
    for (std::size_t peer = 0; m_socket && peer < m_socket->peerCount; ++peer)
        enet_peer_disconnect_now(&m_socket->peers[peer], 0);
    m_host = nullptr;
    m_guests.clear();
    m_atHost.clear();
    m_isHost = m_isClientActive = false;
    m_socket.reset();
}

void DevicesOnThisMachine::Send(std::int16_t type, const std::string& body) {
    // The handler is looked up when the frame delivers, not now. A guest's message is dropped
    // unless the guest has connected.
    if (m_isHost) return m_atHost.push_back([this, type, body] { Deliver(m_atServer, c_ownClient, type, body); });
    if (m_isClientActive) SendOver(*m_host, type, body);
}

void DevicesOnThisMachine::SendTo(Connection client, std::int16_t type, const std::string& body) {
    if (m_isHost && client == c_ownClient)
        return m_atHost.push_back([this, type, body] { Deliver(m_atClient, c_server, type, body); });
    if (const auto guest = m_guests.find(client); guest != m_guests.end()) SendOver(*guest->second, type, body);
}

std::vector<DevicesOnThisMachine::Connection> DevicesOnThisMachine::Connections() const {
    std::vector<Connection> connections;
    if (m_isHost) connections.push_back(c_ownClient);
    for (const auto& [guest, peer] : m_guests) connections.push_back(guest);
    return connections;
}

// Before each body travels its type, the low byte first.
void DevicesOnThisMachine::SendOver(ENetPeer& peer, std::int16_t type, const std::string& body) {
    const auto number = static_cast<std::uint16_t>(type);
    // Type 300 is 0x012c and travels as 0x2c, 0x01. Negative types survive the way through the
    // unsigned number, as OnMessage casts them back.
    const std::string message = std::string{static_cast<char>(number & 0xff), static_cast<char>(number >> 8)} + body;
    services::SendEnetPacket(&peer, services::MakeEnetPacket(message, services::Delivery::Reliable));
}

void DevicesOnThisMachine::OnMessage(const ENetPeer& peer, const std::string& message) {
    if (message.size() < 2) return;
    const auto byte = [&](std::size_t index) { return static_cast<unsigned char>(message[index]); };
    const auto type = static_cast<std::int16_t>(static_cast<std::uint16_t>(byte(0) | byte(1) << 8));
    if (!m_isHost) return Deliver(m_atClient, c_server, type, message.substr(2));
    for (const auto& [guest, known] : m_guests) {
        // Returns at once because the handler may disconnect, which empties the m_guests that this
        // loop walks.
        if (known == &peer) return Deliver(m_atServer, Connection{guest}, type, message.substr(2));
    }
}

void DevicesOnThisMachine::Deliver(const Handlers& handlers, Connection from, std::int16_t type,
                                   const std::string& body) {
    const auto handler = handlers.find(type);
    if (handler == handlers.end()) return;
    const Handler handle = handler->second;  // it may put another in its place
    handle(from, body);
}

void DevicesOnThisMachine::OnConnected(ENetPeer& peer) {
    services::SetUpEnetPeer(&peer, c_lostAfterMilliseconds);
    if (m_isHost) {
        // Guests are numbered from 2, and Disconnect doesn't reset the count, so a later hosting
        // gives no old number again. The guest is entered before OnClientReady, whose listeners
        // can thus already SendTo it.
        m_guests[++m_lastConnection] = &peer;
        SendOver(peer, c_aboutHost, m_aboutThisDevice);
        OnClientReady.Raise(m_lastConnection);
    } else {
        peer.earliestTimeout = 0;  // or the silence counts from the first call, before anybody hosted
        m_isClientActive = true;
        OnClientStarted.Raise();
    }
}

void DevicesOnThisMachine::OnLost(ENetPeer& peer) {
    if (m_isHost) {
        if (std::erase_if(m_guests, [&](const auto& guest) { return guest.second == &peer; }) > 0) OnPeerLost.Raise();
    } else if (m_isClientActive) {
        m_host = nullptr;
        // Everything is closed before the listeners hear of it, so that they may call Host or
        // Connect at once.
        Disconnect();
        OnPeerLost.Raise();
    } else {
        CallHost();
    }
}

// Whoever hears of something may hang up, and so close the socket.
void DevicesOnThisMachine::OnFrame() {
    // Counting beforehand leaves what these calls add to the queue for the next frame. The check
    // for empty is needed since one of them may Disconnect.
    for (std::size_t left = m_atHost.size(); left > 0 && !m_atHost.empty(); --left) {
        // Moved out first, as a Disconnect inside would otherwise destroy the function while it
        // runs.
        const auto tell = std::move(m_atHost.front());
        m_atHost.pop_front();
        tell();
    }
    ENetEvent event;
    while (m_socket && enet_host_service(m_socket.get(), &event, 0) > 0) {
        if (event.type == ENET_EVENT_TYPE_CONNECT) OnConnected(*event.peer);
        if (event.type == ENET_EVENT_TYPE_DISCONNECT) OnLost(*event.peer);
        if (event.type == ENET_EVENT_TYPE_RECEIVE) OnMessage(*event.peer, services::TakeBytes(event.packet));
    }
    if (!m_socket) return;
    if (m_host) services::LimitEnetWaits(m_host);
    for (const auto& [guest, peer] : m_guests) services::LimitEnetWaits(peer);
}
