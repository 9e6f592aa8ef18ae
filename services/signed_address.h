#pragma once

#include <chrono>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace services {

// All but letters, digits and those kept becomes "%XX".
std::string EscapeForAddress(std::string_view text, std::string_view kept);

// A GET of the cloud storage, by Signature Version 4.
struct StorageRequest {
    std::string SignedQuery() const;  // what follows the address's "?": good for a day

    std::string host;
    std::string path;
    std::string region;
    std::string accessKeyId;
    std::string secretAccessKey;
    std::chrono::system_clock::time_point now;
    std::vector<std::pair<std::string, std::string>> parameters;
};

}  // namespace services
