/*
 * Connects the game to its backend in one of two ways: without a server address it installs a
 * server inside this process, otherwise a client that reaches the named server through a socket
 * transport. The key and secret in the environment are read only for a named server.
 */
#include "apps/corvane/backend.h"

#include <cstdlib>

#include "server/host/own_server.h"
#include "services/backend/backend_client.h"
#include "services/network/socket_transport.h"
#include "services/web_request.h"
#ifdef CORVANE_CHECKS
#include "game/devtools/stand_ins/visible_accounts.h"
#endif

namespace {

server::HostSettings OwnServerSettings(const BackendOptions& wanted) {
    server::HostSettings settings = server::OwnServer::ForPlayer();
    settings.server.teachesNewPlayers = wanted.teachesNewPlayers;
#ifdef CORVANE_CHECKS
    settings.server.development = settings.server.tellsItsWork = true;
    settings.server.verifySocial = StandInAccount::ProvedBy;
#endif
    return settings;
}

}  // namespace

void InstallBackend(const BackendOptions& wanted) {
    if (wanted.serverAddress.empty()) {
        server::OwnServer::Install(OwnServerSettings(wanted));
        return;
    }
    // The certificate goes to two places, web requests in general and the socket transport, and
    // the first has it before the client is installed.
    services::WebRequest::TrustAlso(wanted.trustedCertificate);
    services::BackendClient& client = services::BackendClient::Install(
        services::MakeSocketTransport(wanted.serverAddress, {.trustedCertificate = wanted.trustedCertificate}));
    client.settings.serverName = wanted.serverAddress;
    if (const char* key = std::getenv("CORVANE_API_KEY")) client.settings.apiKey = key;
    if (const char* secret = std::getenv("CORVANE_API_SECRET")) client.settings.apiSecret = secret;
}
