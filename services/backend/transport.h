#pragma once

#include <memory>
#include <optional>
#include <string>

namespace services {

// The numbers are those that the game passes.
enum class Delivery { Reliable = 0, UnreliableSequenced = 2 };

// One connection that carries whole messages and never blocks. Destroying it closes it, after what was sent.
class Channel {
public:
    virtual ~Channel() = default;
    virtual void Send(std::string message, Delivery delivery) = 0;  // waits for the connection to open
    virtual std::optional<std::string> Receive() = 0;
    virtual bool IsLost() const = 0;  // refused, closed or silent, and everything that came before was received
};

// The way to one server: in this process (server/host/own_server.h) or over sockets (services/network).
class Transport {
public:
    virtual ~Transport() = default;
    virtual std::unique_ptr<Channel> OpenSession() = 0;
    virtual std::unique_ptr<Channel> OpenRelay(const std::string& relayAddress) = 0;
    virtual std::string FileAddress() const = 0;  // ends with "/"; also what tells one server from another
    virtual bool IsOnThisMachine() const = 0;
};

}  // namespace services
