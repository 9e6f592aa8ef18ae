#include "services/protected_storage.h"

#include "engine/base/log.h"
#include "engine/device/data_folder.h"
#include "services/crypto.h"

namespace services {

ProtectedStorage::ProtectedStorage(const std::filesystem::path& dataFolder, std::string_view serverAddress)
    : m_file(dataFolder / "secrets" / (ToHex(Sha256(serverAddress)) + ".json")) {
    const std::optional<std::string> text = engine::ReadFile(m_file);
    if (!text) return;
    if (std::optional<Json> secrets = Json::Parse(*text); secrets && secrets->IsObject()) {
        m_secrets = std::move(*secrets);
    } else {
        engine::Log(engine::LogLevel::Warning, m_file.string() + " is damaged: the saved sign-in is lost");
    }
}

std::optional<std::string> ProtectedStorage::Get(std::string_view key) const {
    const Json& secret = m_secrets.Get(key);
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
