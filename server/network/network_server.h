#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "server/host/host.h"
#include "services/network/socket_transport.h"

namespace server {

struct NetworkSettings {
    std::string address = "127.0.0.1";                   // IPv4; any but loopback needs the certificate and its key
    std::uint16_t port = services::c_defaultServerPort;  // TCP and UDP; 0: any that is free
    std::filesystem::path certificate;
    std::filesystem::path privateKey;

    size_t maxSockets = 1000;  // beside the relay's, of which there are as many as ENet can have
    size_t maxSocketsPerAddress = 100;
    size_t maxUnsentBytes = 8 * 1024 * 1024;  // of one connection
    size_t maxUnsentBytesPerAddress = 32 * 1024 * 1024;
    std::chrono::milliseconds handshakeTime{10'000};
    std::chrono::milliseconds lostAfter{15'000};  // of silence, or while nothing that was sent is taken
};

// A backend behind sockets: sessions over WebSockets and files over HTTP on one TCP port, the relay on the same UDP
// port. It works only inside Poll, on the caller's thread.
class NetworkServer {
public:
    // Raises an error when it may not or cannot listen.
    NetworkServer(const HostSettings& host, const NetworkSettings& network);
    ~NetworkServer();

    // Does what is due, after waiting at most this long for something to arrive.
    void Poll(std::chrono::milliseconds wait);

    std::string Address() const;  // for `corvane --server`
    std::uint16_t Port() const;
    size_t UnsentBytes() const;  // what waits in memory for all clients together
    Host& GetHost();

private:
    class Listener;
    class Connection;
    std::unique_ptr<Listener> m_listener;
};

}  // namespace server
