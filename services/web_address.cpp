/*
 * Splits an address into scheme, host and port, and tells whether it names this machine. Parse
 * takes off the scheme first, because its colon and slashes would mislead the searches for path
 * and port, and checks the characters of the host last. IsWebAddress looks at the prefix only.
 */
#include "services/web_address.h"

#include <arpa/inet.h>

#include <charconv>

#include "engine/base/letter_case.h"

namespace services {

std::optional<WebAddress> WebAddress::Parse(std::string_view text) {
    const std::string lower = engine::LowerCase(text);
    std::string_view rest = lower;

    WebAddress address;
    if (const size_t end = rest.find("://"); end != rest.npos) {
        address.scheme = rest.substr(0, end);
        rest.remove_prefix(end + 3);
    }
    rest = rest.substr(0, rest.find('/'));
    // "[::1]" has no port and "[::1]:80" has 80. A bare "::1" is refused: the 1 is read as a port,
    // and the colon left over isn't allowed outside brackets.
    if (const size_t colon = rest.rfind(':'); colon != rest.npos && !rest.ends_with(']')) {
        const auto [end, error] = std::from_chars(rest.data() + colon + 1, rest.data() + rest.size(), address.port);
        // Refuses "host:", "host:80x" and numbers above 65535.
        if (error != std::errc() || end != rest.data() + rest.size()) return std::nullopt;
        rest = rest.substr(0, colon);
    }
    const bool inBrackets = rest.starts_with('[') && rest.ends_with(']');
    address.host = inBrackets ? rest.substr(1, rest.size() - 2) : rest;
    const char* allowed = inBrackets ? "0123456789abcdef:." : "0123456789abcdefghijklmnopqrstuvwxyz.-_";
    if (address.host.empty() || address.host.find_first_not_of(allowed) != rest.npos) return std::nullopt;
    return address;
}

bool IsWebAddress(std::string_view text) {
    const std::string lower = engine::LowerCase(text.substr(0, 8));
    return lower.starts_with("https://") || lower.starts_with("http://");
}

bool WebAddress::IsLoopback() const {
    in_addr number{};
    // The whole 127 block is loopback, not just its first address.
    if (::inet_pton(AF_INET, host.c_str(), &number) == 1) return ntohl(number.s_addr) >> 24 == 127;
    return host == "localhost" || host == "::1";
}

std::string WebAddress::HostAndPort() const {
    const std::string name = host.find(':') == host.npos ? host : "[" + host + "]";
    return port == 0 ? name : name + ":" + std::to_string(port);
}

}  // namespace services
