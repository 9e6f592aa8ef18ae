/*
 * Looks up backends in the Servers asset by position, name or key, and sets the key prefix of the
 * backend client when the first scene's component starts.
 */
#include "game/online/session/servers.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "services/backend/backend_client.h"

void Servers::Describe(engine::TypeBuilder<Servers>& type) {
    type.Class<engine::Asset>("Servers");
    ENGINE_FIELDS(ServerList);
}

void Servers::ServerData::Describe(engine::TypeBuilder<ServerData>& type) {
    type.Record("Servers.ServerData");
    ENGINE_FIELDS(name, apiKey, apiSecret);
}

const Servers::ServerData* Servers::GetDataForServer(int idx) const {
    // In a list of three, 2 gives the last entry while 3 and -1 give null. The pointer leads into
    // ServerList, so it holds only until the list changes.
    return idx >= 0 && idx < std::ssize(ServerList) ? &ServerList[static_cast<std::size_t>(idx)] : nullptr;
}

int Servers::IndexOf(std::string ServerData::*field, const std::string& value) const {
    // The member pointer serves as the projection, so one search covers each field. The match is
    // exact, and the first of equal entries wins.
    const auto found = std::ranges::find(ServerList, value, field);
    return found == ServerList.end() ? -1 : static_cast<int>(found - ServerList.begin());
}

void BackEndInstantiate::Describe(engine::TypeBuilder<BackEndInstantiate>& type) {
    type.Class<engine::Component>("BackEndInstantiate");
    ENGINE_FIELDS(m_buildName);
}

void BackEndInstantiate::OnStarted() {
    // "My Build" becomes "my_build". A changed build name therefore means other keys.
    std::string prefix = engine::LowerCase(m_buildName);
    std::ranges::replace(prefix, ' ', '_');
    services::BackendClient::Current().settings.keyPrefix = prefix;
}

void GameServerManager::Describe(engine::TypeBuilder<GameServerManager>& type) {
    type.Class<Singleton>("GameServerManager");
}
