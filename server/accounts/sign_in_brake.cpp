/*
 * Decides for each address whether a sign-in may begin now. TryBegin books a failure in advance
 * and Succeeded takes it back, so whoever passes must report success. Callers that are turned away
 * ask again with the same name to keep their place.
 */
#include "server/accounts/sign_in_brake.h"

#include <algorithm>

namespace server {

constexpr int64_t kForgottenAfter = 10 * 60 * 1000;

bool SignInBrake::TryBegin(const std::string& address, const std::string& name, int64_t now) {
    constexpr int kFreeFailures = 3;
    constexpr int64_t kFirstPause = 500;
    constexpr int kDoublings = 4;        // to 8 s: a client waits 10
    constexpr int64_t kStillAsks = 500;  // who waits asks again at every tick
    // Many share an address, and somebody there always signs in: it would never be quiet for long enough.
    constexpr int64_t kHalfForgottenAfter = 60 * 1000;

    // Also forgets entries that lie far in the future, after the clock was set back.
    std::erase_if(m_byAddress,
                  [now](const auto& entry) { return std::abs(now - entry.second.last) > kForgottenAfter; });
    Attempts& attempts = m_byAddress.try_emplace(address, Attempts{.halvedAt = now}).first->second;
    // Moves on by whole minutes: 8 failures after 125 s become 2, and the 5 s left over count
    // towards the next halving.
    for (; now - attempts.halvedAt >= kHalfForgottenAfter; attempts.halvedAt += kHalfForgottenAfter) {
        attempts.failed /= 2;
    }
    std::erase_if(attempts.waiting, [=](const auto& entry) { return now - entry.second > kStillAsks; });
    const int beyond = attempts.failed - kFreeFailures;
    // With 3 failures the pause is 500 ms, with 5 it is 2 s, and from 7 on it stays at 8 s.
    const bool mustPause = beyond >= 0 && now < attempts.last + (kFirstPause << std::min(beyond, kDoublings));
    if (mustPause || !IsTurnOf(name, attempts)) {
        attempts.waiting[name] = now;
        return false;
    }
    attempts.waiting.erase(name);
    ++attempts.failed;
    attempts.last = now;
    attempts.lastName = name;
    return true;
}

bool SignInBrake::IsTurnOf(const std::string& name, const Attempts& attempts) {
    if (attempts.waiting.empty()) return true;
    // The first waiting name after the last one admitted, or the first of all when none follows.
    const auto next = attempts.waiting.upper_bound(attempts.lastName);
    return name == (next != attempts.waiting.end() ? next : attempts.waiting.begin())->first;
}

void SignInBrake::Succeeded(const std::string& address) {
    const auto found = m_byAddress.find(address);
    if (found != m_byAddress.end() && --found->second.failed <= 0) m_byAddress.erase(found);
}

}  // namespace server
