#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace server {

// Slows down an address from which sign-ins fail. An attempt counts as failed until it has succeeded, so that many
// connections at once gain nothing. The names that are tried there take turns: whoever guesses at one keeps no other
// out.
class SignInBrake {
public:
    bool TryBegin(const std::string& address, const std::string& name, int64_t now);  // false: not yet
    void Succeeded(const std::string& address);

private:
    struct Attempts {
        int failed = 0;
        int64_t last = 0;
        int64_t halvedAt = 0;  // the failures were
        std::string lastName = {};
        std::map<std::string, int64_t> waiting = {};  // names, and when each has asked last
    };
    static bool IsTurnOf(const std::string& name, const Attempts& attempts);

    std::map<std::string, Attempts> m_byAddress;
};

}  // namespace server
