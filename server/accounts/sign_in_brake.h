#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace server {

// Slows down an address from which sign-ins fail. An attempt counts as failed until it has succeeded, so that many
// connections at once gain nothing.
class SignInBrake {
public:
    bool TryBegin(const std::string& address, int64_t now);  // false: not yet
    void Succeeded(const std::string& address);

private:
    struct Attempts {
        int failed = 0;
        int64_t last = 0;
    };
    std::map<std::string, Attempts> m_byAddress;
};

}  // namespace server
