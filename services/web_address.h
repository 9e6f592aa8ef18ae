#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace services {

// The part of an address that names a machine: `[scheme://]host[:port]`, an IPv6 host in brackets.
struct WebAddress {
    // A path after it is passed over.
    static std::optional<WebAddress> Parse(std::string_view text);

    bool IsLoopback() const;
    std::string HostAndPort() const;

    std::string scheme;      // in lower case, as the host is; empty for none
    std::string host;        // without brackets
    std::uint16_t port = 0;  // 0 for none
};

// Whether it leads to a server: a request would read "file:" as well.
bool IsWebAddress(std::string_view text);

}  // namespace services
