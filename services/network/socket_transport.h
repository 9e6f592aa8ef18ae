#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>

#include "services/backend/transport.h"

namespace services {

inline constexpr std::uint16_t c_defaultServerPort = 7480;

struct SocketSettings {
    std::filesystem::path trustedCertificate;          // beside the machine's own
    std::chrono::milliseconds lostAfter{8000};         // of silence
    std::chrono::milliseconds relayLostAfter{15'000};  // as long as the relay keeps a player's seat
};

// The way to a corvane-server: a WebSocket for the session, ENet for the relay. Threads of its own keep both alive,
// however long a frame takes. The address is `[http://|https://]host[:port]`; without a scheme it is TLS unless the
// host is loopback. Raises an error for one that is malformed, or that would send secrets off this machine in the
// clear.
std::shared_ptr<Transport> MakeSocketTransport(std::string_view address, SocketSettings settings = {});

}  // namespace services
