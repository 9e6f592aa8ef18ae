#pragma once

#include <cstdint>
#include <deque>
#include <map>

#include "services/frame_callback.h"
#include "services/nearby_devices.h"
#include "services/network/enet.h"

// The other clients on this machine are the devices nearby. They meet at one port, which is open while somebody hosts,
// and only to programs here.
class DevicesOnThisMachine : public services::NearbyDevices {
public:
    static constexpr std::uint16_t c_port = 7490;

    explicit DevicesOnThisMachine(std::uint16_t port = c_port);
    ~DevicesOnThisMachine() override { Disconnect(); }

    void Host(const std::map<std::string, std::string>& aboutThisDevice) override;
    void Connect() override;
    void Disconnect() override;

    bool IsClientActive() const override { return m_isClientActive; }
    void Send(std::int16_t type, const std::string& body) override;
    void HandleAtClient(std::int16_t type, Handler handler) override { m_atClient[type] = std::move(handler); }

    std::vector<Connection> Connections() const override;
    void SendTo(Connection client, std::int16_t type, const std::string& body) override;
    void HandleAtServer(std::int16_t type, Handler handler) override { m_atServer[type] = std::move(handler); }

private:
    using Handlers = std::map<std::int16_t, Handler>;
    static constexpr Connection c_server = 0, c_ownClient = 1;
    static constexpr std::int16_t c_aboutHost = 0;  // the type of what a guest is told first

    void OnFrame();
    void OpenSocket(const ENetAddress* address);
    void CallHost();
    void OnConnected(ENetPeer& peer);
    void OnLost(ENetPeer& peer);
    void OnMessage(const ENetPeer& peer, const std::string& message);
    static void Deliver(const Handlers& handlers, Connection from, std::int16_t type, const std::string& body);
    static void SendOver(ENetPeer& peer, std::int16_t type, const std::string& body);

    std::uint16_t m_port;
    Handlers m_atClient, m_atServer;
    services::EnetHost m_socket{nullptr, enet_host_destroy};
    bool m_isHost = false, m_isClientActive = false;
    std::string m_aboutThisDevice;             // at the host
    ENetPeer* m_host = nullptr;                // at a guest
    std::map<Connection, ENetPeer*> m_guests;  // at the host
    Connection m_lastConnection = c_ownClient;
    std::deque<std::function<void()>> m_atHost;  // what the host's server and its own client have to tell each other
    services::FrameCallback m_frame;
};
