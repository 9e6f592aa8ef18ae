#pragma once

#include <chrono>
#include <stop_token>
#include <string>

#include "services/network/mailbox.h"

namespace services {

// Carries the mailbox's packets to and from a relay over ENet. Returns when the connection has ended, or when stopped.
void RunRelayConnection(std::stop_token stop, const std::string& address, std::chrono::milliseconds lostAfter,
                        Mailbox& mailbox);

}  // namespace services
