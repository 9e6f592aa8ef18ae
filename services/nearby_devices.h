#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/types/event.h"
#include "services/device_end.h"

namespace services {

// Connects devices in the same room, without any other server. One hosts: it has a server, and a client of its own like
// each guest. Messages have a type number, and arrive reliably and in order, in the frame's callbacks. What answers
// until another is handed in never finds anybody.
class NearbyDevices : public DeviceEnd<NearbyDevices> {
public:
    using Connection = int;  // at the server: a client, the host's own among them
    using Handler = std::function<void(Connection from, const std::string& body)>;  // at a client, from is 0

    virtual ~NearbyDevices() = default;

    virtual void Host(const std::map<std::string, std::string>& /*aboutThisDevice*/) {}  // told to who connects
    virtual void Connect() {}     // to the device that hosts, once there is one
    virtual void Disconnect() {}  // nobody is told on this device

    // --- At a client
    virtual bool IsClientActive() const { return false; }
    virtual void Send(std::int16_t /*type*/, const std::string& /*body*/) {}  // to the server
    virtual void HandleAtClient(std::int16_t /*type*/, Handler /*handler*/) {}

    // --- At the server
    virtual std::vector<Connection> Connections() const { return {}; }
    virtual void SendTo(Connection /*client*/, std::int16_t /*type*/, const std::string& /*body*/) {}
    virtual void HandleAtServer(std::int16_t /*type*/, Handler /*handler*/) {}

    engine::Event<> OnServerStarted;
    engine::Event<> OnClientStarted;          // this device's client is connected
    engine::Event<Connection> OnClientReady;  // at the server
    engine::Event<> OnPeerLost;               // a guest has lost the host, or the host a guest
};

}  // namespace services
