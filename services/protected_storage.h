#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "services/json.h"

namespace services {

// The secrets that a player holds for one server, in a file that only its owner may read.
class ProtectedStorage {
public:
    // Each server address has a file of its own below the folder. One that is there and can't be read raises an error
    // that names it: it may be the only key to an account, and is never written over.
    ProtectedStorage(const std::filesystem::path& dataFolder, std::string_view serverAddress);

    std::optional<std::string> Get(std::string_view key) const;
    // Both write at once. When that fails they raise an error, and the change holds for this run only.
    void Set(std::string_view key, std::string value);
    void Delete(std::string_view key);

    const std::filesystem::path& File() const { return m_file; }

private:
    void Save() const;

    std::filesystem::path m_file;
    Json m_secrets = Json::Object();
};

}  // namespace services
