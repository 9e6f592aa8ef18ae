/*
 * Keeps secrets in one JSON file for each server address. The constructor loads it whole, Get
 * reads from memory, and Set and Delete change m_secrets before Save writes it all out.
 */
#include "services/protected_storage.h"

#include "engine/base/error.h"
#include "engine/device/data_folder.h"
#include "services/crypto.h"

namespace services {

// The hash makes any address a valid file name. Another spelling of the address leads to another
// file.
ProtectedStorage::ProtectedStorage(const std::filesystem::path& dataFolder, std::string_view serverAddress)
    : m_file(dataFolder / "secrets" / (ToHex(Sha256(serverAddress)) + ".json")) {
    // Without a file the secrets start as an empty object, and the first Set writes it.
    if (!std::filesystem::exists(m_file)) return;
    const std::optional<std::string> text = engine::ReadFile(m_file);
    std::optional<Json> secrets = text ? Json::Parse(*text) : std::nullopt;
    if (!secrets || !secrets->IsObject()) {
        throw engine::Error(m_file.string() + (text ? " is damaged" : " can't be read") +
                            "; it is the key to your player: put a copy back, or move it away to begin anew");
    }
    m_secrets = std::move(*secrets);
}

std::optional<std::string> ProtectedStorage::Get(std::string_view key) const {
    const Json& secret = m_secrets.Get(key);
    // A value that isn't a string counts as missing.
    return secret.IsString() ? std::optional(secret.AsString()) : std::nullopt;
}

void ProtectedStorage::Set(std::string_view key, std::string value) {
    m_secrets[key] = std::move(value);
    Save();
}

void ProtectedStorage::Delete(std::string_view key) {
    if (!m_secrets.Has(key)) return;
    m_secrets.Erase(key);
    Save();
}

void ProtectedStorage::Save() const {
    engine::WriteFileSafely(m_file, m_secrets.ToText(), engine::Readers::OwnerOnly);
}

}  // namespace services
