#pragma once

#include <string>
#include <vector>

namespace services {

// Sends the player to a web page or to a new mail. Without a window the address is only recorded.
class AddressOpener {
public:
    // Anything but "https:", "http:" and "mailto:" is logged and refused: it could start any program.
    static void Open(const std::string& address);
    static const std::vector<std::string>& Opened();  // the oldest first
};

}  // namespace services
