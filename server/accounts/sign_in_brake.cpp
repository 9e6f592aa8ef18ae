#include "server/accounts/sign_in_brake.h"

#include <algorithm>

namespace server {

constexpr int64_t kForgottenAfter = 10 * 60 * 1000;

bool SignInBrake::TryBegin(const std::string& address, int64_t now) {
    constexpr int kFreeFailures = 3;
    constexpr int64_t kFirstPause = 500;
    constexpr int kDoublings = 4;  // to 8 s: a client waits 10

    std::erase_if(m_byAddress,
                  [now](const auto& entry) { return std::abs(now - entry.second.last) > kForgottenAfter; });
    Attempts& attempts = m_byAddress[address];
    const int beyond = attempts.failed - kFreeFailures;
    if (beyond >= 0 && now < attempts.last + (kFirstPause << std::min(beyond, kDoublings))) return false;
    attempts = {attempts.failed + 1, now};
    return true;
}

void SignInBrake::Succeeded(const std::string& address) {
    const auto found = m_byAddress.find(address);
    if (found != m_byAddress.end() && --found->second.failed <= 0) m_byAddress.erase(found);
}

}  // namespace server
